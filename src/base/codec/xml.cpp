/*
 * Turns XML text into a tree of nodes that own their strings, and finds attributes and children in
 * it by scanning. Length and a rough count of parts are checked before pugixml parses; then one
 * recursive pass copies the parsed document, which is gone once the result is returned. A refusal
 * at any step gives nothing, never half a tree.
 */
#include "base/codec/xml.h"

#include <algorithm>
#include <pugixml.hpp>

#include "base/text/text.h"

namespace base {
namespace {

constexpr std::size_t kLongest = 16 << 20;
constexpr int kDeepest = 256;
constexpr std::ptrdiff_t kMostParts = 500'000;  // elements and attributes

// No more of them than there are signs which they cannot do without.
bool HasFewParts(std::string_view text) {
  // Closing tags and signs inside text count too: one element with one attribute and a closing tag
  // makes 3, though it has 2 parts.
  return std::count_if(text.begin(), text.end(), [](char c) { return c == '<' || c == '='; }) <=
         kMostParts;
}

// False when the element lies too deep.
bool Read(const pugi::xml_node& from, XmlNode& to, int depth) {
  if (depth > kDeepest) return false;
  to.name = CleanUtf8(from.name());
  for (const pugi::xml_attribute& attribute : from.attributes()) {
    to.attributes.emplace_back(CleanUtf8(attribute.name()), CleanUtf8(attribute.value()));
  }
  for (const pugi::xml_node& child : from.children()) {
    if (child.type() != pugi::node_element) {
      // Text pieces around child elements are joined without a gap: "x", a child, then "y" gives
      // "xy".
      to.text += CleanUtf8(child.value());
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
  if (text.size() > kLongest || !HasFewParts(text)) return {};
  pugi::xml_document document;
  // parse_fragment keeps loose text beside the root as nodes of its own, so that the test below
  // can refuse it; the default parse would pass over it.
  constexpr unsigned kWithTextAround = pugi::parse_default | pugi::parse_fragment;
  if (!document.load_buffer(text.data(), text.size(), kWithTextAround)) return {};
  const pugi::xml_node root = document.first_child();
  XmlNode read;
  if (root.type() != pugi::node_element || root.next_sibling() || !Read(root, read, 1)) return {};
  return read;
}

}  // namespace base
