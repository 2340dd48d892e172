// expand.h
// Levels and roles are written short and read long: {"frames": 6, …} in a list stands for six equal
// records without that key.
#pragma once

#include "base/value/value.h"

namespace content {

// The long form. Throws when two records of one list have the same id.
base::Value Expand(const base::Value& source);

}  // namespace content
