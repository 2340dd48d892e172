#include "hud/result/wish_card.h"

#include <algorithm>

#include "ui/widgets/pictures/sl_scroll_grid_item.h"

namespace hud {

namespace {

constexpr std::pair<char, const char*> kLetters[] = {
    {'S', "word_s"}, {'A', "word_a"}, {'B', "word_b"}};
constexpr double kLetterWide = 100, kLetterTall = 86,
                 kLetterRoom = 84;  // it stands out of the card

// Takes it off the text; null: it ends with a word.
const char* TakeLetter(std::string& text) {
  const bool isAlone = text.size() > 1 && (text[text.size() - 2] & 0x80) != 0;
  const auto letter = std::ranges::find(kLetters, text.empty() ? '\0' : text.back(),
                                        [](const auto& row) { return row.first; });
  if (!isAlone || letter == std::end(kLetters)) return nullptr;
  text.pop_back();
  return letter->second;
}

}  // namespace

Ref<Container> WishCard(const Sheet& sheet, std::string text, double right, double top) {
  constexpr double kLeast = 160, kMost = 600, kTall = 58, kMargin = 24, kSize = 27;
  constexpr std::uint32_t kInk = 0x141B2D;
  const char* letter = TakeLetter(text);
  const auto line = Line(kMost, kTall, kSize, text);
  line->SetAlign(platform::draw2d::HAlign::Left);
  line->SetColour(kInk);
  line->SetBold(true);
  if (line->textWidth() > kMost) Wrap(*line, kSize);
  const double wide =
      std::max(kLeast, kMargin + line->textWidth() + (letter ? kLetterRoom : kMargin));
  const auto card = MakeRef<Container>();
  const auto add = [&](const Ref<Node>& part, double x, double y) {
    part->SetPosition(x, y);
    card->Add(part);
  };
  add(PanelOf(sheet.maker, "back_light_all", wide, kTall), 0, 0);
  add(line, kMargin, 0);
  if (letter) {
    const auto grade = MakeRef<Image>(sheet.picture(letter));
    grade->SetWidth(kLetterWide);
    grade->SetHeight(kLetterTall);
    add(grade, wide - kLetterRoom, (kTall - kLetterTall) / 2 - 6);
  }
  card->SetPosition(right - wide, top);
  return card;
}

}  // namespace hud
