#include "heroes/grow/pieces.h"

#include "core/game_manager.h"
#include "core/ground.h"
#include "platform/app/application.h"
#include "platform/draw2d/motion/tween.h"

namespace heroes {

using platform::draw2d::AnimationClock, platform::draw2d::Tween, platform::draw2d::Transition;

namespace {

constexpr const char* kPlain = "";  // the device's font
constexpr std::uint32_t kCream = 0xFFF3DC, kInk = 0x141B2D, kAmber = 0xFFB545;

}  // namespace

imageIcon::imageIcon(ui::SLUIMaker& maker)
    : picture_(MakeRef<UrlImage>(maker, Rect{12, 10, 80, 80})),
      num_(LineAt({4, 2, 88, 36}, 32, kDigits, 0xFFFFFF, HAlign::Right)) {
  constexpr double kSide = 100, kHigh = 40;
  Add(PictureAt(maker, "kuang_dan_all", {0, 0, kSide, kSide}));
  Add(picture_);
  lacking_->Add(PictureAt(maker, "back_yuan_all", {0, kSide - kHigh, kSide, kHigh}));
  const auto word = LineAt({0, kSide - kHigh, kSide, kHigh}, 25, kPlain, kCream);
  word->SetText("不足");
  lacking_->Add(word);
  Add(lacking_);
  Add(num_);
}

void imageIcon::Show(const std::string& url, int num, bool enough) {
  picture_->Show(url);
  num_->SetText(std::to_string(num));
  lacking_->SetVisible(!enough);
}

PropInfo::PropInfo(ui::SLUIMaker& maker)
    : text_(MakeRef<TextField>(345, 140, "", kPlain, 24, kInk, false)) {
  text_->SetPosition(15, 20);
  text_->SetAlign(HAlign::Left);
  Add(PictureAt(maker, "back_edit_all", {0, 0, 375, 180}));
  Add(text_);
  Hide();
}

void PropInfo::Show(const std::string& text) {
  text_->SetText(text);
  SetVisible(true);
}

FlyObj::FlyObj(ui::SLUIMaker& maker, const std::string& text) : maker_(maker) {
  constexpr double kWaitsMs = 300;
  const auto line = LineAt({0, 0, 160, 60}, 44, kDigits, kAmber, HAlign::Left);
  line->SetText(text);
  Add(line);
  steps_.Own(maker_.game.ground.app.time.timers.After(kWaitsMs, {this, &FlyObj::Fly}));
}

void FlyObj::Fly() {
  constexpr double kSeconds = 0.5, kUp = 150;
  const auto blink = [this] {
    steps_.Own(maker_.game.ground.app.time.frames.EveryFrames(2, {this, &FlyObj::Blink}));
  };
  const auto way = MakeRef<Tween>(Ref<FlyObj>(this), kSeconds, Transition::Linear);
  way->Lead("y", y() - kUp);
  way->onComplete = {this, blink};
  steps_.Own(way->Start(AnimationClock::OfApplication()));
}

void FlyObj::Blink() {
  constexpr int kTimes = 6;
  if (++blinks_ == kTimes) return Dispose();
  SetAlpha(blinks_ % 2);
}

}  // namespace heroes
