// tween_values.h
// What the words of a tween's configuration stand for.
#pragma once

#include <array>
#include <optional>

#include "ui/widget.h"

namespace ui {

// The properties that tweens may lead, as they are at one moment.
class TweenState {
 public:
  explicit TweenState(const Node& node);
  // None for any other property.
  std::optional<double> Find(Text property) const;

 private:
  std::array<double, 7> values_;
};

// "FADE_IN" and "FADE_OUT" by their names, any other configuration as it is.
Value TweenConfig(const Value& config);
// A value of an entry; `state` is that of the side on which it stands.
double TweenValue(SLUIMaker& maker, const Node& node, Text property, const Value& value,
                  const TweenState& state);

}  // namespace ui
