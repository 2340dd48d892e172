#include "hud/parts/gauge.h"

#include "core/game_manager.h"

namespace hud {

namespace {

constexpr int kFlames = 12, kEach = 3;  // pictures, and ticks for each

}  // namespace

Gauge::Gauge(ui::SLUIMaker& maker, double share)
    : maker_(maker),
      wuShuang_(MakeRef<Bar>(maker, "pro_ora_192", share)),
      flames_(MakeRef<Image>()) {
  touchable = false;
  wuShuang_->SetPercent(0);
  Add(flames_);
  Add(wuShuang_);
  flames_->SetVisible(false);
  const auto atlas = ReadAtlas(maker, "res/world/ui/wuShuangEffect");
  if (atlas->count() == 0) return;
  for (int i = 0; i < kFlames; ++i) {
    wuShuangEffectVector_.push_back(atlas->Get(std::to_string(i)));
  }
  flames_->SetTexture(wuShuangEffectVector_[0]);
  flames_->SetPosition(-flames_->width() / 6, 15 - flames_->height() / 2);
}

void Gauge::OnPower(const world::SceneObject& hero, double gained) {
  if (gained <= 0) return;
  const double share = hero.GetWuShuangScale();
  const bool wasFull = std::exchange(isFull_, share >= 1 && visible());
  if (isFull_ && !wasFull) {
    maker_.game.PlaySound("wushuangman");
    PlayEffect(true);
  }
  wuShuang_->SetPercent(share);
}

void Gauge::OnSpecialMode(const world::SceneObject& hero) {
  MINUS_ = 1 / std::max(double(hero.wushuangTime), 1.0);
  isFull_ = false;
}

void Gauge::Tick() {
  if (flames_->visible()) {
    flames_->SetTexture(wuShuangEffectVector_[wuShuangEffectPlayZone_++ / kEach % kFlames]);
  }
  if (MINUS_ == 0) return;
  wuShuangMinus_ -= MINUS_;
  wuShuang_->SetPercent(wuShuangMinus_);
  if (wuShuangMinus_ > 0) return;
  PlayEffect(false);
  MINUS_ = 0;
  wuShuangMinus_ = 1;
}

void Gauge::PlayEffect(bool on) { flames_->SetVisible(on && !wuShuangEffectVector_.empty()); }

}  // namespace hud
