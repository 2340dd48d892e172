#include "hud/parts/auto_fight.h"

#include <fmt/format.h>

#include "control/arcade_input.h"
#include "core/game_manager.h"
#include "core/ground.h"
#include "core/server/configuration.h"
#include "device/device.h"
#include "device/system/equipment.h"
#include "ui/pictures/sl_texture_atlas.h"
#include "world/world_event.h"

namespace hud {

using platform::app::PointerEvent, platform::app::PointerPhase, platform::app::PointerStep;
using platform::draw2d::Blend;

namespace {

constexpr double kOff = 0.4, kOn = 0.8;  // how clearly the button shows

}  // namespace

AutoFight::AutoFight(ui::SLUIMaker& maker, const control::TouchGround& ground, Options options)
    : pointers_(ground.app.pointers),
      options_(std::move(options)),
      autoAttackButton_(MakeRef<control::Button>(ground, maker.atlas.GetTexture("zid0"),
                                                 maker.atlas.GetTexture("zid0"))),
      texts_(MakeRef<Container>()) {
  const auto size = maker.game.ground.device.equipment.gameSize();
  control::Button& button = *autoAttackButton_;
  button.name = "autoAttack";
  button.SetPosition((size.width - button.width()) / 2, size.height - button.height() - 30);
  button.SetAlpha(options_.canListen ? kOff : 1);
  ground.hud->Add(autoAttackButton_);
  texts_->touchable = false;
  ground.hud->Add(texts_);
  if (options_.canListen) {
    button.Listen(world::ButtonEvent::MOUSE_DOWN, {this, [this](base::Event&) { Switch(true); }});
  }
  const auto line = [&](double width, double height, double bottom, double letters) {
    const auto text = Line(width, height, letters);
    text->SetPosition((size.width - width) / 2, size.height - bottom);
    texts_->Add(text);
    return text;
  };
  if (options_.hasText) {
    showTipTextField_ = line(150, 40, 45, 22);
    const std::string name = maker.game.configuration.text("fight", "auto_fight");
    showTipTextField_->SetText(name.empty() ? "自动战斗" : name);
  }
  mesTextField_ = line(900, 32, 32, 24);  // below its button
  mesTextField_->SetAlpha(0);
}

void AutoFight::SetShown(bool shown) {
  isShown_ = shown;
  autoAttackButton_->SetShown(shown && !rests_);
}

void AutoFight::Rest(bool rests) {
  rests_ = rests;
  texts_->SetVisible(!rests);
  SetShown(isShown_);
}

void AutoFight::Switch(bool on) {
  const Ref<world::Master> hero = options_.hero();
  if (on == isdo_ || (on && !hero)) return;
  isdo_ = on;
  // Where the level has the AI lead him, it goes on whatever the player switches.
  if (hero) hero->SetAutoFight(on || hero->input().as<control::GameUserAiInput>());
  autoAttackButton_->SetAlpha(on ? kOn : kOff);
  presses_.Cancel();
  frameRate_ = 0;
  mesTextField_->SetAlpha(0);
  if (!on) return;
  if (showTipTextField_) showTipTextField_->SetVisible(false);
  presses_ = pointers_.Listen(PointerStep::First, {this, [this](PointerEvent& event) {
                                if (event.phase != PointerPhase::Began) return;
                                if (!options_.ownsPress()) return;
                                event.Stop();
                                Switch(false);
                              }});
  autoFightDisObj_ = hero->charCfg;
  if (mesTextField_->text().empty()) mesTextField_->SetText(autoFightDisObj_["dis0"].textOr(""));
}

// Hidden for a while, it fades in, flashes three times and stays; then the next one follows.
void AutoFight::Tick() {
  if (!isdo_ || !autoFightDisObj_.isRecord()) return;
  constexpr int kHidden = 20, kShown = 40, kFlashed = 100, kOver = 151, kFlash = 10;
  const int frame = ++frameRate_;
  if (frame > kHidden && frame <= kShown) mesTextField_->SetAlpha(mesTextField_->alpha() + 0.05);
  const bool flashes = frame > kShown && frame <= kFlashed && (frame - kShown - 1) / kFlash % 2 == 0;
  mesTextField_->SetBlend(flashes ? Blend::Screen : Blend::Normal);
  if (frame == kOver) ShowNext();
}

void AutoFight::ShowNext() {
  frameRate_ = 0;
  mesTextField_->SetAlpha(0);
  const int texts = autoFightDisObj_["disNum"].toInt();
  const std::string key = texts > 0 ? fmt::format("dis{}", ++autoFightDisIndex_ % texts) : "";
  mesTextField_->SetText(autoFightDisObj_[key].textOr(""));
}

}  // namespace hud
