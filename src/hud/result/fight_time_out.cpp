#include "hud/result/fight_time_out.h"

namespace hud {

namespace {

constexpr double kScale = 1.5, kSpeed = 35, kFade = 0.15;
constexpr int kDrop = 7, kStay = 44;  // frames

}  // namespace

FightTimeOut::FightTimeOut(Sheet& sheet, base::Callback<> done)
    : ResultPanel(sheet, Afterwards::Leaves, std::move(done)) {
  clock_ = Piece(MakeRef<Image>(sheet.picture("timeOverClock")), 0, 0);
  clock_->SetScale(kScale);
  clock_->SetPosition(-clock_->width(), sheet.CentreY(clock_->height()));
  clock_->Snap();
  rest_ = sheet.CentreX(clock_->width()) - 200;
  word_ = Piece(MakeRef<Image>(sheet.picture("word_timeOver")), 0, 0, false);
  word_->SetScale(kScale);
  place_ = {sheet.CentreX(word_->width()) + 100.0,
            sheet.CentreY(word_->height()) + word_->height()};
  Play();
}

bool FightTimeOut::Step(int frame) {
  if (clock_->x() < rest_) {
    clock_->SetX(clock_->x() + kSpeed);
    slid_ = frame;
    return true;
  }
  const int step = frame - slid_;
  if (step <= kDrop) {
    const int left = kDrop - step;
    const bool appears = !word_->visible();
    word_->SetVisible(true);
    word_->SetScale(kScale + left);
    word_->SetPosition(place_.x + left * word_->texture()->width(), place_.y - word_->height());
    if (appears) word_->Snap();
  } else if (step > kDrop + kStay) {
    clock_->SetAlpha(clock_->alpha() - kFade);
    word_->SetAlpha(word_->alpha() - kFade);
  }
  return word_->alpha() > 0;
}

FightTip::FightTip(Sheet& sheet, const std::string& message, base::Callback<> done)
    : ResultPanel(sheet, Afterwards::Leaves, std::move(done)), message_(message) {
  text_ = Piece(MakeRef<TextField>(500, 300, "", "", 28, kCream), sheet.CentreX(500),
                sheet.CentreY(300));
  text_->SetAlign(platform::draw2d::HAlign::Left);
  Play();
}

bool FightTip::Step(int frame) {
  text_->SetText(message_.sub(0, frame));
  return frame < static_cast<int>(message_.size());
}

}  // namespace hud
