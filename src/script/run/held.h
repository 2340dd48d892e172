// held.h
// How much memory can be reached from some values.
#pragma once

#include <vector>

#include "base/value/value.h"

namespace script {

// In bytes, about. What several hold counts once; of the program's objects only those of scripts
// are looked into.
std::size_t Held(std::vector<const base::Value*> from);

}  // namespace script
