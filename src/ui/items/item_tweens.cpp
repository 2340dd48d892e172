#include "ui/items/item_tweens.h"

#include "ui/modules/modules.h"
#include "ui/motion/sl_tween_manager.h"
#include "ui/sl_ui_maker.h"

namespace ui {

std::string ItemTweens::ShowItemTween(Text module, Text key, const Value& tween) {
  const Modules::Place place = maker_.modules.FindItem(module, key);
  return place ? Start(*place.module, *place.item, tween, true) : "";
}

std::string ItemTweens::HideItemTween(Text module, Text key, const Value& tween) {
  const Modules::Place place = maker_.modules.FindItem(module, key);
  return place ? Start(*place.module, *place.item, tween, false) : "";
}

std::string ItemTweens::Start(ModuleRecord& record, ModuleItem& given, const Value& description,
                              bool show) {
  const Ref<ModuleRecord> module(&record);
  const Ref<ModuleItem> item(&given);
  const Value tween = WithFunctions(description, module->sender);
  const auto setVisible = [this, module = module->moduleName, key = item->key](bool visible) {
    maker_.ResetItemShow(module, Value::Record({{"key", key}, {"visible", visible}}));
  };
  if (show) setVisible(true);
  const auto done = [=, this, module = module->moduleName, item = item.get()] {
    item->passage.End(*item->outer());
    if (!show) setVisible(false);
    CallBack(tween);
    if (tween["refresh"].isList()) maker_.RefreshSLUI(module, tween["refresh"]);
  };
  item->passage.Start(maker_, item->outer(), tween, !show, {item.get(), done});
  return item->passage.key();
}

std::string ItemTweens::MoveModuleItemTween(Text module, Text key, const Value& tween) {
  const Modules::Place place = maker_.modules.FindItem(module, key);
  return place ? MoveTargetItemTween(place->outer(), tween) : "";
}

std::string ItemTweens::MoveTargetItemTween(const Ref<Node>& target, const Value& tween) {
  if (!target || !tween.isRecord()) return "";
  return maker_.tweens.AddTweenItem(target, tween, {&maker_, [tween] { CallBack(tween); }});
}

std::string ItemTweens::MaskMoveItem(const Ref<Node>& target, const Value& tween) {
  Value masked = WithFunctions(tween, {});
  masked.Set("transition", "transitions_move_mask");
  return MoveTargetItemTween(target, masked);
}

}  // namespace ui
