/*
 * Plays stored touch types to a module's callback directly, with no hit test and no finger. An
 * entry stays after it has been played, so it can be played again until it is unregistered or all
 * are released.
 */
#include "ui/touches/simulated_touches.h"

#include <algorithm>

#include "ui/sl_ui_maker.h"
#include "ui/touches/touch_router.h"

namespace ui {

void SimulatedTouches::RegistItemEvent(Text module, Text key,
                                       std::vector<SLMouseEvent::Type> types) {
  entries_.push_back({std::string(module), std::string(key), std::move(types)});
}

std::vector<SimulatedTouches::Entry>::iterator SimulatedTouches::Find(Text module, Text key) {
  return std::ranges::find_if(
      entries_, [&](const Entry& entry) { return entry.module == module && entry.key == key; });
}

void SimulatedTouches::UnRegistItemEvent(Text module, Text key) {
  const auto found = Find(module, key);
  if (found != entries_.end()) entries_.erase(found);
}

void SimulatedTouches::DoRegistItemEvent(Text module, Text key) {
  const auto found = Find(module, key);
  const ModuleRecord* record = maker_.modules.Find(module);
  if (found == entries_.end() || !record) return;
  // Entry and callback are copied, since a call may register or unregister items and so move or
  // erase what the loop reads.
  const Entry entry = *found;
  const TouchFun touchFun = record->touchFun;
  const auto at = maker_.touches.position();
  for (const auto type : entry.types) touchFun({entry.key, type, at.x, at.y});
}

}  // namespace ui
