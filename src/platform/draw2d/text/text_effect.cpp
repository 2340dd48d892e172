#include "platform/draw2d/text/text_effect.h"

namespace platform::draw2d {

TextEffects SharedFilter::EffectsOf(const base::Value& filters) {
  if (const auto filter = filters.hostAs<SharedFilter>()) return filter->effects;
  TextEffects effects;
  for (const base::Value& each : filters.items()) {
    const TextEffects more = EffectsOf(each);
    effects.insert(effects.end(), more.begin(), more.end());
  }
  return effects;
}

std::optional<ColourMatrix> SharedFilter::colours() const {
  std::optional<ColourMatrix> colours;
  for (const TextEffect& effect : effects) {
    if (const auto* matrix = std::get_if<ColourMatrix>(&effect)) {
      colours = colours ? *matrix * *colours : *matrix;
    }
  }
  return colours;
}

}  // namespace platform::draw2d
