// nodes.h
// What the nodes of an effect description do to the particles of a layer.
#pragma once

#include "effects/particles/values.h"

namespace effects {

// Throws for an unknown one. The time of a layer is no node here: the layer reads it.
platform::draw3d::particles::Node ReadNode(const base::Value& record, Values& values);

}  // namespace effects
