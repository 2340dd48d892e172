#include "ui/modules/scroll_areas.h"

#include <algorithm>
#include <array>

#include "ui/modules/modules.h"
#include "ui/pictures/sl_ui_maker_base_fun.h"
#include "ui/place/layout.h"
#include "ui/sl_ui_maker.h"
#include "ui/touches/touch_listeners.h"

namespace ui {
namespace {

constexpr double kMore = 5;  // so much longer than its window is the content at least

void SetContent(Widget& area, double width, double height) {
  area.CallMethod("setItemSize", std::array<Value, 4>{0, 0, width, height});
}

}  // namespace

void ScrollAreas::AddScroll(ModuleRecord& module, ModuleItem& item, const Value& description) {
  const Value& config = description["scrollCfg"];
  const Ref<Container> parent(item.node->parent());
  if (!config.isRecord() || !parent) return;
  const Ref<Widget> area = maker_.fun.GetItemFromPool(CLASSPATH_SCROLLAREA);
  if (!area) return;
  const auto size = [&](Text key, Layout::Axis axis) {
    return maker_.layout.GetTruePosition(module.moduleName, config[key], item.node.get(), axis,
                                         true);
  };
  const double width = size("showW", Layout::Axis::X), height = size("showH", Layout::Axis::Y);

  const auto content = base::MakeRef<Container>();
  item.scroll = base::MakeRef<Container>();
  item.scroll->SetPosition(item.node->x(), item.node->y());  // a fixed picture stands already
  item.node->SetPosition(0, 0);
  item.scrollItem = area;
  parent->Add(item.scroll);
  content->Add(item.node);
  item.scroll->Add(content);

  const auto callback = [&](Text key) {
    return SLUIMakerBaseFun::GetSenderCallback(module.sender, config[key]);
  };
  area->Init({width, height, callback("endCall"), callback("touchCall"), callback("moveCall")});
  area->SetProperty("modulePow", module.parentEvtPow);
  item.scroll->Add(area);
  area->SetProperty("item", content);
  area->SetProperty("type", config["scrollType"].intOr(1));
  SetContent(*area, std::max({width + kMore, config["itemW"].numberOr(0), item.node->width()}),
             std::max({height + kMore, config["itemH"].numberOr(0), item.node->height()}));
  area->name = description["key"].textOr("");
}

void ScrollAreas::FitContent(ModuleItem& item) {
  Widget& area = *item.scrollItem;
  SetContent(area, std::max(area.width(), area.GetProperty("itemTrueWidth").toNumber()),
             std::max(area.height(), area.GetProperty("itemTrueHeight").toNumber()));
}

void ScrollAreas::SetAwake(ModuleItem& item, bool awake) {
  if (item.scrollItem) item.scrollItem->CallMethod(awake ? "wakeup" : "sleep", {});
}

void ScrollAreas::MeasureAgain(ModuleItem& item) {
  if (item.scrollItem) item.scrollItem->CallMethod("GetThisGlobalPos", std::array<Value, 1>{1});
}

void ScrollAreas::ResetModuleScrollState(ModuleRecord& module, bool on) {
  for (const Ref<ModuleItem>& item : module.items) {
    if (item->scrollItem) {
      maker_.listeners.SetState(item->scrollItem->GetProperty("moduleName").text(), on);
      SetAwake(*item, on && item->node->visible());
    }
    // These follow a finger by themselves, too.
    const Ref<Widget> widget = item->node.as<Widget>();
    const bool follows = widget && (widget->classPath == CLASSPATH_SCROlLBAR ||
                                    widget->classPath == CLASSPATH_SELECTTAB);
    if (follows) widget->SetProperty("enabled", on);
  }
  // Hidden ones too: they may be shown before anybody asks again.
  for (const std::string& name : module.child) {
    if (ModuleRecord* child = maker_.modules.Find(name)) ResetModuleScrollState(*child, on);
  }
}

}  // namespace ui
