// event_source.h
// Whoever tells what happens in a fight: the world's clock, the stage, its objects, their drivers,
// the camera. Scripts listen, too:
//
//   stage.addEventListener(WorldEvent.DIE, onDie);     // onDie(event): {type, data, target}
//
// What they are told is a copy of their own, and they hear nothing once the stage is over.
#pragma once

#include "base/events/event.h"

namespace world {

class EventSource : public base::Dispatcher {
 public:
  using base::Dispatcher::Dispatcher;

  static const base::PropertyTable& Properties();
  const base::PropertyTable& properties() const override { return Properties(); }

 protected:
  // Holds what scripts have subscribed to, until the stage ends; null: they may not.
  virtual base::Scope* subscriptions() { return nullptr; }

 private:
  void AddEventListener(const std::string& type, const base::Value& function, int priority);
  void RemoveEventListener(const std::string& type, const base::Value& function);
  bool HasEventListener(const std::string& type) const;
};

}  // namespace world
