#include "script/read/gen_tree.h"

#include <algorithm>
#include <atomic>

namespace script {

const std::string& NameOf(const GNode& declaration) {
  return declaration.gtype == GNodeType::AssignStm ? declaration[0].word : declaration.word;
}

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
  const auto same = [&](const GNode& field) { return NameOf(field) == NameOf(declaration); };
  const auto earlier = std::find_if(fields_.begin(), fields_.end(), same);
  if (earlier != fields_.end()) {
    *earlier = std::move(declaration);
  } else {
    fields_.push_back(std::move(declaration));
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
  return text + "}\n}\n";
}

}  // namespace script
