// event.h
// Events and those who listen to them: falling priority, then the order of registration.
//
//   source.Listen("changeState", {this, &Panel::OnState});
//   source.Dispatch("changeState", state);
#pragma once

#include <unordered_map>
#include <vector>

#include "base/events/callback.h"
#include "base/life/scope.h"
#include "base/properties/properties.h"
#include "base/text/name.h"
#include "base/value/value.h"

namespace base {

class Dispatcher;

struct Event {
  Event(Name type, Value data = {}) : type(type), data(std::move(data)) {}
  virtual ~Event() = default;

  // No later listener of this dispatch hears it.
  void Stop() { stopped = true; }

  Name type;
  Value data;
  Dispatcher* target = nullptr;  // who dispatches it; set by Dispatch
  bool stopped = false;
};

// An event source. Dispatching is synchronous and takes no memory; an error in a listener is
// reported and the others still run. A dispatch of the same type inside a listener is one of its
// own. If a listener releases the dispatcher, the rest is not called.
class Dispatcher : public Host {
 public:
  using Listener = Callback<Event&>;
  // What happens to a listener that is removed while its event is on the way.
  enum class Removed { Skipped, CalledOnceMore };

  explicit Dispatcher(Removed removed = Removed::Skipped);
  ~Dispatcher() override;

  // The same callback on the same type counts once and keeps its place and priority. A listener
  // added during a dispatch hears the next one.
  Handle<> Listen(Name type, Listener listener, int priority = 0);
  void Unlisten(Name type, const Listener& listener);
  void UnlistenAll();
  bool hasListener(Name type) const;

  // False when a listener stopped the event.
  bool Dispatch(Event& event);
  bool Dispatch(Name type, Value data = {});

 protected:
  // Somebody listens to this type now: for sources whose events cost something.
  virtual void OnListened(Name /*type*/) {}

 private:
  class Row;  // the listeners of one type
  Removed removed_;
  std::unordered_map<Name, Ref<Row>> rows_;
};

}  // namespace base
