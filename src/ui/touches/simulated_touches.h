// simulated_touches.h
// Touches that are told to a module as if a finger had made them.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "ui/item_touch.h"

namespace ui {

class SLUIMaker;

class SimulatedTouches {
 public:
  explicit SimulatedTouches(SLUIMaker& maker) : maker_(maker) {}

  void RegistItemEvent(std::string_view module, std::string_view key,
                       std::vector<SLMouseEvent::Type> types);
  // The first entry of an item.
  void UnRegistItemEvent(std::string_view module, std::string_view key);
  // Tells the module its touches, one after the other, where the last true one was.
  void DoRegistItemEvent(std::string_view module, std::string_view key);
  void ReleaseAllRegistItemEvent() { entries_.clear(); }

 private:
  struct Entry {
    std::string module, key;
    std::vector<SLMouseEvent::Type> types;
  };
  std::vector<Entry>::iterator Find(std::string_view module, std::string_view key);

  SLUIMaker& maker_;
  std::vector<Entry> entries_;
};

}  // namespace ui
