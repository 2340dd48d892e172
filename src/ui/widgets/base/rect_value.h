// rect_value.h
// Rectangles as data has them: {x, y, width, height}.
#pragma once

#include <optional>

#include "base/value/value.h"
#include "platform/draw2d/geometry.h"

namespace ui {

inline base::Value ValueOf(const platform::draw2d::Rect& rect) {
  return base::Value::Record(
      {{"x", rect.x}, {"y", rect.y}, {"width", rect.width}, {"height", rect.height}});
}

// Empty only when the value is no record. A missing key, or one that holds no number, counts as 0:
// {x: 5} gives a rectangle at 5, 0 without size.
inline std::optional<platform::draw2d::Rect> RectOf(const base::Value& value) {
  if (!value.isRecord()) return {};
  return platform::draw2d::Rect{value["x"].numberOr(0), value["y"].numberOr(0),
                                value["width"].numberOr(0), value["height"].numberOr(0)};
}

}  // namespace ui
