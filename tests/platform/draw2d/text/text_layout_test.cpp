#include "platform/draw2d/text/layout/text_layout.h"

#include <gtest/gtest.h>

#include "base/text/text.h"
#include "platform/draw2d/text/layout/markup.h"

namespace platform::draw2d {
namespace {

// All tests measure in Chinese characters: those are as wide as the size.
constexpr double kSize = 20;

TextLayout Lay(std::string_view text, double width = kAnyWidth, bool multiline = true) {
  StyledText styled;
  styled.Set(text, {.size = kSize});
  TextLayout layout;
  layout.Lay(styled, {width, multiline});
  return layout;
}

std::string Lines(std::string_view text, double width, bool multiline = true) {
  StyledText styled;
  styled.Set(text, {});
  std::string lines;
  const TextLayout layout = Lay(text, width, multiline);
  for (const auto& line : layout.lines()) {
    if (!lines.empty() || line.begin > 0) lines += "/";
    lines += base::ToUtf8(styled.units.substr(line.begin, line.end - line.begin));
  }
  return lines;
}

TEST(TextLayout, Wraps) {
  const struct {
    const char* text;
    double width;
    const char* lines;
  } cases[] = {
      {"一二三四五", 60, "一二三/四五"},
      {"一二三四五", 98, "一二三四五"},  // two units too long
      {"一二三四五", 97, "一二三四/五"},
      {"一二三，四", 60, "一二/三，四"},      // a comma opens no line
      {"一二（三四", 60, "一二/（三四"},      // a bracket ends none
      {"一二三    四", 60, "一二三    /四"},  // blanks hang over the end
      {"ab cd ef", 45, "ab /cd ef"},
      {"to abcdefghijklmnop", 60, "to /abcde/fghijkl/mnop"},  // a word longer than the line
      {"一ab二三", 60, "一ab/二三"},
      {"，，，，", 40, "，，/，，"},
      {"一\r二\n三\r\n四\n\n五", 60, "一/二/三/四//五"},
      {"一\n", 60, "一/"},
      {"一", 0, "一"},
      {"一二", 0, "一/二"},
  };
  for (const auto& [text, width, lines] : cases) {
    EXPECT_EQ(Lines(text, width), lines) << text << " in " << width;
  }
  EXPECT_EQ(Lines("一\n二", 60, false), "一\n二");
}

TEST(TextLayout, MeasuresBareSizes) {
  const double line = 26, blank = Lay(" ").width();  // 1.32 x 20, rounded
  const struct {
    const char* text;
    double width, lines;
  } cases[] = {
      {"中文", 40, 1}, {"中文  ", 40, 1}, {"", blank, 1},      {"  ", 9, 1},
      {"中\n", 20, 2}, {"\n中", 20, 2},   {"中\n文字", 40, 2},
  };
  EXPECT_GT(blank, 0);
  for (const auto& [text, width, lines] : cases) {
    EXPECT_EQ(Lay(text).width(), width) << text;
    EXPECT_EQ(Lay(text).height(), lines * line) << text;
  }
  // Eight blanks are a gap as wide as eight blanks.
  EXPECT_NEAR(Lay("中        文").width() - Lay("中文").width(), 8 * kSize * 0.224, 1);
}

TEST(TextLayout, PutsMixedSizesOnOneBaseline) {
  StyledText text = ReadMarkup("小<font size='40'>大</font><br>小", {.size = 20, .leading = 6});
  TextLayout layout;
  layout.Lay(text, {});
  ASSERT_EQ(layout.lines().size(), 2u);
  EXPECT_EQ(layout.lines()[0].baseline, 42);  // 1.05 x 40
  EXPECT_EQ(layout.lines()[1].top, 53 + 6);
  EXPECT_EQ(layout.lines()[1].baseline, 59 + 21);
  EXPECT_EQ(layout.height(), 59 + 26);
  EXPECT_EQ(layout.width(), 60);
}

TEST(TextLayout, FindsPlacesForCaretAndTaps) {
  const TextLayout layout = Lay("一二三四\n五", 40);
  const auto& lines = layout.lines();
  ASSERT_EQ(lines.size(), 3u);
  EXPECT_EQ(layout.LineOf(2), 1u);
  EXPECT_EQ(layout.LineOf(2, true), 0u);  // at the end of a wrapped line
  EXPECT_EQ(layout.LineOf(4), 1u);
  EXPECT_EQ(layout.LineOf(5), 2u);
  EXPECT_EQ(layout.XOf(lines[1], 3), 20);
  EXPECT_EQ(layout.UnitAt(lines[1], 9), 2u);
  EXPECT_EQ(layout.UnitAt(lines[1], 11), 3u);
  EXPECT_EQ(layout.UnitAt(lines[1], 99), 4u);
  EXPECT_EQ(layout.LineAt(-5), 0u);
  EXPECT_EQ(layout.LineAt(30), 1u);
  EXPECT_EQ(layout.LineAt(500), 2u);
}

// The text font has none of these. Boxes are glyph 0.
TEST(TextLayout, TakesEmojiFromOtherFonts) {
  const struct {
    const char* text;
    int seen, boxes;
  } cases[] = {
      {"👍😂🎉", 3, 0},
      {"中👍文", 3, 0},
      {"👍🏽", 1, 0},  // a skin tone colours what stands before it
      {"🏽", 1, 0},
      {"👩🏽‍🚀👨‍👩‍👧", 5, 0},  // joined ones stand side by side
      {"❤️1️⃣🇨🇳🏴\U000E0067\U000E0062\U000E007F", 5, 0},
      {"\U0010FFFD", 1, 1},  // no font has it, and no name may be empty
  };
  for (const bool bold : {false, true}) {
    for (const auto& [text, seen, boxes] : cases) {
      StyledText styled;
      styled.Set(text, {.size = kSize, .bold = bold});
      TextLayout layout;
      layout.Lay(styled, {});
      const auto count = [&](auto is) { return std::ranges::count_if(layout.glyphs(), is); };
      EXPECT_EQ(count([](const Glyph& glyph) { return glyph.advance > 0; }), seen) << text;
      EXPECT_EQ(count([](const Glyph& glyph) { return glyph.id == 0; }), boxes) << text;
    }
  }
}

}  // namespace
}  // namespace platform::draw2d
