// item_contents.h
// Items that ask the screen for what they show. "getFun" names a method of the sender, or is a
// function:
//
//   getFun(answer, request[, getFunParam]);    now or later: answer(request, content[, change])
//
// The content is a bitmap or the name of a picture for an item that shows one, a text for a text.
#pragma once

#include <string>

#include "ui/module_record.h"

namespace ui {

class ItemContents {
 public:
  explicit ItemContents(SLUIMaker& maker) : maker_(maker) {}

  // `change` is the item change that asks. Throws when there is nobody to ask.
  void Ask(ModuleRecord& module, ModuleItem& item, const Value& change);

 private:
  void Fill(ModuleRecord& module, ModuleItem& item, const Value& content, Value change);

  SLUIMaker& maker_;
  int asked_ = 0;
};

}  // namespace ui
