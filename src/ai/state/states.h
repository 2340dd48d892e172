// states.h
// How a steered fighter behaves from tick to tick. He rests, looks round and decides; whatever he
// does then ends in resting again.
//
//   REST → approach, circle, strike, turn, step aside, a combo, back into the picture or to his
//          own ground, a stroll → REST
#pragma once

#include "ai/role/acd_role.h"

namespace ai {

// The keys of this tick, or null: he keeps pressing what he presses.
using Keys = const control::KeyBoardCtrl*;

// One tick in the state that the fighter is in. It may lead on through others.
Keys Execute(FSMAcdRole& role);
// Enters a state. Null, and all stays as it was, when the fighter cannot do that now.
Keys GotoThisState(AcdStateName name, FSMAcdRole& role);

}  // namespace ai
