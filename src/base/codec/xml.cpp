#include "base/codec/xml.h"

#include <pugixml.hpp>

#include "base/text/text.h"

namespace base {
namespace {

constexpr std::size_t kLongest = 16 << 20;
constexpr int kDeepest = 256;

std::string Text(const char* text) { return IsUtf8(text) ? text : CleanUtf8(text); }

// False when the element lies too deep.
bool Read(const pugi::xml_node& from, XmlNode& to, int depth) {
  if (depth > kDeepest) return false;
  to.name = Text(from.name());
  for (const pugi::xml_attribute& attribute : from.attributes()) {
    to.attributes.emplace_back(Text(attribute.name()), Text(attribute.value()));
  }
  for (const pugi::xml_node& child : from.children()) {
    if (child.type() != pugi::node_element) {
      to.text += Text(child.value());
    } else if (!Read(child, to.children.emplace_back(), depth + 1)) {
      return false;
    }
  }
  return true;
}

}  // namespace

Value XmlNode::attribute(std::string_view wanted) const {
  for (const auto& [key, value] : attributes) {
    if (key == wanted) return value;
  }
  return {};
}

const XmlNode* XmlNode::child(std::string_view wanted) const {
  for (const XmlNode& node : children) {
    if (node.name == wanted) return &node;
  }
  return nullptr;
}

std::vector<const XmlNode*> XmlNode::childrenNamed(std::string_view wanted) const {
  std::vector<const XmlNode*> found;
  for (const XmlNode& node : children) {
    if (node.name == wanted) found.push_back(&node);
  }
  return found;
}

std::optional<XmlNode> ParseXml(std::string_view text) {
  if (text.size() > kLongest) return {};
  pugi::xml_document document;
  if (!document.load_buffer(text.data(), text.size())) return {};
  const pugi::xml_node root = document.document_element();
  XmlNode read;
  if (!root || root.next_sibling() || !Read(root, read, 1)) return {};
  return read;
}

}  // namespace base
