// names.h
// What players may call themselves and their guilds: Chinese characters, letters and digits.
#pragma once

#include <algorithm>
#include <string_view>

#include "base/text/text.h"

namespace localserver {

// Lengths in UTF-16 units, as the client counts them.
inline bool IsName(std::string_view text, std::size_t least, std::size_t most) {
  const auto may = [](char16_t sign) {
    return (sign >= u'0' && sign <= u'9') || (sign >= u'a' && sign <= u'z') ||
           (sign >= u'A' && sign <= u'Z') || (sign >= u'一' && sign <= u'龥');
  };
  const std::u16string signs = base::Utf16(text).units();
  return signs.size() >= least && signs.size() <= most && std::ranges::all_of(signs, may);
}

}  // namespace localserver
