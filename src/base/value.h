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
#include <functional>
#include <initializer_list>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "base/ref.h"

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
  struct Entry;  // one member of a record: {key, value}

  Value() = default;  // none
  Value(std::nullptr_t);
  template <std::same_as<bool> B>
  Value(B truth);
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
  static Value Record(std::initializer_list<std::pair<std::string_view, Value>> members = {});
  // A function made of a C++ one.
  static Value Call(std::function<Value(std::span<const Value>)> function);

  Value(const Value& other);
  Value(Value&& other) noexcept;
  Value& operator=(const Value& other);
  Value& operator=(Value&& other) noexcept;
  ~Value();

  // The value that is none, for answers by reference.
  static const Value& None();

  Kind kind() const;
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
  bool has(std::string_view key) const;  // also when the member is null
  std::size_t size() const;  // members of a list or record, UTF-16 units of a text, bytes
  std::vector<std::string> keys() const;  // a copy: safe while the record changes
  // For loops that change nothing: the elements of a list, the members of a record.
  std::span<const Value> items() const;
  std::span<const Entry> entries() const;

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
  bool Push(Value value);             // lists only
  bool Remove(std::string_view key);  // a list closes the gap
  void Clear();
  void Resize(std::size_t size);  // lists only
  // Deep; a node that occurs twice occurs twice in the copy as one node. Functions and hosts stay
  // the same objects.
  Value Clone() const;

  // Calls a function; none for any other kind.
  Value operator()(std::span<const Value> arguments) const;
  Value operator()(std::initializer_list<Value> arguments = {}) const {
    return (*this)(std::span<const Value>(arguments.begin(), arguments.size()));
  }

  // Same kind and value; containers by identity; NaN never.
  bool same(const Value& other) const;

 private:
  struct Number {
    double number;
  };
  explicit Value(Number number);
  const Value& at(double index) const;
  bool SetAt(double index, Value value);

  // The owner of this file chooses the storage: 16 bytes, short texts inside.
  Kind kind_ = Kind::None;
};

// What a value of kind function holds.
class Function : public Counted {
 public:
  virtual Value Call(std::span<const Value> arguments) = 0;
};

// The language's other rules, shared by scripts and by conditions in data.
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
// Nearest, exact halves away from zero; a result of zero has no minus sign.
std::string FixedText(double number, int decimals);

}  // namespace base
