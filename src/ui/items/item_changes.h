// item_changes.h
// Changes items that stand: whatever a description may say of an item, a change may say later. What
// hangs on the item is kept in step: its click area, its scroll area, its picture by address.
#pragma once

#include "base/value/value.h"
#include "ui/modules/modules.h"

namespace ui {

class ItemChanges {
 public:
  explicit ItemChanges(SLUIMaker& maker) : maker_(maker) {}

  // One change of {key, …}. `toScroll`: the place of a scrolled item is that of its scroll area.
  void ResetItemShow(Text module, const Value& change, bool toScroll = true);
  // The same for an item that is being built, and for one that a screen has put there.
  void Complete(ModuleRecord& module, ModuleItem& item, const Value& description);
  void Adopt(ModuleRecord& module, ModuleItem& item, const Value& description, bool toScroll);
  // A list of changes; "#" and a name speaks of the module itself.
  void RefreshSLUI(Text module, const Value& changes);

  // Where the item takes touches, from what `description` says and from how it stands now.
  void Measure(ModuleRecord& module, ModuleItem& item, const Value& description);
  // The item has another size by itself.
  void Resized(ModuleRecord& module, ModuleItem& item);
  // A child module has another size: its click area is measured when it is needed next.
  void ChildChanged(const ModuleRecord& child);
  void MeasureChild(const ModuleRecord& module, ClickArea& area);

 private:
  SLUIMaker& maker_;
};

}  // namespace ui
