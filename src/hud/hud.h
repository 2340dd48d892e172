// hud.h
// Enters the stages with a HUD into the world's table, and leads the back key to them. Made once,
// with the fights.
#pragma once

#include "stage/main_world_fun.h"
#include "ui/sl_ui_maker.h"

namespace hud {

class Hud : public base::Counted {
 public:
  Hud(ui::SLUIMaker& maker, stage::MainWorldFun& fights);
};

}  // namespace hud
