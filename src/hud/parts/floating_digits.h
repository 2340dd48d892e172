// floating_digits.h
// Numbers that rise from where something happened, and fade: damage, and what was gained. Those that
// are over serve again.
#pragma once

#include <array>
#include <vector>

#include "hud/sheet.h"

namespace hud {

class FloatingDigits {
 public:
  enum Kind : std::uint8_t { HeroHurt, Hurt, Score, Life, kKinds };

  explicit FloatingDigits(const Ref<Container>& contain);

  void Create(Kind kind, double value, platform::draw2d::Point middle);
  void Tick();

 private:
  struct Numbers {
    std::vector<Ref<DigitTxt>> flying, resting;  // the oldest first
  };
  const Ref<Container> layer_;
  std::array<Numbers, kKinds> kinds_;
};

}  // namespace hud
