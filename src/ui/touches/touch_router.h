// touch_router.h
// From a finger on the main stage to those who hear of it: taps beside, listeners, and then the
// modules from the highest priority down. Each callback is guarded by itself.
//
// One finger is followed at a time; one that has rested for a while gives way to the next. A touch
// that hardly moves counts where it began.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "base/life/holds.h"
#include "platform/app/picture/surface.h"
#include "platform/draw2d/tree/touch.h"
#include "ui/touches/hit_search.h"
#include "ui/touches/roll.h"

namespace ui {

class TouchRouter {
 public:
  explicit TouchRouter(SLUIMaker& maker) : maker_(maker), search_(maker) {}

  // Listens to a stage.
  void Connect(Node& root);

  // Modules were shown or hidden, or have another priority.
  void CheckParentEvtPow();

  void SetAllClickState(bool on, std::string owner);
  void SetEventsState(bool modules, bool listeners, bool clickCalls);
  void DispatchItemEvent();
  // Who speaks rests for a purpose: no other finger takes over from the one that is followed.
  void KeepFinger();
  bool isFollowing() const { return open_; }

  // Where the last touch was told to be.
  platform::app::GamePoint position() const { return told_; }

 private:
  using Type = SLMouseEvent::Type;
  // An item on which the finger came down, with the callbacks of that moment.
  struct Pressed {
    Ref<ClickArea> area;
    std::string key;
    TouchFun touchFun;
    Value param;
    bool up = false;             // the touch ended on it
    std::optional<Rect> leaves;  // until the finger has left it; game units
  };

  void OnTouch(base::Event& event);
  void Began(Point at);
  void Moved(Point at);
  void Ended(Point at);
  void LoseTouch();

  void Route(Type type);
  void Listen(Type type);
  void TellModules(Type type);
  bool TellModule(ModuleRecord& module, Type type);  // false: those below it hear nothing
  void Press(const Hit& hit, Type type);
  void TellOfLeaving();
  void TellOfEnd();

  void Tell(const TouchFun& fun, Text key, Type type, const Value& param) const;
  void Tell(const Weak<Widget>& widget, Type type, bool active) const;
  void SetPosition(Point at);

  SLUIMaker& maker_;
  HitSearch search_;
  base::Scope scope_;
  base::Weak<Node> root_;

  bool modulesOn_ = true, listenersOn_ = true, clickCallsOn_ = true;
  base::Holds off_;
  std::map<std::string, base::Handle<>> offBy_;

  Roll<Ref<ModuleRecord>> running_;  // the highest priority first
  int shown_ = 0;                    // counts what came into sight
  int highestPow_ = 0;
  bool highestStops_ = false;

  // The touch that is followed.
  bool open_ = false;
  int id_ = 0;
  Point began_, at_;               // surface units
  platform::app::GamePoint told_;  // the same place as callbacks hear it
  bool wandered_ = false;          // further than a click may
  std::vector<Pressed> pressed_;
  std::vector<Hit> spareHits_;
};

}  // namespace ui
