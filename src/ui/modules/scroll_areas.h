// scroll_areas.h
// The scroll areas in which items of modules stand, and when they follow a finger.
#pragma once

#include "ui/module_record.h"

namespace ui {

class ScrollAreas {
 public:
  explicit ScrollAreas(SLUIMaker& maker) : maker_(maker) {}

  // Puts an item into a scroll area, as its "scrollCfg" says.
  void AddScroll(ModuleRecord& module, ModuleItem& item, const Value& description);
  // The item has another size; it goes back to its start.
  void FitContent(ModuleItem& item);

  // Those of a module and its children: on while touches reach it.
  void ResetModuleScrollState(ModuleRecord& module, bool on);
  void SetAwake(ModuleItem& item, bool awake);
  // It stands elsewhere now.
  void MeasureAgain(ModuleItem& item);

 private:
  SLUIMaker& maker_;
};

}  // namespace ui
