#include "ui/modules/sl_child_pow_manager.h"

#include <algorithm>

#include "base/numbers/expression.h"

namespace ui {

void SLChildPowManager::SetPow(const ModuleRecord& module, const ModuleItem& item,
                               const Value& showPow) {
  if (!showPow.toBool()) return;
  AddModuleChild(module.moduleName, item.key, showPow.toText());
  if (module.uiInitOver) ResortModuleChildren(module);
}

void SLChildPowManager::AddModuleChild(Text module, Text key, Text rule) {
  RemoveModuleChild(module, key);
  rules_[std::string(module)].push_back({std::string(key), std::string(rule)});
}

void SLChildPowManager::RemoveModuleChild(Text module, Text key) {
  const auto rules = rules_.find(module);
  if (rules == rules_.end()) return;
  std::erase_if(rules->second, [&](const Rule& rule) { return rule.key == key; });
}

void SLChildPowManager::RemoveModuleChildren(Text module) {
  const auto rules = rules_.find(module);
  if (rules != rules_.end()) rules_.erase(rules);
}

std::string SLChildPowManager::GetModuleChildPow(Text module, Text key) const {
  const auto rules = rules_.find(module);
  if (rules == rules_.end()) return "";
  const auto rule = std::ranges::find(rules->second, key, &Rule::key);
  return rule == rules->second.end() ? "" : rule->pow;
}

void SLChildPowManager::ResortModuleChildren(const ModuleRecord& module) const {
  const auto rules = rules_.find(module.moduleName);
  if (rules == rules_.end()) return;
  const auto nodeOf = [&](Text key) {
    const ModuleItem* item = module.Find(key);
    const Ref<Node> node = item ? item->outer() : nullptr;
    return node && node->parent() ? node : nullptr;
  };
  for (const auto& [key, pow] : rules->second) {
    const Ref<Node> node = nodeOf(key);
    if (!node) continue;
    std::string text = pow;
    const std::size_t from = text.find('@'), to = text.find('@', from + 1);
    if (from != text.npos && to != text.npos) {
      const Ref<Node> other = nodeOf(std::string_view(text).substr(from + 1, to - from - 1));
      if (!other) continue;
      text.replace(from, to - from + 1, std::to_string(other->parent()->indexOf(other.get())));
    }
    const Value index = base::Evaluate(text).value_or(0);  // no number counts as 0
    node->parent()->SetIndex(node, std::max(index.toInt(), 0));
  }
}

}  // namespace ui
