// Items that hold others, that have a module of their own, or that show nothing.
#include <array>
#include <map>

#include "ui/items/item_types.h"
#include "ui/modules/module_builder.h"
#include "ui/modules/modules.h"
#include "ui/panels/sl_timer_manager.h"
#include "ui/sl_ui_maker.h"

namespace ui {
namespace {

Ref<Node> MakeSelectTab(const ItemMaking& making) {
  const Ref<Widget> tabs = making.widget(CLASSPATH_SELECTTAB);
  tabs->Init({making.description, making.callback("callbackFun")});
  return tabs;
}

// The items that its tabs show may come after it.
void FinishSelectTab(const ItemMaking& making, ModuleItem& item) {
  making.maker.SetItemsToSelectTab(making.module.moduleName, making.key, making["tieItem"]);
  item.node->CallMethod("SetSelectTab", std::array<Value, 1>{making["defaultSelect"].toInt()});
}

Ref<Node> MakeTurnPage(const ItemMaking& making) {
  const Ref<Widget> pager = making.widget(CLASSPATH_TURNPAGE);
  const Value named = making.format("format");
  pager->Init({making["preState"], making["nextState"], making["firstState"], making["lastState"],
               making["nowPage"], making["maxPage"], making["needLoop"],
               making.callback("callbackFun"), named.host() ? named : making["format"]});
  return pager;
}

Ref<Node> MakeFrameClip(const ItemMaking& making) {
  const Ref<Widget> clip = making.widget(CLASSPATH_FRAMECLIP);
  clip->Init({making.callback("callFun")});
  static constexpr std::pair<const char*, const char*> kSettings[] = {
      {"rect", "setRect"}, {"fps", "setFrame"}, {"readyStart", "readyStart"}};
  for (const auto& [key, property] : kSettings) {
    if (making.description.has(key)) clip->SetProperty(property, making[key]);
  }
  const Value &url = making["srcURL"], &sheet = making["srcXML"], &prefix = making["srcPrefix"];
  if (!url.toBool()) return clip;
  if (sheet.toBool() && prefix.toBool()) {
    clip->CallMethod("LoadRourceWithXML", std::array<Value, 3>{url, sheet, prefix});
  } else {
    clip->CallMethod("LoadSource", std::array<Value, 1>{url});
  }
  return clip;
}

Ref<Node> MakeCombobox(const ItemMaking& making) {
  const Ref<Widget> box = making.widget(CLASSPATH_COMBOBOX);
  box->Init({making["config"], making.module.parentEvtPow, making.callback("inputChangeCall"),
             making.callback("deleteItemCall")});
  return box;
}

Ref<Node> MakeScrollBar(const ItemMaking& making) {
  const Ref<Widget> bar = making.widget(CLASSPATH_SCROlLBAR);
  bar->Init({making["config"], making.module.parentEvtPow, making.module.sender.Lock()});
  return bar;
}

// Both build a module inside themselves, which comes and goes with the one that they stand in.
void StandWithModule(const ItemMaking& making, ModuleItem& item) {
  making.maker.TieModule(item.node->GetProperty("moduleName").text(), making.module.moduleName);
}

Ref<Node> MakeCustom(const ItemMaking& making) {
  const Ref<Widget> made = making.widget(making["className"].text());
  made->Init(making["param"].items());
  return made;
}

Ref<Node> MakeChild(const ItemMaking&) { return base::MakeRef<Container>(); }

void StandChild(const ItemMaking& making, ModuleItem& item) {
  Value settings = making.description;
  settings.Set("touchCallParam", making.module.touchCallParam);
  making.module.child.push_back(making.key);
  making.maker.builder.MakeSLUIByConfig(making.key, settings["childCfgC"],
                                        item.node.as<Container>(), settings, making.module.touchFun,
                                        making.module.sender, making.module.moduleName);
}

Ref<Node> AddTimer(const ItemMaking& making) {
  making.maker.timers.AddTimerEvent(making.module.moduleName, making.description);
  return {};
}

Ref<Node> AddFrame(const ItemMaking& making) {
  making.maker.timers.AddFrameEvent(making.module.moduleName, making.description);
  return {};
}

Ref<Node> AddScripts(const ItemMaking& making) {
  making.maker.modules.Outermost(making.module).scripted = true;
  making.maker.RegistAScript(making.module.moduleName, making["config"]);
  return {};
}

}  // namespace

const ItemType* CompositeItemType(Text name) {
  static const std::map<std::string_view, ItemType> types = {
      {"selectTab", {.make = MakeSelectTab, .finish = FinishSelectTab, .special = true}},
      {"turnPage", {.make = MakeTurnPage, .special = true}},
      {"frameClip", {.make = MakeFrameClip}},
      {"combobox", {.make = MakeCombobox, .stand = StandWithModule}},
      {"scrollBar", {.make = MakeScrollBar, .stand = StandWithModule}},
      {"custom", {.make = MakeCustom}},
      {"child", {.make = MakeChild, .stand = StandChild}},
      {"timer", {.make = AddTimer}},
      {"frame", {.make = AddFrame}},
      {"aScript", {.make = AddScripts}},
  };
  const auto found = types.find(name);
  return found == types.end() ? nullptr : &found->second;
}

}  // namespace ui
