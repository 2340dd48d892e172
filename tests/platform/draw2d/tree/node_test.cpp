// Places, sizes, bounds, clips and spaces: what layouts read and write.
#include "platform/draw2d/tree/node.h"

#include <gtest/gtest.h>

#include <limits>
#include <numbers>

#include "platform/draw2d/tree/image.h"
#include "platform/draw2d/tree/quad.h"
#include "platform/draw2d/tree/shape.h"
#include "platform/draw2d/tree/stage.h"

namespace platform::draw2d {
namespace {

constexpr double kHalf = std::numbers::pi / 2;

// Compares field by field with a small tolerance, since turns by kHalf leave rounding errors in
// sine and cosine.
void ExpectRect(const Rect& is, const Rect& wanted) {
  EXPECT_NEAR(is.x, wanted.x, 1e-9);
  EXPECT_NEAR(is.y, wanted.y, 1e-9);
  EXPECT_NEAR(is.width, wanted.width, 1e-9);
  EXPECT_NEAR(is.height, wanted.height, 1e-9);
}

// SetWidth() works through the scale: the wanted width divided by the width measured at scale 1. A
// quad 10 wide that is to be 30 gets 30 / 10 = 3, whether its scale was 7 or -2 before. A quarter
// turn makes the own height of 20 the measured width, so 40 gives 40 / 20 = 2. With no size there
// is nothing to divide by, and the scale becomes 1.
TEST(Node, SettingASizeChangesTheScaleOnly) {
  struct Case {
    const char* what;
    double width, height, scaleX, rotation;
    double wanted;
    double resultingScale;
  };
  const Case cases[] = {
      {"one unit becomes a screen", 1, 1, 1, 0, 1136, 1136},
      {"an earlier scale does not count", 10, 20, 7, 0, 30, 3},
      {"a mirrored one is turned back", 10, 20, -2, 0, 30, 3},
      {"turned, the measured width is the own height", 10, 20, 1, kHalf, 40, 2},
      {"none has no size and can grow again", 0, 0, 5, 0, 30, 1},
      {"set to nothing", 10, 20, 1, 0, 0, 0},
  };
  for (const Case& c : cases) {
    SCOPED_TRACE(c.what);
    const auto quad = MakeRef<Quad>(c.width, c.height);
    quad->SetScaleX(c.scaleX);
    quad->SetRotation(c.rotation);
    quad->SetWidth(c.wanted);
    EXPECT_NEAR(quad->scaleX(), c.resultingScale, 1e-9);
  }
  const auto quad = MakeRef<Quad>(10, 20);
  // A width of 0 leaves a scale of 0, from which the present width can't be scaled up again. The
  // next call has to start from the own width of 10, and the height stays out of it.
  quad->SetWidth(0);
  quad->SetWidth(50);
  EXPECT_DOUBLE_EQ(quad->width(), 50);
  EXPECT_DOUBLE_EQ(quad->height(), 20);
}

TEST(Node, ValuesAreHeldInTheirRange) {
  const auto node = MakeRef<Container>();
  // Angles are radians and are brought into the half turn to either side of zero: 200 less 32 full
  // turns (201.0619) is -1.0619.
  node->SetRotation(200);
  EXPECT_NEAR(node->rotation(), -1.0619, 1e-4);
  node->SetDegrees(90);
  EXPECT_DOUBLE_EQ(node->rotation(), kHalf);
  // Alpha is clamped to 0 to 1; values in between pass unchanged.
  for (const auto& [set, is] : {std::pair{1.5, 1.0}, {-1.0, 0.0}, {0.1, 0.1}}) {
    node->SetAlpha(set);
    EXPECT_EQ(node->alpha(), is);
  }
}

// The bounds join those of the children: a covers x 30 to 40 and y 40 to 50, b covers x 50 to 70
// and y 30 to 35, together {30, 30, 40, 20}. The empty container must add nothing, or its place at
// (0, 0) would pull the corner there and make the box 70 by 50.
TEST(Container, BeginsWhereItsFirstChildBegins) {
  const auto box = MakeRef<Container>();
  EXPECT_EQ(box->width(), 0);
  const auto a = MakeRef<Quad>(10, 10), b = MakeRef<Quad>(20, 5);
  a->SetPosition(30, 40);
  b->SetPosition(50, 30);
  b->SetVisible(false);  // still measured
  box->Add(a);
  box->Add(b);
  box->Add(MakeRef<Container>());  // nothing, at (0, 0)
  ExpectRect(box->Bounds(box.get()), {30, 30, 40, 20});
  a->SetX(0);
  EXPECT_DOUBLE_EQ(box->width(), 70);
  b->SetAlpha(0);
  b->RemoveFromParent();
  EXPECT_DOUBLE_EQ(box->width(), 10);
}

// One NaN or endless number would spread through every sum and comparison of the parent's bounds.
// Both quads are 10 by 10 at the origin, so the box must measure {0, 0, 10, 10} after each round
// of bad values.
TEST(Container, IsNotLostWithAChildThatIsNowhere) {
  constexpr double kNone = std::numeric_limits<double>::quiet_NaN();
  constexpr double kEndless = std::numeric_limits<double>::infinity();
  const auto box = MakeRef<Container>();
  const auto quad = MakeRef<Quad>(10, 10), lost = MakeRef<Quad>(10, 10);
  box->Add(lost);
  box->Add(quad);
  for (const double value : {kNone, kEndless, -kEndless}) {
    lost->SetPosition(value, value);
    lost->SetScale(value);
    lost->SetRotation(value);
    lost->SetWidth(value);
    ExpectRect(box->Bounds(box.get()), {0, 0, 10, 10});
  }
  // Here the size itself is endless, from construction on. The quad goes in at index 0, below the
  // others, and must neither stretch the box nor disturb the hit test.
  box->AddAt(MakeRef<Quad>(kEndless, 5), 0);
  ExpectRect(box->Bounds(box.get()), {0, 0, 10, 10});
  EXPECT_EQ(box->HitAt({5, 5}), quad.get());
}

TEST(Node, BoundsFollowThePivotAndTurns) {
  const auto box = MakeRef<Container>(), inner = MakeRef<Container>();
  const auto quad = MakeRef<Quad>(10, 20);
  box->Add(inner);
  inner->Add(quad);
  // The pivot is the own point that lies on the position, so the quad reaches from 100 - 5 = 95
  // and 100 - 10 = 90. A quarter turn about it swaps the half sizes, which gives {90, 95, 20, 10}.
  quad->SetPivot(5, 10);
  quad->SetPosition(100, 100);
  ExpectRect(quad->Bounds(box.get()), {95, 90, 10, 20});
  quad->SetRotation(kHalf);
  ExpectRect(quad->Bounds(box.get()), {90, 95, 20, 10});
  // The quad stands upright again, but its position is still turned by inner: (100, 100) goes to
  // (100, -100), and less the pivot that is (95, -110).
  inner->SetRotation(-kHalf);  // both turns together are none
  ExpectRect(quad->Bounds(box.get()), {95, -110, 10, 20});
  EXPECT_NEAR(inner->width(), 10, 1e-9);
  box->SetScale(2);
  box->SetPosition(7, 0);
  // (5, 10) is the pivot, which lies at x 100 in the box; scaled and moved that is 100 * 2 + 7 =
  // 207. ToLocal() has to undo the whole chain of parents.
  const Point middle = quad->ToStage({5, 10});
  EXPECT_NEAR(middle.x, 207, 1e-9);
  EXPECT_NEAR(quad->ToLocal(middle).y, 10, 1e-9);
}

TEST(Node, AClipCutsBoundsAndTouches) {
  Stage2D stage({400, 300});
  const auto box = MakeRef<Container>();
  const auto quad = MakeRef<Quad>(100, 100);
  box->Add(quad);
  stage.root->Add(box);
  box->SetPosition(10, 10);
  // The clip is given in the box's own space. It cuts the quad to x 20 to 50 and y 20 to 100, and
  // the box's place adds 10 to both: {30, 30, 30, 80}.
  box->SetClip(Rect{20, 20, 30, 200});
  ExpectRect(box->Bounds(), {30, 30, 30, 80});
  ExpectRect(box->UnclippedBounds(), {10, 10, 100, 100});
  EXPECT_EQ(stage.NodeAt({35, 35}), quad);
  // (15, 15) is (5, 5) in the box: on the quad but outside the clip, so the touch falls through to
  // the root.
  EXPECT_EQ(stage.NodeAt({15, 15}), stage.root);
  box->SetClip(Rect{20, 20, 0, 50});  // shows nothing
  EXPECT_EQ(box->width(), 0);
  EXPECT_EQ(stage.NodeAt({30, 35}), stage.root);
  // No clip at all differs from an empty one: the whole quad counts again.
  box->SetClip({});
  EXPECT_EQ(box->width(), 100);
}

TEST(Node, ScrollsItsContentUnderAClip) {
  const auto text = MakeRef<Quad>(100, 900);
  text->SetPosition(10, 20);
  // The rectangle's corner is drawn at the node's position, so content from y 300 on shows at y 20
  // and the bounds don't move by 300. The unclipped height stays that of the whole content.
  text->SetScroll(Rect{0, 300, 100, 80});
  ExpectRect(text->Bounds(), {10, 20, 100, 80});
  EXPECT_EQ(text->UnclippedBounds().height, 900);
  text->SetScroll({});
  ExpectRect(text->Bounds(), {10, 20, 100, 900});
}

TEST(Image, KeepsItsSizeWhenTheTextureChanges) {
  const auto small = Texture::OfColour(0xFF000000);
  const auto big = Texture::Make(MakeRef<Bitmap>(40, 20));
  const auto image = MakeRef<Image>();
  EXPECT_EQ(image->width(), 0);
  image->SetTexture(big);
  EXPECT_EQ(image->width(), 40);
  // Twice the texture's 40. A new texture keeps the 80 and changes the scale, while FitToTexture()
  // keeps the factor of 2 and takes the size of the new texture, which is 1 wide.
  image->SetWidth(80);
  image->SetTexture(small);
  EXPECT_EQ(image->width(), 80);
  image->FitToTexture();  // keeps the factor
  EXPECT_EQ(image->width(), 2);
  // The region is 10 by 10, but its frame says 30 by 30, and the image is measured by the frame.
  const auto framed = big->Sub({0, 0, 10, 10}, TextureFrame{5, 5, 30, 30});
  EXPECT_EQ(MakeRef<Image>(framed)->height(), 30);
  // Corners are set in the image's own space, before the scale: 100 * 2 = 200.
  image->SetCorner(1, {100, -50});
  EXPECT_EQ(image->width(), 200);
}

TEST(Shape, MeasuresItsFigures) {
  const auto shape = MakeRef<Shape>();
  shape->Box({0, 0, 500, 500});  // outside of a fill
  // The circle covers 30 to 70 both ways, the box x 60 to 100 and y 60 to 65. Together they reach
  // from x 30 to 100 and are 40 high; the 500 wide box must not count.
  shape->BeginFill(0).Circle({50, 50}, 20).Box({60, 60, 40, 5}).EndFill();
  const Rect is = shape->Bounds(shape.get());
  EXPECT_NEAR(is.x, 30, 0.05);
  EXPECT_NEAR(is.right(), 100, 0.05);
  EXPECT_NEAR(is.height, 40, 0.05);
  shape->Clear();
  EXPECT_EQ(shape->width(), 0);
}

// Values are converted to the type of the property: the text "80" to a number, 0 to false,
// "screen" to a blend mode and a record to a rectangle whose missing x and y are 0. The width
// takes the usual way through the scale, 80 / 40 = 2. SetProperty() answers false for "parent",
// which can't be set by name.
TEST(Node, DataReachesItByName) {
  const auto image = MakeRef<Image>(Texture::Make(MakeRef<Bitmap>(40, 20)));
  EXPECT_TRUE(image->SetProperty("width", "80"));
  EXPECT_TRUE(image->SetProperty("visible", 0));
  EXPECT_TRUE(image->SetProperty("blendMode", "screen"));
  EXPECT_TRUE(image->SetProperty("clipRect", base::Value::Record({{"width", 5}, {"height", 5}})));
  EXPECT_FALSE(image->SetProperty("parent", nullptr));
  EXPECT_EQ(image->scaleX(), 2);
  EXPECT_FALSE(image->visible());
  EXPECT_EQ(image->blend(), Blend::Screen);
  EXPECT_EQ(image->clip(), (Rect{0, 0, 5, 5}));
  EXPECT_EQ(image->GetProperty("texture").hostAs<Texture>(), image->texture());
}

}  // namespace
}  // namespace platform::draw2d
