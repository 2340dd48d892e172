// digit.h
// A number made of pictures, one for each glyph of common::SplitDigit. It can roll to a new number:
// from the left, each digit counts up to its own, a step every third tick of the world.
#pragma once

#include <vector>

#include "common/maths/math_ex.h"
#include "platform/draw2d/tree/container.h"
#include "platform/draw2d/tree/image.h"

namespace world {
class World;
}

namespace control {

class Digit : public platform::draw2d::Container {
 public:
  using Textures = std::vector<base::Ref<platform::draw2d::Texture>>;  // by glyph
  // `pointScale`: of the point and what follows it, on the same baseline.
  Digit(world::World& world, Textures textures, const common::DigitStyle& style = {},
        double pointScale = 1);

  // Numbers with a sign or in percent are set without rolling.
  void SetDigit(double value, bool roll = true);
  double digit() const { return target_; }

 protected:
  Textures textureVec;
  common::DigitStyle style;

 private:
  void Roll();
  void Draw();

  const double pointScale_;
  double target_ = 0;
  std::vector<int> shown_, aim_;  // glyphs; of one length while it rolls
  bool rolls_ = false;
  int tick_ = 0;
  std::vector<base::Ref<platform::draw2d::Image>> images_;
  base::Scope scope_;
};

}  // namespace control
