/*
 * Wraps a configured panel and turns its three callbacks into virtual methods, and what happens on
 * it into events for whoever listens. `stands_` drops whenever the panel is opened or shown again,
 * and rises only through `TellTweenComplete`. A panel that moves into place can thus override
 * `OnShown` and tell later.
 */
#include "map/parts/base_map.h"

namespace map {

baseMap::baseMap(ui::SLUIMaker& maker, std::string uiKey, std::string cfgPath)
    : maker_(maker), panel_(maker, *this, std::move(cfgPath), std::move(uiKey)) {
  panel_.onBuilt = {this, [this] { uiCallBack(); }};
  panel_.onShown = {this, [this] { OnShown(); }};
  panel_.onTouch = {this, [this](const ui::ItemTouch& touch) { onTouch(touch); }};
}

void baseMap::init() {
  if (initFlag()) return;
  stands_ = false;
  panel_.Open();
}

void baseMap::show() {
  stands_ = false;
  panel_.Show();
}

void baseMap::Tell(std::string message) {
  mapEvent event(mapEvent::MAP_CLICK, std::move(message));
  Dispatch(event);
}

void baseMap::TellTweenComplete() {
  // Set before the event goes out, so that a listener who asks `stands()` gets the new answer.
  stands_ = true;
  mapEvent event(mapEvent::TWEEN_COMPLETE);
  Dispatch(event);
}

void baseMap::SetShown(std::initializer_list<Text> keys, bool visible) {
  for (const Text key : keys) Set(key, {{"visible", visible}});
}

void baseMap::AddItem(const Ref<Node>& node, Text key, const Value& description, Text child) {
  Value item = description;
  // The `key` argument wins over a key in the description.
  item.Set("key", key);
  item.Set("noResetBase", true);
  maker_.AddItemToModule(panel_.module(), node, item, child);
}

}  // namespace map
