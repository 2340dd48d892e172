#include "hud/boss/boss_life.h"

#include <cmath>

#include "ui/pictures/sl_texture_atlas.h"

namespace hud {

using world::WorldEvent;

namespace {

constexpr double kWide = 2;  // the pictures are stretched so much
constexpr int kSlowest = 8, kFastest = 2;  // ticks in which a flash rises
constexpr const char* kBars[] = {"bossPro_rL", "bossPro_orangeL", "bossPro_yL", "bossPro_gL"};
constexpr const char* kSigns[] = {"TEXIAO_ZZ", "TEXIAO_XZ", "TEXIAO_WY", "TEXIAO_DZ"};

}  // namespace

BossLife::BossLife(ui::SLUIMaker& maker, world::SceneObject& boss) {
  touchable = false;
  const auto back = MakeRef<Image>(maker.atlas.GetTexture("bossPro_blackL"));
  back->SetScaleX(kWide);
  Add(back);
  for (std::size_t i = 0; i < segments_.size(); ++i) {
    const auto texture = maker.atlas.GetTexture(kBars[i]);
    segments_[i] = {MakeRef<Fill>(texture, kWide), MakeRef<Fill>(texture, kWide)};
    segments_[i].trail->SetAlpha(0.5);
    Add(segments_[i].blood);
    Add(segments_[i].trail);
  }
  numDigit_ = MakeRef<DigitTxt>("青铃兄弟D黑", 30, 0xFFFFFF,
                                control::DigitTxtStyle{.showMultiple = true});
  numDigit_->SetDigit(value_);
  numDigit_->SetPosition(back->width() - 50, -numDigit_->height() / 2);
  Add(numDigit_);
  AddSigns(maker, back->height() + 15);

  const auto listen = [&](const char* event, auto call) {
    scope_.Own(boss.Listen(event, {this, call}));
  };
  listen(WorldEvent::HITED, [this, &boss](base::Event&) { OnHited(boss); });
  listen(WorldEvent::FUTURESHOWSTATE, [this](base::Event& event) { OnAnnounced(event.data); });
  listen(WorldEvent::HIDE_ATTACK_ARRANGE, [this](base::Event&) { OnWarningOver(); });
}

// ---- Life

void BossLife::OnHited(const world::SceneObject& boss) {
  const double bars = boss.maxLife() > 0 ? 4 * boss.life() / boss.maxLife() : 0;
  value_ = std::min(value_, static_cast<int>(std::ceil(bars)));  // what was lost never comes back
  for (int i = value_; i < 4; ++i) {
    for (const auto& fill : {segments_[i].blood, segments_[i].trail}) fill->SetVisible(false);
  }
  numDigit_->SetVisible(value_ > 0);
  if (value_ == 0) return;
  numDigit_->SetDigit(value_);
  destScale_ = std::min(bars - (value_ - 1), 1.0);
  preScale_ = std::exchange(fol_, destScale_);
  segments_[value_ - 1].blood->SetLength(destScale_);
  segments_[value_ - 1].trail->SetLength(preScale_);
}

void BossLife::ShrinkTrail() {
  constexpr double kStep = 0.001;
  if (value_ == 0 || preScale_ == destScale_) return;
  preScale_ = std::max(preScale_ - kStep, destScale_);
  segments_[value_ - 1].trail->SetLength(preScale_);
}

// ---- Signs

void BossLife::AddSigns(ui::SLUIMaker& maker, double y) {
  constexpr double kGap = 25;
  const auto add = [&](const std::string& picture, std::size_t index) {
    const auto sign = MakeRef<Image>(maker.atlas.GetTexture(picture));
    sign->name = picture;
    sign->SetPosition(index * (sign->width() + kGap), y);
    Add(sign);
    return sign;
  };
  for (std::size_t i = 0; i < signs_.size(); ++i) {
    signs_[i].lit = add(kSigns[i], i);
    signs_[i].flash = add("TEXIAO_SG", i);
    signs_[i].grey = add(std::string(kSigns[i]) + "_H", i);
    signs_[i].SetOn(false);
  }
}

// "skillType1" to "skillType4", alone or as the type of a record.
void BossLife::OnAnnounced(const Value& blow) {
  constexpr std::string_view kName = "skillType";
  const std::string type = (blow.isRecord() ? blow["type"] : blow).textOr("");
  if (!type.starts_with(kName)) return;
  const int number = std::atoi(type.c_str() + kName.size());
  if (number >= 1 && number <= 4) signs_[number - 1].SetOn(true);
}

void BossLife::OnWarningOver() {
  for (Sign& sign : signs_) sign.SetOn(false);
}

void BossLife::Sign::SetOn(bool on) {
  lit->SetVisible(on);
  grey->SetVisible(!on);
  if (on) return;
  flash->SetAlpha(0);
  frame = kSlowest;
}

// The flash comes and goes; each next one is a tick shorter both ways.
void BossLife::Sign::Blink() {
  if (!lit->visible()) return;
  ++rate;
  if (rate <= 2 * frame) {
    return flash->SetAlpha(flash->alpha() + (rate <= frame ? 1.0 : -1.0) / frame);
  }
  rate = 0;
  frame = std::max(frame - 1, kFastest);
}

void BossLife::Tick() {
  ShrinkTrail();
  for (Sign& sign : signs_) sign.Blink();
}

}  // namespace hud
