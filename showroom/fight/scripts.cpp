// The samples of docs/scripts.md, at play.
//
//   showroom scripts quiz      a panel: three questions, and a vine for who knows them all
//   showroom scripts duel      a level, won when three have fallen
//   showroom scripts coward    the same three, who run away when they are half beaten
//   showroom scripts above     and seen from above
//
// What a script traces stands in the terminal. Change a sample, press "n", and it begins anew.
// Press "v", and one of the three is beaten, or half beaten; "alone" does it for you:
//
//   showroom scripts duel alone --picture won.png --frames 200
#include "platform/storage/files.h"
#include "shell/tooltip/top_left_leave.h"
#include "showroom/fight/stage_page.h"
#include "tests/support/fight/sample_fights.h"
#include "ui/panels/sl_control_module.h"
#include "ui/touches/sl_keyboard_event.h"
#include "world/objects/scene_object.h"

namespace showroom {
namespace {

class QuizPage : public GamePage {
 public:
  explicit QuizPage(platform::app::Application& app) : GamePage(app) {}

 private:
  void Open() override {
    shell::TopLeftLeave::Register(maker);
    maker.keys.AddKeyboardEvent(true, {this, [this](const auto&) { Begin(); }}, {'n', 'N'});
    Begin();
  }
  void Begin() {
    for (const std::string name : {"Quiz.as", "quiz.json"}) {
      ground.files.storage().Write("script/" + name, Sample(name, SAMPLES));
    }
    maker.control.ReleaseUI();
    maker.control.CreateUI("quiz", "script/quiz.json");
  }
};

class FightPage : public StagePage {
 public:
  explicit FightPage(platform::app::Application& app) : StagePage(app, "duel") {
    constexpr int kPause = 60;  // frames
    const bool alone = words().size() > 1 && words()[1] == "alone";
    if (alone) beating_ = app.time.frames.EveryFrames(kPause, {this, &FightPage::Beat});
  }

 private:
  const std::vector<std::string>& words() const { return ground.app.device.facts.arguments; }
  void OnOrder(world::FightOrder& order) override {
    BringSampleFight(words()[0], ground.files, order, SAMPLES);
  }
  void OnKey(int code) override {
    StagePage::OnKey(code);
    if (code == 'V') Beat();
  }
  // The next one who still stands up to the hero.
  void Beat() {
    const bool half = words()[0] == "coward";
    fights_.world.scene.Each([&](world::DisplayObject& object) {
      world::SceneObject* fighter = object.AsSceneObject();
      if (!fighter || fighter->currentGroupID != "monster") return true;
      const double least = half ? fighter->maxLife() / 2 : 0;
      if (fighter->life() <= least) return true;
      half ? fighter->SetLife(least - 1) : fighter->SetDie();
      return false;
    });
  }

  base::Handle<> beating_;
};

base::Ref<base::Counted> OpenSample(platform::app::Application& app) {
  const auto& words = app.device.facts.arguments;
  if (words.empty() || words[0] == "quiz") return OpenGamePage<QuizPage>(app);
  return OpenStagePage<FightPage>(app);
}

const Page page("scripts", "The samples for who writes scripts, at play", OpenSample);

}  // namespace
}  // namespace showroom
