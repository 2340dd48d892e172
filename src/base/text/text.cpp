#include "base/text/text.h"

#include <array>
#include <cstdint>
#include <cstring>

namespace base {
namespace {

constexpr char32_t kBroken = 0xFFFD;

bool IsHighHalf(char16_t unit) { return unit >= 0xD800 && unit < 0xDC00; }
bool IsLowHalf(char16_t unit) { return unit >= 0xDC00 && unit < 0xE000; }

void AppendUnits(std::u16string& units, char32_t character) {
  if (character < 0x10000) {
    units += static_cast<char16_t>(character);
    return;
  }
  units += static_cast<char16_t>(0xD800 + ((character - 0x10000) >> 10));
  units += static_cast<char16_t>(0xDC00 + (character & 0x3FF));
}

std::string Escape(std::string_view text, std::string_view staying) {
  constexpr std::string_view digits = "0123456789ABCDEF";
  std::string escaped;
  escaped.reserve(text.size());
  for (const char c : text) {
    const auto byte = static_cast<unsigned char>(c);
    const char small = static_cast<char>(c | 0x20);
    const bool stays = (small >= 'a' && small <= 'z') || (c >= '0' && c <= '9') ||
                       staying.find(c) != std::string_view::npos;
    if (stays) {
      escaped += c;
    } else {
      escaped += {'%', digits[byte >> 4], digits[byte & 15]};
    }
  }
  return escaped;
}

}  // namespace

char32_t NextCharacter(std::string_view text, std::size_t& at) {
  const auto byte = [&](std::size_t i) {
    return i < text.size() ? static_cast<unsigned char>(text[i]) : 0u;
  };
  const unsigned first = byte(at);
  if (first < 0x80) {
    ++at;
    return first;
  }
  const std::size_t length = first >= 0xF0 ? 4 : first >= 0xE0 ? 3 : 2;
  constexpr std::array<char32_t, 5> least = {0, 0, 0x80, 0x800, 0x10000};
  char32_t character = first & (0x7F >> length);
  bool whole = first >= 0xC2 && first < 0xF5;
  for (std::size_t i = 1; whole && i < length; ++i) {
    whole = (byte(at + i) & 0xC0) == 0x80;
    character = character << 6 | (byte(at + i) & 0x3F);
  }
  const bool half = character >= 0xD800 && character < 0xE000;
  if (!whole || half || character < least[length] || character > 0x10FFFF) {
    ++at;
    return kBroken;
  }
  at += length;
  return character;
}

void AppendUtf8(std::string& text, char32_t character) {
  const auto tail = [&](int shift) {
    text += static_cast<char>(0x80 | (character >> shift & 0x3F));
  };
  if (character > 0x10FFFF || (character >= 0xD800 && character < 0xE000)) character = kBroken;
  if (character < 0x80) {
    text += static_cast<char>(character);
  } else if (character < 0x800) {
    text += static_cast<char>(0xC0 | character >> 6);
    tail(0);
  } else if (character < 0x10000) {
    text += static_cast<char>(0xE0 | character >> 12);
    tail(6), tail(0);
  } else {
    text += static_cast<char>(0xF0 | character >> 18);
    tail(12), tail(6), tail(0);
  }
}

Utf16::Utf16(std::string_view text) {
  units_.reserve(text.size());
  for (std::size_t at = 0; at < text.size();) AppendUnits(units_, NextCharacter(text, at));
}

std::string Utf16::sub(std::size_t from, std::size_t count) const {
  if (from >= units_.size()) return {};
  std::u16string_view part = std::u16string_view(units_).substr(from, count);
  if (!part.empty() && IsLowHalf(part.front())) part.remove_prefix(1);
  if (!part.empty() && IsHighHalf(part.back())) part.remove_suffix(1);
  return ToUtf8(part);
}

std::size_t Utf16::find(std::string_view what, std::size_t from) const {
  return units_.find(Utf16(what).units_, from);
}

std::size_t Utf16Length(std::string_view text) {
  std::size_t length = 0;
  for (std::size_t at = 0; at < text.size();) length += NextCharacter(text, at) < 0x10000 ? 1 : 2;
  return length;
}

std::string ToUtf8(std::u16string_view units) {
  std::string text;
  text.reserve(units.size());
  for (std::size_t i = 0; i < units.size(); ++i) {
    char32_t character = units[i];
    if (IsHighHalf(units[i]) && i + 1 < units.size() && IsLowHalf(units[i + 1])) {
      character = 0x10000 + ((character & 0x3FF) << 10) + (units[++i] & 0x3FF);
    }
    AppendUtf8(text, character);
  }
  return text;
}

bool IsUtf8(std::string_view text) {
  std::size_t at = 0;
  while (at < text.size()) {
    std::uint64_t eight = 0;  // most text is ASCII
    if (at + 8 <= text.size()) std::memcpy(&eight, text.data() + at, 8);
    if (at + 8 <= text.size() && !(eight & 0x8080808080808080)) {
      at += 8;
      continue;
    }
    const std::size_t start = at;
    if (NextCharacter(text, at) == kBroken && at - start == 1) return false;
  }
  return true;
}

std::string CleanUtf8(std::string_view text) {
  if (IsUtf8(text)) return std::string(text);
  std::string clean;
  clean.reserve(text.size());
  for (std::size_t at = 0; at < text.size();) AppendUtf8(clean, NextCharacter(text, at));
  return clean;
}

std::vector<std::string_view> Split(std::string_view text, std::string_view separator) {
  std::vector<std::string_view> parts;
  if (separator.empty()) return {text};
  for (std::size_t start = 0;;) {
    const std::size_t end = text.find(separator, start);
    parts.push_back(text.substr(start, end - start));
    if (end == std::string_view::npos) return parts;
    start = end + separator.size();
  }
}

std::string Join(const std::vector<std::string>& parts, std::string_view separator) {
  std::string joined;
  for (const std::string& part : parts) {
    if (&part != &parts.front()) joined += separator;
    joined += part;
  }
  return joined;
}

std::string_view Trim(std::string_view text) {
  constexpr std::string_view blanks = " \t\n\v\f\r";
  const std::size_t first = text.find_first_not_of(blanks);
  if (first == std::string_view::npos) return {};
  return text.substr(first, text.find_last_not_of(blanks) - first + 1);
}

int DigitOf(char c) {
  if (c >= '0' && c <= '9') return c - '0';
  if (c >= 'a' && c <= 'z') return c - 'a' + 10;
  if (c >= 'A' && c <= 'Z') return c - 'A' + 10;
  return 99;
}

std::string ToLower(std::string_view text) {
  std::string lower(text);
  for (char& c : lower) {
    if (c >= 'A' && c <= 'Z') c = static_cast<char>(c | 0x20);
  }
  return lower;
}

std::string ReplaceFirst(std::string_view text, std::string_view what, std::string_view with) {
  std::string result(text);
  const std::size_t at = result.find(what);
  if (at != std::string::npos) result.replace(at, what.size(), with);
  return result;
}

std::string ReplaceAll(std::string_view text, std::string_view what, std::string_view with) {
  if (what.empty()) return std::string(text);
  std::string result;
  result.reserve(text.size());
  for (std::size_t start = 0;;) {
    const std::size_t end = text.find(what, start);
    result += text.substr(start, end - start);
    if (end == std::string_view::npos) return result;
    result += with;
    start = end + what.size();
  }
}

std::string ReplaceUntilGone(std::string_view text, std::string_view what, std::string_view with) {
  constexpr int kMostRounds = 10'000;
  std::string result(text);
  if (what.empty()) return result;
  for (int round = 0; round < kMostRounds; ++round) {
    const std::size_t at = result.find(what);
    if (at == std::string::npos) break;
    result.replace(at, what.size(), with);
  }
  return result;
}

std::string EscapeForm(std::string_view text) { return Escape(text, "-._~"); }
std::string EscapeUri(std::string_view text) { return Escape(text, "-._~;,/?:@&=+$!*'()#"); }

std::string PercentDecode(std::string_view text, bool plusIsBlank) {
  std::string decoded;
  decoded.reserve(text.size());
  for (std::size_t i = 0; i < text.size(); ++i) {
    const bool coded = text[i] == '%' && i + 2 < text.size();
    const int high = coded ? DigitOf(text[i + 1]) : 99;
    const int low = coded ? DigitOf(text[i + 2]) : 99;
    if (high < 16 && low < 16) {
      decoded += static_cast<char>(high << 4 | low);
      i += 2;
    } else {
      decoded += plusIsBlank && text[i] == '+' ? ' ' : text[i];
    }
  }
  return decoded;
}

}  // namespace base
