// modules.h
// All modules by name, and how their items are found. A key is looked for in the module itself,
// then as the short name of a child module ("shop_child_list" is "list" in "shop"), then in each
// child with all that it holds.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "ui/module_record.h"

namespace ui {

class Modules {
 public:
  // Null when there is none.
  ModuleRecord* Find(Text name) const;
  // A new one when there is none.
  ModuleRecord& Make(Text name);
  void Remove(Text name);
  // In the order in which they were made.
  std::vector<Ref<ModuleRecord>> all() const;

  struct Place {
    ModuleRecord* module = nullptr;
    ModuleItem* item = nullptr;
    explicit operator bool() const { return item; }
    ModuleItem* operator->() const { return item; }
  };
  Place FindItem(Text module, Text key) const;
  // Without the items of child modules; null when there is none.
  ModuleItem* FindOwn(const ModuleRecord& module, Text key) const;
  // The module that holds this one, at whatever depth; itself when none does.
  ModuleRecord& Outermost(ModuleRecord& module) const;
  // The item of its parent that a child module is; none for others.
  Place ItemOf(const ModuleRecord& child) const;

  static std::string ChildName(Text module, Text key);

 private:
  std::map<std::string, Ref<ModuleRecord>, std::less<>> records_;
  int made_ = 0;
};

}  // namespace ui
