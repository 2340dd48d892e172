#include "common/rules/account_rules.h"

#include <algorithm>
#include <utility>

namespace common {
namespace {

bool isLetter(char c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z'); }
bool isSign(char c) { return isLetter(c) || (c >= '0' && c <= '9'); }

// Letters and digits with single separators, each of which has something behind it.
bool isName(std::string_view text, std::string_view separators) {
  bool isSeparator = false;
  for (const char c : text) {
    const bool wasSeparator = std::exchange(isSeparator, separators.find(c) != separators.npos);
    if (isSeparator ? wasSeparator : !isSign(c)) return false;
  }
  return !text.empty() && !isSeparator;
}

}  // namespace

bool isAccount(std::string_view text) {
  constexpr std::size_t kLongest = 254;
  const std::size_t at = text.find('@');
  if (at == text.npos || text.size() > kLongest || !isName(text.substr(0, at), "-_.")) return false;
  const std::string_view domain = text.substr(at + 1);
  std::size_t dot = domain.find('.');
  if (dot == domain.npos || !isName(domain.substr(0, dot), "-_")) return false;
  while (dot != domain.npos) {  // the endings: two letters or more each
    const std::size_t next = domain.find('.', dot + 1);
    const std::string_view ending = domain.substr(dot + 1, next - dot - 1);
    if (ending.size() < 2 || !std::all_of(ending.begin(), ending.end(), isLetter)) return false;
    dot = next;
  }
  return true;
}

bool isPassword(std::string_view text) {
  return text.size() >= 4 && text.size() <= 20 && std::all_of(text.begin(), text.end(), isSign);
}

}  // namespace common
