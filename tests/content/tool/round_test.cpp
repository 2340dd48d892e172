/*
 * Checks that rounding turns a coarse tube into a smooth one and adds rings only where the pull of
 * the joints changes. The tube is built from rings of points, each tied to one joint with full
 * weight.
 */
#include "content/tool/figures/shape/round.h"

#include <gtest/gtest.h>

#include <cmath>

namespace content::figures {
namespace {

// A pipe of eight sides. Its upper half follows the second joint.
Shape Pipe() {
  Shape pipe;
  for (const float height : {0.f, 10.f, 20.f, 30.f}) {
    Ring& ring = pipe.rings.emplace_back();
    for (int side = 0; side < 8; ++side) {
      const float angle = glm::radians(45.f * float(side));
      ring.points.push_back({10 * std::cos(angle), height, 10 * std::sin(angle)});
    }
    // The joint changes between the heights 10 and 20, the one stretch where new rings are
    // expected.
    ring.pulls = {{height < 15 ? 0 : 1, 1}};
  }
  pipe.open = true;
  return pipe;
}

TEST(Round, MakesCirclesAndBendsOnlyAtJoints) {
  Shape pipe = Pipe();
  Round(pipe, 0.1f);
  EXPECT_GT(pipe.rings.size(), 4u) << "rings between the two joints";
  EXPECT_EQ(pipe.rings[1].points[0].y, 10) << "and none where it is straight";
  for (const Ring& ring : pipe.rings) {
    EXPECT_GT(ring.points.size(), 8u);
    // The middle of a flat side lies only about 9.24 from the axis, so points merely put between
    // the old corners would fail here.
    for (const glm::vec3 point : ring.points) EXPECT_NEAR(std::hypot(point.x, point.z), 10, 0.1);
    float sum = 0;
    for (const Pull& pull : ring.pulls) sum += pull.weight;
    // Weights blended for new rings must still add up to one.
    EXPECT_NEAR(sum, 1, 1e-5);
  }
}

}  // namespace
}  // namespace content::figures
