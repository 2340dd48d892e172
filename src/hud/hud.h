// hud.h
// Enters the stages with a HUD into the world's table, leads the back key to them, and gives the
// controls their count-down. Made once, with the fights.
#pragma once

#include "hud/overlays/back_map_effect.h"
#include "stage/main_world_fun.h"

namespace hud {

class Hud : public base::Counted {
 public:
  Hud(ui::SLUIMaker& maker, stage::MainWorldFun& fights);

  // What its stages work with.
  ui::SLUIMaker& maker;
  stage::MainWorldFun& fights;
  const Ref<BackMapEffect> backMapEffect;
};

}  // namespace hud
