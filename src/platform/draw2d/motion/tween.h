// tween.h
// Leads numbers of an object to their end values within a time. What it may lead stands in the
// property table of the object's class.
//
//   auto tween = MakeRef<Tween>(panel, 0.3, Transition::OutBack);
//   tween->Lead("x", 100).Lead("alpha", 1);
//   tween->onComplete = {this, &Panel::OnShown};
//   scope_.Own(tween->Start(stage->clock));
//
//   Tween::To(panel, 0.3, {{"x", 100}});   // the short form, on the application's clock
#pragma once

#include <initializer_list>
#include <vector>

#include "base/events/callback.h"
#include "base/life/scope.h"
#include "base/properties/properties.h"
#include "platform/draw2d/motion/animation_clock.h"
#include "platform/draw2d/motion/transition.h"

namespace platform::draw2d {

// Start values are read when the first step begins, after the delay. The last step sets the exact
// end values, then calls `onUpdate`, then `onComplete`; the tween has left its clock by then and
// may be started again. 0 seconds end with the next step, never inside the call.
class Tween : public base::Counted, public Animated {
 public:
  // The target is an object with properties, which is held weakly, or a record of numbers.
  Tween(const base::Value& target, double seconds, Transition transition = Transition::Out);
  ~Tween() override;

  // In the units of data. A property that is no number is left alone; of several tweens on the same
  // one the later wins.
  Tween& Lead(base::Name property, double end);
  // By a row of its table, or of that of a base class.
  Tween& Lead(const base::Property& property, double end);

  double delay = 0;  // seconds
  base::Callback<> onStart, onUpdate, onComplete;
  // True: finished. False: stopped, or the target is gone; then nothing else is called.
  base::Callback<bool> onEnd;

  // Begins anew; the same as adding it to the clock. Cancelling the handle stops it.
  base::Handle<> Start(AnimationClock& clock);
  // Leaves the values that are reached.
  void Stop();

  bool isComplete() const { return complete_; }
  // As new, without properties and callbacks.
  void Reset(const base::Value& target, double seconds, Transition transition = Transition::Out);

  struct End {
    base::Name property;
    double value;
  };
  static base::Handle<> To(const base::Value& target, double seconds,
                           std::initializer_list<End> ends, base::Callback<> onUpdate = {},
                           base::Callback<> onComplete = {});
  // Stops all tweens of the target, on every clock.
  static void KillTweensOf(const base::Value& target);

  void Advance(double seconds) override;
  void OnClock(AnimationClock* clock) override;

 private:
  class Run;
  struct Track {
    base::Name name;
    const base::Property* property;  // null: a member of the record
    double start, end;
    bool leads;  // in this run: until another tween takes the property over
  };

  Tween& Lead(base::Name name, const base::Property* property, double end);
  bool Leads(const base::Value& target) const;
  bool targetThere() const { return host_ || record_.isRecord(); }
  void Begin();
  void Apply(double share);
  void Complete();
  void FinishRun();

  base::Weak<base::Host> host_;
  base::Value record_;
  double seconds_ = 0, passed_ = 0;
  Transition transition_ = Transition::Out;
  bool started_ = false, complete_ = false;
  std::vector<Track> tracks_;
  AnimationClock* clock_ = nullptr;
  base::Handle<Run> run_;
};

}  // namespace platform::draw2d
