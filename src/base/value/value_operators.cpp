// Comparing and adding values of different kinds.

#include "base/value/value.h"

namespace base {
namespace {

// In the order of UTF-16 units: characters beyond U+FFFF, which are pairs there, come before
// U+E000 to U+FFFF.
int CompareTexts(std::string_view a, std::string_view b) {
  const auto [left, right] = std::mismatch(a.begin(), a.end(), b.begin(), b.end());
  // One text is the start of the other: the shorter comes first, and 0 means equal.
  if (left == a.end() || right == b.end()) return (left != a.end()) - (right != b.end());
  const auto rank = [](char c) {
    const int byte = static_cast<unsigned char>(c);
    // 0xEE and 0xEF lead U+E000 to U+FFFF; raised to 0x1EE and 0x1EF they pass 0xF0 to 0xF4, which
    // lead the characters beyond.
    return byte == 0xEE || byte == 0xEF ? byte + 0x100 : byte;
  };
  return rank(*left) - rank(*right);
}

// Depends on the order of `Kind`: everything from `Bytes` on.
bool IsObject(const Value& value) { return value.kind() >= Kind::Bytes; }

}  // namespace

bool LooseEqual(const Value& a, const Value& b) {
  // Must come first: null turns into 0 as a number, yet null does not equal 0.
  if (a.isNothing() || b.isNothing()) return a.isNothing() && b.isNothing();
  if (a.kind() == b.kind()) return a.same(b);
  if (IsObject(a) && IsObject(b)) return false;
  // Each turn makes one side simpler. [1] against true: [1] against 1, "1" against 1, then 1 == 1.
  if (a.kind() == Kind::Bool) return LooseEqual(a.toNumber(), b);
  if (b.kind() == Kind::Bool) return LooseEqual(a, b.toNumber());
  if (IsObject(a)) return LooseEqual(a.toText(), b);
  if (IsObject(b)) return LooseEqual(a, b.toText());
  return a.toNumber() == b.toNumber();
}

bool Less(const Value& a, const Value& b) {
  if (a.isText() && b.isText()) return CompareTexts(a.text(), b.text()) < 0;
  return a.toNumber() < b.toNumber();
}

bool LessEqual(const Value& a, const Value& b) {
  if (a.isText() && b.isText()) return CompareTexts(a.text(), b.text()) <= 0;
  // Not the reverse of `Less`: with a NaN on either side both are false.
  return a.toNumber() <= b.toNumber();
}

Value Add(const Value& a, const Value& b) {
  const auto joins = [](const Value& value) { return value.isText() || IsObject(value); };
  // [1] and 2 give "12"; true and true give 2.
  if (joins(a) || joins(b)) return a.toText() + b.toText();
  return a.toNumber() + b.toNumber();
}

std::int32_t BitAnd(const Value& a, const Value& b) { return a.toInt() & b.toInt(); }
std::int32_t BitOr(const Value& a, const Value& b) { return a.toInt() | b.toInt(); }
std::int32_t ShiftLeft(const Value& a, const Value& b) {
  // Only the low five bits of the count matter: 1 shifted by 33 is 2.
  return static_cast<std::int32_t>(a.toUInt32() << (b.toUInt32() & 31));
}
std::int32_t ShiftRight(const Value& a, const Value& b) { return a.toInt() >> (b.toUInt32() & 31); }

}  // namespace base
