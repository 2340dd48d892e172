// game_copy_base.h
// A level that runs: loads behind its title card, brings hero and monsters, does what its records
// say, and ends as won or lost. Stages with a HUD derive from it.
//
//   game_copy_base.cpp  the running level and its end
//   load_chain.cpp      from the title card to the first blow
//   happenings.cpp      what happens to its things and fighters
//   level/              placements, events, conditions
//   actions/            what records may do, a table row each
#pragma once

#include <map>
#include <optional>
#include <set>
#include <string>

#include "common/steps.h"
#include "control/input_base.h"
#include "stage/environment_maps.h"
#include "stage/level/level_events.h"
#include "stage/level/placements.h"
#include "stage/return_data.h"
#include "stage/stage_desk.h"
#include "stage/title_card.h"
#include "world/objects/master.h"
#include "world/resources/config.h"

namespace camera {
class CameraOverLook;
}
namespace script {
class DY;
}

namespace stage {

using platform::draw2d::Container;

class GameCopyBase : public world::RunningStage {
 public:
  GameCopyBase(StageDesk& desk, const base::Ref<world::Config>& level,
               const world::FightOrder& order);
  ~GameCopyBase() override;

  world::World& world;
  StageDesk& desk;
  const world::FightOrder order;
  const base::Ref<Container> contain;  // its own layer, below all dialogs
  LevelEvents events;
  Placements placements;

  const base::Value& config() const { return config_; }  // the level
  const base::Ref<world::Config>& configInfo() const { return configInfo_; }
  base::Ref<world::Master> hero() const { return hero_; }
  std::string heroID() const;
  // Where a class keeps its model.
  std::string ResourceOf(const base::Value& attri) const;

  // What has been counted so far.
  struct Tallies {
    std::map<std::string, int> dieTimes, dieClassTimes;  // by id, by class
    std::map<std::string, int> monsters, props;          // the census
    double cutlife = 0;                                  // the hero's damage taken
  } tallies;
  double startTime() const { return startTime_; }
  bool initOk() const override { return loading_.isDone("fight"); }
  bool isInScript() const override { return scriptID_.has_value(); }
  bool win = false;
  enum OverType { kNormal = 0, kTimeOut = 1, kPauseQuit = 2 };
  int overType = kNormal;
  bool isOver() const { return isOver_; }
  // Where the hero has to go when nobody is left to be fought; none while there is something here.
  std::optional<world::Vector> WayOn() const;
  // A captain is announced: until his sign has gone, nobody whom the AI steers begins a blow.
  static constexpr int kAnnouncement = 105;  // ticks
  void Announce() { truceEnds_ = world.scene.currentFrame + kAnnouncement; }
  bool isTruce() const { return world.scene.currentFrame < truceEnds_; }

  // ---- Happenings. The stage tells them on itself, then does what the level says.
  using Facts = std::initializer_list<std::pair<std::string_view, base::Value>>;
  void Happen(const char* event, std::string_view type, const std::string& target,
              Facts facts = {});
  void Watch(world::DisplayObject& object);  // a placed object or the hero
  void DoAction(const base::Value& action, const Context& context);
  using Action = std::function<void(const base::Value& action, const EventContext& context)>;
  void SetActionFun(std::string_view type, Action action) {
    actions_[std::string(type)] = std::move(action);
  }
  // The same for a kind of writing/level: `call` gets what was written.
  template <class Kind, class Call>
  void SetAction(Call call) {
    SetActionFun(Kind::kTitle.name, [call](const base::Value& action, const EventContext& context) {
      call(base::Read<Kind>(action), context);
    });
  }
  // Of this kind of stage, beside those of all.
  const std::map<std::string, Action, std::less<>>& ownActions() const { return actions_; }
  // The first outcome stands; it waits for the start of the fight, and for the end of a film.
  // `record`: of the action that brought it, {overType, …}.
  void GameOver(bool win, const base::Value& record = {}) override;
  void GiveUp();  // it cannot be played: the player is led home
  void Quit() { Dispatch(world::WorldEvent::GAME_QUIT, win); }

  // ---- The hero's controls, and all that belongs to the fight on the screen.
  base::Ref<control::InputBase> GetInput(const std::string& name);
  virtual void ShowUI();
  virtual void HideUI();
  void SetMasterForMap(world::SceneObject& object) const;
  void ForbidRetreat(bool on);  // as far as the level does; not before the camera has come to him
  bool hidesObjects() const { return hidesObjects_; }
  void HideGameObj(bool hide);  // for a cut-scene
  // True when it plays, or will as soon as the one that runs has ended. One that is missing is over
  // at once.
  bool PlayScript(const std::string& url, const std::string& id);

  std::map<std::string, std::string> sceneLines;  // that are on, and on whom; "": in the scene
  // Scenes that led to each other at once. One that leads back would never be seen.
  std::vector<std::string> scenesAtOnce;
  bool entersScene = false;
  // What a road or a leap has changed on somebody, until he arrives.
  struct Journey {
    bool ignoreMapHeight = false;
    int isBeAttacked = 1;
    base::Value overAction;
    bool leaps = false;
    base::Handle<> end;  // of his way
  };
  std::map<std::string, Journey> journeys;

  void ShowObject(const std::string& id) override { placements.ShowObject(id); }
  void Release() override;
  // {win, time, score, …}, for the server.
  virtual base::Value GetFightResult();
  virtual void GiveBackData(const base::Value& /*reward*/) { Quit(); }
  virtual void BackKeyStop() {}

  // ---- For the level's script (level/script.cpp).
  static const base::PropertyTable& Properties();
  const base::PropertyTable& properties() const override { return Properties(); }

 protected:
  base::Scope* subscriptions() override {
    return released_ ? nullptr : world.scene.subscriptions();
  }
  // The chain of loading calls these; a HUD adds to them. False: it goes on by `InitDiffuse`.
  virtual bool InitUI() { return true; }
  void InitDiffuse();
  virtual void OnHeroReady() {}
  // The name of the stage flies across the screen, before the first blow.
  virtual void PictureFly(std::function<void()> done) { done(); }
  virtual void InitFinish();
  virtual void OnEnterFrame() { events.Tick(); }
  virtual void OnHited(world::SceneObject& object, const world::Blow& blow);
  virtual void OnGameOver(const base::Value& record);
  virtual void ReleaseUI() {}
  double paramLife_ = 0;  // what the last change of life brought
  int maxComboHit_ = 0;

 private:
  friend struct Actions;
  void DoActionArr(const base::Value& actions, const base::Value& happened);
  base::Value GetArritByString(const std::string& name) const {
    return GetProperty(name, base::kScript);
  }
  void Perform(const base::Value& action, const EventContext& context);
  bool isOpposed() const;
  // load_chain.cpp
  void TellSlips() const;
  void Load();
  void TongJi(int step);  // counts how far new players get with the first stages
  void ShowPct(double more);
  void InitMap();
  void OnEnterMapOk();
  void InitHud();
  void InitMaster();
  void OnInitMasterOk();
  void HideTextBeforeInitMonster();
  void InitResourceCache();
  void OnResourceCacheOK();
  void InitMonster();
  void InitParticle();
  void PreloadEffects(const world::DisplayObject& object);  // of one who comes later
  void InitHideProcessBar();
  void PrepareSwing();
  void Swing();
  void ShowName();

  void OnScriptOver();
  void TellEarlyOutcome();
  // happenings.cpp
  void Hear(world::DisplayObject& object, const char* event, int priority,
            std::function<void(world::DisplayObject&, base::Event&)> call);
  void WatchFighter(world::SceneObject& fighter);
  void WatchHero();
  void OnThere(world::DisplayObject& object);
  void OnDie(world::DisplayObject& object);

  base::Ref<world::Config> configInfo_;
  base::Value config_;
  base::Ref<script::DY> mainClass_;  // a level that is a script
  std::map<std::string, Action, std::less<>> actions_;
  TitleCard titleCard_;
  EnvironmentMaps environmentMaps_;
  base::Ref<world::Master> hero_;
  std::vector<base::Ref<world::DisplayObject>> monsterCache_;
  base::Ref<camera::CameraOverLook> swing_;  // over the stage, before the first blow
  common::Steps loading_{"loading of a level", [this] { GiveUp(); }};
  double initPercent_ = 0;
  bool isScreened_ = false;  // behind the loading screen
  bool isOver_ = false, released_ = false, hidesObjects_ = false;
  bool gameReadyWaitStory_ = false;
  std::optional<std::pair<bool, base::Value>> earlyOutcome_;  // won, and its record
  std::set<std::string> effectsKnown_;  // by model; none before the effects are loaded
  std::optional<std::string> scriptID_;  // of the film that plays; it may have none
  std::vector<std::pair<std::string, std::string>> scriptsToCome_;  // folder, id
  ReturnData returnData_;
  double startTime_ = 0;
  int truceEnds_ = 0;  // tick
  base::Scope scope_;
};

}  // namespace stage
