/*
 * Tests how textures get their content back when the graphics context is made anew. Each texture
 * is registered with a function that draws it or an address to load it from; after "created" the
 * registry fills them, at once if the game is in front and otherwise on "activate". `made` counts
 * the drawings and `http.asked` the downloads, so the tests see work that is done twice. Widths
 * tell which content a texture has: 1 is the one it began with.
 */
#include "net/loads/texture_restore.h"

#include "platform/draw2d/texture/picture.h"
#include "tests/net/net_test.h"

namespace net {
namespace {

using base::MakeRef;
using base::Ref;
using platform::draw2d::Bitmap;
using platform::draw2d::Texture;

struct TextureRestoreTest : NetTest {
  CNet net{time, http, files, 8};
  platform::app::Lifecycle lifecycle{time.timers};
  platform::app::Surface surface{{100, 100}};
  platform::app::Graphics graphics{surface};
  TextureRestore registry{net, lifecycle, graphics};
  int made = 0;

  static Ref<Texture> NewTexture() { return Texture::Make(MakeRef<Bitmap>(1, 1)); }
  TextureRestore::MakeBitmap Make(int width) {
    return [this, width] {
      ++made;
      return MakeRef<Bitmap>(width, 1);
    };
  }
};

TEST_F(TextureRestoreTest, ANewContextIsFilledOnceTheGameIsInFront) {
  const Ref<Texture> drawn = NewTexture(), loaded = NewTexture(), gone = NewTexture();
  EXPECT_EQ(registry.AddTextureBmd(drawn, Make(2)), 0);
  // Replaces the first function, so the texture counts once and ends up 3 wide, not 2.
  EXPECT_EQ(registry.AddTextureBmd(drawn, Make(3)), 0);
  EXPECT_EQ(registry.AddTextureAtf(loaded, "res/a.atf"), 0);
  EXPECT_EQ(registry.AddTextureBmd(gone, "res/b.png"), 0);
  // A null texture and an empty address are each refused with 1, which adds up to 2.
  EXPECT_EQ(registry.AddTextureBmd(nullptr, "x") + registry.AddTextureBmd(drawn, ""), 2);
  EXPECT_EQ(registry.count(), 3);

  lifecycle.Dispatch("deactivate");
  graphics.Dispatch("created");
  // Another event of the lifecycle must not be taken for the return to the front.
  lifecycle.Dispatch("Keyboard_Back");
  EXPECT_EQ(made, 0);
  lifecycle.Dispatch("activate");
  // The context was dealt with at the first "activate", so the second one draws nothing.
  lifecycle.Dispatch("activate");
  EXPECT_EQ(made, 1);
  EXPECT_EQ(drawn->width(), 3);
  EXPECT_EQ(http.running(), (std::vector<std::string>{"res/a.atf", "res/b.png"}));

  graphics.Dispatch("created");
  EXPECT_EQ(http.asked.size(), 2u) << "they are on the way already";
  EXPECT_EQ(made, 2);
  // Its download is still running; the reply must not touch a texture that was taken out.
  registry.DltTexture(gone);
  for (const auto& request : http.asked) {
    request->Reply(platform::draw2d::EncodePng(Bitmap(7, 7)));
  }
  time.workers.Settle();
  EXPECT_EQ(loaded->width(), 7);
  EXPECT_EQ(gone->width(), 1);
}

TEST_F(TextureRestoreTest, WhatCannotBeHadIsTriedAgainNextTime) {
  const ReportedErrors errors;
  const Ref<Texture> broken = NewTexture(), missing = NewTexture();
  registry.AddTextureBmd(broken, [this]() -> Ref<Bitmap> {
    // Fails on the first call alone, so the width of 5 proves that the second "created" asked
    // again.
    if (++made == 1) throw std::runtime_error("not now");
    return MakeRef<Bitmap>(5, 5);
  });
  registry.AddTextureBmd(missing, "res/missing.png");
  graphics.Dispatch("created");
  http.last().Fail("missing");
  graphics.Dispatch("created");
  EXPECT_EQ(broken->width(), 5);
  // One request for each "created": a failed download does not count as still on its way.
  EXPECT_EQ(http.asked.size(), 2u);
}

}  // namespace
}  // namespace net
