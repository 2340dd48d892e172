// name.h
// An interned text: event types, names of properties, commands and the like. Comparing two names
// compares two pointers. Names are never freed, so make them from the program's own texts and from
// checked data, never from what strangers send. Safe on all threads.
#pragma once

#include <functional>
#include <string>
#include <string_view>

namespace base {

class Name {
 public:
  Name() : Name(std::string_view()) {}
  Name(std::string_view text);
  Name(const char* text) : Name(std::string_view(text)) {}
  Name(const std::string& text) : Name(std::string_view(text)) {}

  // The name if some part of the program knows it, else the empty name: for texts from outside.
  static Name Known(std::string_view text);

  const std::string& text() const { return *text_; }
  bool empty() const { return text_->empty(); }
  bool operator==(const Name& other) const { return text_ == other.text_; }

 private:
  friend struct std::hash<Name>;
  const std::string* text_;
};

}  // namespace base

template <>
struct std::hash<base::Name> {
  std::size_t operator()(base::Name name) const { return std::hash<const void*>()(name.text_); }
};
