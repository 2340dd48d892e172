#include "ui/touches/simulated_touches.h"

#include <algorithm>

#include "ui/sl_ui_maker.h"

namespace ui {

void SimulatedTouches::RegistItemEvent(std::string_view module, std::string_view key,
                                       std::vector<SLMouseEvent::Type> types) {
  entries_.push_back({std::string(module), std::string(key), std::move(types)});
}

std::vector<SimulatedTouches::Entry>::iterator SimulatedTouches::Find(std::string_view module,
                                                                      std::string_view key) {
  return std::ranges::find_if(
      entries_, [&](const Entry& entry) { return entry.module == module && entry.key == key; });
}

void SimulatedTouches::UnRegistItemEvent(std::string_view module, std::string_view key) {
  const auto found = Find(module, key);
  if (found != entries_.end()) entries_.erase(found);
}

void SimulatedTouches::DoRegistItemEvent(std::string_view module, std::string_view key) {
  const auto found = Find(module, key);
  const ModuleRecord* record = maker_.modules.Find(module);
  if (found == entries_.end() || !record) return;
  const Entry entry = *found;
  const TouchFun touchFun = record->touchFun;
  const auto at = maker_.touches.position();
  for (const auto type : entry.types) touchFun({entry.key, type, at.x, at.y});
}

}  // namespace ui
