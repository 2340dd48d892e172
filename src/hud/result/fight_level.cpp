/*
 * Uncovers the old and new level from left to right, then counts up what each of four attributes
 * has gained. The constructor lays everything out and works out the gains; Step keeps its place in
 * width_ and counted_ instead of using the frame number. The first phase runs until width_ passes
 * fullWidth_, the second until the last gain is whole.
 */
#include "hud/result/fight_level.h"

#include <fmt/format.h>

#include <numbers>

namespace hud {

using platform::draw2d::HAlign, platform::draw2d::Rect, platform::draw2d::VAlign;

namespace {

constexpr struct {
  const char *label, *now, *next;
} kAttributes[] = {{"攻击", "curAttack", "nextAttack"},
                   {"防御", "curDefense", "nextDefense"},
                   {"暴击", "curCrit", "nextCrit"},
                   {"血量", "curBlood", "nextBlood"}};
constexpr double kLeft = 62, kNext = 238, kReveal = 20;
constexpr int kRising = 5, kLine = 16;  // frames

}  // namespace

FightLevel::FightLevel(Sheet& sheet, const Value& levelUp, base::Callback<> done)
    : ResultPanel(sheet, Afterwards::Leaves, std::move(done)) {
  const double x = sheet.CentreX(60), y = sheet.CentreY(300);
  levels_ = Piece(MakeRef<Container>(), x, y);
  const auto add = [&](const Ref<Node>& node, double left, double top) {
    node->SetPosition(left, top);
    levels_->Add(node);
  };
  const auto arrow = MakeRef<Image>(sheet.picture("arrow_le"));
  arrow->SetScaleX(-0.6);
  arrow->SetScaleY(0.6);
  arrow->SetRotation(-0.2 * std::numbers::pi);
  add(arrow, 209, 8);
  for (const auto& [name, left] : {std::pair("curLevel", kLeft), std::pair("nextLevel", kNext)}) {
    add(MakeRef<Image>(sheet.picture("kuang_y_106")), left, 15);
    const std::string level = fmt::format("LV{}", levelUp[name].toInt() + 1);
    add(Line(106, 36, 42, level, "青铃兄弟D花白"), left, 15);
  }
  std::string now;
  for (int i = 0; i < kLines; ++i) {
    const auto& [label, from, to] = kAttributes[i];
    now += fmt::format("{}{}        {}", i == 0 ? "" : "\n", label, levelUp[from].toInt());
    // Same index and line breaks as in `now`, so that each gain stands beside its attribute.
    gains_[i] = levelUp[to].toInt() - levelUp[from].toInt();
  }
  const auto text = [&](double width, double left, std::string_view shown) {
    const auto field = Line(width, 170, 28, shown);
    field->SetAlign(HAlign::Left, VAlign::Top);
    return Piece(field, x + left, y + 100);
  };
  attributes_ = text(180, 80, now);
  attributes_->SetVisible(false);
  gainText_ = text(110, 265, "");
  gainText_->SetColour(kGreen);
  // Measured once everything is in levels_; a piece added later would not count for the reveal.
  fullWidth_ = levels_->width();
  levels_->SetClip(Rect{kLeft, -10, 0, 100});
  Play();
}

bool FightLevel::Step(int) {
  // A full width of 350 takes 18 frames, ending at 360. The sound comes once, at the first width
  // of at least a fifth: 80 in this case, the fourth frame.
  if (width_ <= fullWidth_) {
    width_ += kReveal;
    levels_->SetClip(Rect{kLeft, -10, width_, 100});
    if (width_ >= 0.2 * fullWidth_ && !std::exchange(hasSounded_, true)) {
      sheet_.PlaySound("res/sound/fight_shengji.mp3");
    }
    return true;
  }
  attributes_->SetVisible(true);
  // Each line has 16 frames: it rises in the first 6 and rests for 10. The last line skips its
  // rest, so the phase ends after 3 * 16 + 6 = 54 frames.
  const int line = counted_ / kLine, step = counted_ % kLine + 1;
  ++counted_;
  if (step <= kRising + 1) ShowGains(line + 1, step);
  return line + 1 < kLines || step <= kRising;
}

void FightLevel::Complete() {
  levels_->SetClip({});
  attributes_->SetVisible(true);
  ShowGains(kLines, kRising + 1);
}

void FightLevel::ShowGains(int lines, int rising) {
  std::string text;
  for (int i = 0; i < lines; ++i) {
    const bool isWhole = i + 1 < lines || rising > kRising;
    // Counts in sixths, cut to whole numbers: a gain of 12 shows 2, 4, 6, 8, 10 and then 12, while
    // a gain of 5 begins at 0. Earlier lines are whole already.
    text += fmt::format("{}+{}", i == 0 ? "" : "\n",
                        isWhole ? gains_[i] : gains_[i] * rising / (kRising + 1));
  }
  gainText_->SetText(text);
}

}  // namespace hud
