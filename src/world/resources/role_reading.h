// role_reading.h
// What both readers of a role's description use.
#pragma once

#include "world/resources/role_descriptor.h"

namespace world {

// One frame of an action, as its author wrote it.
FrameRecord ReadFrame(const base::Value& data);

}  // namespace world
