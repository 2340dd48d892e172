// item_tweens.h
// Items come into sight and go out of it by tweens, and things of any kind are moved by them.
#pragma once

#include <string>

#include "ui/module_record.h"

namespace ui {

class ItemTweens {
 public:
  explicit ItemTweens(SLUIMaker& maker) : maker_(maker) {}

  // Each gives the key of the tween; "" without the item, or when it is over already.
  std::string ShowItemTween(Text module, Text key, const Value& tween);
  std::string HideItemTween(Text module, Text key, const Value& tween);
  std::string Start(ModuleRecord& module, ModuleItem& item, const Value& tween, bool show);

  // The callbacks of these are functions.
  std::string MoveModuleItemTween(Text module, Text key, const Value& tween);
  std::string MoveTargetItemTween(const Ref<Node>& target, const Value& tween);
  // Behind a window that stands still: "clipRect", or where the target stands now.
  std::string MaskMoveItem(const Ref<Node>& target, const Value& tween);

 private:
  SLUIMaker& maker_;
};

}  // namespace ui
