/*
 * Turns the touches of a stage into downs, moves, ups and clicks for whoever listens. OnTouch
 * picks the finger to follow, Began, Moved and Ended keep its place, and Route hands each event to
 * the click calls, the listeners and the running modules. Press remembers the items that the
 * finger came down on, and TellOfEnd settles each of them as clicked or let go. Callbacks may
 * change modules or tap again in the middle of this, so lists are taken out or copied before
 * anyone is called.
 */
#include "ui/touches/touch_router.h"

#include <cmath>

#include "base/events/guarded.h"
#include "core/game_manager.h"
#include "core/ground.h"
#include "platform/app/application.h"
#include "platform/draw2d/tree/stage.h"
#include "ui/modules/scroll_areas.h"
#include "ui/sl_ui_maker.h"
#include "ui/touches/click_outside.h"
#include "ui/touches/touch_listeners.h"

namespace ui {

using platform::draw2d::Touch;
using platform::draw2d::TouchEvent;
using platform::draw2d::TouchPhase;

void TouchRouter::Connect(Node& root) {
  root_ = base::Weak<Node>(&root);
  scope_.Own(root.Listen(platform::draw2d::event::kTouch,
                         {&maker_, [this](base::Event& event) { OnTouch(event); }}));
}

// ---- Switches

// Among equals the one that came last lies on top.
void TouchRouter::CheckParentEvtPow() {
  std::vector<Ref<ModuleRecord>> running;
  for (const Ref<ModuleRecord>& module : maker_.modules.all()) {
    // Forgetting the number here gives a module that is shown again a new and higher one, which
    // puts it on top of its equals.
    if (!module->isRunning) module->shown = 0;
    // Children are left out, as the hit search reaches them through the module that holds them.
    if (!module->isRunning || module->isChild()) continue;
    if (module->shown == 0) module->shown = ++shown_;
    running.push_back(module);
  }
  std::ranges::sort(running, std::greater(), [](const auto& module) {
    return std::pair(module->parentEvtPow, module->shown);
  });
  highestPow_ = running.empty() ? 0 : std::max(0, running.front()->parentEvtPow);
  // One that stops is enough for its whole rank: with priorities 10, 10 and 5, where one of the
  // first two stops, both tens can still be reached but the 5 cannot.
  highestStops_ = std::ranges::any_of(running, [&](const auto& module) {
    return module->stopEvent && module->parentEvtPow == running.front()->parentEvtPow;
  });
  running_.Set(running);
  for (const Ref<ModuleRecord>& module : running) {
    const bool reached = module->parentEvtPow >= highestPow_ || !highestStops_;
    maker_.scrolls.ResetModuleScrollState(*module, reached);
  }
}

void TouchRouter::SetAllClickState(bool on, std::string owner) {
  const auto set = [this, on, owner = std::move(owner)] {
    // An owner holds the switch once, however often it turns clicks off, so a single "on" from it
    // is enough. Other owners' holds stay.
    if (!on && !offBy_.contains(owner)) offBy_[owner] = off_.Take(owner);
    if (!on) return;
    offBy_[owner].Cancel();
    offBy_.erase(owner);
  };
  // Not at once: a callback must not cut the touch that it hears of.
  maker_.game.ground.app.time.timers.After(1, {&maker_, set});
}

void TouchRouter::SetEventsState(bool modules, bool listeners, bool clickCalls) {
  modulesOn_ = modules;
  listenersOn_ = listeners;
  clickCallsOn_ = clickCalls;
}

// ---- One finger

void TouchRouter::OnTouch(base::Event& event) {
  const auto& touches = TouchEvent::Of(event).touches;
  const auto followed = [&](const Touch& touch) { return open_ && touch.id == id_; };
  for (const Touch& touch : touches) {
    // While clicks are off only ends get through, so that a finger that was already down can still
    // let go of what it pressed.
    if (off_.on() && !touch.ends()) continue;
    switch (touch.phase) {
      case TouchPhase::Began:
        // If the followed finger is not among these touches, the new one takes over and Began
        // drops the old touch.
        if (!followed(touch) && std::ranges::any_of(touches, followed)) return;  // a second finger
        id_ = touch.id;
        return Began(touch.position);
      case TouchPhase::Moved:
        return followed(touch) ? Moved(touch.position) : void();
      case TouchPhase::Ended:
        if (!followed(touch)) return;
        return off_.on() ? LoseTouch() : Ended(touch.position);
      case TouchPhase::Cancelled:
        return followed(touch) ? LoseTouch() : void();
      case TouchPhase::Hover:
        SetPosition(touch.position);
        return Route(SLMouseEvent::TYPE_HOVER);
      case TouchPhase::Stationary:
        break;
    }
  }
}

void TouchRouter::DispatchItemEvent() {
  const auto at = maker_.game.ground.app.pointers.position();
  Began({at.x, at.y});
  Ended({at.x, at.y});
}

void TouchRouter::KeepFinger() {
  const Ref<Node> root = root_.Lock();
  if (open_ && root && root->stage()) root->stage()->KeepTouch(id_);
}

void TouchRouter::SetPosition(Point at) {
  at_ = at;
  told_ = maker_.game.ground.app.surface.ToGame({at.x, at.y});
}

void TouchRouter::Began(Point at) {
  if (open_) LoseTouch();
  open_ = true;
  wandered_ = false;
  began_ = at;
  SetPosition(at);
  if (clickCallsOn_) maker_.clickCalls.OnBegan(told_.x, told_.y);
  Route(SLMouseEvent::TYPE_DOWN);
}

void TouchRouter::Moved(Point at) {
  SetPosition(at);
  // Once set it stays for the rest of the touch, even if the finger comes back. A move by 3 and 4
  // is a distance of 5, which is too far for a tolerance of 5 or less.
  wandered_ |= std::hypot(at.x - began_.x, at.y - began_.y) >= maker_.toleranceValue();
  Route(SLMouseEvent::TYPE_MOVE);
}

void TouchRouter::Ended(Point at) {
  // Closed before anyone is told, so that a callback that taps anew does not make Began lose this
  // touch.
  open_ = false;
  SetPosition(wandered_ ? at : began_);
  Route(SLMouseEvent::TYPE_UP);
}

// Whatever it pressed is let go, and nothing is clicked.
void TouchRouter::LoseTouch() {
  open_ = false;
  if (listenersOn_) Listen(SLMouseEvent::TYPE_UP);
  TellOfEnd();
}

// ---- One event

void TouchRouter::Route(Type type) {
  const bool ends = type == SLMouseEvent::TYPE_UP;
  // Once a click call takes the end, modules do not hear the up. What was pressed then counts as
  // left, not as clicked.
  const bool taken = ends && clickCallsOn_ && maker_.clickCalls.OnEnded(told_.x, told_.y);
  if (listenersOn_) Listen(type);
  if (modulesOn_) {
    if (type == SLMouseEvent::TYPE_MOVE) TellOfLeaving();
    if (!taken) TellModules(type);
  }
  // Must come after the modules, because Press marks there on which items the touch ended.
  if (ends) TellOfEnd();
}

void TouchRouter::Listen(Type type) {
  maker_.listeners.Tell({.type = type, .x = told_.x, .y = told_.y});
}

void TouchRouter::TellModules(Type type) {
  const auto running = running_.now();
  for (const Ref<ModuleRecord>& module : *running) {
    // Holds even where the finger misses the modules on top, unlike the stop by TellModule, which
    // needs a hit.
    if (module->parentEvtPow < highestPow_ && highestStops_) return;
    const bool takes = module->isRunning && module->canTouch && module->needEvent;
    if (takes && IsSeen(*module->parent) && !TellModule(*module, type)) return;
  }
}

bool TouchRouter::TellModule(ModuleRecord& module, Type type) {
  std::vector<Hit> hits = std::exchange(spareHits_, {});  // a callback may tap, too
  search_.Find(module, at_, type, hits);
  bool goesOn = true;
  for (const Hit& hit : hits) {
    if (!hit.stands()) continue;
    Press(hit, type);
    // A stop spares the modules below, not the remaining hits of this one.
    goesOn &= !module.stopEvent && !hit.module->stopEvent;
  }
  hits.clear();
  spareHits_ = std::move(hits);
  return goesOn;
}

void TouchRouter::Press(const Hit& hit, Type type) {
  const ClickArea& area = *hit.area;
  // Taken before the widget is told, since its callback may change the module.
  const TouchFun touchFun = hit.module->touchFun;
  const Value param = hit.module->touchCallParam;
  const auto known = std::ranges::find(pressed_, hit.area, &Pressed::area);
  if (type == SLMouseEvent::TYPE_DOWN && known == pressed_.end()) {
    pressed_.push_back({hit.area, area.told(), touchFun, param});
    if (area.eventType.has(SLMouseEvent::TYPE_OUT)) {
      pressed_.back().leaves = maker_.GetItemArea(hit.module->moduleName, area.key, -1, true);
    }
  } else if (type == SLMouseEvent::TYPE_UP && known != pressed_.end()) {
    known->up = true;
  }
  Tell(area.touchCall, type, hit.module->isRunning);
  Tell(touchFun, area.told(), type, param);
}

// ---- Ends

void TouchRouter::TellOfLeaving() {
  for (std::size_t i = 0; i < pressed_.size(); ++i) {
    if (!pressed_[i].leaves || pressed_[i].leaves->Contains({told_.x, told_.y})) continue;
    // Cleared before the call, so that leaving is told once for each press even if the finger
    // returns and leaves again.
    pressed_[i].leaves.reset();
    const Pressed pressed = pressed_[i];
    Tell(pressed.touchFun, pressed.key, SLMouseEvent::TYPE_OUT, pressed.param);
  }
}

void TouchRouter::TellOfEnd() {
  // Taken out first, so that a tap made by a callback starts with an empty list of its own.
  const std::vector<Pressed> all = std::exchange(pressed_, {});
  for (const Pressed& pressed : all) {
    // Widgets on which the finger did not end are released first, before any click is told.
    if (!pressed.up) Tell(pressed.area->touchCall, SLMouseEvent::TYPE_UP, false);
  }
  if (!modulesOn_) return;
  for (const Pressed& pressed : all) {
    // A finger that wandered but ended on the same item gets neither a click nor an up outside.
    if (pressed.up && wandered_) continue;
    const Type type = pressed.up ? SLMouseEvent::TYPE_CLICK : SLMouseEvent::TYPE_UP_OUT;
    Tell(pressed.area->touchCall, type, true);
    Tell(pressed.touchFun, pressed.key, type, pressed.param);
  }
}

void TouchRouter::Tell(const TouchFun& fun, Text key, Type type, const Value& param) const {
  try {
    fun({key, type, told_.x, told_.y, param});
  } catch (...) {
    base::ReportCurrentException("touch of " + std::string(key));
  }
}

void TouchRouter::Tell(const Weak<Widget>& widget, Type type, bool active) const {
  // Keeps the widget alive through its own callback, which may drop the last other reference.
  const Ref<Widget> keep = widget.Lock();
  if (!keep) return;
  try {
    keep->TouchEventCallback(type, told_.x, told_.y, active);
  } catch (...) {
    base::ReportCurrentException("touch of " + keep->name);
  }
}

}  // namespace ui
