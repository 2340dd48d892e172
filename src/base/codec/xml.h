// xml.h
// Small XML files: sprite sheets, bitmap fonts, particle and socket descriptions.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "base/value/value.h"

namespace base {

struct XmlNode {
  std::string name;
  std::vector<std::pair<std::string, std::string>> attributes;  // in document order
  std::vector<XmlNode> children;
  std::string text;  // pieces of only white space are dropped, inner white space is kept

  // A text, or none: so `toInt()` of a missing attribute is 0.
  Value attribute(std::string_view name) const;
  const XmlNode* child(std::string_view name) const;  // the first, or null
  std::vector<const XmlNode*> childrenNamed(std::string_view name) const;
};

// The root element, whatever its name; nothing when the text is not well formed.
std::optional<XmlNode> ParseXml(std::string_view text);

}  // namespace base
