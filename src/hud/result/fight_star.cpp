#include "hud/result/fight_star.h"

#include <cmath>
#include <numbers>

#include "core/ground.h"

namespace hud {

FightStar::FightStar(Sheet& sheet, int count, int minSize)
    : texture_(sheet.picture("starYY")),
      minSize_(minSize),
      random_(sheet.ground().random.Branch("stars")),
      stars_(count) {
  touchable = false;
  for (Star& star : stars_) {
    star.image = MakeRef<Image>(texture_);
    Add(star.image);
    Shoot(star);
  }
  frames_ = sheet.EveryFrame({this, &FightStar::OnFrame});
}

// The smaller, the faster.
void FightStar::Shoot(Star& star) {
  const double scale = (minSize_ + random_.below(101 - minSize_)) * 0.01 * 0.8;
  const double speed = (minSize_ + (1 - scale) * 100) / 5;
  const double angle = random_.below(361) * std::numbers::pi / 180;
  star.stepX = std::cos(angle) * speed;
  star.stepY = std::sin(angle) * speed;
  star.flown = star.growth = speed;
  star.image->SetScale(scale);
  star.image->SetAlpha(1);
  star.image->SetPosition(0, 0);
  star.image->Snap();
}

void FightStar::OnFrame() {
  constexpr double kReach = 220, kFade = 0.2;
  for (Star& star : stars_) {
    star.image->SetPosition(star.image->x() + star.stepX, star.image->y() + star.stepY);
    star.flown += star.growth;
    if (star.flown <= kReach) continue;
    star.image->SetAlpha(star.image->alpha() - kFade);
    if (star.image->alpha() == 0) Shoot(star);
  }
}

void FightStar::Dispose() {
  frames_.Cancel();
  stars_.clear();
  Container::Dispose();
}

}  // namespace hud
