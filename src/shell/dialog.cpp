#include "shell/dialog.h"

#include "base/properties/properties_builder.h"
#include "core/actions/back_key.h"
#include "core/game_manager.h"
#include "core/ground.h"
#include "platform/app/application.h"
#include "ui/descriptions/sl_ui_config_manager.h"
#include "ui/modules/modules.h"

namespace shell {

using base::Value;

Dialog::Dialog(ui::SLUIMaker& maker, std::string prefix, std::string description)
    : maker_(maker),
      makerStands_(&maker),
      prefix_(std::move(prefix)),
      description_(std::move(description)) {}

Dialog::~Dialog() {
  if (makerStands()) Close();
}

const base::PropertyTable& Dialog::Properties() {
  static const base::PropertyTable table =
      base::PropertyTable::Of<Dialog>("Dialog")
          .Method<&Dialog::TweenEndCall>("TweenEndCall", base::kData);
  return table;
}

void Dialog::Open() {
  if (isOpen()) return;
  static int opened = 0;  // two may open within one millisecond
  const auto now = maker_.game.ground.app.time.clock.epochMs();
  moduleName_ = prefix_ + std::to_string(now) + "_" + std::to_string(++opened);
  maker_.MakeUIByLoadConfig(moduleName_, description_, {}, {this, &Dialog::OnTouch}, this,
                            {this, &Dialog::OnBuilt});
}

Value Dialog::description() const {
  const auto* description = maker_.GetModuleConfig(moduleName_);
  return description ? description->data : Value();
}

void Dialog::Show() {
  maker_.ShowSLModuleUI(moduleName_, description()["mainConfig"]["tweenCfg"]);
}

// What can be seen of it, wherever its items begin; game units.
ui::Rect Dialog::shownArea() const {
  const ui::ModuleRecord* module = maker_.modules.Find(moduleName_);
  if (!module || !module->parent) return {};
  ui::Rect area;
  for (const auto& item : module->parent->children()) {
    if (item.get() != module->eventBack.get()) area = area.Union(item->Bounds());
  }
  const platform::app::Size scale = maker_.game.ground.app.surface.gameScale();
  return {area.x / scale.width, area.y / scale.height, area.width / scale.width,
          area.height / scale.height};
}

void Dialog::TweenEndCall() {
  back_.Cancel();
  back_ = maker_.game.backKey.Over({this, &Dialog::OnBack});
  if (!tapBeside) return;
  maker_.SetContainClickCall(shownArea(), {this, [this](const Value&) { tapBeside(); }},
                             moduleName_);
}

void Dialog::OnBack(base::Event& key) {
  if (cancelItem.empty() && !tapBeside) return;
  key.Stop();
  cancelItem.empty() ? tapBeside() : OnClick(cancelItem);
}

void Dialog::Hide() {
  back_.Cancel();
  maker_.RemoveClickCall(moduleName_);
  maker_.HideSLModuleUI(moduleName_, description()["hideCfg"]);
}

void Dialog::Close() {
  if (!isOpen()) return;
  back_.Cancel();
  const std::string module = std::exchange(moduleName_, "");
  maker_.RemoveClickCall(module);
  maker_.ReleaseSLModuleUI(module);
  maker_.descriptions.ReleaseModuleCfg(module);
}

void Dialog::OnTouch(const ui::ItemTouch& touch) {
  if (touch.type == ui::SLMouseEvent::TYPE_DOWN) OnPress(touch.key);
  if (touch.type == ui::SLMouseEvent::TYPE_CLICK) OnClick(touch.key);
}

void Dialog::Set(std::string_view key, std::string_view property, const Value& value) {
  maker_.ResetItemShow(moduleName_, Value::Record({{"key", key}, {property, value}}));
}

std::string Dialog::TextOf(std::string_view key) const {
  return maker_.GetModuleInputTextVal(moduleName_, key);
}

bool Dialog::isVisible(std::string_view key) const {
  const auto item = maker_.GetItemByKey(moduleName_, key);
  return item && item->visible();
}

}  // namespace shell
