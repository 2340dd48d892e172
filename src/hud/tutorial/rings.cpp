/*
 * Draws two flat bands round a point, one polygon apiece that runs along the outer edge and
 * returns along the inner one, which leaves the middle open.
 */
#include "hud/tutorial/rings.h"

#include <cmath>
#include <numbers>

#include "platform/draw2d/tree/shape.h"

namespace hud {

Ref<Node> MakeRings(const platform::draw2d::Point& middle, double radius) {
  constexpr struct {
    double away, width, alpha;
    std::uint32_t colour;
  } kRings[] = {{1, 5, 1, kCream}, {10, 6, 0.55, kAmber}};
  constexpr int kSides = 48;
  const auto shape = MakeRef<platform::draw2d::Shape>();
  shape->touchable = false;
  for (const auto& [away, width, alpha, colour] : kRings) {
    shape->BeginFill(colour, alpha);
    // Once round outside, and back inside.
    for (int i = 0; i <= 2 * kSides + 1; ++i) {
      const bool isOutside = i <= kSides;
      // Points 0 to 48 go round outside; 49 to 97 count back from 48 to 0 inside, so the seam
      // closes on itself. A radius of 40 gives bands from 41 to 46 and from 50 to 56.
      const double angle = 2 * std::numbers::pi * (isOutside ? i : 2 * kSides + 1 - i) / kSides;
      const double far = radius + away + (isOutside ? width : 0);
      const platform::draw2d::Point at{middle.x + far * std::cos(angle),
                                       middle.y + far * std::sin(angle)};
      i == 0 ? shape->MoveTo(at) : shape->LineTo(at);
    }
    shape->EndFill();
  }
  return shape;
}

}  // namespace hud
