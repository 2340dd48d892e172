// game_timer.h
// The seconds until the skill is charged. Over its button they glint; over the hero, while he gathers
// power, they pulse.
#pragma once

#include "control/widgets/count_down.h"
#include "hud/sheet.h"
#include "world/world.h"

namespace hud {

class GameTimer : public control::CountDown {
 public:
  GameTimer(ui::SLUIMaker& maker, world::World& world);

  void Show(int seconds, bool gathers) override;
  void Hide() override;

 private:
  void OnTick();
  void Pulse();
  void Glint();

  const Ref<Container> timeShowContainer_;  // digits above their glint
  const Ref<Image> effectImage_;
  std::vector<Ref<Texture>> vector_;
  bool gathers_ = false;
  int frameRate_ = 0, effectFrameRate_ = 0;  // ticks of the pulse, and of the glint
  base::Scope scope_;
};

}  // namespace hud
