/*
 * Samples the hero's distance to the way on every 15 ticks and, once he has come no nearer twice
 * running, blinks a sign at the screen edge that lies that way.
 */
#include "hud/parts/go_sign.h"

#include <cmath>

#include "stage/game_copy_base.h"
#include "ui/pictures/sl_texture_atlas.h"

namespace hud {

GoSign::GoSign(const ui::SLUIMaker& maker, double screenWidth)
    : dark_{maker.atlas.GetTexture("go0_left"), maker.atlas.GetTexture("go0")},
      lit_{maker.atlas.GetTexture("go1_left"), maker.atlas.GetTexture("go1")},
      screenWidth_(screenWidth) {
  constexpr double kTop = 150;  // below the clock
  name = "go";
  touchable = false;
  SetY(kTop);
  SetVisible(false);
}

void GoSign::Tick(const stage::GameCopyBase& stage) {
  constexpr int kHalfSecond = 15;
  if (++tick_ % kHalfSecond != 0) return;
  const auto way = stage.WayOn();
  const double ahead = way ? way->x - stage.hero()->x() : 0;
  const double before = std::exchange(left_, std::abs(ahead));
  // With no way, left_ falls to 0, so the first sample with one always counts as a wait; the
  // second shows the sign, lit.
  waits_ = way && left_ >= before ? waits_ + 1 : 0;
  SetVisible(waits_ > 1 && left_ > 0);
  if (!visible()) return;
  constexpr double kEdge = 8;
  const bool isRight = ahead > 0;
  SetTexture((waits_ % 2 == 0 ? lit_ : dark_)[isRight]);
  FitToTexture();
  SetX(isRight ? screenWidth_ - width() - kEdge : kEdge);
  Snap();
}

}  // namespace hud
