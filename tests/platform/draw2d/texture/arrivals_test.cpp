// How large pictures come to the graphics card before anybody sees them.
#include "platform/draw2d/texture/arrivals.h"

#include <gtest/gtest.h>

#include "platform/app/driver.h"
#include "platform/draw2d/texture/texture_store.h"
#include "platform/draw2d/tree/image.h"
#include "platform/draw2d/tree/stage.h"

namespace platform::draw2d {
namespace {

struct ArrivalsTest : testing::Test {
  app::Driver driver{{64, 64}};
  Ref<Stage2D> stage = MakeRef<Stage2D>("classic", driver.app, app::PointerStep::ClassicNodes);
  std::vector<Ref<Texture>> sheets;

  ArrivalsTest() { driver.app.loop.renderers.top = stage; }
  void Arrive(int count, int side, std::uint32_t argb = 0xFF2040A0) {
    for (int i = 0; i < count; ++i) {
      sheets.push_back(Texture::Make(MakeRef<Bitmap>(side, side, argb)));
    }
  }
  int waiting() const {
    return int(
        std::ranges::count_if(sheets, [](const auto& one) { return one->store()->waits(); }));
  }
};

TEST_F(ArrivalsTest, OneComesWithEachPicture) {
  Arrive(3, 600);
  Arrive(1, 100);  // a small one comes when it is shown
  std::vector<int> left;
  for (int i = 0; i < 6; ++i) {
    driver.Picture();
    left.push_back(waiting());
  }
  // First they get their room, then the way is tried in which they are halved.
  EXPECT_EQ(left, (std::vector{4, 4, 3, 2, 1, 1}));
}

// Pages that grow are dear, and never shrink: large pictures find another place.
TEST_F(ArrivalsTest, WhereThePagesAreFullLargePicturesStandAlone) {
  Arrive(12, 1500);
  sheets.back()->Update(MakeRef<Bitmap>(1500, 1500, 0xFFE0A020));
  for (int i = 0; i < 16; ++i) driver.Picture();
  EXPECT_EQ(waiting(), 0);
  EXPECT_LE(Pages::all().layers(), 8);
  const auto image = MakeRef<Image>(sheets.back());
  stage->root->Add(image);
  const app::Pixels pixels = driver.Picture();
  EXPECT_EQ(pixels.rgba[0], 0xE0);
  EXPECT_EQ(pixels.rgba[1], 0xA0);
}

}  // namespace
}  // namespace platform::draw2d
