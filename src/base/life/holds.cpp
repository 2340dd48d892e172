/*
 * Keeps one entry per hold in a list of owners, added by Take and removed when the hold is
 * cancelled, and reports only the change between empty and not empty.
 */
#include "base/life/holds.h"

#include <algorithm>

namespace base {

struct Holds::Hold final : Task {
  Hold(Holds& holds, std::string owner) : holds(&holds), owner(std::move(owner)) {}
  void OnCancel() override {
    if (holds) holds->Drop(owner);
  }
  // Weak, so that a hold may outlive its switch and is then cancelled without effect.
  Weak<Holds> holds;
  std::string owner;
};

Handle<> Holds::Take(std::string owner) {
  owners_.push_back(owner);
  const Ref<Task> hold = MakeRef<Hold>(*this, std::move(owner));
  if (owners_.size() == 1 && changed_) changed_(true);
  return hold;
}

void Holds::Drop(const std::string& owner) {
  owners_.erase(std::find(owners_.begin(), owners_.end(), owner));
  if (owners_.empty() && changed_) changed_(false);
}

}  // namespace base
