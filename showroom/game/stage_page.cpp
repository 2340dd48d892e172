/*
 * Plays one level again and again with a fixed fighter. Begin() enters the level and hands the new
 * stage to OnStage(); a QUIT result leaves the level and begins once more. Load() is for a manual
 * clock, which has to be pushed on by hand until the stage is ready.
 */
#include "showroom/game/stage_page.h"

namespace showroom {

using base::Value;

StagePage::StagePage(platform::app::Application& app, std::string level)
    : GamePage(app), fights_(game, maker), mind_(fights_.world), level_(std::move(level)) {
  const auto& words = app.device.facts.arguments;
  if (!words.empty()) level_ = words.front();
  mind_.Attach(fights_.desk);
}

void StagePage::Load() {
  auto* clock = dynamic_cast<base::ManualClock*>(&ground.app.time.clock);
  constexpr int kPatience = 3000;
  // Does nothing with a real clock. With a manual one it stops after 3000 frames, ready or not, so
  // a level that does not load cannot hold the page for good.
  for (int i = 0; clock && i < kPatience; ++i) {
    const auto stage = fights_.currentGame();
    if (stage && stage->initOk()) return;
    clock->Advance(base::Frames::kFrameMs);
    ground.app.time.workers.Settle();
  }
}

void StagePage::Open() {
  maker.keys.AddKeyboardEvent(true, {this, [this](const auto& event) { OnKey(event.code); }},
                              {'1', '2', '3', '4', 'V', 'L', 'H', 'N'});
  Begin();
}

void StagePage::Begin() {
  const Value fighter = Value::Record({{"id", "guest_0"},
                                       {"name", "小橘"},
                                       {"url", "hero0"},
                                       {"atk", 24},
                                       {"def", 12},
                                       {"crit", 6},
                                       {"critFactor", 1.2},
                                       {"life", 260},
                                       {"maxLife", 260},
                                       {"wushuangTime", 10},
                                       {"skillBufferTime", 10},
                                       {"skillBufferSpeed", 0.2}});
  const Value data = Value::Record(
      {{"msg", level_}, {"jump", 1}, {"attackPeriod", 1}, {"everIn", 1}, {"wushuangMax", 30}});
  fights_.EnterGameLevel(fighter, level_, data, {this, [this](const std::string& result) {
                           // Other results are passed over. The next Begin() runs from the
                           // callback of ExitGameLevel(), not right here, so that the old level is
                           // left first.
                           if (result != stage::MainWorldFun::QUIT) return;
                           fights_.ExitGameLevel({this, [this] { Begin(); }});
                         }});
  if (const auto stage = fights_.currentGame()) OnStage(*stage);
}

void StagePage::OnKey(int code) {
  const auto stage = fights_.currentGame();
  // Begin() is not called here; the new start comes from the result callback that Begin() handed
  // over.
  if (code == 'N' && stage) stage->Quit();
  if (code == 'H') ShowBoxes();
}

void StagePage::ShowBoxes() {
  showsBoxes_ = !showsBoxes_;
  // Reaches what is in the scene at this moment; whatever is no scene object is skipped.
  fights_.world.scene.Each([&](world::DisplayObject& object) {
    if (auto* fighter = object.AsSceneObject()) fighter->SetDebugShowArea(showsBoxes_);
    return true;
  });
}

}  // namespace showroom
