// fight_star.h
// Small stars that fly out of one point for ever, each followed by a new one.
#pragma once

#include <vector>

#include "base/numbers/random.h"
#include "hud/sheet.h"

namespace hud {

class FightStar : public Container {
 public:
  FightStar(Sheet& sheet, int count, int minSize);  // of 100

  void Dispose() override;

 private:
  struct Star {
    Ref<Image> image;
    double stepX = 0, stepY = 0;
    double flown = 0, growth = 0;
  };
  void Shoot(Star& star);
  void OnFrame();

  const Ref<Texture> texture_;
  const int minSize_;
  base::Random random_;
  std::vector<Star> stars_;
  base::Handle<> frames_;
};

}  // namespace hud
