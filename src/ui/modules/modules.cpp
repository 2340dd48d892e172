#include "ui/modules/modules.h"

#include <algorithm>

namespace ui {
namespace {

constexpr std::string_view kChild = "_child_";

}  // namespace

ModuleRecord* Modules::Find(Text name) const {
  const auto found = records_.find(name);
  return found == records_.end() ? nullptr : found->second.get();
}

ModuleRecord& Modules::Make(Text name) {
  Ref<ModuleRecord>& record = records_[std::string(name)];
  if (!record) {
    record = base::MakeRef<ModuleRecord>();
    record->moduleName = name;
    record->number = made_++;
  }
  return *record;
}

void Modules::Remove(Text name) {
  const auto found = records_.find(name);
  if (found != records_.end()) records_.erase(found);
}

std::vector<Ref<ModuleRecord>> Modules::all() const {
  std::vector<Ref<ModuleRecord>> all;
  for (const auto& [name, record] : records_) all.push_back(record);
  std::ranges::sort(all, {}, [](const auto& record) { return record->number; });
  return all;
}

Modules::Place Modules::FindItem(Text module, Text key) const {
  ModuleRecord* record = Find(module);
  if (!record || key.empty()) return {};
  if (ModuleItem* item = FindOwn(*record, key)) return {record, item};
  for (const std::string& child : record->child) {
    if (const Place place = FindItem(child, key)) return place;
  }
  return {};
}

ModuleItem* Modules::FindOwn(const ModuleRecord& module, Text key) const {
  if (ModuleItem* item = module.Find(key)) return item;
  for (const std::string& child : module.child) {
    const std::size_t start = module.moduleName.size() + kChild.size();
    if (child.size() > start && std::string_view(child).substr(start) == key) {
      return module.Find(child);
    }
  }
  return nullptr;
}

ModuleRecord& Modules::Outermost(ModuleRecord& module) const {
  ModuleRecord* parent = module.isChild() ? Find(module.parentKey) : nullptr;
  return parent ? Outermost(*parent) : module;
}

Modules::Place Modules::ItemOf(const ModuleRecord& child) const {
  ModuleRecord* parent = child.isChild() ? Find(child.parentKey) : nullptr;
  return {parent, parent ? parent->Find(child.moduleName) : nullptr};
}

std::string Modules::ChildName(Text module, Text key) {
  return std::string(module) + std::string(kChild) + std::string(key);
}

}  // namespace ui
