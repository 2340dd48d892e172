// rehearsal.h
// A small scene that makes every program draw once. Graphics drivers finish a program only then,
// which would be seen in the middle of a fight.
#pragma once

#include "platform/draw3d/scene/view.h"

namespace platform::draw3d {

Ref<View> Rehearsal();

}  // namespace platform::draw3d
