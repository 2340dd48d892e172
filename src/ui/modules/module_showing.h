// module_showing.h
// Modules that stand come into sight and go out of it, at once or by a tween:
//
//   {time, config, transition, callback, callbackArgs, onUpdate, sound}
#pragma once

#include "ui/module_record.h"

namespace ui {

class ModuleShowing {
 public:
  explicit ModuleShowing(SLUIMaker& maker) : maker_(maker) {}

  void ShowSLModuleUI(Text module, const Value& tween);
  void HideSLModuleUI(Text module, const Value& tween);
  // From now on `tied` is shown and hidden with `owner`. A tie that would close a ring is refused.
  void TieModule(Text tied, Text owner);
  void RemoveTieModule(Text tied, Text owner);
  // Its touches, with those of its scroll areas.
  void SetTouches(ModuleRecord& module, bool on);

 private:
  using Record = Ref<ModuleRecord>;
  void Start(const Record& module, const Value& tween, bool show);
  // Where a tween has led; false when the module has been told otherwise meanwhile.
  bool Shown(ModuleRecord& module);
  bool Hidden(ModuleRecord& module);
  void TakeAway(ModuleRecord& module);
  bool Leads(Text from, Text to) const;
  void ShowTied(const ModuleRecord& module, bool show);

  SLUIMaker& maker_;
};

}  // namespace ui
