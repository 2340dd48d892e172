#include "base/life/ref.h"

#include <vector>

#include "base/events/guarded.h"

namespace base {
namespace {

// Set when the thread's yard is gone: objects that statics still hold are then destroyed at once.
thread_local bool closed = false;

struct Yard {
  ~Yard() { closed = true; }
  std::vector<Counted*> waiting;
  std::size_t next = 0;  // of `waiting`, to be destroyed
  int keepers = 0;
  int drains = 0;  // under way, one inside the other
};

Yard& yard() {
  thread_local Yard yard;
  return yard;
}

}  // namespace

Counted::~Counted() {
  if (!watch_) return;
  watch_->alive = false;
  DropWatch(watch_);
}

void Counted::DropWatch(Watch* watch) {
  if (watch && --watch->users == 0) delete watch;
}

Counted::Watch* Counted::watch() {
  if (!watch_) {
    watch_ = new Watch;
    watch_->alive = !released_;
  }
  return watch_;
}

void Counted::Release() {
  if (released_) return;  // a Ref made from `this` after the release has gone again
  released_ = true;
  if (watch_) watch_->alive = false;
  Guarded("release", [this] { OnReleased(); });
  if (atOnce_ || closed) {
    delete this;
    return;
  }
  yard().waiting.push_back(this);
  if (yard().keepers == 0 && yard().drains == 0) Graveyard::Drain();
}

void Graveyard::Drain() {
  if (closed) return;
  Yard& here = yard();
  ++here.drains;
  while (here.next < here.waiting.size()) delete here.waiting[here.next++];
  if (--here.drains > 0) return;
  here.waiting.clear();
  here.next = 0;
}

Graveyard::Keeper::Keeper() { ++yard().keepers; }

Graveyard::Keeper::~Keeper() {
  if (closed) return;
  if (--yard().keepers == 0) Drain();
}

}  // namespace base
