// functions.h
// The functions of lists and texts, and how they read their arguments.
#pragma once

#include <span>
#include <string>
#include <string_view>

#include "base/text/text.h"
#include "base/value/value.h"
#include "script/compile/code.h"
#include "script/run/budget.h"

namespace script {

using Arguments = std::span<const base::Value>;

// A text by its UTF-16 units. Most texts are plain: their units are their bytes.
class Letters {
 public:
  // `units` is null for a plain text. Both must outlive this.
  Letters(const base::Value& text, const base::Utf16* units, Budget& budget)
      : text_(text), units_(units), budget_(budget) {}

  const base::Value& text() const { return text_; }
  Budget& budget() const { return budget_; }
  std::size_t size() const { return units_ ? units_->size() : text_.text().size(); }
  char16_t operator[](std::size_t index) const;
  std::string sub(std::size_t from, std::size_t count) const;
  // npos when missing.
  std::size_t find(const std::string& what, std::size_t from) const;

 private:
  const base::Value& text_;
  const base::Utf16* units_;
  Budget& budget_;
};

// Null when there is no such function.
using ListFunction = base::Value (*)(base::Value& list, Arguments arguments, Budget& budget);
ListFunction FindListFunction(std::string_view name);
TextFunction FindTextFunction(std::string_view name);

// The argument, or none.
const base::Value& At(Arguments arguments, std::size_t index);
// A position as scripts give it: below 0 from the end, held inside, `otherwise` when missing.
std::size_t Position(const base::Value& value, std::size_t size, std::size_t otherwise);
// The same, but below 0 is the start.
std::size_t Forward(const base::Value& value, std::size_t size, std::size_t otherwise);

}  // namespace script
