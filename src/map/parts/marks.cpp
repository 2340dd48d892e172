#include "map/parts/marks.h"

#include <cmath>
#include <numbers>

#include "platform/draw2d/text/text_field.h"

namespace map {

using platform::draw2d::TextField;

namespace {

constexpr double kHalfWay = 12 * 30;  // ms from one end to the other
constexpr const char* kBacks[] = {"blueBtn", "greenBtn", "grayBtn"};
constexpr const char* kTypes[] = {nullptr, "interest", "bossSkull"};
constexpr const char* kShines[] = {"guangYY", "lightYE", "arrow_le", "gift_shine"};

// To and fro between 0 and 1.
double Wave(double ms, double halfWay = kHalfWay) {
  const double phase = std::fmod(ms / halfWay, 2);
  return phase < 1 ? phase : 2 - phase;
}

void Centre(Node& node) { node.SetPosition(int(-node.width()) >> 1, int(-node.height()) >> 1); }

}  // namespace

newNumRec::newNumRec(ui::SLUIMaker& maker, Text grade, Text label, int stageType, State state) {
  const auto back = PictureOf(maker, kBacks[state]);
  Centre(*back);
  back->SetPosition(back->x() - 3, back->y() + 7);
  Add(back);
  if (stageType == FUN || stageType == BOSS) {
    const auto icon = PictureOf(maker, kTypes[stageType]);
    icon->SetScale(0.5);
    icon->SetAlpha(0.7);
    icon->SetPosition(-icon->width() / 2, -icon->height());
    Add(icon);
  }
  const auto text = MakeRef<TextField>(100, 30, label, "青铃兄弟小白蓝", 28, 0xFFFFFF);
  text->SetWordWrap(false);
  Centre(*text);
  Add(text);
  if (!grade.empty()) {
    const auto letter = PictureOf(maker, "word_" + std::string(grade));
    letter->SetScale(0.34);
    Centre(*letter);
    letter->SetPosition(letter->x() - 10, letter->y() - 27);
    Add(letter);
  }
  if (state != TYPE_NOW) return;
  glow_ = PictureOf(maker, "lightYE");
  glow_->SetScale(0.8);
  glow_->SetPosition(-glow_->width() / 2, back->height() - 25 - glow_->height());
  Add(glow_);
  Move(0);
}

void newNumRec::Move(double ms) {
  if (!glow_) return;
  constexpr double kBrightest = 0.6;
  const double alpha = kBrightest * Wave(ms);
  glow_->SetAlpha(alpha);
  SetScale(1 + alpha / 3);
}

shine::shine(ui::SLUIMaker& maker, Kind kind)
    : kind_(kind), picture_(PictureOf(maker, kShines[kind])) {
  if (kind == GUIDE) {
    picture_->SetScaleX(-0.5);
    picture_->SetScaleY(0.5);
    picture_->SetRotation(-0.2 * std::numbers::pi);
  }
  if (kind_ == GIFT) picture_->SetScale(0.78);
  // The middle of what it shows, however it is turned.
  const Rect area = picture_->Bounds();
  picture_->SetPosition(-area.center().x, -area.center().y);
  from_ = picture_->x();
  Add(picture_);
}

void shine::Move(double ms) {
  constexpr double kFaintest = 0.4, kBob = 30, kTurn = 12000;  // ms, once round
  if (kind_ == GUIDE) {
    picture_->SetX(from_ + kBob * Wave(ms, kBob / 3 * 30));
  } else if (kind_ == GIFT) {
    SetDegrees(360 * std::fmod(ms / kTurn, 1));
  } else {
    picture_->SetAlpha(1 - (1 - kFaintest) * Wave(ms));
  }
}

}  // namespace map
