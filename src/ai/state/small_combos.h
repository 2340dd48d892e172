// small_combos.h
// The three rows of keys that everybody knows.
#pragma once

#include "ai/character/combos.h"

namespace ai {

struct SmallCombos {
  base::Ref<ActCmb> idleCtrlList;      // strolls through his own ground
  base::Ref<ActCmb> turnRoundToEnemy;  // turns without a step
  base::Ref<ActCmb> attDirCtrlList;    // turns and strikes

  static const SmallCombos& Get();
};

}  // namespace ai
