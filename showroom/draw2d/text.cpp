// Texts as players read them: alignment, wrapping, markup, sizes on one baseline.
#include "platform/draw2d/text/text_field.h"
#include "platform/draw2d/tree/quad.h"
#include "showroom/sheet.h"

namespace showroom {
namespace {

using namespace platform::draw2d;

constexpr std::uint32_t kInk = 0xFFF4E0, kDim = 0x8FA3CC, kPanel = 0x1B2440;

// Every way to stand in a box.
void AddAlignments(Sheet& sheet) {
  sheet.Title(20, 16, "Alignment");
  const char* across[] = {"left", "center", "right"};
  const char* down[] = {"top", "center", "bottom"};
  for (int row = 0; row < 3; ++row) {
    for (int column = 0; column < 3; ++column) {
      // Steps of 124 and 84 leave 6 between boxes. The last one ends at x = 386 and y = 294, clear
      // of the column at 410 and the sizes at 352.
      const Rect box{20.0 + 124 * column, 48.0 + 84 * row, 118, 78};
      sheet.Panel(box, kPanel);
      auto field = MakeRef<TextField>(box.width, box.height, "安全屋\nSafehouse", "", 18, kInk);
      // Set by name here, while the other sections use `SetAlign`, so both ways are seen on one
      // page.
      field->SetProperty("hAlign", across[column]);
      field->SetProperty("vAlign", down[row]);
      sheet.Add(field, box.x, box.y);
    }
  }
}

void AddWrapping(Sheet& sheet) {
  sheet.Title(410, 16, "Wrapping");
  // One text without blanks between words, one with a word too long for a line, and one with runs
  // of blanks and its own line breaks.
  const char* texts[] = {
      "阿七推开安全屋的门，看见桌上放着一封信：“今晚第三关，谁来？”他笑了笑，把拳套扔进背包。",
      "Words wrap at blanks, and only a word like Donaudampfschifffahrtsgesellschaft is cut.",
      "金币        5000\n体力        60 / 60\nVIP         3",
  };
  double x = 410;
  for (const char* text : texts) {
    sheet.Panel({x, 48, 226, 162}, kPanel);
    auto field = MakeRef<TextField>(210, 152, text, "", 18, kInk);
    // The field is 16 narrower than its panel, which leaves 8 on each side.
    field->SetAlign(HAlign::Left, VAlign::Top);
    sheet.Add(field, x + 8, 54);
    x += 236;
  }
}

void AddMarkup(Sheet& sheet) {
  sheet.Title(410, 222, "Markup");
  sheet.Panel({410, 254, 698, 86}, kPanel);
  auto field = MakeRef<TextField>(TextField::Classic{682, 80});
  // What the markup doesn't name comes from here: the amount has its own size of 28, the words
  // around it stay at 20.
  field->SetDefaultFormat({.size = 20, .colour = kInk, .leading = 4});
  field->SetWordWrap(true);
  field->SetHtml(
      "<p>获得 <font color='#FFCC00' size='28'><b>300</b></font> 金币，"
      "<i>再来一次</i>？ <a href='event:shop'><u>去商店看看</u></a></p>"
      "<p align='right'>1 &lt; 2 &amp;&amp; <font color='#FF6B6B'>红</font>"
      "<font color='#4FD1C5'>绿</font><font color='#63A4FF'>蓝</font> — right</p>");
  sheet.Add(field, 418, 258);
}

void AddSizes(Sheet& sheet) {
  sheet.Title(20, 352, "Sizes and weights");
  double y = 384;
  // Each size stands in one row, plain on the left and bold on the right.
  for (const double size : {12, 14, 16, 18, 22, 26, 32}) {
    double x = 20;
    for (const bool bold : {false, true}) {
      auto field = MakeRef<TextField>(TextField::Classic{});
      // No width is given; the field grows with its text from its left edge, so a longer sample
      // can run into the bold column 560 further on.
      field->SetAutoSize(TextField::AutoSize::FromLeft);
      field->SetDefaultFormat({.size = size, .colour = kInk, .bold = bold});
      // The large sizes get a shorter text to stay within their column, and emoji in place of
      // digits.
      field->SetText(size < 24 ? "网络断开了，要重新连接吗？ Reconnect 01234"
                               : "重新连接？ Reconnect 👍😂🎉");
      sheet.Add(field, x, y);
      x += 560;
    }
    // Size 12 moves on by 16 + 4 = 20. All seven add up to 212, so the rows end at 596, just above
    // the light strip at 600. Another size would need room there.
    y += std::round(size * 1.32) + 4;
  }
}

void AddLight(Sheet& sheet) {
  sheet.Panel({20, 600, 1096, 30}, 0xF5EBD7);
  auto field = MakeRef<TextField>(
      1080, 30, "深色文字在浅色背景上 Dark on light: 剩余 3 天 12:45:09", "", 18, 0x1B2440);
  field->SetAlign(HAlign::Left);
  sheet.Add(field, 28, 600);
}

const Page page("text", "Alignment, wrapping, markup and sizes of texts",
                [](platform::app::Application& app) {
                  // The sections have fixed places and don't know of each other, so a new one
                  // needs a free part of the page.
                  auto sheet = base::MakeRef<Sheet>(app);
                  AddAlignments(*sheet);
                  AddWrapping(*sheet);
                  AddMarkup(*sheet);
                  AddSizes(*sheet);
                  AddLight(*sheet);
                  return sheet;
                });

}  // namespace
}  // namespace showroom
