/*
 * Takes modules down again. The release of one module runs from its scripts over its passage,
 * items and containers to its record, and goes into its child modules on the way. Below that,
 * nodes are released from the inside out: a plain container gives up its children first, while a
 * widget goes whole and ends in the pool.
 */
#include "ui/modules/module_release.h"

#include "base/events/guarded.h"
#include "script/as_script_manager.h"
#include "ui/descriptions/sl_ui_config_manager.h"
#include "ui/items/item_pictures.h"
#include "ui/modules/sl_child_pow_manager.h"
#include "ui/panels/sl_control_module.h"
#include "ui/panels/sl_timer_manager.h"
#include "ui/pictures/sl_bmd_manager.h"
#include "ui/pictures/sl_load_manager.h"
#include "ui/pictures/sl_texture_atlas.h"
#include "ui/pictures/sl_ui_maker_base_fun.h"
#include "ui/place/sl_window_manager.h"
#include "ui/sl_ui_maker.h"
#include "ui/touches/simulated_touches.h"
#include "ui/touches/touch_router.h"

namespace ui {

void ModuleRelease::ReleaseSLModuleUI(Text given, bool all) {
  const std::string name(given);  // may be a text of the record itself
  maker_.control.RemoveRunModule(name);
  // Holds the record beyond its removal; its container and callbacks are still needed for the next
  // one.
  const Ref<ModuleRecord> module(maker_.modules.Find(name));
  if (!module) return;
  // Still waiting for its description: there are no items, scripts or timers to undo.
  if (!module->initUI) return maker_.modules.Remove(name);

  const auto* entry = maker_.descriptions.GetModuleConfig(name);
  // Taken now, because the "after" scripts run when the module is gone.
  const Value scripts = entry ? Value(entry->data["releaseConfig"]) : Value();
  const auto runScripts = [&](const char* when) {
    base::Guarded("scripts " + std::string(when) + " the release of " + name,
                  [&] { maker_.scripts.DoAction(scripts[when]); });
  };
  runScripts("before");

  module->passage.PutBack(maker_, *module->parent);
  if (!std::exchange(module->isRunning, false))
    module->parent->SetVisible(true);  // as it was given
  maker_.timers.DeleteEvent(name);
  ReleaseItems(*module);
  ReleaseContainers(*module);
  // Not earlier: the items of screens are taken out by the module's name, which must still be
  // known then.
  maker_.modules.Remove(name);
  maker_.order.RemoveModuleChildren(name);
  maker_.touches.CheckParentEvtPow();

  if (!all) {
    ModuleRecord& next = maker_.modules.Make(name);
    // A window of its own has been disposed of, so the next build makes another.
    if (!module->disposeParent) next.parent = module->parent;
    next.sender = module->sender;
    next.touchFun = module->touchFun;
    next.passed = module->passed;
  }
  runScripts("after");
}

void ModuleRelease::ReleaseItems(ModuleRecord& module) {
  // A copy, since taking out an item of a screen changes the module's list during the loop.
  const auto items = module.items;
  for (const Ref<ModuleItem>& item : items) {
    item->passage.Stop(maker_);
    maker_.itemPictures.Back(*item);
    // Out before the loop below, which disposes of every item it finds.
    if (item->notRelease) maker_.RemoveItemFromModule(module.moduleName, item->key);
  }
  // Emptied first, so that the release of a child cannot disturb this loop.
  for (const std::string& child : std::exchange(module.child, {})) {
    ReleaseSLModuleUI(child, true);
  }
  while (!module.items.empty()) {
    // Holds the item while Remove drops it from the list. The newest goes first, and the list is
    // read anew each time in case a release takes out more.
    const Ref<ModuleItem> item = module.items.back();
    module.Remove(*item);
    ReleaseOneItem(item->node);
    if (item->scrollItem) ReleaseOneItem(item->scrollItem);
    if (item->scroll) ReleaseOneItem(item->scroll);
  }
}

void ModuleRelease::ReleaseContainers(ModuleRecord& module) {
  // Undoes the scale that Place has set, as a given container goes on living.
  module.parent->SetScale(1);
  ReleaseDisplayContainer(module.parent);
  if (!module.disposeParent) return;
  if (maker_.windows) maker_.windows->RemoveView(module.moduleName);
  module.parent->Dispose();
}

void ModuleRelease::ReleaseDisplayContainer(const Ref<Container>& container) {
  if (!container) return;
  // A copy, because each release takes the child out of this container.
  const auto children = container->children();
  for (const Ref<Node>& child : children) ReleaseOneItem(child);
}

void ModuleRelease::ReleaseOneItem(const Ref<Node>& node) {
  const Ref<Widget> widget = node.as<Widget>();
  // A widget keeps its own children, even if it is a container, because it goes to the pool as a
  // whole.
  if (const Ref<Container> container = node.as<Container>(); container && !widget) {
    ReleaseDisplayContainer(container);
  }
  base::Guarded("release", [&] { node->Dispose(); });
  node->RemoveFromParent();
  // Last, when the widget has left its parent and can be given out again.
  if (widget) maker_.fun.BackItemToPool(widget);
}

void ModuleRelease::ReleaseAllModule() {
  for (const Ref<ModuleRecord>& module : maker_.modules.all()) {
    ReleaseSLModuleUI(module->moduleName, true);
  }
  // After the modules, whose release still hands pictures and widgets back.
  maker_.fun.ReleaseAll();
  maker_.bitmaps.ReleaseAll();
  maker_.pictures.dispose();
  maker_.descriptions.Release();
  maker_.control.dispose();
  maker_.atlas.dispose();
  maker_.simulated.ReleaseAllRegistItemEvent();
  // Taken from the maker first, so that whatever runs during Dispose finds no windows there.
  if (const auto windows = std::exchange(maker_.windows, {})) windows->Dispose();
}

}  // namespace ui
