/*
 * Draws experience as has/needs over a bar, and a hero's property as value, bonus and one bar for
 * their sum. RoleBar either shows a worth at once or counts up to it over 30 frames; both ways end
 * in Draw, which reads shown_, start_ and top_. Show ends a count that is under way, while CountTo
 * turns it towards the new goal.
 */
#include "heroes/role/role_bar.h"

#include "common/record_tree.h"
#include "core/game_manager.h"
#include "ui/pictures/sl_texture_atlas.h"

namespace heroes {
namespace {

constexpr int kCounting = 30;  // frames

}  // namespace

ExperienceBar::ExperienceBar(ui::SLUIMaker& maker, double textSize)
    : bar_(MakeRef<FillBar>(maker, "bar_exp", false)),
      text_(LineAt({0, 0, FillBar::kLong + 2 * FillBar::kMargin, 36}, textSize)) {
  Add(bar_);
  Add(text_);
}

void ExperienceBar::Show(int has, int needs) {
  text_->SetText(std::to_string(has) + "/" + std::to_string(needs));
  ShowFill(has, needs);
}

void ExperienceBar::ShowFill(double has, int needs) { bar_->SetRatio(needs > 0 ? has / needs : 0); }

RoleBar::RoleBar(ui::SLUIMaker& maker, Text fill, Text icon)
    : maker_(maker),
      bar_(MakeRef<FillBar>(maker, fill, true)),
      value_(LineAt({30, 0, 90, 36}, 30, kDigits, 0xFFFFFF, HAlign::Left)),
      bonus_(LineAt({90, 2, 90, 34}, 25, kDigits, 0xDCFF9E, HAlign::Left)) {
  Add(bar_);
  Add(PictureAt(maker, icon, {-34, -8, 52, 52}));
  Add(value_);
  Add(bonus_);
}

void RoleBar::Show(const Worth& worth, double start, double top) {
  Finish();
  shown_ = worth;
  start_ = start;
  top_ = top;
  Draw();
}

void RoleBar::CountTo(const Worth& worth, double start, double top, bool withSound) {
  // A count under way sets out again from the numbers now in sight, so nothing jumps; its listener
  // is kept and only frame_ goes back to 0.
  from_ = shown_;
  to_ = worth;
  start_ = start;
  top_ = top;
  frame_ = 0;
  withSound_ = withSound;
  if (!frames_.active()) {
    frames_ = Listen(platform::draw2d::event::kFrame, {this, &RoleBar::OnFrame});
  }
}

void RoleBar::OnFrame(base::Event&) {
  const double part = double(++frame_) / kCounting;
  shown_ = {from_.value + (to_.value - from_.value) * part,
            from_.bonus + (to_.bonus - from_.bonus) * part};
  if (withSound_) maker_.game.PlaySound("CSou_change");
  // On frame 30 part is exactly 1, so shown_ has reached to_ before the listener is cancelled.
  if (frame_ >= kCounting) Finish();
  Draw();
}

void RoleBar::Finish() {
  if (frames_.active() && withSound_) maker_.game.PlaySound("CSou_arrive");
  frames_.Cancel();
}

void RoleBar::Draw() {
  constexpr double kGap = 8;
  value_->SetText(std::to_string(int(shown_.value)));
  bonus_->SetText(int(shown_.bonus) != 0 ? "+" + std::to_string(int(shown_.bonus)) : "");
  bonus_->SetX(value_->x() + value_->textWidth() + kGap);
  // Only what exceeds start_ fills the bar: value 150, bonus 50, start 100 and top 200 give (200 -
  // 100) / 200 = 0.5.
  const double ratio = top_ > 0 ? (shown_.value + shown_.bonus - start_) / top_ : 0;
  bar_->SetRatio(common::recalculateRatioVal(ratio));
}

}  // namespace heroes
