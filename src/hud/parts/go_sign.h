// go_sign.h
// Says that the fight goes on further along: it blinks at that edge of the picture while nobody is
// left here, and the hero does not go there of himself.
#pragma once

#include <array>

#include "hud/sheet.h"

namespace stage {
class GameCopyBase;
}

namespace hud {

class GoSign : public Image {
 public:
  GoSign(const ui::SLUIMaker& maker, double screenWidth);

  void Tick(const stage::GameCopyBase& stage);

 private:
  using Sides = std::array<Ref<Texture>, 2>;  // to the left, to the right

  const Sides dark_, lit_;
  const double screenWidth_;
  int tick_ = 0;
  int waits_ = 0;    // half seconds in which he has not come nearer
  double left_ = 0;  // of his way
};

}  // namespace hud
