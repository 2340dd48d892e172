#include "stage/title_card.h"

#include "core/ground.h"
#include "platform/draw2d/text/text_field.h"
#include "platform/draw2d/tree/quad.h"

namespace stage {

using base::MakeRef;
using namespace platform::draw2d;

void TitleCard::Show(core::GameManager& game, const std::string& text, int life) {
  Remove();
  game_ = &game;
  const auto& equipment = game.ground.device.equipment;
  const auto size = equipment.realSize();
  const double scale = equipment.minScale();
  card_ = MakeRef<Container>();
  card_->Add(MakeRef<Quad>(size.width, size.height, 0x000000));
  const auto line = [&](const std::string& words, double letters, double y) {
    constexpr double kWidth = 800;
    const auto field = MakeRef<TextField>(kWidth * scale, 120 * scale, words, "", letters * scale,
                                          0xFFFFFF);
    field->SetAlign(VAlign::Top);
    field->SetPosition((size.width - kWidth * scale) / 2, y * size.height / 640);
    card_->Add(field);
  };
  line(text, 30, 250);
  if (life > 0) line("体力 -" + std::to_string(life), 26, 330);
  const base::Value& tips = game.configuration.lanCon()["fightEnterTip"];
  if (tips.size() > 0) {
    const int chosen = game.ground.random.below(static_cast<int>(tips.size()));
    line(tips[chosen].toText(), 22, 575);
  }
  card_->touchable = true;
  game.ground.device.layers.stelvoStage->Add(card_);
}

void TitleCard::FadeOut(std::function<void()> done) {
  if (!card_) return done();
  frames_ = game_->ground.app.time.frames.EveryFrame([this, done = std::move(done)] {
    card_->SetAlpha(card_->alpha() - 0.1);
    if (card_->alpha() > 0.001) return;
    const auto call = done;
    Remove();
    call();
  });
}

void TitleCard::Remove() {
  frames_.Cancel();
  if (card_) card_->Dispose();
  card_ = {};
}

}  // namespace stage
