/*
 * Plays the score as a sequence of frames: the head comes in, then the body and after it the title
 * are typed out. Step works out from the frame number alone what is due, and Complete puts up the
 * same final state at once. Both go through ShowHead, ShowBody and ShowTitle, which take an
 * absolute position, so frames may be skipped without harm to the end result.
 */
#include "hud/result/fight_detail.h"

#include "platform/draw2d/motion/tween.h"
#include "ui/pictures/sl_filters_manager.h"

namespace hud {

using platform::draw2d::HAlign, platform::draw2d::VAlign;

namespace {

constexpr int kHead = 128, kZoom = 3;  // the head comes in so many frames
constexpr double kNumbers = 533;       // from the left edge of the board

}  // namespace

FightDetail::FightDetail(Sheet& sheet, const Ref<Texture>& head, const std::string& title,
                         const std::string& body, int win, std::optional<int> hold,
                         base::Callback<> done)
    : ResultPanel(sheet, Afterwards::Stays, std::move(done)),
      title_(title),
      body_(body),
      win_(win),
      hold_(hold.value_or(kWaits)),
      place_{sheet.CentreX(650) + 90.0, double(sheet.CentreY(kHead))} {
  if (head) head_ = Piece(MakeRef<Image>(head), 0, 0, false);
  total_ = AddLines(357, 36, 38);
  parts_ = AddLines(397, 86, 28);
  if (win_ != 0) total_.numbers->SetColour(kAmber);  // it shines when the fight is won
  Play();
}

FightDetail::Lines FightDetail::AddLines(double x, double y, double size) {
  constexpr double kTall = 300;
  // The names' column ends where the numbers begin: at x = 357 it is 533 - 357 = 176 wide.
  const double left = sheet_.CentreX(650), top = sheet_.CentreY(320) + y;
  const Lines lines{Piece(Line(kNumbers - x, kTall, size), left + x, top),
                    Piece(Line(140, kTall, size), left + kNumbers, top)};
  for (const auto& text : {lines.names, lines.numbers}) {
    text->SetAlign(HAlign::Left, VAlign::Top);
    // Rays of the badge turn behind them.
    text->SetEffects(sheet_.maker.filters.GetFilters(Value::List({"GlowFilters_Ink"})));
    text->SetFormat({.leading = -2});
    text->SetDefaultFormat({.leading = -2});
  }
  return lines;
}

// Both columns break at the same places.
void FightDetail::Lines::Show(const std::string& typed) const {
  // A tab sends what follows to the numbers, a line break returns to the names and is written to
  // both. A line without a tab thus leaves an empty row among the numbers, and the rows stay
  // level.
  std::string name, number, *column = &name;
  for (const char each : typed) {
    if (each == kToNumber) {
      column = &number;
    } else if (each == '\n') {
      column = &name;
      name += '\n';
      number += '\n';
    } else {
      *column += each;
    }
  }
  names->SetText(name);
  numbers->SetText(number);
}

bool FightDetail::Step(int frame) {
  // The head takes frames 2 to 4 and typing starts at frame 5. A body of 10 characters ends at
  // frame 14, frame 15 rests, and a title of 6 runs from frame 16 to 21, where this answers false.
  const int step = frame - 1, typed = step - kZoom;
  const int body = static_cast<int>(body_.size()), title = static_cast<int>(title_.size());
  if (step == 1) sheet_.PlaySound("res/sound/fight_head.mp3");
  if (step >= 1 && step <= kZoom) ShowHead(step);
  if (typed == 1 && body > 0) typing_ = sheet_.PlaySound("res/sound/fight_word.mp3");
  if (typed >= 1 && typed <= body) ShowBody(typed);
  const int named = typed - body - 1;  // a frame's rest between both
  if (named >= 1) ShowTitle(named);
  if (named < title) return true;
  sheet_.StopSound(typing_);
  return false;
}

void FightDetail::Complete() {
  sheet_.StopSound(typing_);
  ShowHead(kZoom);
  ShowBody(static_cast<int>(body_.size()));
  ShowTitle(static_cast<int>(title_.size()));
}

// A grade's head drops onto the board, any other fades in.
void FightDetail::ShowHead(int step) {
  if (!head_) return;
  const bool drops = win_ >= 1 && win_ <= 4;
  head_->SetAlpha(drops ? 1 : step * 0.34);
  // A dropping head shrinks from 3 times its final size to 2 and 1, held at its lower right
  // corner. Dividing by the texture's width makes it 128 wide at rest, whatever the picture's
  // size.
  Stamp(*head_, (drops ? kZoom + 1 - step : 1) * kHead / head_->texture()->width(),
        {place_.x + kHead, place_.y + kHead});
}

// The text is built anew from its beginning each time, so the columns never depend on what was
// shown before.
void FightDetail::ShowBody(int characters) { parts_.Show(body_.sub(0, characters)); }

void FightDetail::ShowTitle(int characters) { total_.Show(title_.sub(0, characters)); }

void FightDetail::HideToRelease() {
  for (const auto& text : {total_.names, total_.numbers, parts_.names, parts_.numbers}) {
    platform::draw2d::Tween::To(text, 0.1, {{"alpha", 0}});
  }
}

}  // namespace hud
