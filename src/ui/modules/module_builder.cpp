/*
 * Turns descriptions into standing modules. A module from a file first gets a record that waits;
 * when the description arrives, it goes the same way as one given directly: settings, backs,
 * items, place, order, and then it is shown. Items take a single path, whether they come with
 * their module or are added later. The record tells the stage: `initUI` is set once its settings
 * are being read, `uiInitOver` once its items stand and are placed.
 */
#include "ui/modules/module_builder.h"

#include <algorithm>

#include "base/events/error.h"
#include "core/game_manager.h"
#include "core/ground.h"
#include "platform/app/application.h"
#include "ui/descriptions/sl_ui_config_manager.h"
#include "ui/items/item_changes.h"
#include "ui/items/item_pictures.h"
#include "ui/modules/scroll_areas.h"
#include "ui/modules/sl_child_pow_manager.h"
#include "ui/panels/sl_control_module.h"
#include "ui/pictures/sl_ui_maker_base_fun.h"
#include "ui/place/layout.h"
#include "ui/place/sl_window_manager.h"
#include "ui/sl_ui_maker.h"
#include "ui/touches/touch_router.h"

namespace ui {
namespace {

using platform::draw2d::Quad;

constexpr TouchTypes kUsualTypes = {SLMouseEvent::TYPE_DOWN, SLMouseEvent::TYPE_UP,
                                    SLMouseEvent::TYPE_CLICK, SLMouseEvent::TYPE_UP_OUT};

}  // namespace

// ---- From a file

void ModuleBuilder::MakeUIByLoadConfig(Text module, Text url, const Ref<Container>& container,
                                       const TouchFun& touchFun, const Sender& sender,
                                       const base::Callback<>& built, bool force,
                                       const base::Callback<bool>& passed) {
  // A record that still waits for its description counts as well, so a second opening without
  // `force` changes nothing, and its callbacks are not taken.
  if (maker_.modules.Find(module)) {
    if (!force) return;
    maker_.ReleaseSLModuleUI(module);
  }
  ModuleRecord& record = maker_.modules.Make(module);
  record.parent = container;
  record.sender = sender;
  record.touchFun = touchFun;
  record.initEndCall = built;
  record.passed = passed;
  // A late answer is for this opening alone, not for a later one of the same name.
  const auto answer = [this, opening = Weak<ModuleRecord>(&record)](
                          const std::string& name, const Value& description, bool reload) {
    // A first answer needs the very record that asked. A reload comes to whatever record now has
    // the name, since every rebuild replaces the record.
    if (reload || opening) OnDescription(name, description, reload);
  };
  maker_.descriptions.LoadUIConfig(std::string(module), std::string(url), {&maker_, answer});
}

void ModuleBuilder::OnDescription(const std::string& module, const Value& description,
                                  bool reload) {
  if (!maker_.modules.Find(module)) return;
  if (!description.isRecord()) {
    maker_.modules.Remove(module);  // so that the next opening tries again
    maker_.control.RemoveRunModule(module);
    return;
  }
  // Leaves a record that is not built yet, with the same container, sender and callbacks. Without
  // this, MakeSLUIByConfig would take the module for a built one and only refresh it.
  if (reload) maker_.ReleaseSLModuleUI(module, false);
  // Looked up again, as the release above has replaced the record.
  const Ref<ModuleRecord> record(maker_.modules.Find(module));
  if (!record) return;
  MakeSLUIByConfig(module, description["childConfig"], record->parent, description["mainConfig"],
                   record->touchFun, record->sender, "");
  // Emptied before the call, so that it runs once. It may close the module; the release then
  // clears `isRunning`, which is why that is read only afterwards.
  std::exchange(record->initEndCall, {})();
  const bool stands = record->isRunning && !record->passage.running();
  if (stands && !description["mainConfig"]["tweenCfg"].toBool()) record->passed(true);
}

// ---- A module

void ModuleBuilder::MakeSLUIByConfig(Text module, const Value& items,
                                     const Ref<Container>& container, const Value& settings,
                                     const TouchFun& touchFun, const Sender& sender,
                                     Text parentModule) {
  // A module that already stands keeps its container, settings and callbacks; only the items are
  // looked at.
  if (const ModuleRecord* built = maker_.modules.Find(module); built && built->initUI) {
    return maker_.changes.RefreshSLUI(module, items);
  }
  if (module.empty() || !items.isList()) return;
  const Ref<ModuleRecord> record(&maker_.modules.Make(module));
  record->parent = container;
  record->touchFun = touchFun;
  record->sender = sender;
  record->parentKey = parentModule;
  try {
    Build(*record, items, settings);
  } catch (...) {
    maker_.ReleaseSLModuleUI(module);  // half a module could stop all touches below it
    throw;
  }
}

// The order matters. ReadSettings makes sure that there is a parent, which all later steps use
// without asking; Place needs the items and the back that the two steps before it add.
void ModuleBuilder::Build(ModuleRecord& module, const Value& items, Settings settings) {
  maker_.fun.RegistGridCfg(settings["grid9Config"]);
  ReadSettings(module, settings);
  AddBacks(module, settings);
  AddItems(module, items, settings);
  Place(module, settings);
  maker_.order.ResortModuleChildren(module);
  // From here on BuildItem loads the picture of a new item itself.
  module.uiInitOver = true;
  Show(module, settings);
  if (!module.isChild()) maker_.touches.CheckParentEvtPow();
}

void ModuleBuilder::ReadSettings(ModuleRecord& module, Settings settings) {
  module.isTop = settings["top"].toBool();
  // Without a container the module gets a window of its own, and `disposeParent` tells the release
  // to dispose of it. A given container is only emptied at the end.
  if (!module.parent) {
    const auto window = base::MakeRef<SLWindowContain>(maker_);
    window->Init(settings);
    module.parent = window;
    module.disposeParent = true;
    if (maker_.windows) maker_.windows->AddToView(module.moduleName, window, module.isTop);
  }
  if (module.parent->name.empty()) module.parent->name = module.moduleName;
  // Set before any item is built: MakeSLUIItemByCfg turns away modules without `initUI`, and a
  // build that fails halfway gets a full release only with it.
  module.initUI = module.isRunning = module.canTouch = true;
  // "evtPow" wins; "pow" counts only where it gives no number.
  module.parentEvtPow = settings["evtPow"].intOr(settings["pow"].toInt());
  module.stopEvent = settings["stopEvent"].toBool();
  module.touchCallParam = settings["touchCallParam"];
  module.resetBasePos = settings["resetBasePos"].toBool();
  // How far the stage differs from the base size: one half as wide again gives 1.5. The cast keeps
  // the fraction.
  module.resetPosWidth = double(maker_.stagew()) / SLUIMaker::BASEWIDTH;
  module.resetPosHeight = double(maker_.stageh()) / SLUIMaker::BASEHEIGHT;
  const auto offset = [&](const Value& expression) {
    return maker_.layout.GetTruePosition(module.moduleName, expression, module.parent.get());
  };
  module.baseX = offset(settings["baseX"]);
  module.baseY = offset(settings["baseY"]);
}

void ModuleBuilder::AddBacks(ModuleRecord& module, Settings settings) {
  // With these layers `content()` answers `contContain`, so the items of the description go there
  // and the picture of "backClass" goes to `backContain`.
  if (settings["fenceng"].toBool()) {
    for (auto* layer : {&module.backContain, &module.contContain}) {
      *layer = base::MakeRef<Container>();
      module.parent->Add(*layer);
    }
  }
  // The top byte is the alpha, the rest the colour: 0x80FF0000 gives FF0000 at 128 / 255, about
  // half. The quad is 1 by 1 until Place sizes it.
  const std::uint32_t colour = base::ColourOf(settings["backColor"]);
  module.eventBack = base::MakeRef<Quad>(1, 1, colour & 0xFFFFFF);
  module.eventBack->SetAlpha((colour >> 24) / 255.0);
  module.parent->Add(module.eventBack);

  if (const Value& back = settings["backClass"]; back.toBool()) {
    // Has no key, so KeyOf gives it one; it is then an item like the others and is released with
    // them.
    const Value picture = Value::Record({{"type", "draw"},
                                         {"className", back},
                                         {"width", settings["backW"]},
                                         {"height", settings["backH"]}});
    Later none;
    BuildItem(module, picture, module.backContain ? module.backContain : module.parent, none);
  }
}

void ModuleBuilder::AddItems(ModuleRecord& module, const Value& items, Settings settings) {
  // A value of its own, so that the list lasts even if the caller's is replaced while items are
  // built.
  const Value list = items;
  Later later;
  for (std::size_t i = 0; i < list.size(); ++i) BuildItem(module, list[i], module.content(), later);
  // Only now, in the order of the list, so that an item can refer to one that comes after it.
  for (const auto& finish : later) finish();
  // Takes back what AddArea has set for these items. An item with touches that is added later sets
  // it again.
  if (settings["noevent"].toBool()) module.needEvent = false;
}

// Its size and its place, once all items stand in it.
void ModuleBuilder::Place(ModuleRecord& module, Settings settings) {
  Container& parent = *module.parent;
  Quad& back = *module.eventBack;
  const auto value = [&](Text key, Layout::Axis axis) {
    return maker_.layout.GetTruePosition(module.moduleName, settings[key], &back, axis, true);
  };
  const Point scale = ScaleOf(parent, settings);  // without the size of its back
  // In the module's own window the back is invisible and fills it. In a given container it keeps
  // its colour, and a side without "backW" or "backH" keeps its length of 1.
  if (module.disposeParent) {
    back.SetAlpha(0);
    back.Resize(parent.width(), parent.height());
  } else {
    if (!settings["backW"].isNothing()) back.SetWidth(value("backW", Layout::Axis::None));
    if (!settings["backH"].isNothing()) back.SetHeight(value("backH", Layout::Axis::None));
  }
  // For a child module the scale from its settings is not applied.
  if (!module.isChild()) {
    parent.SetScaleX(scale.x);
    parent.SetScaleY(scale.y);
  }
  // After the back has its size, because `value` measures against the back.
  parent.SetPosition(value("x", Layout::Axis::X), value("y", Layout::Axis::Y));
  parent.Snap();
}

Point ModuleBuilder::ScaleOf(const Container& parent, Settings settings) {
  const double x = maker_.layout.GetParentScale(settings["scaleX"], Layout::Axis::X, &parent);
  const double y = maker_.layout.GetParentScale(settings["scaleY"], Layout::Axis::Y, &parent);
  const std::string_view same = settings["sameScale"].text();
  // With 1.5 across and 1.2 down, "min" gives 1.2 for both and "max" 1.5 for both; any other text
  // leaves them as they are.
  if (same == "min") return {std::min(x, y), std::min(x, y)};
  if (same == "max") return {std::max(x, y), std::max(x, y)};
  return {x, y};
}

void ModuleBuilder::Show(ModuleRecord& module, Settings settings) {
  const Value tween = settings["tweenCfg"];
  if (!tween.toBool()) {
    maker_.itemPictures.LoadAll(module);
    if (maker_.windows) maker_.windows->ShowView(module.moduleName);
    return;
  }
  // Hidden until the tween starts, or the module would be seen at its final place first.
  module.parent->SetVisible(false);
  if (tween["noDelay"].toBool()) return maker_.ShowSLModuleUI(module.moduleName, tween);
  // The module may be released before the timer fires. The weak reference and `isRunning` turn the
  // call into nothing then, and the tween is held by value.
  const auto show = [this, module = Weak<ModuleRecord>(&module), tween] {
    if (module && module->isRunning) maker_.ShowSLModuleUI(module->moduleName, tween);
  };
  maker_.game.ground.app.time.timers.After(1, {&maker_, show});
}

// ---- An item

void ModuleBuilder::MakeSLUIItemByCfg(Text module, const Value& description,
                                      const Ref<Container>& container) {
  const Ref<ModuleRecord> record(maker_.modules.Find(module));
  if (!record || !record->initUI) return;
  Later later;
  // Without a container the item goes to the module's parent itself, even where the module has a
  // content layer.
  BuildItem(*record, description, container ? container : record->parent, later);
  for (const auto& finish : later) finish();
}

void ModuleBuilder::BuildItem(ModuleRecord& module, Value description,
                              const Ref<Container>& container, Later& later) {
  // Read before KeyOf fills in a key, so the node of an item described without one has an empty
  // name.
  const std::string name = description["key"].textOr("");
  // A known key changes the item that stands. Going on would make Add throw that item out for a
  // new one.
  if (!name.empty() && maker_.modules.FindOwn(module, name)) {
    return maker_.ResetItemShow(module.moduleName, description);
  }
  const ItemType* type = ItemTypeOf(description["type"].text());
  if (!type) {
    // While a module is being built, this ends in MakeSLUIByConfig, which releases the whole
    // module and throws on.
    throw base::DataError("config has no property type!!!" + description["type"].toText());
  }
  const ItemMaking making{maker_, module, description, KeyOf(module, description)};
  const Ref<Node> node = type->make(making);
  if (!node) return;

  node->name = name;
  const Ref<ModuleItem> item(&module.Add(making.key, node));
  item->readjustSize = description["autoResetSize"].toBool();
  container->Add(node);
  if (type->stand) type->stand(making, *item);
  // The copies in the closure keep the item alive until the finish has run.
  if (type->finish) later.push_back([=, finish = type->finish] { finish(making, *item); });

  const bool isChild = description["type"].text() == "child";
  // Special types take touches unless the description has an "event" of its own; an "event" of 0
  // leaves them without an area.
  if (type->special && !description.has("event")) description.Set("event", 1);
  if (description["event"].toBool() || isChild) {
    AddArea(making, *item, type->special);
    item->area->child = isChild;
  }
  if (description["scroll"].toBool()) maker_.scrolls.AddScroll(module, *item, description);
  // Fixed types skip this and get only their "showPow", further down.
  if (!type->fixed) maker_.changes.Complete(module, *item, description);
  if (item->area) {
    maker_.changes.Measure(module, *item, description);
    module.AddArea(item->area);
  }
  if (type->fixed) maker_.order.SetPow(module, *item, description["showPow"]);
  if (module.uiInitOver) maker_.itemPictures.Load(module, *item);  // else with those of all others
}

std::string ModuleBuilder::KeyOf(const ModuleRecord& module, Value description) {
  const bool isChild = description["type"].text() == "child";
  std::string key = description["key"].textOr("");
  if (key.empty()) {
    // With the index at 7, an item of module "bag" becomes "bag7". A child module gets just "7" in
    // its description, and its item is registered under the whole name that ChildName makes of
    // "bag" and "7".
    key = (isChild ? "" : module.moduleName) + std::to_string(addItemIndex_++);
    description.Set("key", key);
  }
  return isChild ? Modules::ChildName(module.moduleName, key) : key;
}

void ModuleBuilder::AddArea(const ItemMaking& making, ModuleItem& item, bool special) {
  item.area = base::MakeRef<ClickArea>();
  item.area->key = item.key;
  // Held weakly, so the area does not keep the widget alive.
  if (special) item.area->touchCall = item.node.as<Widget>();
  const Value& types = making["eventType"];
  // A list replaces the usual four types altogether; it does not add to them.
  item.area->eventType = types.isList() ? TouchTypes::Of(types) : kUsualTypes;
  making.module.needEvent = true;
}

}  // namespace ui
