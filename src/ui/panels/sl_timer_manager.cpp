#include "ui/panels/sl_timer_manager.h"

#include <algorithm>

#include "ui/panels/sl_control_module.h"
#include "ui/sl_ui_maker.h"

namespace ui {

base::Callback<> SLTimerManager::Run(const Value& actions) {
  return {&maker_, [this, actions] { maker_.control.DoAction("", actions); }};
}

void SLTimerManager::AddTimerEvent(Text module, const Value& timer) {
  const std::string id = delayCall_.addFun(Run(timer["actArr"]), timer["times"].toInt(),
                                           timer["delay"].toInt(), timer["time"].toInt());
  Add(module, {timer["key"].textOr(id), id, false});
}

void SLTimerManager::AddFrameEvent(Text module, const Value& timer) {
  const std::string id = delayCall_.addFunFrame(Run(timer["actArr"]), timer["times"].toInt(),
                                                timer["delay"].toInt(), timer["frame"].toInt());
  Add(module, {timer["key"].textOr(id), id, true});
}

// Those by time stand before those by frames.
void SLTimerManager::Add(Text module, Event event) {
  std::vector<Event>& events = events_[std::string(module)];
  const auto place = event.byFrame ? events.end() : std::ranges::find_if(events, &Event::byFrame);
  events.insert(place, std::move(event));
}

void SLTimerManager::Tell(Text module, Text key, Order order) {
  const auto events = events_.find(module);
  if (events == events_.end()) return;
  for (const Event& event : events->second) {
    if (!key.empty() && event.key != key) continue;
    (delayCall_.*order)(event.id);
    if (!key.empty()) return;
  }
}

void SLTimerManager::DeleteEvent(Text module, Text key) {
  Tell(module, key, &common::DelayCall::dltFun);
  const auto events = events_.find(module);
  if (events == events_.end()) return;
  const auto ended = std::ranges::find(events->second, key, &Event::key);
  if (ended != events->second.end()) events->second.erase(ended);
  if (key.empty()) events_.erase(events);
}

}  // namespace ui
