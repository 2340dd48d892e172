// sl_child_pow_manager.h
// What of a module is drawn above what: "showPow" pins an item to a place among its neighbours, by
// number or beside another item ("@back@+1"). Rules run in the order in which they were set.
#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "ui/module_record.h"

namespace ui {

class SLChildPowManager {
 public:
  // What an item's "showPow" says: a number or a text; 0 and none say nothing.
  void SetPow(const ModuleRecord& module, const ModuleItem& item, const base::Value& showPow);
  // In place of the item's old rule.
  void AddModuleChild(std::string_view module, std::string_view key, std::string_view rule);
  void RemoveModuleChild(std::string_view module, std::string_view key);
  void RemoveModuleChildren(std::string_view module);
  // "": none.
  std::string GetModuleChildPow(std::string_view module, std::string_view key) const;

  void ResortModuleChildren(const ModuleRecord& module) const;

 private:
  struct Rule {
    std::string key, pow;
  };
  std::map<std::string, std::vector<Rule>, std::less<>> rules_;
};

}  // namespace ui
