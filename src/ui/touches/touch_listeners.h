// touch_listeners.h
// Those who hear all touches, wherever they are, before any module does: scroll areas and the like.
// One for each name; the highest `pow` first, and none can stop another.
#pragma once

#include <string>

#include "ui/touches/roll.h"
#include "ui/widget.h"

namespace ui {

class TouchListeners {
 public:
  void RegistEvent(std::string name, const TouchFun& fun, int pow, TouchTypes types);
  void RemoveRegistEvent(Text name);
  // Off: it hears nothing for a while.
  void SetState(Text name, bool on);

  std::size_t count() const { return listeners_.now()->size(); }

  void Tell(const ItemTouch& touch) const;

 private:
  struct Listener : base::Counted {
    std::string name;
    TouchFun fun;
    int pow = 0;
    TouchTypes types = TouchTypes::All();
    bool on = true;
  };
  Listener* Find(Text name) const;

  Roll<Ref<Listener>> listeners_;
};

}  // namespace ui
