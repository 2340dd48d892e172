// rehearsal.h
// Small scenes that make every program draw once. Graphics drivers finish a program only then,
// which takes them up to half a second and would be seen in the middle of a fight.
#pragma once

#include "platform/draw3d/material/look.h"
#include "platform/draw3d/view/view.h"

namespace platform::draw3d {

class Rehearsal {
 public:
  Rehearsal();

  bool done() const { return waiting_.empty(); }
  // What is to be drawn next.
  const View& Next();

 private:
  void Add(Finish finish, bool skinned, float alpha);
  void AddParticles(bool scrolling);

  View view_;
  std::vector<Ref<Node>> waiting_;
};

}  // namespace platform::draw3d
