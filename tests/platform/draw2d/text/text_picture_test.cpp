/*
 * Draws text fields into a Recorder instead of onto a screen and checks the rectangles and colours
 * that arrive. Take clears the record, draws one node and returns the list, which the next Take
 * overwrites; a test that needs it longer copies it. The glyph pages are shared by all fields, so
 * their test compares counts from before and after.
 */
#include <gtest/gtest.h>

#include "platform/draw2d/text/font/glyph_pages.h"
#include "platform/draw2d/text/text_field.h"

namespace platform::draw2d {
namespace {

// Keeps what is drawn: its place and its colour.
class Recorder : public Painter {
 public:
  struct Drawn {
    Rect area;  // pixels
    std::uint32_t colour;
  };
  std::vector<Drawn> drawn;

  const std::vector<Drawn>& Take(const Node& node, const Matrix& matrix, bool moving = false) {
    // Wide enough to cut nothing off in these tests; static, as the options only get a pointer to
    // it.
    static const ClipArea everything({-10'000, -10'000, 20'000, 20'000});
    drawn.clear();
    node.Draw(*this, {.matrix = matrix, .clip = &everything, .moving = moving});
    return drawn;
  }
  Look BeginLayer(const Look& look) override { return look; }
  void EndLayer() override {}

 protected:
  void Fill(const Look&, const Ink& ink, std::span<const Corner> outline) override {
    // Corners 0 and 2 lie opposite each other, which is enough for outlines that are not turned.
    const Corner &from = outline[0], &to = outline[2];
    drawn.push_back({{from.x, from.y, to.x - from.x, to.y - from.y}, ink.colour});
  }
};

bool Whole(double x) { return std::abs(x - std::round(x)) < 1e-3; }

TEST(TextPicture, StandsOnWholePixelsAtEveryScale) {
  const auto field = MakeRef<TextField>(300, 40, "安全屋 Safehouse 18:42", "", 18);
  for (const double scale : {1.0, 1.6901, 2.5}) {
    Recorder recorder;
    const auto& drawn = recorder.Take(*field, {scale, 0, 0, scale, 10.3, 7.7});
    // 3 characters, 9 letters and 5 signs of the time; the two blanks draw nothing.
    EXPECT_EQ(drawn.size(), 17u);
    for (const auto& [area, colour] : drawn) {
      EXPECT_TRUE(Whole(area.x) && Whole(area.y) && Whole(area.width) && Whole(area.height))
          << scale << ": " << area.x << " " << area.y;
    }
  }
}

TEST(TextPicture, ChangingNumbersPaintOnlyNewGlyphs) {
  const auto field = MakeRef<TextField>(TextField::Classic{});
  field->SetDefaultFormat({.size = 21});
  Recorder recorder;
  // Digits stand at four places between two pixels.
  for (int i = 0; i < 200; ++i) {
    field->SetText(std::to_string(i * 7919 % 100'000));
    recorder.Take(*field, {});
  }
  // The first 200 numbers have painted the digits at all the places they need, so the 800 that
  // follow may add nothing.
  const std::size_t before = GlyphPages::Get().count();
  for (int i = 200; i < 1000; ++i) {
    field->SetText(std::to_string(i * 7919 % 100'000));
    EXPECT_FALSE(recorder.Take(*field, {}).empty());
  }
  EXPECT_EQ(GlyphPages::Get().count(), before);
  // A text that grows is painted for a few sizes only.
  for (int i = 0; i < 100; ++i) recorder.Take(*field, Matrix::Scale(1 + i / 100.0, 1), true);
  // The last number, 11081, has five digits. A hundred widths from 1 to 1.99 may thus cost fewer
  // than six paintings for each of them.
  EXPECT_LT(GlyphPages::Get().count(), before + 6 * 5);
}

TEST(TextPicture, DrawsEffectsBeneathAllLetters) {
  const auto field = MakeRef<TextField>(100, 40, "中文", "", 20, 0xFFFFFF);
  field->SetEffects({Glow{.colour = 0x00FF00, .strength = 500},
                     DropShadow{.distance = 10, .angle = 90, .colour = 0x0000FF, .alpha = 0.5}});
  Recorder recorder;
  const auto drawn = recorder.Take(*field, {});
  // Two letters, each drawn as shadow, as glow and as itself.
  ASSERT_EQ(drawn.size(), 6u);
  // The last effect comes first; colours are multiplied by alpha, red in the lowest byte.
  const std::uint32_t colours[] = {0x80800000, 0x80800000, 0xFF00FF00,
                                   0xFF00FF00, 0xFFFFFFFF, 0xFFFFFFFF};
  for (std::size_t i = 0; i < 6; ++i) EXPECT_EQ(drawn[i].colour, colours[i]) << i;
  EXPECT_GT(drawn[2].area.width, drawn[4].area.width);
  EXPECT_NEAR(drawn[0].area.center().y, drawn[2].area.center().y + 10, 1.5);
  // Grey takes the colour of all that stands before it in the list.
  field->SetEffects({Glow{.colour = 0x00FF00}, ColourMatrix::Grey()});
  const std::uint32_t grey = recorder.Take(*field, {})[0].colour;
  // The glow was pure green, with red 0 and green 255; equal bytes show that the matrix has
  // reached it.
  EXPECT_EQ(grey & 0xFF, grey >> 8 & 0xFF);
}

TEST(TextPicture, LeavesOutLinesThatAreMostlyOutside) {
  const auto field = MakeRef<TextField>(100, 60, "一\n二\n三\n四", "", 20);
  Recorder recorder;
  // The third line begins at about 52, so a height of 60 shows some 8 of its 26 and drops it,
  // while 65 shows about half and keeps it. The first line is drawn even where only 5 of it fit.
  EXPECT_EQ(recorder.Take(*field, {}).size(), 2u);  // lines of 26
  field->SetHeight(65);
  EXPECT_EQ(recorder.Take(*field, {}).size(), 3u);
  field->SetHeight(5);
  EXPECT_EQ(recorder.Take(*field, {}).size(), 1u);
}

}  // namespace
}  // namespace platform::draw2d
