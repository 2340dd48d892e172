// simulated_touches.h
// Touches that are told to a module as if a finger had made them.
#pragma once

#include <string>
#include <vector>

#include "ui/widget.h"

namespace ui {

class SimulatedTouches {
 public:
  explicit SimulatedTouches(SLUIMaker& maker) : maker_(maker) {}

  void RegistItemEvent(Text module, Text key, std::vector<SLMouseEvent::Type> types);
  // The first entry of an item.
  void UnRegistItemEvent(Text module, Text key);
  // Tells the module its touches, one after the other, where the last true one was.
  void DoRegistItemEvent(Text module, Text key);
  void ReleaseAllRegistItemEvent() { entries_.clear(); }

 private:
  struct Entry {
    std::string module, key;
    std::vector<SLMouseEvent::Type> types;
  };
  std::vector<Entry>::iterator Find(Text module, Text key);

  SLUIMaker& maker_;
  std::vector<Entry> entries_;
};

}  // namespace ui
