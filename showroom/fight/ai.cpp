// What fighters think: above each stands what he is about and whom he has in mind, on the ground the
// area that is his.
//
//   showroom ai                     six against a hero, who is steered by hand
//   showroom ai 20                  so many
//   showroom ai 12 each             every other one fights on the hero's side
//
// Keys are those of `stage_page.h`; the button below hands the hero to the AI.
#include <fmt/format.h>

#include <set>

#include "ai/role/acd_role.h"
#include "showroom/fight/stage_page.h"
#include "world/objects/master.h"

namespace showroom {
namespace {

using base::Value;

constexpr const char* kOpponents[] = {"grunt", "nipper", "lanky"};
// In the order of ai::AcdStateName.
constexpr const char* kStates[] = {"",        "nothing", "home",  "to the picture", "strolls",
                                   "chases",  "strikes", "rests", "turns",          "circles",
                                   "a combo", "aside",   "ahead", "to the front"};

class AiPage : public StagePage {
 public:
  explicit AiPage(platform::app::Application& app) : StagePage(app, "practice") {
    const auto& words = app.device.facts.arguments;
    if (!words.empty()) count_ = std::clamp(std::atoi(words[0].c_str()), 1, 60);
    hasSides_ = words.size() > 1;
  }

 private:
  void OnStage(stage::GameCopyBase& stage) override {
    begins_ = stage.Listen(world::WorldEvent::GAME_COMPLETE, {this, &AiPage::Fill});
    ticks_ = fights_.world.scene.Listen(world::WorldEvent::ENTER_FRAME, {this, &AiPage::Tell});
  }

  void Fill(base::Event&) {
    constexpr int kRow = 5, kApart = 110;
    const auto& hero = fights_.currentGame()->hero();
    for (int i = 0; i < count_; ++i) {
      const double x = hero->x() + 260 + i / kRow * kApart, z = 220 + i % kRow * 48;
      const std::string id = fights_.currentGame()->placements.ShowObject(
          kOpponents[i % std::size(kOpponents)], {.x = int(x), .z = int(z)});
      if (hasSides_ && i % 2 == 1) turncoats_.insert(id);
    }
  }
  void ShowAreas(const world::SceneObject& fighter) {
    for (const auto& area : fighter.activeAreas) {
      const auto mark = fights_.world.marks.Make(world::Marks::kArea);
      mark->scaleX = float(area.width / fights_.world.marks.width(world::Marks::kArea));
      mark->scaleZ = float(area.depth / fights_.world.marks.depth(world::Marks::kArea));
      mark->SetPosition({float(area.x + area.width / 2), 1, float(area.z + area.depth / 2)});
      mark->alpha = 0.3f;
      fights_.world.view->scene->Add(mark);
    }
  }

  void Tell(base::Event&) {
    const auto stage = fights_.currentGame();
    if (!stage || !stage->initOk()) return;
    for (const ai::FSMAcdRole* role : mind_.control().group().getArcadeRoleGroup()) {
      auto* fighter = fights_.world.scene.GetObject<world::SceneObject>(role->roleTag);
      if (!fighter || !role->underCtrl) continue;
      if (turncoats_.erase(role->roleTag) > 0) fighter->SetGroupID("master");
      if (!std::exchange(showsAreas_, true)) ShowAreas(*fighter);
      const char* state = kStates[static_cast<std::size_t>(role->curState)];
      const std::string target = role->enemyLockOn ? " · " + role->enemyLockOn->roleTag : "";
      fighter->UpdateName(fmt::format("{}{}", state, target), stage->contain);
    }
  }

  int count_ = 6;
  bool hasSides_ = false, showsAreas_ = false;
  std::set<std::string> turncoats_;  // who is to change sides
  base::Handle<> begins_, ticks_;
};

const Page page("ai", "What fighters think while they fight", OpenStagePage<AiPage>);

}  // namespace
}  // namespace showroom
