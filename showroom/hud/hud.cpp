// What stands round a fight, and what comes over it.
//
//   showroom hud                                       with an opponent, to hit and be hit
//   showroom hud boss --picture boss.png --frames 60   with one thing more, so long after it came
//
// Things, and the keys that bring them: "boss" 1, "revive" 2, "time" 3, "drift" 4, "guide" 5,
// "pause" 6, "diamonds" 8: the revival for one who owns no coins.
#include "base/codec/json.h"
#include "core/player/player.h"
#include "core/tables.h"
#include "device/device.h"
#include "hud/tutorial/mission_guide.h"
#include "showroom/fight/stage_page.h"

namespace showroom {
namespace {

using base::Value;

// Sets up a fight with an opponent and then brings single things into it. The word on the command
// line and the keys both lead to a row of kThings, whose member function does the work.
class HudPage : public StagePage {
 public:
  explicit HudPage(platform::app::Application& app) : StagePage(app, "practice") {
    const auto& words = app.device.facts.arguments;
    if (!words.empty()) wanted_ = words.front();
    // Somebody who may pay for a revival.
    game.tables.Set("propsCon", base::ParseJson(R"({"prop535": {"buyPrice": 10}})"));
    game.player.Merge(base::ParseJson(
        R"({"0": {"userMoney": 60}, "2": {"props": {"p1": {"id": "prop535", "num": 3}}}})"));
  }

 private:
  struct Thing {
    std::string_view word;
    char key;
    void (HudPage::*bring)();
  };
  static const Thing kThings[7];

  void OnStage(stage::GameCopyBase& stage) override {
    // Set anew for each stage, so after a restart the opponent and the wanted thing come again.
    // They wait for this event because their places are reckoned from the hero, who has to be
    // there.
    begins_ = stage.Listen(world::WorldEvent::GAME_COMPLETE, {this, [this](base::Event&) {
      fights_.currentGame()->placements.ShowObject("grunt", At(260));
      for (const Thing& thing : kThings) {
        if (thing.word == wanted_) (this->*thing.bring)();
      }
    }});
  }
  void OnKey(int code) override {
    // Goes first to the base page, so its own keys keep working.
    StagePage::OnKey(code);
    for (const Thing& thing : kThings) {
      if (thing.key == code) (this->*thing.bring)();
    }
  }

  writing::Place At(int fromHero) const {
    const auto hero = fights_.world.master.Lock();
    // At the hero's own z, so many units along x. The fraction is cut off before adding: with the
    // hero at x 400.7, At(260) gives 660.
    return {.x = int(hero->x()) + fromHero, .z = int(hero->z())};
  }
  void Do(std::initializer_list<Value> actions) {
    fights_.currentGame()->events.DoActionArr(Value::List(actions), {});
  }

  void Boss() {
    // The id of the captain just placed goes into the second action, which ties the life bar to
    // him.
    const std::string id = fights_.currentGame()->placements.ShowObject("captain", At(320));
    Do({Value::Record({{"type", "bossTips"}}),
        Value::Record({{"type", "showBossLife"}, {"id", id}, {"delay", 100}})});
  }
  void Revive() {
    // The revival is not asked for directly: the hero is made to die, and it follows from that.
    if (const auto hero = fights_.world.master.Lock()) hero->SetDie();
  }
  void Diamonds() {
    // p1 is the only entry with prop535, so it has to go before the hero dies; afterwards there
    // are no coins to pay with.
    game.player.Delete("2.props.p1");
    Revive();
  }
  void Time() {
    Do({Value::Record({{"type", "showTimer"}, {"time", 300}}),
        Value::Record({{"type", "showStartTimer"}, {"time", 90}})});
  }
  void Drift() { Do({Value::Record({{"type", "backMapPlayEffect"}})}); }
  void Pause() { fights_.currentGame()->BackKeyStop(); }

  void Guide() {
    // The old guide goes first, so pressing again does not lay one over the other.
    if (guide_) guide_->Dispose();
    guide_ = base::MakeRef<hud::MissionGuide>(maker, fights_.world);
    ground.device.layers.stelvoContain->Add(guide_);
    for (const auto& part : ground.device.layers.stelvoLayer0->children()) {
      const auto buttons = part.as<platform::draw2d::Container>();
      const auto glove = buttons ? buttons->Find("attack") : nullptr;
      // Parts that are no containers, or hold no "attack", are skipped. The circle takes the
      // bounds the button has now, and is given before the veil is started.
      if (glove) guide_->DrawItem("drawCircle", glove->Bounds(), 1, true);
    }
    guide_->StartDrawVeil();
    guide_->StartPopUpBox("attackTip");
  }

  std::string wanted_;
  base::Handle<> begins_;
  base::Ref<hud::MissionGuide> guide_;
};

// Words and keys are matched one by one, so the order of the rows does not matter; each row needs
// a word and a key of its own.
const HudPage::Thing HudPage::kThings[7] = {
    {"boss", '1', &HudPage::Boss},   {"revive", '2', &HudPage::Revive},
    {"time", '3', &HudPage::Time},   {"drift", '4', &HudPage::Drift},
    {"guide", '5', &HudPage::Guide}, {"pause", '6', &HudPage::Pause},
    {"diamonds", '8', &HudPage::Diamonds},
};

const Page page("hud", "What stands round a fight, and what comes over it", OpenStagePage<HudPage>);

}  // namespace
}  // namespace showroom
