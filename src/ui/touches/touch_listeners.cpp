/*
 * Keeps the listeners sorted by falling `pow` and tells a touch to those that are on and want its
 * type. A change puts a new list into the roll, but both lists share the listener objects. So a
 * touch on its way keeps its order, yet sees at once that a listener was switched off.
 */
#include "ui/touches/touch_listeners.h"

#include <functional>

#include "base/events/guarded.h"

namespace ui {

TouchListeners::Listener* TouchListeners::Find(Text name) const {
  const auto list = listeners_.now();
  const auto found =
      std::ranges::find_if(*list, [&](const auto& listener) { return listener->name == name; });
  return found == list->end() ? nullptr : found->get();
}

void TouchListeners::RegistEvent(std::string name, const TouchFun& fun, int pow, TouchTypes types) {
  Ref<Listener> listener(Find(name));
  if (!listener) listener = base::MakeRef<Listener>();
  listener->name = std::move(name);
  listener->fun = fun;
  listener->pow = pow;
  listener->types = types;
  listener->on = true;

  auto list = *listeners_.now();
  if (std::ranges::find(list, listener) == list.end()) list.push_back(listener);
  // Stable, so that equals keep their order: added with 5, 9 and 5, the second is heard first,
  // then the first, then the third.
  std::ranges::stable_sort(list, std::greater(), [](const auto& each) { return each->pow; });
  listeners_.Set(std::move(list));
}

void TouchListeners::RemoveRegistEvent(Text name) {
  if (Listener* listener = Find(name)) listener->on = false;  // also for a touch on its way
  listeners_.RemoveIf([&](const auto& listener) { return listener->name == name; });
}

void TouchListeners::SetState(Text name, bool on) {
  if (Listener* listener = Find(name)) listener->on = on;
}

void TouchListeners::Tell(const ItemTouch& touch) const {
  const auto list = listeners_.now();
  for (const auto& listener : *list) {
    if (!listener->on || !listener->types.has(touch.type)) continue;
    try {
      listener->fun(touch);
    } catch (...) {
      base::ReportCurrentException("touch listener " + listener->name);
    }
  }
}

}  // namespace ui
