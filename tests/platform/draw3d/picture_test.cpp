// Pictures as the graphics card draws them.
#include <fmt/format.h>

#include "platform/app/driver.h"
#include "platform/draw2d/gpu/program.h"
#include "platform/draw2d/gpu/state.h"
#include "platform/draw2d/texture/texture.h"
#include "platform/draw3d/model/animator.h"
#include "platform/draw3d/render/scene_renderer.h"
#include "platform/draw3d/scene/billboard.h"
#include "platform/draw3d/scene/light.h"
#include "platform/draw3d/scene/mesh.h"
#include "tests/platform/draw3d/figure.h"
#include "tests/support/media/packed_texture.h"

namespace platform::draw3d {
namespace {

using base::MakeRef;

constexpr int kSide = 100;  // pixels; one unit is one pixel at depth 0

// Each test fills the scene, calls Look to draw it and keep the pixels, and then reads single
// pixels with At. The constructor makes the scale easy to work with: the camera stands kSide
// before depth 0, the ground is 0x203040, and blending between frames is off, so a node that is
// moved stands at its new place in the next picture.
class PictureTest : public ::testing::Test {
 protected:
  PictureTest() {
    view->SetArea({0, 0, kSide, kSide});
    view->blending = false;
    view->surfaceColor = 0x203040;
    view->camera()->z = -kSide;
    // Half the angle has a tangent of 0.5, so at a distance of 100 the view reaches 50 units to
    // each side of the middle: 100 units on 100 pixels. Something at depth z is scaled by 100 /
    // (100 + z), which is 2 at depth -50 and 0.5 at depth 100.
    view->camera()->lens = {.fieldOfView = 53.1301f, .near = 1, .far = 1000};  // slope 1/2
    driver.app.loop.renderers.Insert(renderer);
    driver.Step();
  }

  // A square that faces the viewer.
  Ref<Mesh> Add(Ref<Material> material, float depth = 0, float side = 40) {
    // With PlaneStands::Yes the square's front points to negative z, where the camera stands. A
    // side of 40 covers -20 to 20 at depth 0.
    const auto square = MakeRef<Geometry>(Plane(side, side, PlaneStands::Yes));
    const auto mesh = MakeRef<Mesh>(square, std::move(material));
    mesh->z = depth;
    view->scene->Add(mesh);
    return mesh;
  }
  // Replaces the last picture, so a test that compares two must copy the first before it calls
  // this again.
  void Look() { picture = driver.Picture(); }
  // 0xRRGGBB at a place counted from the middle, y up.
  std::uint32_t At(int x, int y) const {
    // Rows are stored from the top, four bytes a pixel: y = 49 is row 0, y = 0 is row 49 and y =
    // -50 is row 99. Both x and y must lie from -50 to 49; nothing checks them.
    const std::uint8_t* pixel = &picture.rgba[4 * ((kSide / 2 - 1 - y) * kSide + kSide / 2 + x)];
    return pixel[0] << 16 | pixel[1] << 8 | pixel[2];
  }
  static ::testing::AssertionResult Near(std::uint32_t seen, std::uint32_t wanted) {
    // Each channel may be off by 3 of 255, which leaves room for rounding in blending and
    // lighting. One channel beyond that fails the whole color.
    for (const int shift : {16, 8, 0}) {
      if (std::abs(int(seen >> shift & 0xFF) - int(wanted >> shift & 0xFF)) > 3) {
        return ::testing::AssertionFailure()
               << fmt::format("{:06X} instead of {:06X}", seen, wanted);
      }
    }
    return ::testing::AssertionSuccess();
  }

  // The driver comes first because the renderer is built with its app; being destroyed in reverse
  // order, the renderer and the view go before it.
  app::Driver driver{{kSide, kSide}};
  const Ref<View> view = MakeRef<View>();
  const Ref<SceneRenderer> renderer = MakeRef<SceneRenderer>(view, driver.app);
  app::Pixels picture;
};

// On the screen the red square reaches 20 from the middle, the green one 40 * 100 / 110 = 36 and
// the blue one about 10.5. Each place below is picked so that it lies in one known stack of them:
// (-30, -30) is outside red but inside green, and (-7, -7) is half blue over red.
TEST_F(PictureTest, LaysThingsOverEachOther) {
  Add(MakeRef<Material>(0xFF0000));
  Add(MakeRef<Material>(0x00FF00), 10, 80);  // behind
  Add(MakeRef<Material>(0x0000FF), -5, 20)->alpha = 0.5f;
  const auto spark = Add(MakeRef<Material>(0xFFFFFF), 20, 8);
  // This style lets the spark show although it stands at depth 20, behind the red square at 0.
  spark->style = "particle";
  for (const int x : {10, 14}) {
    const auto billboard = MakeRef<Billboard>(MakeRef<Material>(0x808080), 3, 3);
    billboard->SetPosition({float(x), 15, -1});
    // A flat mesh turned by 90 degrees would be seen from its edge and vanish; a billboard faces
    // the viewer all the same.
    billboard->rotationY = 90;
    billboard->material->blendMode = BlendMode::Add;
    view->scene->Add(billboard);
  }
  Look();
  EXPECT_TRUE(Near(At(-45, 45), 0x203040)) << "behind everything";
  EXPECT_TRUE(Near(At(-15, -15), 0xFF0000));
  EXPECT_TRUE(Near(At(-30, -30), 0x00FF00));
  EXPECT_TRUE(Near(At(-7, -7), 0x800080));
  EXPECT_TRUE(Near(At(0, 0), 0xFFFFFF)) << "effects are never hidden";
  // Added light stops at full: red stays 0xFF, while green and blue rise from 0 to 0x80.
  EXPECT_TRUE(Near(At(10, 15), 0xFF8080));
  // Four squares make four calls. The two billboards have materials of their own with equal
  // values, so it is the look and not the object that joins them.
  EXPECT_EQ(view->statistics.drawCalls, 5) << "billboards that look alike are one call";
}

// What lies behind the view is drawn onto the window without alpha.
TEST_F(PictureTest, WhatHasGoneLeavesNoTrace) {
  struct Behind : app::Renderer {
    void BeginFrame() override {}
    void Advance(double) override {}
    app::Preview Prepare(double) override { return {}; }
    void Draw() override { draw2d::gpu::State{.alpha = false}.Apply(); }
  };
  // Place 0 puts it before the view's renderer, so the view starts drawing with the state that
  // this one has left applied.
  driver.app.loop.renderers.Insert(MakeRef<Behind>(), 0);
  view->blending = true;
  Add(MakeRef<Material>(0x00FF00), 0, 10);
  const auto leaving = Add(MakeRef<Material>(0xFF0000));
  Look();
  leaving->RemoveFromParent();
  Look();
  // The place is inside the red square that was taken away and outside the small green one that
  // stays, so only a proper clearing brings the ground back.
  EXPECT_TRUE(Near(At(15, 15), 0x203040));
}

TEST_F(PictureTest, BillboardsShowPicturesOfASheet) {
  const auto pixels = MakeRef<draw2d::Bitmap>(8, 4);
  pixels->Fill({0, 0, 4, 4}, 0xFFFF0000);
  pixels->Fill({4, 0, 4, 4}, 0xFF00FF00);
  const auto right = draw2d::Texture::Make(pixels)->Sub({4, 0, 4, 4});
  const auto billboard = MakeRef<Billboard>(MakeRef<Material>(right), 20, 20);
  // Smoothing would mix in red from the neighbor half of the sheet at the billboard's left edge.
  billboard->material->smooth = false;
  // The corners choose the part of the sheet that is shown. Without them the billboard could not
  // be told to leave out the red half.
  billboard->corners = right->Region();
  view->scene->Add(billboard);
  Look();
  // One place near each edge of a billboard 20 wide: if the whole sheet were spread over it, the
  // left one would be red.
  for (const int x : {-8, 8}) EXPECT_TRUE(Near(At(x, 0), 0x00FF00)) << x;
}

// As their file has them, in DXT or ETC; they can be read and changed as others.
TEST_F(PictureTest, PackedTexturesTakeLittleOfTheCard) {
  const std::string dxt("\x00\xF8\x00\x00\x00\x00\x00\x00", 8),
      etc("\xFF\x00\x00\x00\x00\x00\x00\x00", 8);
  for (const std::vector<std::string>& packings :
       {std::vector{dxt, {}, {}, {}}, {{}, {}, {}, etc}}) {
    const base::Bytes file(PackedTexture(3, 2, 2, {packings, packings, packings}, 3, 3));
    const auto texture = draw2d::Texture::Make(draw2d::DecodePicture(file.span()).bitmap);
    const auto material = MakeRef<Material>(texture);
    // Counted after the texture is made and before it is first drawn, so the difference below
    // holds what drawing puts on the card.
    const std::size_t before = draw2d::Texture::bytesOnCard();
    const auto square = Add(material);
    Look();
    EXPECT_TRUE(Near(At(0, 0), 0xFF0000));
    // 64 bytes is what 4 x 4 pixels take at four bytes each; a texture that was unpacked on its
    // way to the card would reach that.
    EXPECT_LT(draw2d::Texture::bytesOnCard() - before, 4u * 4 * 4);
    driver.app.RenewGraphics();
    Look();
    EXPECT_TRUE(Near(At(0, 0), 0xFF0000)) << "after the context was lost";
    EXPECT_TRUE(Near(texture->ToBitmap()->Get(1, 1), 0xFF0000));
    // New pixels take the place of the packed ones in the same texture, and the material that
    // holds it must show them without being told.
    texture->Update(MakeRef<draw2d::Bitmap>(4, 4, 0xFF00FF00));
    Look();
    EXPECT_TRUE(Near(At(0, 0), 0x00FF00));
    // Otherwise the square of the first packing would still stand at the same depth when the
    // second is drawn.
    square->RemoveFromParent();
  }
}

TEST_F(PictureTest, TheFlashOfAHitLeavesCutOutPartsClear) {
  const auto pixels = MakeRef<draw2d::Bitmap>(2, 1);
  pixels->Set(0, 0, 0xFF800000);
  // An alpha of 0x60 is 96 / 255, about 0.38, and so below the threshold of 0.5: this half is cut
  // out.
  pixels->Set(1, 0, 0x60800000);
  const auto material = MakeRef<Material>(draw2d::Texture::Make(pixels));
  material->smooth = false;
  material->alphaThreshold = 0.5f;
  Add(material);
  const auto flash = MakeRef<ColorMatrix>();
  // Ones everywhere add the channels up, which turns 0x800000 at full alpha white. They would lift
  // the alpha of the clear half above the threshold too, so the cut has to go by the alpha the
  // texture had before the matrix.
  flash->numbers.fill(1);
  material->Add(flash);
  Look();
  EXPECT_TRUE(Near(At(-10, 0), 0xFFFFFF));
  EXPECT_TRUE(Near(At(10, 0), 0x203040));
  material->Remove(flash);
  Look();
  EXPECT_TRUE(Near(At(-10, 0), 0x800000));
}

// Looked at straight, a ball shows what lies behind the viewer.
TEST_F(PictureTest, SurroundingsAreMirroredFromTheirSide) {
  constexpr struct {
    Vec3 viewer;
    std::uint32_t color;
  } kSides[] = {{{1, 0, 0}, 0xFF0000},  {{-1, 0, 0}, 0x00FF00}, {{0, 1, 0}, 0x0000FF},
                {{0, -1, 0}, 0xFFFF00}, {{0, 0, 1}, 0x00FFFF},  {{0, 0, -1}, 0xFF00FF}};
  constexpr int kSize = 4;
  // The six sides stand in one row, in the order of kSides: +x, -x, +y, -y, +z, -z. Changing that
  // order changes which side each color is expected on.
  const auto cube = MakeRef<draw2d::Bitmap>(6 * kSize, kSize);
  int side = 0;
  for (const auto& [viewer, color] : kSides) {
    cube->Fill({double(kSize * side++), 0, kSize, kSize}, 0xFF000000 | color);
  }
  // Black gives no color of its own, so what is seen at the middle is the mirrored side alone.
  const auto material = MakeRef<Material>(0x000000);
  material->Add(MakeRef<EnvironmentMap>(draw2d::Texture::Make(cube)));
  view->scene->Add(MakeRef<Mesh>(MakeRef<Geometry>(Sphere(20)), material));
  for (const auto& [viewer, color] : kSides) {
    // The middle of the ball throws the look straight back, so from +x the +x side is seen. Two of
    // the places are right above and below the ball, where the camera looks along its usual upward
    // direction.
    view->camera()->SetPosition(viewer * float(kSide));
    view->camera()->LookAt({0, 0, 0});
    Look();
    EXPECT_TRUE(Near(At(0, 0), color));
  }
}

TEST_F(PictureTest, GoesThroughFilters) {
  Add(MakeRef<Material>(0xC04020));
  Add(MakeRef<Material>(0xFFFFFF), -1, 10);
  struct Case {
    std::vector<Ref<Filter>> filters;
    std::uint32_t red, beside;  // inside the red square; on the clear ground at its edge
  };
  const auto bloom = MakeRef<BloomFilter>();
  bloom->blurX = bloom->blurY = 100;
  const auto shift = MakeRef<ColorMatrixFilter>();
  shift->brightness = 0.2f;
  shift->contrast = 0;
  const auto still = MakeRef<RadialBlurFilter>();
  still->blurWidth = 0;
  still->intensity = 0.5f;
  const auto dark = MakeRef<HueSaturationFilter>();
  dark->r = dark->g = dark->b = 0;
  // Filters run in the order of the list. Contrast 0 leaves mid grey and brightness adds 0.2, so
  // 0.7 * 255 gives 0xB3. An intensity of 0.5 halves each channel, and twice makes a quarter:
  // 0xC0, 0x60, 0x30. In the last case the white square is blackened before the bloom, which then
  // finds nothing to spread. The ground keeps its color throughout.
  const Case cases[] = {
      {{MakeRef<HueSaturationFilter>(0.0f)}, 0x656565, 0x203040},
      {{shift}, 0xB3B3B3, 0x203040},
      {{still}, 0x602010, 0x203040},
      {{still, still}, 0x301008, 0x203040},
      {{still, MakeRef<HueSaturationFilter>(0.0f)}, 0x323232, 0x203040},
      {{dark, bloom}, 0x000000, 0x203040},
  };
  // Once with at most half the pixels of the area and once with no limit: a filter's result must
  // not depend on how many pixels it works on.
  for (const int mostPixels : {kSide * kSide / 2, 0}) {
    view->SetArea({0, 0, kSide, kSide, mostPixels});
    for (const Case& each : cases) {
      view->filters = each.filters;
      Look();
      EXPECT_TRUE(Near(At(15, 15), each.red)) << &each - cases << " " << mostPixels;
      EXPECT_TRUE(Near(At(40, 40), each.beside)) << &each - cases << " " << mostPixels;
    }
  }
  view->filters = {bloom};
  Look();
  // The white square ends at about 5, so x = 8 is on the red one, whose own blue is 0x20.
  EXPECT_GT(At(8, 0) & 0xFF, 0x28u) << "white shines over its edge";
  const auto blur = MakeRef<RadialBlurFilter>();
  blur->blurWidth = -0.5f;
  view->filters = {blur};
  Look();
  // The red square ends at 20, and the ground at 25 has a red of only 0x20.
  EXPECT_GT(At(25, 0) >> 16, 0x40u) << "the square is drawn outwards";
  EXPECT_TRUE(Near(At(0, 0), 0xFFFFFF)) << "the middle stays sharp";
}

// Where the processor draws; the programs of the tests have no graphics card.
TEST_F(PictureTest, FewerPixelsFillTheSameArea) {
  Add(MakeRef<Material>(0xFF0000));
  const auto look = [&](int mostPixels) {
    // The area is wider than the window, from -10 to 110, so its sides are cut off while it is
    // drawn.
    view->SetArea({-10, 20, 120, 80, mostPixels});
    Look();
    return picture.rgba;
  };
  // A quarter of the pixels is half as many each way, 60 x 40, enlarged to the same 120 x 80. The
  // lambda returns a copy, so the first picture outlives the second Look.
  const auto sharp = look(0), enlarged = look(120 * 80 / 4);
  // A limit that the area just meets must change nothing, down to the byte.
  EXPECT_EQ(look(120 * 80), sharp);
  int others = 0, farOff = 0;
  for (std::size_t i = 0; i < sharp.size(); ++i) {
    const int difference = std::abs(sharp[i] - enlarged[i]);
    others += difference > 0;
    farOff += difference > 128;
  }
  // Guards the check after it: had the limit no effect, the pictures would be equal and nothing
  // could be far off.
  EXPECT_GT(others, 0);
  EXPECT_EQ(farOff, 0) << "edges are softer and stand where they were";
}

// Whatever form of the program a material needs, light is light.
TEST_F(PictureTest, EveryFormLightsAlike) {
  const auto light = MakeRef<Light>(Light::Kind::Direct);
  light->direction = {0, -3, 4};  // falls on the square with 0.8 of its strength
  light->ambient = 0.25f;
  light->diffuse = 0.5f;
  const auto plain = [&] {
    auto material = MakeRef<Material>(0xFF8040);
    material->lightPicker = MakeRef<LightPicker>(std::vector{light});
    // Takes away the highlight, so that the sum of ambient and diffuse light alone decides the
    // color.
    material->gloss = 0;
    return material;
  };
  // That makes 0.65: 255 becomes 166 (0xA6), 128 becomes 83 (0x53) and 64 becomes 42 (0x2A).
  const std::uint32_t wanted = 0xA6532A;  // 0.25 + 0.8 * 0.5
  // Each entry asks for one more ability without changing the look: no mesh here casts a shadow,
  // and the transforms and matrices are left at their defaults.
  const std::vector<std::function<void(Material&)>> needs = {
      [](Material&) {}, [&](Material& material) { material.shadow.light = light; },
      [](Material& material) { material.bothSides = true; },
      [](Material& material) { material.Add(MakeRef<ColorTransform>()); },
      [](Material& material) {
        for (int i = 0; i < 5; ++i) material.Add(MakeRef<ColorMatrix>());
      }};
  for (std::size_t i = 0; i < needs.size(); ++i) {
    // A new material each time keeps the needs from adding up.
    const auto material = plain();
    needs[i](*material);
    const auto square = Add(material);
    Look();
    EXPECT_TRUE(Near(At(0, 0), wanted)) << i;
    square->RemoveFromParent();
  }

  const auto comic = plain();
  comic->Add(MakeRef<CelDiffuse>());
  Add(comic);
  Look();
  // The step gives half the diffuse light: 0.25 + 0.5 * 0.5 = 0.5 of 0xFF8040.
  EXPECT_TRUE(Near(At(0, 0), 0x804020)) << "0.8 is on the first of two steps";
}

TEST_F(PictureTest, FiguresThrowShadowsAndShowThroughWalls) {
  const auto light = MakeRef<Light>(Light::Kind::Direct);
  light->direction = {0, 0, 1};
  light->castsShadows = true;
  light->shadowCoverage = 1;
  light->ambient = 0.5f;
  light->diffuse = 0.5f;
  const auto wall = MakeRef<Material>(0xFFFFFF);
  wall->lightPicker = MakeRef<LightPicker>(std::vector{light});
  wall->gloss = 0;
  wall->shadow.light = light;
  // The light falls straight on the wall, so lit parts have 0.5 + 0.5 = 1 and shaded ones only the
  // ambient 0.5, which is 0x80.
  Add(wall, 0, 60);
  const auto atGrips = Add(MakeRef<Material>(0x00FF00), 20, 24);
  atGrips->material->Add(MakeRef<XRay>(0x0000FF));
  atGrips->x = -12;
  atGrips->y = 18;
  // Seen at twice its size it covers x from 18 to 38, but the parallel light throws its shadow on
  // the wall from 9 to 19. Only so can (13, 0) show the shadow and (28, 0) the square itself.
  const auto before = Add(MakeRef<Material>(0xFF0000), -50, 10);  // covers twice its size
  before->castsShadows = true;
  before->x = 14;
  // At depth 100 it is seen at half size, x from -16 to -4. It is far enough behind the wall to
  // shine through, while atGrips, only 20 behind, is not.
  const auto hidden = Add(MakeRef<Material>(0x00FF00), 100, 24);
  hidden->material->Add(MakeRef<XRay>(0x0000FF));
  hidden->x = -20;
  Look();
  EXPECT_TRUE(Near(At(14, 25), 0xFFFFFF));
  EXPECT_TRUE(Near(At(13, 0), 0x808080)) << "its shadow";
  EXPECT_TRUE(Near(At(28, 0), 0xFF0000));
  EXPECT_TRUE(Near(At(-10, 0), 0x7070FF)) << "a soft silhouette on the wall";
  EXPECT_TRUE(Near(At(-10, 18), 0xFFFFFF)) << "so near it is hidden as anything else";
}

TEST_F(PictureTest, OutlinesRunRoundTheShape) {
  const auto material = MakeRef<Material>(0xFFFFFF);
  const auto outline = MakeRef<Outline>(0x102030);
  outline->size = 4;
  material->Add(outline);
  const auto box = MakeRef<Mesh>(MakeRef<Geometry>(Box(40, 40, 1)), material);
  view->scene->Add(box);
  for (const bool inner : {true, false}) {
    // Either setting must leave the outer line the same.
    outline->showInner = inner;
    Look();
    // The box ends at 20 and the line at 24. Pixel -23 mirrors pixel 22, as their middles lie at
    // -22.5 and 22.5. The last two places are corners, where the line must not break open.
    for (const auto& [x, y] : {std::pair(22, 0), {0, 22}, {-23, -23}, {-23, 22}}) {
      EXPECT_TRUE(Near(At(x, y), 0x102030)) << x << " " << y;
    }
    EXPECT_TRUE(Near(At(18, 18), 0xFFFFFF));
    EXPECT_TRUE(Near(At(28, 0), 0x203040));
  }
}

TEST_F(PictureTest, HitsOnAllFightersMakeNoProgram) {
  const Model figure = MakeFigure();
  const ModelPart& part = figure.parts[0];
  std::vector<Ref<Material>> materials;
  for (int i = 0; i < 30; ++i) {
    auto material = MakeRef<Material>(0x808080);
    for (const auto& method : ToonLook()) material->Add(method);
    const auto mesh = MakeRef<Mesh>(part.geometry, material);
    mesh->animator = MakeRef<Animator>(MakeRef<ClipSet>(), part.skeleton);
    view->scene->Add(mesh);
    materials.push_back(std::move(material));
  }
  Look();
  // Taken after the first picture, when the programs for the plain look have been made. The flash
  // and the half alpha below must get by with these, since making a program in the middle of a
  // fight would hold up the picture.
  const int programs = draw2d::gpu::Program::compiled();
  const auto flash = MakeRef<ColorMatrix>();
  flash->numbers.fill(1);
  for (int tick = 0; tick < 4; ++tick) {
    for (const auto& material : materials) {
      // The one flash is shared by all 30 materials; it is on at ticks 0 and 2 and off at 1 and 3.
      if (tick % 2 == 0) material->Add(flash);
      if (tick % 2 == 1) material->Remove(flash);
      material->SetAlpha(tick == 3 ? 0.5f : 1);
    }
    driver.Step();
    Look();
    EXPECT_EQ(At(0, 20) == 0xFFFFFF, tick % 2 == 0);
  }
  EXPECT_EQ(draw2d::gpu::Program::compiled(), programs);
  EXPECT_EQ(view->statistics.skinnedMeshes, 30);
}

TEST_F(PictureTest, FiguresLookAlikeWhoeverMovesTheirSkin) {
  const auto light = MakeRef<Light>(Light::Kind::Direct);
  light->direction = {0.3f, -1, 1};
  light->castsShadows = true;
  light->shadowCoverage = 1;
  const auto floor = MakeRef<Material>(0xC0C0C0);
  floor->lightPicker = MakeRef<LightPicker>(std::vector{light});
  floor->shadow.light = light;
  Add(floor, 20, 90);
  const Model model = MakeFigure();
  const ModelPart& part = model.parts[0];
  const auto clips = MakeRef<ClipSet>();
  for (const Ref<Clip>& clip : part.clips) clips->Add(clip);
  for (const float x : {-20, 20}) {
    const auto figure = MakeRef<Mesh>(part.geometry, MakeRef<Material>(0x30A0FF));
    for (const auto& method : ToonLook()) figure->material->Add(method);
    figure->material->lightPicker = floor->lightPicker;
    figure->animator = MakeRef<Animator>(clips, part.skeleton);
    // The clip would otherwise run on with time, and the two pictures would show different poses.
    figure->animator->automatic = false;
    figure->animator->Play("bend");
    // 180 for one figure and 220 for the other, so two different poses are compared in one
    // picture.
    figure->animator->SetTime(x + 200);
    figure->castsShadows = true;
    figure->x = x;
    view->scene->Add(figure);
  }
  Look();
  std::array<std::vector<std::uint8_t>, 2> pictures;
  for (const bool here : {false, true}) {
    // Switches between the two ways of moving the skin. The scene stays as it is, so any
    // difference comes from that, in the figures or in their shadows.
    renderer->SetPoses(here);
    Look();
    pictures[here] = picture.rgba;
  }
  int others = 0;
  for (std::size_t i = 0; i < pictures[0].size(); ++i) {
    others += std::abs(pictures[0][i] - pictures[1][i]) > 8;
  }
  // Out of 100 * 100 * 4 = 40000 bytes.
  EXPECT_LT(others, 40) << "but for rounding at edges";
}

TEST_F(PictureTest, IsTheSameAfterTheContextWasLost) {
  // Set before the texture and the meshes are made, and set back at the end, because it is no part
  // of the fixture and would reach into later tests.
  draw2d::gpu::SetContextCanBeLost(true);
  const auto light = MakeRef<Light>(Light::Kind::Direct);
  light->direction = {0.5f, -1, 1};
  light->castsShadows = true;
  light->shadowCoverage = 1;
  const auto bricks = MakeRef<draw2d::Bitmap>(4, 4, 0xFF604020);
  bricks->Fill({0, 0, 2, 2}, 0xFFC08040);
  const auto wall = MakeRef<Material>(draw2d::Texture::Make(bricks));
  wall->lightPicker = MakeRef<LightPicker>(std::vector{light});
  wall->shadow.light = light;
  Add(wall, 30, 90);
  const Model model = MakeFigure();
  const auto figure = MakeRef<Mesh>(model.parts[0].geometry, MakeRef<Material>(0x30A0FF));
  for (const auto& method : ToonLook()) figure->material->Add(method);
  figure->animator = MakeRef<Animator>(MakeRef<ClipSet>(), model.parts[0].skeleton);
  figure->castsShadows = true;
  view->scene->Add(figure);
  view->scene->Add(MakeRef<Billboard>(MakeRef<Material>(0xFFFF00), 10, 10));
  Look();
  // Two empty pictures would be equal as well; this shows that something was drawn.
  EXPECT_NE(At(-30, 30), 0x203040) << "the wall";
  const std::vector<std::uint8_t> before = picture.rgba;
  driver.app.RenewGraphics();
  Look();
  // Compared byte for byte, without the tolerance of Near: the same scene on renewed graphics must
  // give the very same picture.
  EXPECT_EQ(picture.rgba, before);
  draw2d::gpu::SetContextCanBeLost(false);
}

}  // namespace
}  // namespace platform::draw3d
