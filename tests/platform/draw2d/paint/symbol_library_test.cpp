/*
 * Turns small JSON catalogues into display objects and checks what comes out. Each library gets a
 * loader callback that answers a file name with PNG bytes, or in the first test with null for a
 * file it does not know. Entries have to be added before a symbol is made by name; making looks
 * the name up, loads the file and builds a picture, clip or sprite, or yields nothing.
 */
#include "platform/draw2d/paint/symbol_library.h"

#include <gtest/gtest.h>

#include "base/codec/json.h"
#include "base/time/time.h"
#include "platform/draw2d/texture/picture.h"
#include "platform/draw2d/tree/container.h"
#include "platform/draw2d/tree/frame_clip.h"

namespace platform::draw2d {
namespace {

TEST(SymbolLibrary, MakesWhatTheCatalogueNames) {
  SymbolLibrary library([](std::string_view file) -> Ref<base::Bytes> {
    return file == "strip.png" ? EncodePng(Bitmap(40, 10, 0xFF102030)) : nullptr;
  });
  library.Add(base::ParseJson(R"({
    "a": {"kind": "picture", "file": "strip.png", "grid": [1, 2, 3, 4]},
    "b": {"kind": "clip", "file": "strip.png", "frames": 4, "fps": 10},
    "c": {"kind": "sprite", "children": [{"symbol": "a"}, {"symbol": "b", "name": "inner", "x": 50},
                                         {"symbol": "gone"}]},
    "d": {"kind": "sprite", "children": [{"symbol": "d"}]},
    "e": {"kind": "picture", "file": "missing.png"},
    "s": {"kind": "sound", "file": "s.mp3"}})"));
  library.Add(base::ParseJson(R"({"a": {"kind": "sound", "file": "x"}})"));  // comes too late

  const auto picture = library.Make("a");
  EXPECT_EQ(picture->width(), 40);
  EXPECT_EQ(library.gridOf("a"), (Rect{1, 2, 3, 4}));
  const auto clip = library.Make("b").as<FrameClip>();
  ASSERT_TRUE(clip);
  EXPECT_EQ(clip->frameCount(), 4);
  // The strip is 40 wide and holds 4 frames, so one frame is 40 / 4 = 10 wide.
  EXPECT_EQ(clip->width(), 10);
  EXPECT_EQ(library.Picture("b")->width(), 10);
  const auto sprite = library.Make("c").as<Container>();
  // The child that names the unlisted symbol "gone" is left out, so 2 of 3 remain. The clip stands
  // at x 50 and is 10 wide, which puts the right edge at 60.
  EXPECT_EQ(sprite->count(), 2);
  EXPECT_EQ(sprite->width(), 60);
  EXPECT_TRUE(library.Make("d"));  // a sprite inside of itself ends somewhere
  EXPECT_FALSE(library.Make("e"));
  EXPECT_FALSE(library.Make("s"));
  EXPECT_FALSE(library.Make("unknown"));
  EXPECT_EQ(library.soundOf("s"), "s.mp3");
}

TEST(SymbolLibrary, PreparesALargePictureBesideTheFrames) {
  base::ManualClock clock;
  base::Time time(clock);
  SymbolLibrary library([](std::string_view) { return EncodePng(Bitmap(40, 10, 0xFF102030)); });
  library.Add(base::ParseJson(R"({"a": {"kind": "picture", "file": "a.png"}})"));
  library.Prepare("a", time.workers);
  const auto picture = library.Make("a").as<Image>();
  EXPECT_EQ(picture->width(), 40) << "its size is known at once";
  EXPECT_FALSE(picture->texture()->hasData());
  // Until the workers have settled the texture is there without its data, so this call has to
  // stand between the two checks.
  time.workers.Settle();
  EXPECT_TRUE(picture->texture()->hasData());
}

}  // namespace
}  // namespace platform::draw2d
