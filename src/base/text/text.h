// text.h
// Texts are UTF-8. Lengths, positions and limits of names, chat and input count UTF-16 units, as
// the server does; `Utf16` converts once and answers them.
#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace base {

class Utf16 {
 public:
  explicit Utf16(std::string_view text);

  std::size_t size() const { return units_.size(); }
  char16_t operator[](std::size_t index) const { return units_[index]; }
  // A cut through a pair of units drops the half.
  std::string sub(std::size_t from, std::size_t count = std::u16string::npos) const;
  // npos when missing.
  std::size_t find(std::string_view what, std::size_t from = 0) const;
  const std::u16string& units() const { return units_; }

 private:
  std::u16string units_;
};

std::size_t Utf16Length(std::string_view text);
std::string ToUtf8(std::u16string_view units);
void AppendUtf8(std::string& text, char32_t character);
// Reads the character at `at` and moves on; U+FFFD for each broken byte.
char32_t NextCharacter(std::string_view text, std::size_t& at);
bool IsUtf8(std::string_view text);
// The same text with every broken byte replaced by U+FFFD.
std::string CleanUtf8(std::string_view text);

std::vector<std::string_view> Split(std::string_view text, std::string_view separator);
std::string Join(const std::vector<std::string>& parts, std::string_view separator);
std::string_view Trim(std::string_view text);
// What a digit counts, up to "z" = 35; 99 for any other character.
int DigitOf(char c);
std::string ToLower(std::string_view text);  // ASCII letters only

// For placeholders such as "@name@": only the first occurrence, `with` taken literally.
std::string ReplaceFirst(std::string_view text, std::string_view what, std::string_view with);
std::string ReplaceAll(std::string_view text, std::string_view what, std::string_view with);
// Replaces again until nothing is left to replace; stops after 10,000 rounds.
std::string ReplaceUntilGone(std::string_view text, std::string_view what, std::string_view with);

// For forms and query values: letters, digits and "-._~" stay, all else is %XX.
std::string EscapeForm(std::string_view text);
// For whole addresses: also ";,/?:@&=+$!*'()#" stay.
std::string EscapeUri(std::string_view text);
// "%41" -> "A"; with `plusIsBlank` as in forms. For servers only.
std::string PercentDecode(std::string_view text, bool plusIsBlank = false);

}  // namespace base
