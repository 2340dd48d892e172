#include "hud/parts/game_timer.h"

namespace hud {

namespace {

constexpr int kGlints = 10, kEach = 2;  // pictures, and ticks for each
constexpr int kPulse = 7;               // ticks

}  // namespace

GameTimer::GameTimer(ui::SLUIMaker& maker, world::World& world)
    : timeShowContainer_(MakeRef<Container>()), effectImage_(MakeRef<Image>()) {
  const auto atlas = ReadAtlas(maker, "res/world/ui/uiEffect");
  for (int i = kGlints - 1; i >= 0 && atlas->count() > 0; --i) {  // the last one first
    vector_.push_back(atlas->Get(std::to_string(i)));
  }
  effectImage_->SetBlend(platform::draw2d::Blend::Screen);
  timeShowContainer_->Add(effectImage_);
  timeShowContainer_->Add(digits_);
  Add(timeShowContainer_);
  SetAlpha(0);
  scope_.Own(world.scene.Listen(world::WorldEvent::ENTER_FRAME,
                                {this, [this](base::Event&) { OnTick(); }}));
}

void GameTimer::Show(int seconds, bool gathers) {
  CountDown::Show(seconds, gathers);
  gathers_ = gathers;
}

void GameTimer::Hide() {
  CountDown::Hide();
  SetAlpha(0);
}

void GameTimer::OnTick() {
  if (!visible()) return;
  SetAlpha(alpha() + 0.15);
  Pulse();
  Glint();
}

// In one tick it swells and pales, in five it settles.
void GameTimer::Pulse() {
  frameRate_ = gathers_ ? frameRate_ % kPulse + 1 : kPulse;
  const int left = frameRate_ == kPulse ? 0 : kPulse - 1 - frameRate_;
  timeShowContainer_->SetScale(1 + 0.14 * left);
  timeShowContainer_->SetAlpha(1 - 0.04 * left);
}

void GameTimer::Glint() {
  effectImage_->SetVisible(!gathers_ && !vector_.empty());
  if (!effectImage_->visible()) return;
  constexpr double kScale = 1.5;
  effectImage_->SetTexture(vector_[effectFrameRate_++ / kEach % kGlints]);
  effectImage_->SetScale(1);
  effectImage_->FitToTexture();
  effectImage_->SetPivot(effectImage_->width() / 2, effectImage_->height() / 2);
  effectImage_->SetScale(kScale);
}

}  // namespace hud
