/*
 * Keeps a list of animated things alive and moves each on by the time of a frame. An entry removed
 * during `Advance` is only blanked and is swept out afterwards, so the indices of the running loop
 * stay good.
 */
#include "platform/draw2d/motion/animation_clock.h"

#include <algorithm>

#include "base/events/guarded.h"

namespace platform::draw2d {

AnimationClock& AnimationClock::OfApplication() {
  static auto* clock = new AnimationClock;
  return *clock;
}

void AnimationClock::Add(base::Ref<base::Counted> keep, Animated* animated) {
  if (Contains(animated)) return;
  entries_.push_back({std::move(keep), animated});
  animated->OnClock(this);
}

void AnimationClock::Remove(const Animated* animated) {
  for (Entry& entry : entries_) {
    if (!animated || entry.animated != animated) continue;
    entry.animated = nullptr;
    // Held until the end of this call, since the entry's reference may be the last and `OnClock`
    // still needs the object.
    const auto keep = std::move(entry.keep);
    if (!advancing_) std::erase_if(entries_, [](const Entry& one) { return !one.animated; });
    const_cast<Animated*>(animated)->OnClock(nullptr);
    return;
  }
}

bool AnimationClock::Contains(const Animated* animated) const {
  return animated && std::any_of(entries_.begin(), entries_.end(),
                                 [&](const Entry& entry) { return entry.animated == animated; });
}

void AnimationClock::Clear() {
  for (std::size_t i = entries_.size(); i-- > 0;) {
    // Checked again each time, as `OnClock` may have removed further entries.
    if (i < entries_.size()) Remove(entries_[i].animated);
  }
}

void AnimationClock::Advance(double seconds) {
  if (advancing_) return;
  advancing_ = true;
  for (std::size_t i = 0, count = entries_.size(); i < count; ++i) {
    // A copy, because the step may remove its own entry or make the list move in memory.
    const auto keep = entries_[i].keep;
    Animated* animated = entries_[i].animated;
    if (animated) base::Guarded("animation", [&] { animated->Advance(seconds); });
  }
  advancing_ = false;
  std::erase_if(entries_, [](const Entry& entry) { return !entry.animated; });
}

}  // namespace platform::draw2d
