// colours.h
// Colours that change with the ticks of the world: one that a thing holds, and those of all scenery.
#pragma once

#include "effects/stage_effect.h"
#include "platform/draw3d/material/method.h"
#include "writing/effects.h"

namespace effects {

// Leads a colour to another one, and with "repeat" back and forth.
class RGBChange final : public StageEffect {
 public:
  RGBChange(world::World& world, const base::Ref<base::Host>& target, std::string_view name,
            std::uint32_t destColor, int frames, bool repeat);

 private:
  void Tick() override;

  base::Weak<base::Host> target_;
  std::string name_;
  std::uint32_t from_, to_;
  int frames_, count_ = 0;
  bool repeat_;
};

// Factors and offsets over the scenery, not over those who fight in it.
//
//   {"duration": 30, "redMultiplier": 0.5, "blueOffset": 40}
class SceneColor final : public StageEffect {
 public:
  SceneColor(world::World& world, const writing::SceneColor& colour);

 private:
  void Tick() override;
  void OnCancel() override;
  void Remove();

  base::Ref<platform::draw3d::ColorTransform> method_;
  double left_;
};

}  // namespace effects
