#include "ui/items/guest_items.h"

#include "base/events/guarded.h"
#include "ui/items/item_changes.h"
#include "ui/items/item_pictures.h"
#include "ui/modules/module_release.h"
#include "ui/modules/scroll_areas.h"
#include "ui/modules/sl_child_pow_manager.h"
#include "ui/place/layout.h"
#include "ui/sl_ui_maker.h"

namespace ui {

Ref<ModuleItem> GuestItems::AddItemToModule(Text name, const Ref<Node>& node,
                                            const Value& description, Text child) {
  const Ref<ModuleRecord> module(maker_.modules.Find(name));
  if (!module || !node) return {};
  const std::string targetName =
      child.empty() ? std::string(name) : Modules::ChildName(name, child);
  const Ref<ModuleRecord> target(maker_.modules.Find(targetName));
  if (!target || !target->parent) return {};
  if (target != module && target->parentKey != name) return {};

  const std::string key = description["key"].textOr("");
  const auto place = [&](Text axis) {
    return maker_.layout.GetTruePosition(name, description[axis], node.get(),
                                         axis == "x" ? Layout::Axis::X : Layout::Axis::Y,
                                         description["noResetBase"].toBool());
  };
  if (key.empty()) {  // no item: it goes with the module's own
    node->SetPosition(place("x"), place("y"));
    target->content()->Add(node);
    return {};
  }
  if (const ModuleItem* former = target->Find(key); former && former->node != node) {
    maker_.RemoveItemFromModule(targetName, key);
  }
  const Ref<ModuleItem> item(&target->Add(key, node));
  item->notRelease = true;
  if (node->name.empty()) node->name = key;
  node->SetPosition(place("x"), place("y"));
  target->content()->Add(node);
  base::Guarded("item " + key + " of " + targetName, [&] { Settle(*target, *item, description); });
  return item;
}

void GuestItems::Settle(ModuleRecord& module, ModuleItem& item, const Value& description) {
  const bool scrolls = description["scroll"].toBool();
  if (scrolls) maker_.scrolls.AddScroll(module, item, description);
  if (description["event"].toBool()) {
    item.area = base::MakeRef<ClickArea>();
    item.area->key = item.key;
    const Value& types = description["eventType"];
    if (types.isList()) item.area->eventType = TouchTypes::Of(types);
    module.needEvent = true;
  }
  maker_.changes.Adopt(module, item, description, scrolls);
  if (item.area) {
    maker_.changes.Measure(module, item, description);
    module.AddArea(item.area);
  }
  maker_.changes.ChildChanged(module);
  const Modules::Place around = maker_.modules.ItemOf(module);
  if (around && around->scrollItem) maker_.scrolls.FitContent(*around.item);
}

void GuestItems::RemoveItemFromModule(Text name, Text key) {
  const Modules::Place place = maker_.modules.FindItem(name, key);
  if (!place) return;
  const Ref<ModuleRecord> module(place.module);
  const Ref<ModuleItem> item(place.item);
  maker_.order.RemoveModuleChild(module->moduleName, item->key);
  item->passage.PutBack(maker_, *item->outer());  // it may live on elsewhere
  maker_.itemPictures.Back(*item);
  module->Remove(*item);
  if (item->scroll) {  // goes with its scroll area
    maker_.release.ReleaseOneItem(item->scrollItem);
    maker_.release.ReleaseOneItem(item->scroll);
  } else {
    item->node->RemoveFromParent();
  }
  maker_.changes.ChildChanged(*module);
}

}  // namespace ui
