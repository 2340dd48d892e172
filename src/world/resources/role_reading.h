// role_reading.h
// What both readers of a role's description use.
#pragma once

#include "world/resources/role_descriptor.h"

namespace world {

// One frame of an action, as its author wrote it.
FrameRecord ReadFrame(const base::Value& data);

// None: the author left it out.
inline std::optional<int> WholeOf(const base::Value& value) {
  return value.isNothing() ? std::nullopt : std::optional(value.toInt());
}

}  // namespace world
