#include "script/read/gnode.h"

namespace script {
namespace {

constexpr const char* kNames[] = {
    "statements", "var",       "assign",    "function", "parameters", "if",
    "condition",  "for",       "for in",    "for each", "while",      "switch",
    "case",       "default",   "try",       "catch",    "return",     "continue",
    "break",      "import",    "logic",     "compare",  "calculate",  "not",
    "minus",      "increment", "increment", "constant", "name",       "word",
    "index",      "call",      "new",       "list",     "record",     "expressions",
};
static_assert(std::size(kNames) == static_cast<int>(GNodeType::EXPS) + 1);

}  // namespace

std::string GNode::toString(int depth) const {
  std::string text(2 * depth, ' ');
  for (const std::string* part : {&vis, &vartype}) {
    if (!part->empty()) text += *part + " ";
  }
  text += kNames[static_cast<int>(gtype)];
  if (gtype == GNodeType::ConstID) {
    text += " " + value.toText();
  } else if (!word.empty()) {
    text += " " + word;
  }
  text += "\n";
  for (const GNode& child : childs) text += child.toString(depth + 1);
  return text;
}

}  // namespace script
