// module_showing.h
// Modules that stand come into sight and go out of it, at once or by a tween:
//
//   {time, config, transition, callback, callbackArgs, onUpdate, sound}
#pragma once

#include <string_view>

#include "ui/module_record.h"

namespace ui {

class ModuleShowing {
 public:
  explicit ModuleShowing(SLUIMaker& maker) : maker_(maker) {}

  void ShowSLModuleUI(std::string_view module, const base::Value& tween);
  void HideSLModuleUI(std::string_view module, const base::Value& tween);
  // From now on `tied` is shown and hidden with `owner`. A tie that would close a ring is refused.
  void TieModule(std::string_view tied, std::string_view owner);
  void RemoveTieModule(std::string_view tied, std::string_view owner);
  // Its touches, with those of its scroll areas.
  void SetTouches(ModuleRecord& module, bool on);

 private:
  using Record = base::Ref<ModuleRecord>;
  void Start(const Record& module, const base::Value& tween, bool show);
  // Where a tween has led; false when the module has been told otherwise meanwhile.
  bool Shown(ModuleRecord& module);
  bool Hidden(ModuleRecord& module);
  void TakeAway(ModuleRecord& module);
  bool Leads(std::string_view from, std::string_view to) const;
  void ShowTied(const ModuleRecord& module, bool show);

  SLUIMaker& maker_;
};

}  // namespace ui
