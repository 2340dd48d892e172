/*
 * Settles at construction which sound plays: a plain name is taken as it stands, a record is drawn
 * from by weight.
 */
#include "effects/sound_effect.h"

namespace effects {

using base::Value;

namespace {

double WeightOf(const Value& entry) {
  return entry.isRecord() ? entry["weight"].numberOr(0) : entry.toNumber();
}

}  // namespace

SoundEffect::SoundEffect(const writing::Sound& written, base::Random& random)
    : volume(written.volume) {
  const Value& choice = written.className;
  if (!choice.isRecord()) {
    name = choice.textOr("");
    return;
  }
  double total = 0;
  for (const auto& [key, entry] : choice.entries()) total += WeightOf(entry);
  double drawn = random.below(static_cast<int>(total));
  for (const auto& [key, entry] : choice.entries()) {
    // With weights 3 and 1 in that order, draws 0 to 2 take the first, and 3 the second.
    drawn -= WeightOf(entry);
    if (drawn >= 0) continue;
    name = key;
    volume = entry["volume"].numberOr(volume);
    return;
  }
}

}  // namespace effects
