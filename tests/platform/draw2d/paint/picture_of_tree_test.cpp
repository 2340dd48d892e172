// One tree, drawn on the graphics card and into a bitmap: both give the same picture, also after
// the graphics context was lost.
#include <gtest/gtest.h>

#include "platform/app/driver.h"
#include "platform/draw2d/gpu/context.h"
#include "platform/draw2d/gpu/sampling.h"
#include "platform/draw2d/paint/draw_into.h"
#include "platform/draw2d/tree/frame_clip.h"
#include "platform/draw2d/tree/image.h"
#include "platform/draw2d/tree/quad.h"
#include "platform/draw2d/tree/shape.h"
#include "platform/draw2d/tree/stage.h"

namespace platform::draw2d {
namespace {

constexpr int kSide = 64;

// Squares of 8 pixels. The other colour takes those where x + y is a multiple of 16, so it begins
// at the top left: (0, 0) and (8, 8) have it, (8, 0) does not.
Ref<Bitmap> Checked(int side, std::uint32_t one, std::uint32_t other) {
  auto bitmap = MakeRef<Bitmap>(side, side, one);
  for (int y = 0; y < side; y += 8) {
    for (int x = 0; x < side; x += 8) {
      if ((x + y) % 16 == 0) bitmap->Fill({double(x), double(y), 8, 8}, other);
    }
  }
  return bitmap;
}

struct PictureTest : testing::Test {
  app::Driver driver{{kSide, kSide}};
  Ref<Stage2D> stage = MakeRef<Stage2D>("main", driver.app, app::PointerStep::MainStage);

  // The stage must be in the loop's list, because the driver's pictures draw only what the loop
  // knows. The opaque quad stays as the first child in all tests and gives the background
  // 0x204060.
  PictureTest() {
    driver.app.loop.renderers.Insert(stage);
    stage->root->Add(MakeRef<Quad>(kSide, kSide, 0x204060));
  }

  Ref<Bitmap> OnCard() {
    const app::Pixels pixels = driver.Picture();
    return MakeRef<Bitmap>(pixels.width, pixels.height, pixels.rgba);
  }
  // Draws the tree into one bitmap and then that bitmap into a second one, so both forms of
  // DrawInto take part in the comparison.
  Ref<Bitmap> InMemory() const {
    const auto bitmap = MakeRef<Bitmap>(kSide, kSide, 0xFF000000);
    DrawInto(*bitmap, *stage->root);
    auto seen = MakeRef<Bitmap>(kSide, kSide, 0xFF000000);
    DrawInto(*seen, *bitmap);
    return seen;
  }
  // The share of pixels that differ by more than the eye sees. The card's are multiplied by alpha.
  static double Difference(const Bitmap& a, const Bitmap& b) {
    int different = 0;
    for (int y = 0; y < kSide; ++y) {
      for (int x = 0; x < kSide; ++x) {
        // Looks at blue, green and red but not at alpha. A pixel counts once, however many of its
        // channels differ, so the result lies between 0 and 1.
        for (int shift = 0; shift < 24; shift += 8) {
          const int one = a.Get(x, y) >> shift & 0xFF, other = b.Get(x, y) >> shift & 0xFF;
          if (std::abs(one - other) > 6) {
            ++different;
            break;
          }
        }
      }
    }
    return double(different) / (kSide * kSide);
  }
};

using Make = Ref<Node> (*)();

Ref<Node> MakeImage() { return MakeRef<Image>(Texture::Make(Checked(32, 0xFFE0A020, 0x80FFFFFF))); }

// The second image covers the lower right quarter of the first, so the blend is seen over the
// first image as well as over the background. As a layer, the box mixes its children among
// themselves before it meets what is behind.
Ref<Node> Both(Blend blend, bool asLayer) {
  auto box = MakeRef<Container>();
  box->asLayer = asLayer;
  box->Add(MakeImage());
  auto over = MakeRef<Image>(Texture::Make(Checked(32, 0xFF40C080, 0x40FF0000)));
  over->SetPosition(16, 16);
  over->SetBlend(blend);
  over->SetAlpha(0.8);
  box->Add(over);
  return box;
}

TEST_F(PictureTest, TheCardAndTheBitmapAgree) {
  const std::pair<const char*, Make> cases[] = {
      {"image", MakeImage},
      {"half a pixel aside and stretched",
       [] {
         auto node = MakeImage();
         node->SetPosition(10.5, 3.25);
         node->SetWidth(45);
         return node;
       }},
      {"much smaller than it is",
       [] {
         // The squares are 64 pixels wide after scaling up and 12.8 when shown at 0.2, so five
         // pixels of the texture fall on one of the picture in each direction.
         auto node =
             MakeRef<Image>(Texture::Make(Checked(32, 0xFFFFFFFF, 0xFF000000)->Scaled(256, 256)));
         node->SetPosition(7, 9);
         node->SetScale(0.2);
         return Ref<Node>(node);
       }},
      {"turned",
       [] {
         auto node = MakeImage();
         node->SetPosition(30, 5);
         node->SetRotation(0.5);
         return node;
       }},
      {"mirrored, grey and half there",
       [] {
         auto node = MakeImage();
         node->SetX(50);
         // Mirrored about its own left edge, the image reaches from 50 back to 18 and stays inside
         // the picture.
         node->SetScaleX(-1);
         node->SetAlpha(0.5);
         node->SetFilter(ColourMatrix::Grey().Brightness(0.1));
         return node;
       }},
      {"leaning",
       []() -> Ref<Node> {
         auto node = MakeRef<Image>(Texture::Make(Checked(32, 0xFFE0A020, 0xFF000000)));
         // The corners go top left, top right, bottom left, bottom right.
         node->SetCorners({{{4, 4}, {60, 16}, {4, 60}, {60, 40}}});
         return node;
       }},
      {"clipped inside of a turned clip",
       [] {
         auto box = MakeRef<Container>();
         box->SetClip(Rect{5, 5, 30, 20});
         box->SetRotation(0.3);
         box->SetPosition(10, 0);
         auto node = MakeImage();
         // The inner clip turns with the box, so only what lies inside both turned rectangles may
         // show.
         node->SetClip(Rect{0, 0, 28, 28});
         box->Add(node);
         return Ref<Node>(box);
       }},
      {"masked",
       [] {
         auto node = MakeImage();
         auto mask = MakeRef<Shape>();
         // Filled with black, because a mask works by how opaque it is and not by its colour.
         mask->BeginFill(0).Circle({16, 16}, 12).EndFill();
         node->SetMask(mask);
         node->SetScale(1.5);
         return node;
       }},
      {"mask in a mask",
       [] {
         auto box = MakeRef<Container>();
         auto node = MakeImage();
         // Squares with alpha 0xFF let the image through whole, those with 0x40 about a quarter of
         // it. The circle then cuts the result again.
         node->SetMask(MakeRef<Image>(Texture::Make(Checked(32, 0xFF000000, 0x40000000))));
         auto mask = MakeRef<Shape>();
         mask->BeginFill(0).Circle({16, 16}, 12).EndFill();
         box->SetMask(mask);
         box->Add(node);
         return Ref<Node>(box);
       }},
      {"shape",
       []() -> Ref<Node> {
         auto node = MakeRef<Shape>();
         // Drawn without EndFill: an open fill has to show as well.
         node->BeginFill(0xFFFFFF, 0.7).RoundRect({4, 4, 40, 20}, 15).Circle({40, 30}, 15.5);
         return node;
       }},
      {"normal", [] { return Both(Blend::Normal, false); }},
      {"screen", [] { return Both(Blend::Screen, false); }},
      {"add", [] { return Both(Blend::Add, false); }},
      {"none", [] { return Both(Blend::None, false); }},
      {"erased inside of a layer", [] { return Both(Blend::Erase, true); }},
  };
  for (const auto& [what, make] : cases) {
    SCOPED_TRACE(what);
    const Ref<Node> node = make();
    stage->root->Add(node);
    const auto memory = InMemory();  // first: nothing is on the card yet
    const auto card = OnCard();
    // 0.02 of 4096 pixels allows 81 that differ, as edges are not smoothed alike in both.
    EXPECT_LT(Difference(*card, *memory), 0.02);
    // Agreement would prove nothing if both pictures lacked the node. Hiding it must therefore
    // change the card's picture by more than the tolerance.
    node->SetVisible(false);
    EXPECT_GT(Difference(*card, *OnCard()), 0.02) << "it does not show";
    node->Dispose();
  }
}

TEST_F(PictureTest, ErasingInALayerOpensWhatIsBehind) {
  const auto box = MakeRef<Container>(), hole = MakeRef<Container>();
  // The layer keeps the erasing to the black quad inside the box, and the background below it
  // stays whole.
  box->asLayer = true;
  box->Add(MakeRef<Quad>(kSide, kSide, 0));
  box->Add(hole);
  hole->Add(MakeRef<Quad>(20, 20, 0xFFFFFF));
  hole->SetBlend(Blend::Erase);
  hole->SetPosition(10, 10);
  stage->root->Add(box);
  // The hole covers 10 to 29 in both directions, so (15, 15) shows the background. (5, 5) lies
  // outside and stays black. The white of the eraser does not show anywhere.
  EXPECT_EQ(InMemory()->Get(15, 15), 0xFF204060);
  EXPECT_EQ(OnCard()->Get(15, 15), 0xFF204060);
  EXPECT_EQ(OnCard()->Get(5, 5), 0xFF000000);
}

TEST_F(PictureTest, SurvivesTheLossOfTheGraphicsContext) {
  gpu::SetContextCanBeLost(true);
  // This one has no source, so after the loss it can only come back from pixels that the texture
  // itself has kept.
  const auto kept = Texture::Make(Checked(32, 0xFFE0A020, 0xFF000000));
  const auto sourced = Texture::Make(Checked(32, 0xFFFFFFFF, 0xFF0000FF));
  int asked = 0;
  // A texture with a source asks for its pixels again. The counter shows that this happens once
  // after the loss and not before.
  sourced->SetSource([&] {
    ++asked;
    return Checked(32, 0xFFFFFFFF, 0xFF0000FF);
  });
  for (const auto& texture : {kept, sourced}) {
    auto image = MakeRef<Image>(texture);
    // The background already counts as one child, so the images stand at 20 and 40.
    image->SetX(stage->root->count() * 20);
    stage->root->Add(image);
  }
  const auto shape = MakeRef<Shape>();
  shape->BeginFill(0xFF00FF).Circle({40, 50}, 12).EndFill();
  stage->root->Add(shape);
  const auto before = OnCard();
  EXPECT_EQ(asked, 0);
  driver.app.RenewGraphics();
  // No tolerance here: both pictures come from the card and must be equal.
  EXPECT_EQ(Difference(*before, *OnCard()), 0);
  EXPECT_EQ(asked, 1);
  // The setting holds for the whole process, so it is turned off again for the tests that follow.
  gpu::SetContextCanBeLost(false);
  EXPECT_EQ(Texture::sources(), 1);
  sourced->Release();
  EXPECT_EQ(Texture::sources(), 0);
}

TEST_F(PictureTest, ReadsBackWhatIsOnlyOnTheCard) {
  const auto texture = Texture::Make(Checked(32, 0xFFE0A020, 0x80FFFFFF));
  stage->root->Add(MakeRef<Image>(texture));
  OnCard();
  // The part starts at column 7, the last of the first square, so its pixel 0 has the other colour
  // and its pixel 1, column 8 of the sheet, has the first one. The half transparent white must
  // come back undimmed.
  const auto part = texture->Sub({7, 1, 3, 2})->ToBitmap();
  EXPECT_EQ(part->width(), 3);
  EXPECT_EQ(part->Get(0, 0), 0x80FFFFFF);
  EXPECT_EQ(part->Get(1, 0), 0xFFE0A020);
  EXPECT_EQ(texture->ToBitmap()->Get(9, 1), 0xFFE0A020);
  EXPECT_EQ(texture->ToBitmap()->Get(1, 1), 0x80FFFFFF);
}

TEST_F(PictureTest, ATextureOfItsOwnLooksTheSame) {
  const auto texture = Texture::Make(Checked(32, 0xFFE0A020, 0x80FFFFFF));
  stage->root->Add(MakeRef<Image>(texture));
  const auto shared = OnCard();
  // Binding with mipmaps and repeat must not change how the image looks in the tree, where it is
  // drawn again afterwards.
  EXPECT_TRUE(texture->Bind(3, {.mipmaps = true, .repeat = true}));
  EXPECT_EQ(Difference(*shared, *OnCard()), 0);
  texture->Release();
  // After Release there is nothing left to bind, and false says so.
  EXPECT_FALSE(texture->Bind(3, {}));
}

// The program with effects is dear on a processor.
TEST_F(PictureTest, AGreyPictureLeavesItsNeighboursToThePlainProgram) {
  // The images lie on one another, so their order must be kept: background and first image share a
  // call, the two grey ones share the next, and the last image needs a third.
  for (const bool grey : {false, true, true, false}) {
    const Ref<Node> image = MakeImage();
    if (grey) image->SetFilter(ColourMatrix::Grey());
    stage->root->Add(image);
  }
  driver.Picture();
  EXPECT_EQ(stage->drawCalls(), 3);
}

// What glides stands between its last two places; what was placed anew is where it is.
TEST_F(PictureTest, ShowsNodesBetweenTwoFrames) {
  const auto quad = MakeRef<Quad>(8, 8, 0xFFFFFF);
  stage->root->Add(quad);
  driver.Picture();
  const auto whiteAt = [&](double between, int x) {
    const app::Pixels pixels = driver.app.graphics.TakePicture([&] {
      driver.app.graphics.Clear(0);
      driver.app.graphics.BindTarget();
      stage->Prepare(between);
      stage->Draw();
    });
    // Reads the red byte of pixel x in the top row. The background has 0x20 there and white has
    // 0xFF, so 200 tells them apart.
    return pixels.rgba[std::size_t(4 * x)] > 200;
  };
  // Makes the present place, 0, the one to glide from. Moved to 32, the quad covers 0 to 7 at
  // blend 0, 16 to 23 at 0.5 and 32 to 39 at 1, and each x asked for lies two pixels inside.
  stage->BeginFrame();
  quad->SetX(32);
  EXPECT_TRUE(whiteAt(0, 2));
  EXPECT_TRUE(whiteAt(0.5, 18));
  EXPECT_TRUE(whiteAt(1, 34));
  quad->Snap();
  EXPECT_TRUE(whiteAt(0.5, 34));
  stage->BeginFrame();
  // The new frame began with the quad already at 32, so both of its places are the same.
  EXPECT_TRUE(whiteAt(0, 34));
  quad->SetX(0);
  // Hiding and showing counts as placing anew. Otherwise the quad would be halfway from 32 to 0
  // and stand at 16.
  quad->SetVisible(false);
  quad->SetVisible(true);
  EXPECT_TRUE(whiteAt(0.5, 2));

  // Taken out only to be sorted, it glides on.
  stage->BeginFrame();
  {
    // While this object lives, removing and adding do not count as placing anew. The block ends it
    // before the picture is taken.
    const QuietTree sorting;
    stage->root->Remove(quad);
    quad->SetX(32);
    stage->root->Add(quad);
  }
  EXPECT_TRUE(whiteAt(0.5, 18));
  quad->Dispose();

  // An animation glides on while its pictures change.
  const auto white = [] { return Texture::Make(MakeRef<Bitmap>(8, 8, kWhite)); };
  // Both pictures of the clip are the same white, so only the place can change what is seen.
  // Frames count from 1, and one step of a thirtieth leads to the second.
  const auto runner = MakeRef<FrameClip>(std::vector{white(), white()}, 30);
  stage->root->Add(runner);
  stage->BeginFrame();
  runner->SetX(32);
  stage->Advance(1.0 / 30);
  EXPECT_EQ(runner->currentFrame(), 2);
  EXPECT_TRUE(whiteAt(0.5, 18));
}

// Panels are put together from corners that keep their size and sides that are stretched: nothing
// shows through between them, and nothing is drawn twice.
TEST_F(PictureTest, PartsOfAPictureMeet) {
  const auto part = Texture::Make(MakeRef<Bitmap>(8, 8, 0x80FFFFFF));
  // Corners are 8 wide and the middle is stretched to 25 - 8 = 17, which makes 33 in all.
  const double edges[] = {0, 8, 25, 33};
  const auto panel = MakeRef<Container>();
  for (int i = 0; i < 9; ++i) {
    const double x = edges[i % 3], y = edges[i / 3];
    const auto image = MakeRef<Image>(part);
    image->SetPosition(x, y);
    image->SetWidth(edges[i % 3 + 1] - x);
    image->SetHeight(edges[i / 3 + 1] - y);
    panel->Add(image);
  }
  stage->root->Add(panel);
  // Whole, quarter and half places. 10.5 - 1e-9 lies just below the half, where parts that round
  // their edges differently would come apart.
  for (const double place : {10.0, 10.25, 10.5, 10.5 - 1e-9, 10.75}) {
    panel->SetPosition(place, place);
    // Without this the panel would be drawn on its way from the former place.
    panel->Snap();
    for (const auto& picture : {OnCard(), InMemory()}) {
      int lit = 0;
      for (int i = 0; i < kSide * kSide; ++i) {
        // Half transparent white lifts blue from 0x60 to about 0xB0, which is 0x50 more and above
        // the limit of 0x48. A gap, or an edge that is only half covered, stays below it.
        lit += (picture->Get(i % kSide, i / kSide) & 0xFF) - 0x60 > 0x48;
      }
      EXPECT_EQ(lit, 33 * 33) << "at " << place;
    }
  }
}

// Cards are bent by their corners, also so far that they fold over.
TEST_F(PictureTest, AFoldedPictureShowsNothingElse) {
  const auto both = MakeRef<Bitmap>(64, 32, 0xFFFF0000);
  // Only the green half is used. Red lies right beside it in the texture and would show if a fold
  // read past the edge.
  both->Fill({0, 0, 32, 32}, 0xFF00FF00);
  const auto image = MakeRef<Image>(Texture::Make(both)->Sub({0, 0, 32, 32}));
  // The last two corners are exchanged, so the left and right edges cross at (32, 32). What
  // remains is one triangle above and one below, and (12, 32) lies beside both, where the
  // background shows.
  image->SetCorners({Point{8, 8}, {56, 8}, {56, 56}, {8, 56}});
  stage->root->Add(image);
  for (const auto& picture : {OnCard(), InMemory()}) {
    EXPECT_EQ(picture->Get(32, 12), 0xFF00FF00);
    EXPECT_EQ(picture->Get(32, 52), 0xFF00FF00);
    EXPECT_EQ(picture->Get(12, 32), 0xFF204060);
  }
}

TEST(ThinLines, LookAlikeEverywhere) {
  // Widths are rounded to whole pixels but never to none: 0.6 still gives 1, 1.69 gives 2 and 2.5
  // gives 3.
  const std::pair<double, int> widths[] = {{0.6, 1}, {0.99, 1}, {1, 1}, {1.69, 2}, {2.5, 3}};
  for (const auto& [scale, pixels] : widths) {
    // Steps across one pixel in twelve places, because a line must not grow or shrink with where
    // it falls.
    for (double x = 4; x < 5; x += 0.09) {
      const auto lit = [&, scale = scale](const Node& line) {
        const auto bitmap = MakeRef<Bitmap>(12, 1);
        DrawInto(*bitmap, line, {.matrix = Matrix::Move(x, 0) * Matrix::Scale(scale, 1)});
        int count = 0;
        // Only full white counts, so a line smeared over two pixels would be missed here.
        for (int i = 0; i < 12; ++i) count += bitmap->Get(i, 0) == kWhite;
        return count;
      };
      EXPECT_EQ(lit(Quad(1, 1)), pixels) << scale << " wide at " << x;
      EXPECT_GE(lit(Image(Texture::OfColour(kWhite))), 1) << scale << " wide at " << x;
    }
  }
}

TEST(WithEffects, PutsLightBeneathThePicture) {
  const auto bitmap = MakeRef<Bitmap>(21, 21);
  bitmap->Fill({8, 8, 5, 5}, 0xFF00FF00);
  // The effects work in their order: grey comes first, so the glow added after it keeps its red.
  // It lies beneath, so the middle of the square stays grey, the pixel beside it is red, and seven
  // pixels away nothing is left.
  const auto lit = WithEffects(
      *bitmap, {ColourMatrix::Grey(), Glow{.colour = 0xFF0000, .blurX = 4, .blurY = 4}});
  EXPECT_EQ(lit->Get(10, 10), 0xFF9B9B9B);
  EXPECT_EQ(lit->Get(7, 10) & 0xFFFFFF, 0xFF0000u);
  EXPECT_EQ(lit->Get(1, 1) >> 24, 0u);
}

}  // namespace
}  // namespace platform::draw2d
