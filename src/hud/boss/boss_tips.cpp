#include "hud/boss/boss_tips.h"

#include <cmath>

#include "core/game_manager.h"
#include "core/ground.h"
#include "device/device.h"
#include "device/system/equipment.h"
#include "platform/draw2d/tree/quad.h"
#include "stage/game_copy_base.h"

namespace hud {

namespace {

// Ticks at which each part ends.
constexpr int kRise = 30, kPulse = 75, kFade = 104, kEnd = stage::GameCopyBase::kAnnouncement, kTurn = 103;
constexpr double kDark = 0.8;

// Turns and grows about its middle.
Ref<Container> Middle(const Ref<Texture>& texture) {
  const auto middle = MakeRef<Container>();
  const auto picture = MakeRef<Image>(texture);
  picture->SetPosition(std::floor(-picture->width() / 2), std::floor(-picture->height() / 2));
  middle->Add(picture);
  return middle;
}

}  // namespace

BossTips::BossTips(ui::SLUIMaker& maker)
    : BossTips(maker, *ReadAtlas(maker, "res/world/ui/showBoss")) {}

BossTips::BossTips(ui::SLUIMaker& maker, const platform::draw2d::Atlas& atlas)
    : isComplete_(atlas.Get("boss") && atlas.Get("light")),
      light_(Middle(atlas.Get("light"))),
      boss_(Middle(atlas.Get("boss"))) {
  const auto size = maker.game.ground.device.equipment.gameSize();
  touchable = false;
  bgBlack_ = MakeRef<platform::draw2d::Quad>(size.width, size.height, 0x000000);
  Add(bgBlack_);
  for (const auto& part : {light_, boss_}) {
    part->SetPosition(std::floor(size.width / 2), std::floor(size.height / 2));
    Add(part);
  }
  SetVisible(false);
}

void BossTips::Play() {
  if (!isComplete_ || visible()) return;
  recordPlayZone_ = 0;
  light_->SetRotation(0);
  bgBlack_->SetAlpha(kDark);
  Rise(0);
  SetVisible(true);
  Snap();
}

void BossTips::Tick() {
  if (!visible()) return;
  const int tick = ++recordPlayZone_;
  if (tick <= kTurn) light_->SetRotation(light_->rotation() + 0.09);
  if (tick <= kRise) return Rise(tick);
  if (tick <= kPulse) return Pulse(tick - kRise);
  if (tick <= kFade) return Fade(tick - kPulse);
  if (tick > kEnd) SetVisible(false);
}

// The light grows; the sign is a dot in it, until it leaps.
void BossTips::Rise(int tick) {
  constexpr int kDot = 15;
  light_->SetScale(0.2 + 0.8 * tick / kRise);
  boss_->SetScale(0.08 * std::clamp(tick - kDot, 0, 2));
  for (const auto& part : {light_, boss_}) part->SetAlpha(double(tick) / kRise);
}

void BossTips::Pulse(int tick) {
  constexpr int kBeat = 30, kHalf = kBeat / 2;
  const double scale = 1 + 0.2 * std::abs(tick % kBeat - kHalf) / kHalf;
  for (const auto& part : {light_, boss_}) part->SetScale(scale);
}

void BossTips::Fade(int tick) {
  for (const auto& part : {light_, boss_}) part->SetAlpha(1 - tick / 30.0);
  bgBlack_->SetAlpha(1 - tick / 10.0);
}

}  // namespace hud
