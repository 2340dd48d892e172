// game_world.h
// The fight AI in a running stage: sees the world's fighters, and hands each its record of keys.
//
//   ai::GameWorld mind(world);
//   mind.Attach(desk);
#pragma once

#include <vector>

#include "ai/arcade_fight_ai_ctrl.h"
#include "ai/out_interface.h"
#include "stage/stage_desk.h"

namespace ai {

class GameWorld : public base::Counted, public OutInterface {
 public:
  explicit GameWorld(world::World& world);
  ~GameWorld() override;

  // The desk must outlive it.
  void Attach(stage::StageDesk& desk);
  const ArcadeFightAiCtrl& control() const { return control_; }  // to look into their heads

  double getGameDifficulty() const override;
  std::vector<std::vector<std::string>> getCampArr() const override {
    return {{"monster"}, {"master"}};
  }
  std::vector<Point> getTargetVectorArr() const override;
  std::span<const Sight> getAllFighterGroup() override { return sights_; }
  Point getCamaraCenter() const override;
  std::optional<Point> getWayOn() const override;
  bool isTruce() const override;
  bool canArriveCoord(std::string_view tag, const Point& from, const Point& to) const override;
  bool isInFrustum(std::string_view tag) const override;
  base::Value getSceneObjectData(std::string_view tag, std::string_view path) const override;
  void setDefenseShield(std::string_view tag, int ticks) override;
  void SetFutureShowState(std::string_view tag, const base::Value& mark) override;
  void ShowMoveAngle(std::string_view tag, int angle) override;

 private:
  void Start(stage::GameCopyBase& stage);
  void OnFrame();
  void Look();
  void LetGo();
  world::SceneObject* Find(std::string_view tag) const;

  world::World& world_;
  stage::StageDesk* desk_ = nullptr;
  base::Weak<stage::GameCopyBase> stage_;
  ArcadeFightAiCtrl control_;
  base::Handle<> ticks_;
  std::vector<Sight> sights_;
  std::vector<std::vector<Area>> areas_;  // of the sights, in their order
  std::vector<std::string_view> steered_;
};

}  // namespace ai
