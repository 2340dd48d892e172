/*
 * Turns names into easing curves and works the curves out. The ones that speed up and slow down
 * are mirror images, so each pair rests on one formula.
 */
#include "platform/draw2d/motion/transition.h"

#include <array>
#include <string>
#include <utility>

#include "base/events/guarded.h"

namespace platform::draw2d {
namespace {

constexpr std::array<std::pair<std::string_view, Transition>, 6> kNames = {
    {{"linear", Transition::Linear},
     {"easeIn", Transition::In},
     {"easeOut", Transition::Out},
     {"easeInOut", Transition::InOut},
     {"easeInBack", Transition::InBack},
     {"easeOutBack", Transition::OutBack}}};

constexpr double kBack = 1.70158;  // overshoots by a tenth

double In(double p) { return p * p * p; }
// The cubic turned about the middle: at 0.5 it has come 1 - 0.125 = 0.875 of the way.
double Out(double p) { return 1 - In(1 - p); }
double OutBack(double p) {
  const double q = p - 1;
  return 1 + (kBack + 1) * q * q * q + kBack * q * q;
}

}  // namespace

Transition TransitionNamed(std::string_view name) {
  for (const auto& [known, transition] : kNames) {
    if (name == known) return transition;
  }
  if (!name.empty()) base::ReportError("tween", "unknown transition " + std::string(name));
  return Transition::Out;
}

double Ease(Transition transition, double p) {
  switch (transition) {
    case Transition::Linear:
      return p;
    case Transition::In:
      return In(p);
    case Transition::Out:
      return Out(p);
    case Transition::InOut:
      // Two half-size curves that meet at 0.5: a share of 0.25 gives 0.125 / 2 = 0.0625, and 0.75
      // gives (1 + 0.875) / 2 = 0.9375.
      return p < 0.5 ? In(2 * p) / 2 : (1 + Out(2 * p - 1)) / 2;
    case Transition::InBack:
      // Mirrors `OutBack`, so it first dips below 0.
      return 1 - OutBack(1 - p);
    case Transition::OutBack:
      return OutBack(p);
  }
  return p;
}

}  // namespace platform::draw2d
