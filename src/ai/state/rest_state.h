// rest_state.h
// The hub of all behaviour: a fighter catches his breath, then decides what to do next.
#pragma once

#include "ai/state/states.h"

namespace ai {

Keys EnterRest(FSMAcdRole& role);
Keys Decide(FSMAcdRole& role);

}  // namespace ai
