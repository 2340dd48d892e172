#include "script/read/gen_tree.h"

#include <algorithm>
#include <atomic>

#include "base/text/text.h"

namespace script {

namespace {

// The name that a declaration declares.
const std::string& NameOf(const GNode& declaration) {
  return declaration.gtype == GNodeType::AssignStm ? declaration[0].word : declaration.word;
}

}  // namespace

GenTree::GenTree()
    : id([] {
        static std::atomic<std::uint64_t> next = 1;
        return next++;
      }()) {}

void GenTree::AddMethod(GNode function) {
  Method& method = motheds_[function.word];
  if (method.code) replaced_.push_back(std::move(method.code));
  method.tree = std::move(function);
}

void GenTree::AddField(GNode declaration) {
  fields_.code = nullptr;
  fieldNames_.Set(NameOf(declaration), nullptr);
  std::vector<GNode>& all = fields_.tree.childs;
  const auto same = [&](const GNode& field) { return NameOf(field) == NameOf(declaration); };
  const auto earlier = std::find_if(all.begin(), all.end(), same);
  if (earlier != all.end()) {
    *earlier = std::move(declaration);
  } else {
    all.push_back(std::move(declaration));
  }
}

Method* GenTree::method(std::string_view name) {
  const auto found = motheds_.find(name);
  return found == motheds_.end() ? nullptr : &found->second;
}

std::string GenTree::toString() const {
  std::string text = "package " + Package + "{\n";
  for (const std::string& import : imports) text += "import " + import + "\n";
  text += "class " + name + "{\n";
  for (const auto& [name, method] : motheds_) text += method.tree.toString(1);
  return base::ReplaceAll(text + "}\n}\n", "protected ", "");
}

}  // namespace script
