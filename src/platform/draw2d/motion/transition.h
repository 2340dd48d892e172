// transition.h
// How a motion runs over its time.
#pragma once

#include <string_view>

namespace platform::draw2d {

enum class Transition { Linear, In, Out, InOut, InBack, OutBack };

// "linear", "easeIn", "easeOut", "easeInOut", "easeInBack", "easeOutBack". "" is `Out`; so is an
// unknown name, which is reported once.
Transition TransitionNamed(std::string_view name);

// The share of the way at the share `p` of the time; both 0 to 1, `Back` overshoots.
double Ease(Transition transition, double p);

}  // namespace platform::draw2d
