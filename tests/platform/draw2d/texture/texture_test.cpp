/*
 * Checks textures, the parts cut from them, the atlas that names such parts, and the pages that
 * hold places for pictures. Parts made with Sub look at the pixels of the whole: releasing a part
 * affects that handle only, while releasing the whole takes the data from all its parts. Textures
 * can also be loaded by workers, and then have a size before they have data.
 */
#include "platform/draw2d/texture/texture.h"

#include <gtest/gtest.h>

#include "base/time/time.h"
#include "platform/draw2d/texture/atlas.h"
#include "platform/draw2d/texture/pages.h"

namespace platform::draw2d {
namespace {

TEST(Texture, PartsKeepThePixelsAndNeverFreeThem) {
  auto whole = Texture::Make(MakeRef<Bitmap>(100, 50, 0xFF102030), {.scale = 2});
  EXPECT_EQ(whole->width(), 50);
  const auto part = whole->Sub({40, 0, 100, 10});  // cut to the picture
  const auto inner = part->Sub({1, 1, 2, 2});
  EXPECT_EQ(part->width(), 10);
  // The scale of 2 makes the picture 50 x 25. The inner part starts at (41, 1), and 41 / 50 =
  // 0.82, 1 / 25 = 0.04.
  EXPECT_EQ(inner->Region()[0], (Point{0.82, 0.04}));
  part->Release();
  EXPECT_FALSE(part->hasData());
  EXPECT_TRUE(whole->hasData());
  const Ref<Texture> other = whole->Sub({0, 0, 1, 1});
  whole->Release();
  // A second release must do no harm.
  whole->Release();
  EXPECT_FALSE(other->hasData());
  whole.reset();
  other->Update(MakeRef<Bitmap>(10, 10, 0xFF000000));  // filled anew behind all handles
  EXPECT_EQ(other->ToBitmap()->Get(0, 0), 0xFF000000);
  EXPECT_FALSE(other->Sub({0, 0, 1, 0.2})->ToBitmap()) << "less than a pixel";
}

TEST(Texture, LoadedInTheBackgroundItHasItsSizeAtOnce) {
  base::ManualClock clock;
  base::Time time(clock);
  std::vector<std::string> answers;
  const auto answer = [&](const std::string& error) { answers.push_back(error); };
  const auto good = Texture::Load(time.workers, EncodePng(*MakeRef<Bitmap>(30, 20, 1)), answer);
  // The size is there before the workers have unpacked anything.
  EXPECT_EQ(good->width(), 30);
  EXPECT_FALSE(good->hasData());
  time.workers.Settle();
  EXPECT_TRUE(good->hasData());
  const auto bad = Texture::Load(time.workers, MakeRef<base::Bytes>("?"), answer);
  time.workers.Settle();
  ASSERT_EQ(answers.size(), 2u);
  // An empty text means success; a failure brings its reason.
  EXPECT_EQ(answers[0], "");
  EXPECT_NE(answers[1], "");
}

TEST(Atlas, FindsPicturesByName) {
  const Atlas atlas(Texture::Make(MakeRef<Bitmap>(64, 64)),
                    R"(<Any><Sub name="b1" x="1" y="2" width="10" height="11" colour="red"/>
                       <Sub name="b0" x="60" y="0" width="10" height="10"/>
                       <Sub name="a" x="0" y="0" width="8" height="6"
                            frameX="-4" frameY="-1" frameWidth="20" frameHeight="10"/>
                       <Sub name="large" x="10" y="20" width="30" height="15" scale="1.5"
                            frameX="-3" frameY="0" frameWidth="36" frameHeight="15"/></Any>)");
  EXPECT_EQ(atlas.count(), 4);
  EXPECT_EQ(atlas.Get("b1"), atlas.Get("b1"));
  EXPECT_FALSE(atlas.Get("c"));
  // Sorted by name: the sheet has b1 first.
  EXPECT_EQ(atlas.List("b"), (std::vector<std::string>{"b0", "b1"}));
  // It starts at 60 and wants 10, but the sheet ends at 64.
  EXPECT_EQ(atlas.Get("b0")->width(), 4);
  EXPECT_EQ(atlas.Get("a")->width(), 20);
  EXPECT_EQ(atlas.Get("a")->area(), (Rect{4, 1, 8, 6}));
  // Painted larger than it is shown; so are its own parts.
  EXPECT_EQ(atlas.Get("large")->area(), (Rect{2, 0, 20, 10}));
  EXPECT_EQ(atlas.Get("large")->width(), 24);
  // Divided by 1.5, the 30 x 15 pixels show as 20 x 10, and the frame of 36 as 24. A part is
  // counted from the painted area, not from the frame: 10 x 1.5 = 15 pixels behind the 10 where
  // the picture starts.
  EXPECT_EQ(atlas.Get("large")->Sub({10, 0, 10, 10})->pixels(), (Rect{25, 20, 15, 15}));
}

TEST(Pages, PlacesNeverOverlapAndAreUsedAgain) {
  Pages pages;
  std::vector<Pages::Place> places;
  std::uint32_t seed = 1;
  // A fixed seed gives the same run each time. The product wraps in 32 bits, and the shift leaves
  // 16, so the int is never negative.
  const auto random = [&](int n) { return int((seed = seed * 1664525 + 1013904223) >> 16) % n; };
  for (int round = 0; round < 3000; ++round) {
    if (places.size() > 300 || (random(3) == 0 && !places.empty())) {
      const std::size_t i = std::size_t(random(int(places.size())));
      pages.Give(places[i]);
      // The last place fills the gap, as their order does not matter.
      places[i] = places.back();
      places.pop_back();
    }
    places.push_back(pages.Take(1 + random(200), 1 + random(200)));
  }
  for (std::size_t i = 0; i < places.size(); ++i) {
    const auto& a = places[i];
    ASSERT_TRUE(a.x > 0 && a.y > 0 && a.x + a.width < Pages::kSide &&
                a.y + a.height < Pages::kSide);
    for (std::size_t j = 0; j < i; ++j) {
      const auto& b = places[j];
      // Strictly less, so places that touch fail too: at least one pixel stays free between
      // neighbours, and likewise along the edges of the page.
      const bool apart = a.layer != b.layer || a.x + a.width < b.x || b.x + b.width < a.x ||
                         a.y + a.height < b.y || b.y + b.height < a.y;
      ASSERT_TRUE(apart);
    }
  }
  EXPECT_LE(pages.layers(), 3);
  for (const auto& place : places) pages.Give(place);
  // Fits into the first layer only if the places given back have grown together into one large
  // space again.
  const auto whole = pages.Take(2062, 2062);
  EXPECT_EQ(whole.layer, 0);
}

}  // namespace
}  // namespace platform::draw2d
