// value.h
// Everything that arrives as data: tables, the player record, descriptions, levels, scripts.
//
//   v["roles"]["role0"]["level"].toInt();   // 0 when any step is missing; reading never fails
//   v.Set("life", 100);  v.Push(item);
//
// Lists, records, bytes, functions and hosts are shared references: copying a Value copies the
// reference, and every holder sees a change. `Clone` makes a copy of its own. A record keeps the
// order in which its keys were first set. A tree belongs to one thread at a time.
//
// Code that runs every frame does not walk values: it reads them once, at load, into plain structs.
#pragma once

#include <concepts>
#include <cstdint>
#include <cstring>
#include <functional>
#include <initializer_list>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "base/life/ref.h"

namespace base {

class Bytes;
class Function;
class Host;

enum class Kind : std::uint8_t {
  None,  // absent
  Null,
  Bool,
  Number,
  Text,
  Bytes,
  List,
  Record,
  Function,
  Host,
};

class Value {
 public:
  class Entries;  // the members of a record, for loops: each is an Entry {key, value}
  struct Entry;

  Value() = default;  // none
  Value(std::nullptr_t);
  template <std::same_as<bool> B>  // nothing else turns into a truth by itself
  Value(B truth) {
    cell_.Hold(Kind::Bool, truth);
  }
  template <class N>
    requires(std::is_arithmetic_v<N> && !std::same_as<N, bool>)
  Value(N number) : Value(Number{static_cast<double>(number)}) {}
  Value(std::string_view text);
  Value(const char* text) : Value(std::string_view(text)) {}
  Value(const std::string& text) : Value(std::string_view(text)) {}
  Value(const Ref<Bytes>& bytes);  // an empty Ref is null, here and below
  Value(const Ref<Function>& function);
  Value(const Ref<Host>& host);
  template <std::derived_from<Host> T>
  Value(const Ref<T>& host) : Value(Ref<Host>(host)) {}

  static Value List(std::initializer_list<Value> items = {});
  static Value ListOf(std::vector<Value> items);
  static Value Record(std::initializer_list<std::pair<std::string_view, Value>> members = {});
  // A function made of a C++ one.
  static Value FunctionOf(std::function<Value(std::span<const Value>)> function);

  Value(const Value& other) : cell_(other.cell_) {
    if (cell_.outside()) Keep();
  }
  Value(Value&& other) noexcept : cell_(std::exchange(other.cell_, {})) {}
  Value& operator=(const Value& other) { return *this = Value(other); }
  Value& operator=(Value&& other) noexcept {
    std::swap(cell_, other.cell_);
    return *this;
  }
  ~Value() {
    if (cell_.outside()) Drop();
  }

  // The value that is none, for answers by reference.
  static const Value& None();

  Kind kind() const { return cell_.kind; }
  bool isNone() const { return kind() == Kind::None; }
  bool isNull() const { return kind() == Kind::Null; }
  bool isNothing() const { return kind() <= Kind::Null; }  // none or null
  bool isNumber() const { return kind() == Kind::Number; }
  bool isText() const { return kind() == Kind::Text; }
  bool isList() const { return kind() == Kind::List; }
  bool isRecord() const { return kind() == Kind::Record; }
  bool isContainer() const { return isList() || isRecord(); }

  // Reading. A missing step gives none. The reference is good until the container changes.
  const Value& operator[](std::string_view key) const;
  const Value& operator[](const char* key) const { return (*this)[std::string_view(key)]; }
  const Value& operator[](const std::string& key) const { return (*this)[std::string_view(key)]; }
  const Value& operator[](std::integral auto index) const { return at(static_cast<double>(index)); }
  bool has(std::string_view key) const;  // also when the member is null, not when it is none
  std::size_t size() const;  // members of a list or record, UTF-16 units of a text, bytes
  // A copy: safe while the record changes. "0", "1" and so on for a list.
  std::vector<std::string> keys() const;
  // For loops that change nothing: the elements of a list (or the values of a record), and the
  // members of a record: `for (const auto& [key, value] : v.entries())`.
  std::span<const Value> items() const;
  Entries entries() const;

  // Conversions; never fail. The rules stand in value_convert.cpp.
  bool toBool() const;
  double toNumber() const;
  std::int32_t toInt() const;      // cut toward zero, wrapped to 32 bits
  std::uint32_t toUInt32() const;  // the same bits without sign: colours, sizes
  std::int64_t toInt64() const;    // cut, held at the ends: epoch milliseconds, ids
  std::string toText() const;      // "null" and "undefined" too: not for the player's eyes

  // The fallback stands in for none and null only.
  std::string textOr(std::string_view fallback) const;
  double numberOr(double fallback) const;
  std::int32_t intOr(std::int32_t fallback) const;
  bool boolOr(bool fallback) const;
  std::optional<double> number() const;  // empty for none and null: "not given"

  // The thing itself; empty for any other kind.
  std::string_view text() const;  // good while this value stands unchanged
  Ref<Bytes> bytes() const;
  Ref<Function> function() const;
  Ref<Host> host() const;
  template <class T>
  Ref<T> hostAs() const {
    return host().template as<T>();
  }

  // Writing works on lists and records only and answers false elsewhere. A list takes whole
  // numbers as keys (also as text); writing past its end fills with none, up to 1,000,000 elements.
  bool Set(std::string_view key, Value value);
  bool Set(std::integral auto index, Value value) {
    return SetAt(static_cast<double>(index), std::move(value));
  }
  // Adds to the end of a text; copies nothing while this value alone holds it.
  bool Append(std::string_view more);
  bool Push(Value value);             // lists only
  bool Remove(std::string_view key);  // a list closes the gap
  void Clear();
  void Resize(std::size_t size);  // lists only
  // Deep; a node that occurs twice occurs twice in the copy as one node. Functions and hosts stay
  // the same objects. A copy without them shares nothing with its original: another thread may
  // have it.
  Value Clone() const;

  // Calls a function; none for any other kind.
  Value operator()(std::span<const Value> arguments) const;
  Value operator()(std::initializer_list<Value> arguments = {}) const {
    return (*this)(std::span<const Value>(arguments.begin(), arguments.size()));
  }

  // Same kind and value; containers by identity; NaN never.
  bool same(const Value& other) const;
  // For tables of what was met: the address of the list, record, bytes, function or host; else
  // null.
  const void* identity() const;
  std::size_t holders() const;  // how many values hold this list or record; else 0

 private:
  friend class KeyPool;
  friend class RecordKeys;
  friend class ValueAccess;
  struct Number {
    double number;
  };
  struct Node;      // a list or a record
  struct LongText;  // a text of more than 14 bytes

  // 16 bytes: a number, a text of up to 14 bytes, or the address of what is counted outside.
  struct Cell {
    static constexpr std::uint8_t kOutside = 255;

    alignas(8) char bytes[14] = {};  // unused ones are 0
    std::uint8_t length = 0;         // of a short text, or kOutside
    Kind kind = Kind::None;

    bool outside() const { return length == kOutside; }
    template <class T>
    T as() const {
      T content;
      std::memcpy(&content, bytes, sizeof content);
      return content;
    }
    template <class T>
    void Hold(Kind newKind, T content) {
      std::memcpy(bytes, &content, sizeof content);
      length = std::is_pointer_v<T> ? kOutside : 0;
      kind = newKind;
    }
  };

  explicit Value(Number number) { cell_.Hold(Kind::Number, number.number); }
  Value(Kind kind, Node* node) { cell_.Hold(kind, node); }  // takes over its count
  void HoldObject(Kind kind, Counted* object);
  void Keep();
  void Drop();
  static void FreeNode(Node* node);
  Node* node() const { return isContainer() ? cell_.as<Node*>() : nullptr; }
  std::string_view longText() const;
  const Value& at(double index) const;
  bool SetAt(double index, Value value);

  Cell cell_;
};

struct Value::Entry {
  std::string_view key;
  const Value& value;
};

class Value::Entries {
 public:
  class Iterator {
   public:
    using value_type = Entry;
    using difference_type = std::ptrdiff_t;
    Iterator() = default;
    Iterator(const Value* key, const Value* value) : key_(key), value_(value) {}
    Entry operator*() const { return {key_->text(), *value_}; }
    Iterator& operator++() {
      ++key_, ++value_;
      return *this;
    }
    Iterator operator++(int) { return std::exchange(*this, Iterator(key_ + 1, value_ + 1)); }
    bool operator==(const Iterator& other) const { return value_ == other.value_; }

   private:
    const Value* key_ = nullptr;
    const Value* value_ = nullptr;
  };

  Entries() = default;
  Entries(const Value* keys, std::span<const Value> values) : keys_(keys), values_(values) {}
  std::size_t size() const { return values_.size(); }
  bool empty() const { return values_.empty(); }
  Entry operator[](std::size_t i) const { return {keys_[i].text(), values_[i]}; }
  Iterator begin() const { return {keys_, values_.data()}; }
  Iterator end() const { return {keys_ + values_.size(), values_.data() + values_.size()}; }

 private:
  const Value* keys_ = nullptr;
  std::span<const Value> values_;
};

inline std::string_view Value::text() const {
  if (!isText()) return {};
  return cell_.outside() ? longText() : std::string_view(cell_.bytes, cell_.length);
}

// What a value of kind function holds.
class Function : public Counted {
 public:
  virtual Value Call(std::span<const Value> arguments) = 0;
};

// The language's other rules, shared by scripts and by conditions in data.
// They stand in value_operators.cpp.
bool LooseEqual(const Value& a, const Value& b);
bool Less(const Value& a, const Value& b);
bool LessEqual(const Value& a, const Value& b);
Value Add(const Value& a, const Value& b);
std::int32_t BitAnd(const Value& a, const Value& b);
std::int32_t BitOr(const Value& a, const Value& b);
std::int32_t ShiftLeft(const Value& a, const Value& b);
std::int32_t ShiftRight(const Value& a, const Value& b);  // keeps the sign

// Text and number. `TextToNumber` wants one whole number, the others read the longest at the start.
double TextToNumber(std::string_view text);
double ParseInt(std::string_view text, int radix = 0);
double ParseReal(std::string_view text);
std::string NumberToText(double number);  // the shortest digits that read back the same
void AppendNumber(std::string& text, double number);
// Nearest, exact halves away from zero; a result of zero has no minus sign.
std::string FixedText(double number, int decimals);

}  // namespace base
