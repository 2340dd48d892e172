#include "map/parts/base_map.h"

#include "ui/descriptions/sl_ui_config_manager.h"

namespace map {

baseMap::baseMap(ui::SLUIMaker& maker, std::string uiKey, std::string cfgPath)
    : maker_(maker), UI_KEY(std::move(uiKey)), cfgPath(std::move(cfgPath)) {}

baseMap::~baseMap() {
  if (initFlag_) maker_.ReleaseSLModuleUI(UI_KEY);
}

void baseMap::init() {
  if (std::exchange(initFlag_, true)) return;
  stands_ = false;
  maker_.MakeUIByLoadConfig(UI_KEY, cfgPath, {}, {this, &baseMap::OnTouch}, this,
                            {this, &baseMap::OnBuilt});
}

void baseMap::OnBuilt() {
  if (initFlag_) uiCallBack();
}

void baseMap::show() {
  stands_ = false;
  if (initFlag_) maker_.ShowSLModuleUI(UI_KEY, description()["mainConfig"]["tweenCfg"]);
}

void baseMap::hide() {
  if (initFlag_) maker_.HideSLModuleUI(UI_KEY, description()["hideConfig"]["hideTween"]);
}

void baseMap::release() {
  if (std::exchange(initFlag_, false)) maker_.ReleaseSLModuleUI(UI_KEY);
}

void baseMap::Tell(std::string message) {
  mapEvent event(mapEvent::MAP_CLICK, std::move(message));
  Dispatch(event);
}

void baseMap::TellTweenComplete() {
  stands_ = true;
  mapEvent event(mapEvent::TWEEN_COMPLETE);
  Dispatch(event);
}

void baseMap::Set(Text key, std::initializer_list<std::pair<std::string_view, Value>> changes) {
  Value change = Value::Record(changes);
  change.Set("key", key);
  maker_.ResetItemShow(UI_KEY, change);
}

void baseMap::SetShown(std::initializer_list<Text> keys, bool visible) {
  for (const Text key : keys) Set(key, {{"visible", visible}});
}

void baseMap::AddItem(const Ref<Node>& node, Text key, const Value& description, Text child) {
  Value item = description;
  item.Set("key", key);
  item.Set("noResetBase", true);
  maker_.AddItemToModule(UI_KEY, node, item, child);
}

const Value& baseMap::description() const {
  const auto* entry = maker_.GetModuleConfig(UI_KEY);
  return entry ? entry->data : Value::None();
}

}  // namespace map
