// Every conversion between kinds of values, and between text and number.

#include <charconv>
#include <cmath>
#include <limits>
#include <unordered_set>

#include "base/numbers/rounding.h"
#include "base/properties/properties.h"
#include "base/text/bytes.h"
#include "base/text/text.h"
#include "base/value/value.h"

namespace base {
namespace {

constexpr double kNaN = std::numeric_limits<double>::quiet_NaN();
constexpr double kInfinity = std::numeric_limits<double>::infinity();

// Bounds for the text of lists inside lists: data may hold one list many times over.
constexpr std::size_t kDeepest = 512;
// 16,777,216 bytes. `JoinItems` looks at it between elements, so the text can end longer by the
// last element and some commas.
constexpr std::size_t kLongestText = 16 << 20;

bool IsDigit(char c) { return c >= '0' && c <= '9'; }

std::size_t SkipDigits(std::string_view text, std::size_t at) {
  while (at < text.size() && IsDigit(text[at])) ++at;
  return at;
}

// Passes one sign at most: in "+-5" the minus stays, and the text is no number.
std::size_t SkipSign(std::string_view text, std::size_t at) {
  return at < text.size() && (text[at] == '+' || text[at] == '-') ? at + 1 : at;
}

// How much of the text's start is a decimal number: sign, digits, point, exponent; 0 = nothing.
std::size_t DecimalLength(std::string_view text) {
  // With "-1.5e+x": one digit before the point, one behind it, `end` at 4. The exponent has no
  // digit, so the answer stays 4, which is "-1.5".
  const std::size_t first = SkipSign(text, 0);
  std::size_t end = SkipDigits(text, first);
  std::size_t digits = end - first;
  if (end < text.size() && text[end] == '.') {
    const std::size_t fraction = SkipDigits(text, end + 1);
    digits += fraction - end - 1;
    end = fraction;
  }
  // "5." and ".5" pass, a lone point or sign does not.
  if (digits == 0) return 0;
  if (end < text.size() && (text[end] == 'e' || text[end] == 'E')) {
    const std::size_t exponent = SkipSign(text, end + 1);
    const std::size_t last = SkipDigits(text, exponent);
    if (last > exponent) end = last;
  }
  return end;
}

// What no real can hold is 0 or infinite.
double OutOfRange(std::string_view decimal) {
  // `from_chars` reports overflow and underflow alike, so the text must tell them apart: "1e-400"
  // becomes 0 and "-1e400" minus infinity. Without an exponent, an early point means too small.
  // Reading `exponent + 1` is possible because `DecimalLength` keeps an exponent only with a
  // digit.
  const bool minus = decimal.front() == '-';
  if (minus) decimal.remove_prefix(1);
  const std::size_t exponent = decimal.find_first_of("eE");
  const bool tiny =
      exponent == std::string_view::npos ? decimal.find('.') < 300 : decimal[exponent + 1] == '-';
  const double size = tiny ? 0 : kInfinity;
  return minus ? -size : size;
}

// Wants a start that `DecimalLength` or `ReadDigits` has measured: `front` needs a character, and
// `from_chars` alone would also take "inf" and "nan". It refuses a leading plus, which is why that
// goes first.
double ReadDecimal(std::string_view decimal) {
  if (decimal.front() == '+') decimal.remove_prefix(1);
  double number = 0;
  const auto read = std::from_chars(decimal.data(), decimal.data() + decimal.size(), number);
  return read.ec == std::errc::result_out_of_range ? OutOfRange(decimal) : number;
}

bool IsHexadecimal(std::string_view text) {
  return text.size() >= 2 && text[0] == '0' && (text[1] == 'x' || text[1] == 'X');
}

// Reads digits from the start and says how many there were.
double ReadDigits(std::string_view text, int radix, std::size_t& length) {
  // "ff" at radix 16 goes 15, then 15 * 16 + 15 = 255. Past 2^53 the steps may round. A `length`
  // of 0 tells "no digits" from a real zero.
  double number = 0;
  for (length = 0; length < text.size() && DigitOf(text[length]) < radix; ++length) {
    number = number * radix + DigitOf(text[length]);
  }
  return number;
}

// Elements joined by ","; a list inside itself gives nothing at the inner place.
void JoinItems(const Value& list, std::unordered_set<const void*>& around, std::string& out) {
  // `around` holds the lists being written now, not all that were met: each is taken out at the
  // end, so a list that occurs twice side by side is written twice. Both tests return without a
  // new entry, so the outer one survives. A list [1, itself, 2] gives "1,,2".
  if (around.size() == kDeepest || !around.insert(list.identity()).second) return;
  bool first = true;
  for (const Value& item : list.items()) {
    if (!std::exchange(first, false)) out += ',';
    // Leaves the loop, not the function: the list must still come out of `around`.
    if (out.size() > kLongestText) break;
    if (item.isList()) {
      JoinItems(item, around, out);
    } else if (!item.isNothing()) {
      out += item.toText();
    }
  }
  around.erase(list.identity());
}

}  // namespace

bool Value::toBool() const {
  switch (kind()) {
    case Kind::None:
    case Kind::Null:
      return false;
    case Kind::Bool:
      return cell_.as<bool>();
    case Kind::Number:
      // NaN differs from 0, so it needs its own test to be false.
      return cell_.as<double>() != 0 && !std::isnan(cell_.as<double>());
    case Kind::Text:
      // A long text has `kOutside` here, which is not 0, so its address needs no look. "0" and
      // "false" are true.
      return cell_.length != 0;
    default:
      return true;
  }
}

double Value::toNumber() const {
  switch (kind()) {
    case Kind::Null:
      return 0;
    case Kind::Bool:
      return cell_.as<bool>() ? 1 : 0;
    case Kind::Number:
      return cell_.as<double>();
    case Kind::Text:
      return TextToNumber(text());
    case Kind::Bytes:
    case Kind::List:
      // An empty list gives "" and so 0, [5] gives 5, and [1, 2] gives "1,2", which is NaN.
      return TextToNumber(toText());
    default:
      // None lands here too, unlike null, which is 0.
      return kNaN;
  }
}

std::string Value::toText() const {
  switch (kind()) {
    case Kind::None:
      return "undefined";
    case Kind::Null:
      return "null";
    case Kind::Bool:
      return cell_.as<bool>() ? "true" : "false";
    case Kind::Number:
      return NumberToText(cell_.as<double>());
    case Kind::Text:
      return std::string(text());
    case Kind::Bytes:
      return CleanUtf8(bytes()->view());
    case Kind::List: {
      std::string joined;
      std::unordered_set<const void*> around;
      JoinItems(*this, around, joined);
      return joined;
    }
    case Kind::Record:
      return "[object Object]";
    case Kind::Function:
      return "[function]";
    case Kind::Host:
      return "[object " + host()->properties().className() + "]";
  }
  return {};
}

std::int32_t Value::toInt() const { return ToInt32(toNumber()); }
std::uint32_t Value::toUInt32() const { return static_cast<std::uint32_t>(toInt()); }
std::int64_t Value::toInt64() const { return ToInt64(toNumber()); }

std::string Value::textOr(std::string_view fallback) const {
  return isNothing() ? std::string(fallback) : toText();
}
double Value::numberOr(double fallback) const { return isNothing() ? fallback : toNumber(); }
std::int32_t Value::intOr(std::int32_t fallback) const { return isNothing() ? fallback : toInt(); }
bool Value::boolOr(bool fallback) const { return isNothing() ? fallback : toBool(); }
std::optional<double> Value::number() const {
  return isNothing() ? std::nullopt : std::optional(toNumber());
}

double TextToNumber(std::string_view text) {
  text = Trim(text);
  // Here an empty text is 0; `ParseInt` and `ParseReal` answer NaN.
  if (text.empty()) return 0;
  if (IsHexadecimal(text)) {
    std::size_t length = 0;
    const double number = ReadDigits(text.substr(2), 16, length);
    // "0x" has no digits and "0x1G" has a rest: both NaN. With a sign, "-0x10" never gets here and
    // ends as NaN below.
    return length > 0 && length + 2 == text.size() ? number : kNaN;
  }
  if (DecimalLength(text) == text.size()) return ReadDecimal(text);
  const double infinite = text.front() == '-' ? -kInfinity : kInfinity;
  return text.substr(SkipSign(text, 0)) == "Infinity" ? infinite : kNaN;
}

double ParseInt(std::string_view text, int radix) {
  text = Trim(text);
  const std::size_t start = SkipSign(text, 0);
  const bool minus = start == 1 && text[0] == '-';
  text.remove_prefix(start);
  // At radix 10 the prefix does not count: "0x1F" reads as 0, the digit before the x. At 0 or 16
  // it gives 31.
  if ((radix == 0 || radix == 16) && IsHexadecimal(text)) {
    text.remove_prefix(2);
    radix = 16;
  }
  if (radix == 0) radix = 10;
  if (radix < 2 || radix > 36) return kNaN;
  std::size_t length = 0;
  double number = ReadDigits(text, radix, length);
  if (length == 0) return kNaN;
  // Fifteen digits stay below 2^53 and are exact in `ReadDigits`. Longer ones may round at several
  // steps there; `ReadDecimal` rounds once.
  if (radix == 10 && length > 15) number = ReadDecimal(text.substr(0, length));
  return minus ? -number : number;
}

double ParseReal(std::string_view text) {
  text = Trim(text);
  if (const std::size_t length = DecimalLength(text)) return ReadDecimal(text.substr(0, length));
  const bool infinite = text.substr(SkipSign(text, 0)).starts_with("Infinity");
  if (!infinite) return kNaN;
  return text.front() == '-' ? -kInfinity : kInfinity;
}

std::string NumberToText(double number) {
  std::string text;
  AppendNumber(text, number);
  return text;
}

void AppendNumber(std::string& text, double number) {
  constexpr double kExactWhole = 1e15;
  char room[32];
  // NaN and infinity fail the first comparison. Minus zero becomes the whole number 0 and loses
  // its sign.
  if (std::abs(number) < kExactWhole && std::trunc(number) == number) {
    const auto whole = static_cast<std::int64_t>(number);
    text.append(room, std::to_chars(room, std::end(room), whole).ptr);
    return;
  }
  if (std::isnan(number)) {
    text += "NaN";
    return;
  }
  if (number < 0) text += '-';
  if (std::isinf(number)) {
    text += "Infinity";
    return;
  }

  // d.ddde±xx, the shortest digits; laid out with or without the exponent.
  const char* end =
      std::to_chars(room, std::end(room), std::abs(number), std::chars_format::scientific).ptr;
  const std::string_view all(room, static_cast<std::size_t>(end - room));
  const std::size_t mark = all.find('e');
  std::string digits(all.substr(0, mark));
  if (digits.size() > 1) digits.erase(1, 1);
  const bool small = all[mark + 1] == '-';
  int exponent = 0;
  // Starts behind the sign, since `from_chars` takes no plus.
  std::from_chars(all.data() + mark + 2, end, exponent);
  const auto size = static_cast<std::size_t>(exponent);

  // 1e-6 is still "0.000001" and 1e-7 is "1e-7"; 1e20 is written out and 1e21 is "1e+21".
  if (small ? exponent > 6 : exponent >= 21) {
    text += digits[0];
    if (digits.size() > 1) text.append(".").append(digits, 1);
    text.append(small ? "e-" : "e+").append(std::to_string(exponent));
  } else if (small) {
    // 0.00125 has digits "125" and exponent 3: two zeros, then the digits.
    text.append("0.").append(size - 1, '0').append(digits);
  } else if (digits.size() <= size + 1) {
    text.append(digits).append(size + 1 - digits.size(), '0');
  } else {
    // 123.456 has exponent 2: three digits stand before the point.
    text.append(digits, 0, size + 1).append(".").append(digits, size + 1);
  }
}

std::string FixedText(double number, int decimals) {
  if (!std::isfinite(number)) return NumberToText(number);
  decimals = std::clamp(decimals, 0, 20);
  // The number is an exact half when its product is one and nothing was lost in it. Then the next
  // number further from zero rounds the right way.
  const double power = std::pow(10, decimals);
  // 0.125 with 2 decimals: 12.5 exactly, so it is nudged and gives "0.13", where `to_chars` alone
  // would choose the even "0.12". 1.45 with 1 decimal: the product rounds to 14.5, but `fma` shows
  // the loss, since the stored number lies just below; it stays and gives "1.4".
  const double product = number * power;
  const bool half =
      std::abs(product - std::trunc(product)) == 0.5 && std::fma(number, power, -product) == 0;
  if (half) number = std::nextafter(number, number < 0 ? -kInfinity : kInfinity);
  char room[352];  // the largest real has 309 digits
  const char* end =
      std::to_chars(room, std::end(room), number, std::chars_format::fixed, decimals).ptr;
  std::string text(static_cast<const char*>(room), end);
  // -0.001 with 2 decimals would read "-0.00".
  if (text.find_first_of("123456789") == std::string::npos && text[0] == '-') text.erase(0, 1);
  return text;
}

}  // namespace base
