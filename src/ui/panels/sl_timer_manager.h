// sl_timer_manager.h
// Action lists that run by the clock. They rest while their module is hidden, and end with it.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "common/time/delay_call.h"
#include "ui/widget.h"

namespace ui {

class SLTimerManager {
 public:
  SLTimerManager(SLUIMaker& maker, base::Time& time) : maker_(maker), delayCall_(time) {}

  // The items of the types "timer" and "frame": {delay, time, times, actArr, key} in ms, and
  // {delay, frame, times, actArr, key} in frames. Without `times` they run until their module ends.
  void AddTimerEvent(Text module, const Value& description);
  void AddFrameEvent(Text module, const Value& description);

  // All of a module, or the first of this key.
  void PauseEvent(Text module, Text key = "") { Tell(module, key, &common::DelayCall::stopFun); }
  void StartEvent(Text module, Text key = "") { Tell(module, key, &common::DelayCall::startFun); }
  void DeleteEvent(Text module, Text key = "");

 private:
  struct Event {
    std::string key;  // or, without one, its id
    std::string id;   // of the delayed call
    bool byFrame = false;
  };
  using Order = bool (common::DelayCall::*)(std::string_view id);

  base::Callback<> Run(const Value& actions);
  void Add(Text module, Event event);
  void Tell(Text module, Text key, Order order);

  SLUIMaker& maker_;
  common::DelayCall delayCall_;
  std::map<std::string, std::vector<Event>, std::less<>> events_;  // by module
};

}  // namespace ui
