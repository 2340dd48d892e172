// flying_name.h
// The name of a stage on a screen of its own: it flies in, growing, and stands in the middle, with
// the level's number below it. Banner and pause screen are made of it.
#pragma once

#include "hud/sheet.h"
#include "world/fight_order.h"

namespace hud {

class FlyingName {
 public:
  FlyingName(Sheet& sheet, const world::FightOrder& order, const Ref<Texture>& name,
             double stretch);

  // Its background is large: it is decoded while a stage loads.
  static void Prepare(core::Ground& ground);

  void Start();
  bool FlyIn();   // one frame; false: it stands
  bool FlyOut();  // to the right; false: it is gone
  void Blink();   // the number, while the name stands
  void Stand();   // the number shows for good

 private:
  void Place(double x, double away);  // 0 in the middle, 1 at the edge

  Sheet& sheet_;
  const Ref<Image> back_;
  const Ref<Container> infoSp_;
  Ref<TextField> levelText_;
  int center_ = 0, frame_ = 0;
  bool rises_ = true;
};

}  // namespace hud
