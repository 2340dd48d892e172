// cui.h
// What the framework asks of a screen. There is one object for the whole run; it is shown and
// closed many times and must be ready for the next `init` after each `release`.
#pragma once

#include "base/life/scope.h"
#include "platform/draw2d/tree/container.h"

namespace core {

class CUi : public platform::draw2d::Container {
 public:
  virtual void init() {}     // it is shown: build it
  virtual void release() {}  // it is closed: free what was built
  virtual void sleep() {}    // it is put aside, still built
  virtual void wakeup() {}   // it is back
  virtual void refresh() {}  // it stands, and its state was set again

  // What it listens to and waits for while it is open. Cleared before and after `release`.
  base::Scope opening;
};

}  // namespace core
