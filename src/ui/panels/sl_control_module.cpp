#include "ui/panels/sl_control_module.h"

#include <algorithm>

#include "base/properties/properties_builder.h"
#include "ui/descriptions/sl_ui_config_manager.h"
#include "ui/modules/modules.h"
#include "ui/panels/sl_control_pub.h"
#include "ui/sl_ui_maker.h"
#include "ui/touches/sl_keyboard_event.h"

namespace ui {

SLControlModule::SLControlModule(SLUIMaker& maker, SLKeyboardEvent& keys)
    : values(maker), maker_(maker), packs_(base::MakeRef<PanelPacks>(maker)) {
  using platform::app::KeyEvent;
  const auto add = [this, &keys](auto act, std::vector<int> characters) {
    const auto call = [act](const KeyEvent& key) {
      if (key.ctrl) act();
    };
    keys.AddKeyboardEvent(true, {this, call}, std::move(characters));
  };
  add([this] { ReleaseLastModule(); }, {';'});
  add([this] { ReleaseUI(); }, {'D', 'd'});
}

core::Slots::Panels SLControlModule::slots() {
  core::Slots::Panels slots;
  slots.CallCbCreateUI = [this](const std::string& module, const Value& request,
                                base::Callback<> failed) {
    CallCbCreateUI(module, request, failed);
  };
  slots.CallCBResult = [this](bool success) { CallCBResult(success); };
  slots.IsModuleRun = [this] { return IsModuleRun(); };
  slots.ReleaseLastModule = [this] { ReleaseLastModule(); };
  return slots;
}

// ---- Running panels

bool SLControlModule::IsModuleRun(Text module) const {
  return std::ranges::find(nowRunModules_, module) != nowRunModules_.end();
}

// A panel may have the name of a screen, and then changes it; that one stays the screen's.
bool SLControlModule::isOpenToData(ModuleRecord& module) const {
  const ModuleRecord& outermost = maker_.modules.Outermost(module);
  return outermost.scripted || outermost.sender.get() == this;
}

// The maker tells of every module that it lets go of, so this one comes back here while it goes.
void SLControlModule::RemoveRunModule(Text given) {
  const std::string module(given);
  if (!std::erase(nowRunModules_, module)) return;
  Panel& panel = panels_[module];
  panel = {panel.description};
  maker_.RemoveClickCall(module);
  maker_.ReleaseSLModuleUI(module);
  maker_.host.CallFunction("SetBaseUiState", {module, 0});
}

void SLControlModule::ReleaseModule(const Value& keep) {
  const auto modules = nowRunModules_;
  for (const std::string& module : modules) {
    const auto isIt = [&](const Value& kept) { return kept.text() == module; };
    if (std::ranges::none_of(keep.items(), isIt)) RemoveRunModule(module);
  }
}

void SLControlModule::ReleaseLastModule() {
  if (IsModuleRun()) RemoveRunModule(nowRunModules_.back());
}

void SLControlModule::ReleaseUI() {
  for (const auto& [module, panel] : panels_) maker_.descriptions.ReleaseModuleCfg(module);
  ReleaseModule();
  panels_.clear();
  awaited_.Clear();
  packs_->HidePct();
  packs_ = base::MakeRef<PanelPacks>(maker_);  // the former one hears of nothing any more
  HideTip();
}

// ---- Clicks on them

void SLControlModule::ModuleTouchCall(const ItemTouch& touch) {
  if (touch.type != SLMouseEvent::TYPE_CLICK) return;
  const std::string module = touch.param["moduleName"].textOr(""), key(touch.key);
  const auto panel = panels_.find(module);
  if (panel == panels_.end() || !panel->second.description.isRecord()) return;
  const Value description = panel->second.description;
  if (key == SLUIMaker::CloseButtonKey) {
    RemoveRunModule(module);
    const Value& others = description["mainConfig"]["addClose"];
    for (const Value& other : others.items()) maker_.ReleaseSLModuleUI(other.text());
  }
  if (const Value& lists = description["selectAction"][key]; lists.isList()) {
    DoAction(module, lists[maker_.CallItemFun(module, key, "GetSelectTab").toInt()]);
  }
  DoAction(module, description["doAction"][key]);
}

// What an item of a description may name as its callback.
const base::PropertyTable& SLControlModule::properties() const {
  static const base::PropertyTable table =
      base::PropertyTable::Of<SLControlModule>("SLControlModule")
          .Method<&SLControlModule::RemoveRunModule>("RemoveRunModule", base::kData)
          .Method<&SLControlModule::ReleaseModule>("ReleaseModule", base::kData)
          .Method<&SLControlModule::ReleaseLastModule>("ReleaseLastModule", base::kData)
          .Method<&SLControlModule::RefreshPanels>("RefreshAction", base::kData);
  return table;
}

void SLControlModule::RefreshPanels(const Value& changes) {
  Value open = Value::List();
  for (const Value& change : changes.items()) {
    ModuleRecord* module = maker_.modules.Find(change["moduleName"].text());
    if (!module || isOpenToData(*module)) open.Push(change);
  }
  RefreshAction(open);
}

}  // namespace ui
