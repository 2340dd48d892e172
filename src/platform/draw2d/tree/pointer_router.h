// pointer_router.h
// Brings the pointers of the application to the nodes of one stage: as touches on a GPU stage, as
// presses and clicks on the classic layer.
#pragma once

#include <map>

#include "platform/app/input/pointer.h"
#include "platform/draw2d/tree/touch.h"

namespace platform::draw2d {

class PointerRouter {
 public:
  explicit PointerRouter(Container& root) : root_(root) {}

  // While `locked` nobody hears anything but the ends of what he knows, as cancelled ones.
  void Touch(const app::Pointers& pointers, app::PointerEvent& event, bool locked);
  void Press(app::PointerEvent& event, bool locked);

  // Down at present, oldest first; behind them those that rest.
  const Touches& touches() const { return touches_; }
  // However long this one rests, no other takes over from it.
  void Keep(int id);
  Ref<Node> NodeAt(Point onStage) const;

 private:
  using Path = std::vector<Ref<Node>>;  // from a node to the root
  Touches::iterator Find(int id);
  void PassResting(const app::Pointers& pointers);
  bool Tell(int id, TouchPhase phase);  // false: somebody stopped it
  Path PathFrom(const Ref<Node>& node) const;
  void Tell(const Path& path, base::Name type, const Ref<Node>& hit, app::PointerEvent& event);
  void LeaveTo(const Path& path, app::PointerEvent& event);

  Container& root_;
  Touches touches_;
  std::map<int, Path> pressed_;
  Path under_;  // the mouse, or the last finger
};

}  // namespace platform::draw2d
