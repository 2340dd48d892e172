// text_effect.h
// What shines or falls from a text, or changes its colours. Effects are applied in the order of
// their list, each to the text with those before it. They do not change the measured size.
//
//   title->SetEffects({Glow{.colour = 0x336600, .blurX = 3.5, .blurY = 3.5, .strength = 500},
//                      DropShadow{.distance = 1.8, .angle = 90}});
#pragma once

#include <cstdint>
#include <optional>
#include <variant>
#include <vector>

#include "base/properties/properties.h"
#include "platform/draw2d/colour.h"

namespace platform::draw2d {

struct Glow {
  std::uint32_t colour = 0xFF0000;
  double alpha = 1;
  double blurX = 6, blurY = 6;  // units
  double strength = 2;          // up to 500: a solid outline
  int quality = 1;              // how often it is blurred
  bool operator==(const Glow&) const = default;
};

struct DropShadow {
  double distance = 4;  // units
  double angle = 45;    // degrees, clockwise from the right
  std::uint32_t colour = 0;
  double alpha = 1;
  double blurX = 4, blurY = 4;
  double strength = 1;
  int quality = 1;
  bool operator==(const DropShadow&) const = default;
};

using TextEffect = std::variant<Glow, DropShadow, ColourMatrix>;
using TextEffects = std::vector<TextEffect>;

// Effects that data can hold. Texts and pictures in memory take all of them, a node on the stage
// its changes of colour alone.
class SharedFilter : public base::Host {
 public:
  explicit SharedFilter(TextEffects effects) : effects(std::move(effects)) {}
  // Those of a value that holds one, or a list of them.
  static TextEffects EffectsOf(const base::Value& filters);

  std::optional<ColourMatrix> colours() const;

  const TextEffects effects;
};

}  // namespace platform::draw2d
