/*
 * Turns the pointers of the application into events for nodes. Touch keeps the list of known
 * touches and Press the paths of pressed pointers; both find a target with NodeAt, get the way
 * from it up to the root from PathFrom, and let one of the two Tell dispatch along it. Listeners
 * run in the middle of these methods and may change the tree, so the paths own their nodes.
 */
#include "platform/draw2d/tree/pointer_router.h"

#include <algorithm>

#include "platform/draw2d/tree/container.h"

namespace platform::draw2d {
namespace {

using app::PointerPhase;

// A way through the tree is needed for each move of a finger, so the memory of the last ones is
// used again. Listeners may cause further moves: each takes its own.
class Spare {
 public:
  using Path = std::vector<Ref<Node>>;

  static Path Take() {
    auto& paths = All();
    if (!paths.empty()) {
      Path path = std::move(paths.back());
      paths.pop_back();
      return path;
    }
    constexpr std::size_t kUsualDepth = 24;
    Path path;
    path.reserve(kUsualDepth);
    return path;
  }
  static void Give(Path path) {
    // Clearing lets go of the nodes, so that a spare path keeps none alive; the memory stays for
    // the next Take.
    path.clear();
    All().push_back(std::move(path));
  }

 private:
  static std::vector<Path>& All() {
    thread_local std::vector<Path> paths;
    return paths;
  }
};

bool Holds(const std::vector<Ref<Node>>& path, const Ref<Node>& node) {
  return std::find(path.begin(), path.end(), node) != path.end();
}

TouchPhase PhaseOf(PointerPhase phase) {
  switch (phase) {
    case PointerPhase::Began:
      return TouchPhase::Began;
    case PointerPhase::Moved:
      return TouchPhase::Moved;
    case PointerPhase::Ended:
      return TouchPhase::Ended;
    case PointerPhase::Cancelled:
      return TouchPhase::Cancelled;
    default:
      return TouchPhase::Hover;
  }
}

}  // namespace

std::string_view TextOf(TouchPhase phase) {
  // Indexed by the value of the phase, so the order must match the enumerators of TouchPhase.
  constexpr std::array<std::string_view, 6> kTexts = {"began", "moved", "stationary",
                                                      "ended", "hover", "cancelled"};
  return kTexts[static_cast<std::size_t>(phase)];
}

Ref<Node> PointerRouter::NodeAt(Point onStage) const {
  Node* hit = root_.HitAt(root_.ToLocal(onStage));
  return Ref<Node>(hit ? hit : &root_);
}

// A target that has left the stage still hears of its touch, and so does the root.
PointerRouter::Path PointerRouter::PathFrom(const Ref<Node>& node) const {
  Path path = Spare::Take();
  for (Node* each = node.get(); each; each = each->parent()) path.emplace_back(each);
  if (path.empty() || path.back().get() != &root_) path.emplace_back(&root_);
  return path;
}

Touches::iterator PointerRouter::Find(int id) {
  return std::ranges::find(touches_, id, &draw2d::Touch::id);
}

void PointerRouter::Keep(int id) {
  if (const auto touch = Find(id); touch != touches_.end()) touch->keeps = true;
}

void PointerRouter::Touch(const app::Pointers& pointers, app::PointerEvent& event, bool locked) {
  const Point at{event.surface.x, event.surface.y};
  const TouchPhase phase = locked && event.ends() ? TouchPhase::Cancelled : PhaseOf(event.phase);
  if (Find(event.id) == touches_.end()) {
    const bool begins = phase == TouchPhase::Began || phase == TouchPhase::Hover;
    if (!begins || locked) return;
    if (phase == TouchPhase::Began) PassResting(pointers);
    // New touches go in before the first passed one, which keeps the order of the list: with 1 and
    // 2 active and 7 passed, touch 3 gives 1, 2, 3, 7.
    touches_.insert(std::ranges::find(touches_, true, &draw2d::Touch::passed),
                    {event.id, phase, at, at, NodeAt(at), event.time});
  }
  const auto touch = Find(event.id);
  touch->previous = std::exchange(touch->position, at);
  touch->time = event.time;
  // A passed touch was told Cancelled already and hears no more. Under a lock the position is
  // still followed, but only the cancelled end goes out.
  const bool isHeard = !touch->passed && (!locked || phase == TouchPhase::Cancelled);
  if (isHeard && !Tell(event.id, phase)) event.Stop();
  if (event.ends() || phase == TouchPhase::Hover) {
    // Erased by id, as listeners have run since `touch` was found. A hover is not kept, so its
    // next event is hit-tested afresh, while a finger stays with the target it began on.
    std::erase_if(touches_, [&](const auto& each) { return each.id == event.id; });
  }
}

// The next finger counts in their place.
void PointerRouter::PassResting(const app::Pointers& pointers) {
  // By index, because Tell runs listeners that may change the list. The passed ones move back only
  // after the loop, as doing it inside would shift the indexes.
  for (std::size_t i = 0; i < touches_.size(); ++i) {
    draw2d::Touch& touch = touches_[i];
    if (touch.passed || touch.keeps || !pointers.rests(touch.id)) continue;
    touch.passed = true;
    Tell(touch.id, TouchPhase::Cancelled);
  }
  std::ranges::stable_partition(touches_, std::logical_not(), &draw2d::Touch::passed);
}

bool PointerRouter::Tell(int id, TouchPhase phase) {
  for (auto& touch : touches_) touch.phase = touch.id == id ? phase : TouchPhase::Stationary;
  const auto touch = Find(id);
  const bool ends = touch->ends();
  TouchEvent all(touches_);
  Path path = PathFrom(touch->target);
  for (const Ref<Node>& node : path) {
    if (node->Dispatch(all)) continue;
    // A stop cuts the way short, except for an ending touch: its flag is cleared and the rest
    // still hear it, so nobody waits for a touch that is gone.
    if (!ends) break;
    all.stopped = false;
  }
  Spare::Give(std::move(path));
  return !all.stopped;
}

void PointerRouter::Tell(const Path& path, base::Name type, const Ref<Node>& hit,
                         app::PointerEvent& event) {
  PressEvent press(type);
  press.id = event.id;
  press.hit = hit;
  press.onStage = {event.game.x, event.game.y};
  for (const Ref<Node>& node : path) {
    press.local = node->ToLocal(press.onStage);
    if (node->Dispatch(press)) continue;
    event.Stop();
    if (type != event::kRelease) return;
    press.stopped = false;
  }
}

void PointerRouter::LeaveTo(const Path& path, app::PointerEvent& event) {
  Path before = Spare::Take();
  before.swap(under_);
  // Replaced before anyone is told, so a listener that leads back here compares with the new path.
  // From text, button, root to button, root only the text hears kOut.
  under_ = path;
  for (const Ref<Node>& node : before) {
    if (!Holds(path, node)) Tell({node}, event::kOut, node, event);
  }
  Spare::Give(std::move(before));
}

void PointerRouter::Press(app::PointerEvent& event, bool locked) {
  if (locked && !(event.ends() && pressed_.contains(event.id))) return;
  const Ref<Node> hit = NodeAt({event.game.x, event.game.y});
  Path path = PathFrom(hit);
  LeaveTo(path, event);
  if (event.phase == PointerPhase::Began) {
    pressed_[event.id] = path;
    Tell(path, event::kPress, hit, event);
  } else if (event.ends()) {
    // Taken out before the listeners run, so the pointer no longer counts as pressed by then. It
    // is empty when no press was recorded, and then no click follows.
    const auto pressed = pressed_.extract(event.id);
    Tell(path, event::kRelease, hit, event);
    if (locked || event.phase == PointerPhase::Cancelled || pressed.empty()) return;
    // Clicked is what holds both ends: a button whose picture was pressed and whose text released.
    Path both;
    for (const Ref<Node>& node : path) {
      if (Holds(pressed.mapped(), node)) both.push_back(node);
    }
    if (!both.empty()) Tell(both, event::kClick, hit, event);
  }
  Spare::Give(std::move(path));
}

}  // namespace platform::draw2d
