// sl_child_pow_manager.h
// What of a module is drawn above what: "showPow" pins an item to a place among its neighbours, by
// number or beside another item ("@back@+1"). Rules run in the order in which they were set.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "ui/module_record.h"

namespace ui {

class SLChildPowManager {
 public:
  // What an item's "showPow" says: a number or a text; 0 and none say nothing.
  void SetPow(const ModuleRecord& module, const ModuleItem& item, const Value& showPow);
  // In place of the item's old rule.
  void AddModuleChild(Text module, Text key, Text rule);
  void RemoveModuleChild(Text module, Text key);
  void RemoveModuleChildren(Text module);
  // "": none.
  std::string GetModuleChildPow(Text module, Text key) const;

  void ResortModuleChildren(const ModuleRecord& module) const;

 private:
  struct Rule {
    std::string key, pow;
  };
  std::map<std::string, std::vector<Rule>, std::less<>> rules_;
};

}  // namespace ui
