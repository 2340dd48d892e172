/*
 * Checks that text fields, the free measuring functions and bitmap fonts agree on the size and
 * place of a text. Most tests set a format and a text, then compare the bounds with numbers worked
 * out by hand. These rest on a Chinese character being as wide as its font size and on a line of
 * size 20 being 26 high. Bitmap fonts are registered by name outside of any field, so the font
 * test removes its own before it ends.
 */
#include "platform/draw2d/text/text_field.h"

#include <gtest/gtest.h>

#include "base/events/error.h"
#include "platform/draw2d/text/font.h"
#include "platform/draw2d/text/measure.h"
#include "platform/draw2d/texture/texture.h"
#include "platform/draw2d/tree/container.h"

namespace platform::draw2d {
namespace {

Ref<TextField> ClassicField(const TextFormat& format) {
  auto field = MakeRef<TextField>(TextField::Classic{200, 100});
  field->SetDefaultFormat(format);
  return field;
}

TEST(TextField, OneTextHasOneSizeEverywhere) {
  const TextFormat format{.size = 24, .leading = 6};
  const char* texts[] = {"", "中文", "Safehouse 18:42", "一二三四五六七八九十\nabc",
                         "eight        blanks"};
  for (const char* text : texts) {
    for (const bool wraps : {false, true}) {
      // A classic field keeps 2 free on either side, so one of 200 wraps at 196. The plain field
      // further down has no such margin and is made 196 wide to match.
      const auto bare = Measure(text, format, wraps ? std::optional(196.0) : std::nullopt);
      const auto classic = ClassicField(format);
      classic->SetWordWrap(wraps);
      classic->SetText(text);
      EXPECT_EQ(classic->textWidth(), bare.width) << text;
      EXPECT_EQ(classic->textHeight(), bare.height) << text;

      auto field = MakeRef<TextField>(196, 300, "", "", 24);
      field->SetDefaultFormat(format);
      field->SetWordWrap(wraps);
      field->SetText(text);
      EXPECT_EQ(field->textBounds().width, bare.width) << text;
      EXPECT_EQ(field->textBounds().height, bare.height) << text;
    }
    const auto bare = Measure(text, format);
    const auto grows = ClassicField(format);
    grows->SetAutoSize(TextField::AutoSize::FromLeft);
    grows->SetText(text);
    // The field grows to the text and its margins, 2 on each side.
    EXPECT_EQ(grows->width(), bare.width + 4) << text;
    EXPECT_EQ(grows->height(), bare.height + 4) << text;
  }
}

TEST(Measure, LinesOfEqualLengthLeaveNoLetterAlone) {
  const TextFormat format{.size = 20};
  const struct {
    const char* text;
    double width;
  } kCases[] = {{"一二三四五", 100},             // fits
                {"一二三四五六", 60},            // 3 and 3 in place of 5 and 1
                {"一二三四五六七八九十甲", 80},  // 4, 4, 3 in place of 5, 5, 1
                {"", 100}};
  // EvenWidth seeks a narrower width at which the text still has the height it has at 100. Six
  // characters of 20 break into 5 and 1 at 100; at 60 they make 3 and 3, which is two lines as
  // before. The check of the height makes sure that evening out adds no line.
  for (const auto& [text, width] : kCases) {
    EXPECT_LE(EvenWidth(text, format, 100), width) << text;
    EXPECT_EQ(MeasureHtml(text, format, EvenWidth(text, format, 100)).height,
              MeasureHtml(text, format, 100).height)
        << text;
  }
}

TEST(Measure, LongLinesHaveSmallerLetters) {
  const TextFormat format{.size = 20};
  for (const char* text : {"", "一二"}) EXPECT_EQ(FittingSize(text, format, 40), 20) << text;
  // At size 20 the four characters are 80 wide, twice the room, so the size is halved.
  EXPECT_EQ(FittingSize("一二三四", format, 40), 10);
  // Players call themselves so, and it shows.
  EXPECT_LT(FittingSize("<ABC>一二", format, 40), 20);
  // Here the angle brackets are read as tags and take no room, which leaves 2 * 20 = 40, a fit.
  // FittingSize above counts them as letters.
  EXPECT_EQ(FittingHtmlSize("<b>一二</b>", format, 40), 20);
}

TEST(TextField, StandsWhereItIsAligned) {
  auto field = MakeRef<TextField>(100, 60, "中文", "", 20);
  // The text is centred by default: (100 - 40) / 2 = 30 across and (60 - 26) / 2 = 17 down.
  EXPECT_EQ(field->textBounds(), (Rect{30, 17, 40, 26}));
  field->SetAlign(HAlign::Right, VAlign::Bottom);
  EXPECT_EQ(field->textBounds(), (Rect{60, 34, 40, 26}));
  field->SetProperty("hAlign", "left");
  field->SetProperty("vAlign", "top");
  EXPECT_EQ(field->textBounds(), (Rect{0, 0, 40, 26}));
  // The paragraph's own alignment wins.
  field->SetHtml("<p align='center'>中文</p>");
  EXPECT_EQ(field->textBounds().x, 30);
  // A classic field starts at its left margin instead of the middle.
  EXPECT_EQ(ClassicField({.size = 20})->textBounds().x, 2);
}

TEST(TextField, SizesMoveTheEdgesAndNeverStretchTheLetters) {
  auto field = MakeRef<TextField>(100, 40, "一二三四五", "", 20);
  auto panel = MakeRef<Container>();
  panel->Add(field);
  field->SetScale(2);
  // The width is given in the parent's units, so at scale 2 the field has 120 / 2 = 60 of its own.
  // That holds three of the five characters and makes two lines of 26.
  field->SetWidth(120);
  EXPECT_EQ(field->scaleX(), 2);
  EXPECT_EQ(field->width(), 120);
  EXPECT_EQ(field->textHeight(), 52);  // 60 units are too narrow for one line
  EXPECT_EQ(panel->width(), 120);
  field->SetAutoSize(TextField::AutoSize::BothWays);
  // Growing both ways undoes the wrapping: one line of 100 by 26, doubled by the scale.
  EXPECT_EQ(panel->width(), 200);
  EXPECT_EQ(panel->height(), 52);
}

TEST(TextField, FormatsWinInTheirOrder) {
  const auto field = ClassicField({.size = 20});
  field->SetHtml("中<font size='30'>文</font>");
  EXPECT_EQ(field->textWidth(), 50);  // markup over default
  field->SetFormat({.font = "", .size = 10});
  EXPECT_EQ(field->textWidth(), 20);  // the later format over both
  field->SetText("中文");
  EXPECT_EQ(field->textWidth(), 40);  // it was for that text only
  // Unlike SetFormat, this outlives the next SetText: the single character set below is 25 wide.
  field->SetFontSize(25);
  EXPECT_EQ(field->textWidth(), 50);
  field->SetText("中");
  EXPECT_EQ(field->textWidth(), 25);

  SharedFormat format;
  // Properties are given as text and stored as typed values. One that was not set reads as none,
  // not as false.
  format.SetProperty("size", "28");
  format.SetProperty("color", "0xFFCC00");
  format.SetProperty("align", "right");
  EXPECT_EQ(format.format, (TextFormat{.size = 28, .colour = 0xFFCC00, .align = HAlign::Right}));
  EXPECT_EQ(format.GetProperty("align").text(), "right");
  EXPECT_TRUE(format.GetProperty("bold").isNone());
}

TEST(TextField, KnowsItsLinks) {
  const auto field = ClassicField({.size = 20});
  // With the margin of 2 the first character covers 2 to 22 and the link 22 to 62. So 30 hits it
  // while 10 and 70 miss, and a y of 40 is below the only line.
  field->SetHtml("去<a href='event:shop'>商店</a>");
  EXPECT_EQ(field->LinkAt({10, 10}), "");
  EXPECT_EQ(field->LinkAt({30, 10}), "event:shop");
  EXPECT_EQ(field->LinkAt({70, 10}), "");
  EXPECT_EQ(field->LinkAt({30, 40}), "");
}

TEST(Fonts, PicturesComeFirstAndTheRestFromTheDevice) {
  const auto glyphs = Texture::Make(MakeRef<Bitmap>(64, 32, kWhite));
  const char* description =
      "<font><info size='32'/><common lineHeight='40' base='30'/><chars>"
      "<char id='49' x='0' y='0' width='20' height='32' xoffset='1' yoffset='0' xadvance='24'/>"
      "</chars></font>";
  auto field = MakeRef<TextField>(200, 60, "11", "test digits", 16);
  // The name is not registered yet, so this is the width in the device's font. It is kept for the
  // comparison after the removal.
  const double device = field->textWidth();
  EXPECT_FALSE(IsBitmapFont("test digits"));
  RegisterBitmapFont("test digits", glyphs, description);
  EXPECT_TRUE(IsBitmapFont("test digits"));
  // The font is drawn at 32 and used at 16, which halves its measures: two advances of 24 make 24,
  // and the line height of 40 becomes 20.
  EXPECT_EQ(field->textWidth(), 24);  // a text that was there before changes over
  EXPECT_EQ(field->textHeight(), 20);
  field->SetText("1中1");
  // The bitmap font has no glyph for the middle character, so the device's font supplies it, 16
  // wide, between two digits of 12.
  EXPECT_EQ(field->textWidth(), 12 + 16 + 12);
  RemoveBitmapFont("test digits");
  field->SetText("11");
  EXPECT_EQ(field->textWidth(), device);
  EXPECT_THROW(RegisterBitmapFont("broken", glyphs, "<font/>"), base::DataError);
}

}  // namespace
}  // namespace platform::draw2d
