/*
 * Runs a fight inside a showroom page and plays the part of the server around it. `Open` binds the
 * keys and calls `Begin`, which builds the order, lets the page change it in `OnOrder`, enters the
 * level and hands the stage to `OnStage`. Results come back to `OnGameLevel`, which either begins
 * anew or answers with a reward. `Load` is called after opening and matters only under a clock
 * moved by hand.
 */
#include "showroom/fight/stage_page.h"

#include "stage/order/order.h"
#include "ui/touches/sl_keyboard_event.h"

namespace showroom {

using base::Value;

StagePage::StagePage(platform::app::Application& app, std::string level)
    : GamePage(app),
      fights_(game, maker),
      effects_(effects::Of(ground, fights_.world)),
      mind_(fights_.world),
      level_(std::move(level)),
      hud_(maker, fights_) {
  mind_.Attach(fights_.desk);
}

void StagePage::Load() {
  // Null under a clock that runs by itself, and then the loop is skipped. Otherwise the time moves
  // frame by frame until the stage is ready, for 3000 frames at the most.
  auto* clock = dynamic_cast<base::ManualClock*>(&ground.app.time.clock);
  constexpr int kPatience = 3000;
  for (int i = 0; clock && i < kPatience; ++i) {
    const auto stage = fights_.currentGame();
    if (stage && stage->initOk()) return;
    clock->Advance(base::Frames::kFrameMs);
    ground.app.time.workers.Settle();
  }
}

void StagePage::Open() {
  // Pages built on this one get their keys from here too, "v" and "l" for instance; a new key has
  // to join the list before their `OnKey` can hear it.
  maker.keys.AddKeyboardEvent(true, {this, [this](const auto& event) { OnKey(event.code); }},
                              {'1', '2', '3', '4', '5', '6', '8', 'V', 'v', 'L', 'l', 'H', 'h', 'N', 'n'});
  Begin();
}

void StagePage::Begin() {
  world::FightOrder order{
      .level = level_,
      .hero = {.id = "guest_0",
               .name = "小橘",
               .url = "hero0",
               .headPic = "res/nomalRes/atlas/0.png",
               .attack = 24,
               .defence = 12,
               .life = 260,
               .crit = 6,
               .jumps = true,
               .character = "charMaster0Lv0",
               .special = {.time = 10}},
      .brief = {.wasHere = true,
                .title = level_,
                .revival = {.times = 3},
                .banner = {.name = stage::ChapterName(game, 0), .level = "第1关"}}};
  OnOrder(order);
  fights_.EnterGameLevel(order, {this, &StagePage::OnGameLevel});
  if (const auto stage = fights_.currentGame()) OnStage(*stage);
}

// What a server would answer.
void StagePage::OnGameLevel(const std::string& result) {
  using stage::MainWorldFun;
  // The new level waits for the old one to be left, hence `Begin` in the callback.
  if (result == MainWorldFun::QUIT) fights_.ExitGameLevel({this, [this] { Begin(); }});
  if (result != MainWorldFun::WIN && result != MainWorldFun::FALED) return;
  Value reward = fights_.GetFightResult();
  reward.Set("percent", 92);
  reward.Set("totalScore", reward["score"]);
  reward.Set("prop", Value::Record({{"EXP", 100}, {"jinbi", 110}, {"icon_ZH", 1}}));
  fights_.GiveBackData(reward);
}

void StagePage::OnKey(int code) {
  const auto stage = fights_.currentGame();
  if (code == 'N' && stage) stage->Quit();
  if (code == 'H') ShowBoxes();
}

void StagePage::ShowBoxes() {
  // Reaches those in the scene at this moment; who comes later is not switched.
  showsBoxes_ = !showsBoxes_;
  fights_.world.scene.Each([&](world::DisplayObject& object) {
    if (auto* fighter = object.AsSceneObject()) fighter->SetDebugShowArea(showsBoxes_);
    return true;
  });
}

}  // namespace showroom
