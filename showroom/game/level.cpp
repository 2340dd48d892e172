// A level, as it is fought: title card, loading, hero, monsters and their thoughts.
//
//   showroom level level1
//   showroom level level1 --picture level1.png --frames 90     so long after the first moment
//
// WASD or the arrows run; I strikes, U is the skill, O the assist, 7 the special mode.
// "v" wins, "l" loses, "h" shows the hit boxes, "n" begins anew.
#include "ai/game_world.h"
#include "showroom/ui/game_page.h"
#include "stage/main_world_fun.h"

namespace showroom {
namespace {

using base::Value;

class LevelPage : public GamePage {
 public:
  explicit LevelPage(platform::app::Application& app)
      : GamePage(app), fights_(game, maker), mind_(fights_.world) {
    const auto& words = app.device.facts.arguments;
    if (!words.empty()) level_ = words.front();
    mind_.Attach(fights_.desk);
  }
  ~LevelPage() override { fights_.world.Empty(); }

  // Until the fight has begun.
  void Load() {
    auto* clock = dynamic_cast<base::ManualClock*>(&ground.app.time.clock);
    constexpr int kPatience = 3000;
    for (int i = 0; clock && i < kPatience; ++i) {
      const auto stage = fights_.currentGame();
      if (stage && stage->initOk()) return;
      clock->Advance(base::Frames::kFrameMs);
      ground.app.time.workers.Settle();
    }
  }

 private:
  void Open() override {
    maker.keys.AddKeyboardEvent(true, {this, [this](const auto& event) { OnKey(event.code); }},
                                {'V', 'L', 'H', 'N'});
    Begin();
  }
  void Begin() {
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
                             if (result != stage::MainWorldFun::QUIT) return;
                             fights_.ExitGameLevel({this, [this] { Begin(); }});
                           }});
  }
  void OnKey(int code) {
    const auto stage = fights_.currentGame();
    if (!stage) return;
    if (code == 'V' || code == 'L') stage->GameOver(code == 'V');
    if (code == 'N') stage->Quit();
    if (code != 'H') return;
    showsBoxes_ = !showsBoxes_;
    fights_.world.scene.Each([&](world::DisplayObject& object) {
      if (auto* fighter = object.AsSceneObject()) fighter->SetDebugShowArea(showsBoxes_);
      return true;
    });
  }

  std::string level_ = "level1";
  stage::MainWorldFun fights_;
  ai::GameWorld mind_;
  bool showsBoxes_ = false;
};

const Page page("level", "A level, as it is fought", [](platform::app::Application& app) {
  const auto level = OpenGamePage<LevelPage>(app);
  level->Load();
  return level;
});

}  // namespace
}  // namespace showroom
