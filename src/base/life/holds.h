// holds.h
// A switch with several users, such as "touches off", "paused" or "muted": it is on while at least
// one hold is there, so nobody can free what another one needs.
//
//   scope_.Own(touchesOff_.Take("busy"));
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "base/life/scope.h"

namespace base {

class Holds : public Counted {
 public:
  // Called with the new state each time it changes.
  explicit Holds(std::function<void(bool)> changed = {}) : changed_(std::move(changed)) {}

  // On until the handle is cancelled. The owner's name helps to find who forgot it.
  Handle<> Take(std::string owner);
  bool on() const { return !owners_.empty(); }
  const std::vector<std::string>& owners() const { return owners_; }

 private:
  struct Hold;
  void Drop(const std::string& owner);
  std::vector<std::string> owners_;
  std::function<void(bool)> changed_;
};

}  // namespace base
