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
  int keepers = 0;
  bool draining = false;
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
  if (yard().keepers == 0) Graveyard::Drain();
}

void Graveyard::Drain() {
  if (closed) return;
  Yard& here = yard();
  if (here.draining) return;
  here.draining = true;
  for (std::size_t i = 0; i < here.waiting.size(); ++i) delete here.waiting[i];
  here.waiting.clear();
  here.draining = false;
}

Graveyard::Keeper::Keeper() { ++yard().keepers; }

Graveyard::Keeper::~Keeper() {
  if (closed) return;
  if (--yard().keepers == 0) Drain();
}

}  // namespace base
