// What a stage doesn't draw: a picture that equals the last one, and what another one covers.
#include <gtest/gtest.h>

#include "platform/app/driver.h"
#include "platform/draw2d/paint/card_painter.h"
#include "platform/draw2d/text/text_field.h"
#include "platform/draw2d/tree/image.h"
#include "platform/draw2d/tree/quad.h"
#include "platform/draw2d/tree/stage.h"

namespace platform::draw2d {
namespace {

constexpr int kSide = 64;

Ref<Texture> Plain(std::uint32_t argb, int side = 32) {
  return Texture::Make(MakeRef<Bitmap>(side, side, argb));
}

// The stage is not put into the loop's list; the tests prepare and draw it themselves, so they can
// look at its preview.
struct LeftOutTest : testing::Test {
  app::Driver driver{{kSide, kSide}};
  Ref<Stage2D> stage = MakeRef<Stage2D>("main", driver.app, app::PointerStep::MainStage);

  // Clears to transparent black first, so nothing of an earlier picture can stand in for something
  // that was not drawn.
  template <class Draw>
  app::Pixels Picture(Draw draw) {
    return driver.app.graphics.TakePicture([&] {
      driver.app.graphics.Clear(0);
      draw();
    });
  }
  app::Preview Next(app::Pixels* shown = nullptr) {
    app::Preview preview;
    const app::Pixels pixels = Picture([&] {
      // Prepare decides what Draw may leave out, so it comes first, and both belong to the same
      // picture.
      preview = stage->Prepare(1);
      stage->Draw();
    });
    if (shown) *shown = pixels;
    return preview;
  }
};

TEST_F(LeftOutTest, APictureThatShowsNothingNew) {
  driver.Picture();
  const auto sheet = Plain(0xFFE0A020), stencil = Plain(0xFF000000);
  const auto image = MakeRef<Image>(sheet), masked = MakeRef<Image>(Plain(0xFF2040A0));
  const auto text = MakeRef<TextField>(60, 20, "12", "", 14, 0xFFFFFF);
  masked->SetMask(MakeRef<Image>(stencil));
  stage->root->Add(image);
  stage->root->Add(masked);
  stage->root->Add(text);
  // The steps build on one another in a single tree, so their order matters: the sheet is released
  // only after its pixels were changed, and the image goes after its last use.
  const std::pair<const char*, std::function<void()>> news[] = {
      {"first", [] {}},
      {"moved", [&] { image->SetX(3); }},
      {"text", [&] { text->SetText("13"); }},
      {"colour", [&] { image->SetFilter(ColourMatrix::Grey()); }},
      {"pixels", [&] { sheet->Update(MakeRef<Bitmap>(32, 32, 0xFFE0A021)); }},
      {"pixels of a mask", [&] { stencil->Update(MakeRef<Bitmap>(32, 32, 0x80000000)); }},
      {"a picture in the very place of a former one",
       [&] {
         sheet->Release();
         // The new texture has the same colour as the released one had by then, so the pixels look
         // alike. It must count as a change all the same.
         image->SetTexture(Plain(0xFFE0A021));
       }},
      {"gone", [&] { image->Dispose(); }},
      {"context", [&] { driver.app.RenewGraphics(); }},
  };
  for (const auto& [what, happens] : news) {
    happens();
    // News is told once. The second picture of the unchanged tree must find nothing new, or it
    // would be drawn for ever.
    EXPECT_TRUE(Next().changed) << what;
    EXPECT_FALSE(Next().changed) << what;
  }
}

TEST_F(LeftOutTest, WhatAnOpaquePictureCovers) {
  driver.Picture();
  const auto beside = MakeRef<Bitmap>(48, 32, 0);  // a sheet with a gap beside its picture
  // Columns 32 to 47 stay transparent. A part that ends at 32 and is stretched may mix them in at
  // its edge, so it is not taken as opaque; a part that ends at 16 has opaque neighbours.
  beside->Fill({0, 0, 32, 32}, 0xFF2040A0);
  const auto sheet = Texture::Make(beside);
  using Make = std::function<Ref<Node>()>;
  const auto image = [](const Ref<Texture>& texture, double side) {
    const auto node = MakeRef<Image>(texture);
    node->SetWidth(side);
    node->SetHeight(side);
    return node;
  };
  // What is added, whether it hides all that lies below, and how it is made.
  const std::tuple<const char*, bool, Make> cases[] = {
      {"a colour", true, [&] { return MakeRef<Quad>(kSide, kSide, 0x204060); }},
      {"a picture", true, [&] { return image(Plain(0xFF2040A0, kSide), kSide); }},
      {"a stretched one", true, [&] { return image(Plain(0xFF2040A0), kSide + 2); }},
      {"part of a sheet, with the gap at its edge", false,
       [&] {
         return image(sheet->Sub({0, 0, 32, 32}), kSide);
       }},
      {"the same, further in", true,
       [&] {
         return image(sheet->Sub({0, 0, 16, 16}), kSide);
       }},
      {"nearly opaque", false, [&] { return image(Plain(0xFD2040A0), kSide); }},
      {"not quite as large", false, [&] { return MakeRef<Quad>(kSide - 1, kSide, 0x204060); }},
      {"fading", false,
       [&] {
         const auto node = MakeRef<Quad>(kSide, kSide, 0x204060);
         node->SetAlpha(0.99);
         return node;
       }},
      {"light", false,
       [&] {
         const auto node = MakeRef<Quad>(kSide, kSide, 0x204060);
         node->SetBlend(Blend::Add);
         return node;
       }},
      {"turned", false,
       [&] {
         const auto node = image(Plain(0xFF2040A0), 2 * kSide);
         node->SetPosition(kSide / 2, -kSide / 2);
         node->SetRotation(0.5);
         return node;
       }},
  };
  for (const auto& [what, covers, make] : cases) {
    // White lies below each case, so that leaving it out wrongly would change the picture. It ends
    // two columns short of the edge.
    stage->root->Add(MakeRef<Quad>(kSide - 2, kSide, 0xFFFFFF));
    stage->root->Add(make());
    stage->root->Add(MakeRef<Quad>(8, 8, 0xFFFFFF));  // above it
    app::Pixels shown;
    EXPECT_EQ(Next(&shown).covers, covers) << what;
    // The same tree once more with nothing left out. Whatever the stage decided to skip, the
    // pixels must be equal to the last bit.
    const app::Pixels whole = Picture([&] {
      CardPainter all;
      stage->Gather(all, 1);
      all.Finish();
    });
    EXPECT_EQ(shown.rgba, whole.rgba) << what;
    stage->root->DisposeAll();
  }
}

}  // namespace
}  // namespace platform::draw2d
