// role_reading.h
// One frame of an action, as its author wrote it.
#pragma once

#include "world/resources/role_descriptor.h"

namespace world {

FrameRecord ReadFrame(const base::Value& data);

}  // namespace world
