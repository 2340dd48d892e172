// Glows, shadows and colours of texts, and fonts of pictures.
#include "platform/draw2d/text/font.h"
#include "platform/draw2d/text/text_field.h"
#include "platform/draw2d/texture/texture.h"
#include "showroom/sheet.h"

namespace showroom {
namespace {

using namespace platform::draw2d;

// Draws a table of samples: a row for each entry, and in it the same text on three papers, dark,
// cream and red, so that an effect can be judged against different backgrounds. The eight rows run
// from y = 16 to 614 and the columns end at x = 940, which leaves the right edge to the digits and
// the dancing texts.
void AddEffects(Sheet& sheet) {
  // Fields left out of such a braced list keep the defaults that the effect's own type gives them.
  const Glow coffee{.colour = 0x3C2300, .blurX = 3.5, .blurY = 3.5, .strength = 4.97};
  const DropShadow below{
      .distance = 1.8, .angle = 90, .colour = 0x3C2300, .blurX = 1.2, .blurY = 1.2};
  const Glow outline{.colour = 0x336600, .blurX = 3.5, .blurY = 3.5, .strength = 500};
  const DropShadow foot{.distance = 1.8,
                        .angle = 90,
                        .colour = 0x336600,
                        .blurX = 1.2,
                        .blurY = 1.2,
                        .strength = 100};
  // The effects are a list, so one text can carry several at once: a glow with a shadow, or a glow
  // with a colour matrix. An empty list is the plain text to compare with.
  const struct {
    const char* text;
    double size;
    TextEffects effects;
  } samples[] = {
      {"没有效果 Plain", 30, {}},
      {"默认光晕 Glow", 30, {Glow{}}},
      {"默认阴影 Shadow", 30, {DropShadow{}}},
      {"背包 VIP 5000", 30, {coffee, below}},
      {"输入文本 Title", 44, {outline, foot}},
      {"黄色 Yellow", 30, {Glow{.colour = 0xFF6600, .blurX = 2, .blurY = 2}}},
      {"柔和 Soft", 30, {Glow{.colour = 0x4FD1C5, .blurX = 12, .blurY = 12, .quality = 3}}},
      {"灰色 Grey", 30, {outline, ColourMatrix::Grey()}},
  };
  double y = 16;
  for (const auto& [text, size, effects] : samples) {
    double x = 20;
    // Columns start at x = 20, 330 and 640: a panel is 300 wide and the step is 310, which leaves
    // a gap of 10. Rows work the same way, 66 high with a step of 76.
    for (const std::uint32_t paper : {0x243559u, 0xF5EBD7u, 0xD6453Du}) {
      // The panel goes in before the text that stands on it. Both have the same place and size, so
      // the two must be changed together.
      sheet.Panel({x, y, 300, 66}, paper);
      auto field = MakeRef<TextField>(300, 66, text, "", size, 0xFFFFFF);
      field->SetEffects(effects);
      sheet.Add(field, x, y);
      x += 310;
    }
    y += 76;
  }
}

// A font of pictures: digits in a frame, drawn here.
void RegisterDigits() {
  // Width of a digit's cell in the bitmap. The bars reach no further than x = 19 and y = 27 in it,
  // so neighbours don't touch, and the width of 22 in the description takes in the whole digit.
  constexpr int kCell = 30;
  auto picture = MakeRef<Bitmap>(kCell * 10, kCell);
  std::string description = "<font><info size='30'/><common lineHeight='36' base='28'/><chars>";
  // The lit bars of the digits 0 to 9, as on a seven-segment display. The letters a to g are
  // indices into the bars below: a top, b and c right, d bottom, e and f left, g middle. The 1 is
  // "bc", the two bars on the right.
  static constexpr const char* kSegments[] = {"abcdef", "bc",     "abged", "abgcd",   "fgbc",
                                              "afgcd",  "afgedc", "abc",   "abcdefg", "abcdfg"};
  for (int digit = 0; digit < 10; ++digit) {
    const double x = digit * kCell;
    for (const char* segment = kSegments[digit]; *segment; ++segment) {
      const Rect bars[] = {{5, 2, 12, 4},  {15, 4, 4, 10}, {15, 15, 4, 10}, {5, 23, 12, 4},
                           {3, 15, 4, 10}, {3, 4, 4, 10},  {5, 12, 12, 4}};
      // A copy, moved into the digit's cell. For the 3, x is 90, so its bar b lands at 15 + 90 =
      // 105.
      Rect bar = bars[*segment - 'a'];
      bar.x += x;
      picture->Fill(bar, 0xFFFFFFFF);
    }
    // The id is the character code: digit 3 gets '0' + 3 = 51, with its picture at x = 90. The
    // font describes these ten characters and no others.
    description += "<char id='" + std::to_string('0' + digit) + "' x='" +
                   std::to_string(digit * kCell) +
                   "' y='0' width='22' height='30' xoffset='0' yoffset='1' xadvance='22'/>";
  }
  RegisterBitmapFont("showroom digits", Texture::Make(picture), description + "</chars></font>");
}

void AddDigits(Sheet& sheet) {
  RegisterDigits();
  double y = 20;
  // The font is declared with size 30, so these are its own size twice, then half and double. The
  // fields start at y = 20, 72, 124 and 155, because the step grows with the size.
  for (const double size : {30, 30, 15, 60}) {
    // Nothing has been added to y yet in the first round, so the exact comparison holds there and
    // in no later one. A different starting y has to be changed here too.
    const bool first = y == 20;
    auto field = MakeRef<TextField>(170, size * 1.4, first ? "01234" : "56 秒", "showroom digits",
                                    size, first ? 0xFFFFFF : 0xFFCC00);
    field->SetAlign(HAlign::Left);
    if (size == 60) field->SetEffects({Glow{.colour = 0, .strength = 500}});
    sheet.Add(field, 960, y);
    y += size * 1.4 + 10;
  }
}

// What moves glides, what is turned or grows stays smooth.
class Dance : public base::Counted {
 public:
  // Four texts stand 90 apart, at y = 300, 390, 480 and 570. The pivot is the middle of the 160 by
  // 40 field, so that turning and growing happen around the centre.
  explicit Dance(Sheet& sheet) {
    for (int i = 0; i < 4; ++i) {
      auto field = MakeRef<TextField>(160, 40, "连击 18 Combo", "", 22, 0xFFFFFF, true);
      field->SetEffects({Glow{.colour = 0x1B2440, .blurX = 4, .blurY = 4, .strength = 500}});
      field->SetPivot(80, 20);
      sheet.Add(field, 1040, 300 + 90 * i);
      fields_.push_back(field);
    }
    // One listener on the first text moves all four. A listener on each would run Step four times
    // a frame and quadruple the speed.
    fields_[0]->Listen(event::kFrame, {this, [this](base::Event&) { Step(); }});
  }

 private:
  // Advances a shared clock by 1/30 a frame, so a full swing of the sine takes about 188 frames.
  // Around frame 47 the sine is near 1: the second text is turned by 0.3, the third is scaled to
  // 1.4 and the fourth stands at 590.
  void Step() {
    const double t = ++frame_ / 30.0;
    fields_[1]->SetRotation(0.3 * std::sin(t));
    fields_[2]->SetScale(1 + 0.4 * std::sin(t));
    // 570 is where the constructor put the fourth text, 300 + 90 * 3; with another value it would
    // jump on the first frame.
    fields_[3]->SetY(570 + 20 * std::sin(t));
    fields_[0]->SetText("连击 " + std::to_string(frame_) + " Combo");
  }
  int frame_ = 0;
  std::vector<Ref<TextField>> fields_;
};

// The sheet together with what has to last as long as it does: the registered font and the moving
// texts.
struct Effects : Sheet {
  using Sheet::Sheet;
  // Takes back what RegisterDigits registered, so the name here must be the same as there.
  ~Effects() override { RemoveBitmapFont("showroom digits"); }
  Ref<Dance> dance;
};

// The sheet holds the dance in a member, since nothing else here keeps a reference to it once the
// function returns.
const Page page("text-effects", "Glows, shadows, fonts of pictures, texts in motion",
                [](platform::app::Application& app) {
                  auto sheet = base::MakeRef<Effects>(app);
                  AddEffects(*sheet);
                  AddDigits(*sheet);
                  sheet->dance = base::MakeRef<Dance>(*sheet);
                  return sheet;
                });

}  // namespace
}  // namespace showroom
