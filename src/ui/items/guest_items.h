// guest_items.h
// What a screen made itself and puts into a module: list rows, cards, whole screens. With a "key"
// it is an item like any other, but it stays the screen's: the module's end only takes it out.
#pragma once

#include "ui/module_record.h"

namespace ui {

class GuestItems {
 public:
  explicit GuestItems(SLUIMaker& maker) : maker_(maker) {}

  // `child`: into that child module. Gives its item; null without a "key".
  Ref<ModuleItem> AddItemToModule(Text module, const Ref<Node>& node, const Value& description,
                                  Text child);
  void RemoveItemFromModule(Text module, Text key);

 private:
  void Settle(ModuleRecord& module, ModuleItem& item, const Value& description);

  SLUIMaker& maker_;
};

}  // namespace ui
