// tween.h
// Leads numbers of an object to their end values within a time. What it may lead stands in the
// property table of the object's class.
//
//   auto tween = MakeRef<Tween>(panel, 0.3, Transition::OutBack);
//   tween->Lead("x", 100).Lead("alpha", 1);
//   tween->onComplete = {this, &Panel::OnShown};
//   stage->clock.Add(tween);
//
//   Tween::To(panel, 0.3, {{"x", 100}});   // the short form, on the application's clock
#pragma once

#include <initializer_list>
#include <vector>

#include "base/callback.h"
#include "base/properties.h"
#include "base/scope.h"
#include "platform/draw2d/motion/animation_clock.h"
#include "platform/draw2d/motion/transition.h"

namespace platform::draw2d {

// Start values are read when the first step begins, after the delay. The last step sets the exact
// end values, then calls `onUpdate`, then `onComplete`; the tween has left its clock by then and
// may be used again. 0 seconds end with the next step, never inside the call.
class Tween : public base::Task, public Animated {
 public:
  // The target is an object with properties, held weakly, or a record of numbers.
  Tween(const base::Value& target, double seconds, Transition transition = Transition::Out);
  ~Tween() override;

  // A property that is no number is left alone. Of several tweens on the same property the later
  // one wins.
  Tween& Lead(base::Name property, double end);

  double delay = 0;  // seconds
  base::Callback<> onStart, onUpdate, onComplete;
  // True: finished. False: removed, cancelled, or the target is gone; then nothing else is called.
  base::Callback<bool> onEnd;

  double totalTime() const { return seconds_; }
  double passedTime() const { return passed_; }
  bool isComplete() const { return passed_ >= seconds_ && started_; }
  // As new, without properties and callbacks.
  void Reset(const base::Value& target, double seconds, Transition transition = Transition::Out);

  struct End {
    base::Name property;
    double value;
  };
  static base::Handle<Tween> To(const base::Value& target, double seconds,
                                std::initializer_list<End> ends, base::Callback<> onUpdate = {},
                                base::Callback<> onComplete = {});
  // Ends all tweens of the target, on every clock.
  static void KillTweensOf(const base::Value& target);

  void Advance(double seconds) override;

 private:
  void OnCancel() override;

  struct Track;
  base::Weak<base::Host> host_;
  base::Value record_;
  double seconds_, passed_ = 0;
  Transition transition_;
  bool started_ = false;
  std::vector<Track> tracks_;
};

}  // namespace platform::draw2d
