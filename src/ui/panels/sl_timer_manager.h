// sl_timer_manager.h
// Action lists that run by the clock while their module is shown.
#pragma once

#include <string_view>

#include "base/value/value.h"

namespace ui {

class SLTimerManager {
 public:
  // The items of the types "timer" and "frame".
  void AddTimerEvent(std::string_view /*module*/, const base::Value& /*description*/) {}
  void AddFrameEvent(std::string_view /*module*/, const base::Value& /*description*/) {}
  // All of a module, or the one of this name.
  void PauseEvent(std::string_view /*module*/, std::string_view /*key*/ = "") {}
  void StartEvent(std::string_view /*module*/, std::string_view /*key*/ = "") {}
  void DeleteEvent(std::string_view /*module*/, std::string_view /*key*/ = "") {}
};

}  // namespace ui
