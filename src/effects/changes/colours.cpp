#include "effects/changes/colours.h"

#include <algorithm>

namespace effects {

using base::Ref;
using base::Value;

RGBChange::RGBChange(world::World& world, const Ref<base::Host>& target, std::string_view name,
                     std::uint32_t destColor, int frames, bool repeat)
    : StageEffect(world),
      target_(target),
      name_(name),
      from_(base::ColourOf(target->GetProperty(name))),
      to_(destColor),
      frames_(std::max(frames, 1)),
      repeat_(repeat) {
  Run();
}

void RGBChange::Tick() {
  const Ref<base::Host> target = target_.Lock();
  if (!target) return End();
  ++count_;
  const int phase = repeat_ ? count_ % (2 * frames_) : count_;
  const double share = double(phase <= frames_ ? phase : 2 * frames_ - phase) / frames_;
  std::uint32_t colour = 0;
  for (const int shift : {16, 8, 0}) {
    const double from = from_ >> shift & 0xFF, to = to_ >> shift & 0xFF;
    colour |= static_cast<std::uint32_t>(from + (to - from) * share) << shift;
  }
  target->SetProperty(name_, colour);
  if (!repeat_ && count_ == frames_) End();
}

SceneColor::SceneColor(world::World& world, const writing::SceneColor& colour)
    : StageEffect(world),
      method_(base::MakeRef<platform::draw3d::ColorTransform>()),
      left_(colour.duration) {
  const double factors[] = {colour.redMultiplier, colour.greenMultiplier, colour.blueMultiplier,
                            colour.alphaMultiplier};
  const double offsets[] = {colour.redOffset, colour.greenOffset, colour.blueOffset,
                            colour.alphaOffset};
  std::ranges::copy(factors, method_->factors.begin());
  std::ranges::copy(offsets, method_->offsets.begin());
  world_.map.AddMethod(method_);
  Run();
}

void SceneColor::Tick() {
  if (--left_ > 0) return;
  Remove();
  End();
}

void SceneColor::OnCancel() {
  StageEffect::OnCancel();
  Remove();
}

void SceneColor::Remove() { world_.map.RemoveMethod(method_); }

}  // namespace effects
