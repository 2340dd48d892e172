// guest_items.h
// What a screen made itself and puts into a module: list rows, cards, whole screens. With a "key"
// it is an item like any other, but it stays the screen's: the module's end only takes it out.
#pragma once

#include <string_view>

#include "ui/module_record.h"

namespace ui {

class GuestItems {
 public:
  explicit GuestItems(SLUIMaker& maker) : maker_(maker) {}

  // `child`: into that child module.
  void AddItemToModule(std::string_view module, const base::Ref<platform::draw2d::Node>& node,
                       const base::Value& description, std::string_view child);
  void RemoveItemFromModule(std::string_view module, std::string_view key);

 private:
  void Settle(ModuleRecord& module, ModuleItem& item, const base::Value& description);

  SLUIMaker& maker_;
};

}  // namespace ui
