// world.h
// The 3D world of a fight: its clock, its figures, the scene they stand on and the rules by which
// they hit each other. Made once and handed on by reference; a test may make several.
//
//   World world({.time = time, .files = files, .view = view, .scripts = scripts, .random = random});
//   auto hero = MakeRef<Master>(world);
//   hero->id = "10001_0";
//   hero->SetURL("res/world/role/hero0");
//   world.scene.AddObject(hero);
#pragma once

#include <functional>
#include <string>

#include "base/numbers/random.h"
#include "base/time/time.h"
#include "platform/draw2d/geometry.h"
#include "platform/draw3d/view/view.h"
#include "platform/storage/files.h"
#include "world/clock/check_die.h"
#include "world/clock/delay_exec.h"
#include "world/clock/scene_manager.h"
#include "world/def_res_obj.h"
#include "world/equip_perfor_judge.h"
#include "world/fight/fight.h"
#include "world/marks.h"
#include "world/neighbours.h"
#include "world/objects/things/coin_chime.h"
#include "world/resources/resource_manager.h"
#include "world/scene/map.h"

namespace script {
class Script;
}

namespace world {

class SceneObject;

class World {
  const base::Ref<SceneManager> scene_;  // scripts may hold it longer

 public:
  struct Surroundings {
    base::Time& time;
    platform::storage::Files& files;
    base::Ref<platform::draw3d::View> view;
    script::Script& scripts;
    const base::Random& random;
    std::function<int()> performance = {};  // the device's tier
    double frameTime = base::Frames::kRate;
  };
  explicit World(Surroundings surroundings);
  ~World();

  base::Time& time;
  platform::storage::Files& files;
  const base::Ref<platform::draw3d::View> view;
  script::Script& scripts;

  // The one source of chance of all rules: the same seed and the same input give the same fight.
  // What is only seen or heard draws elsewhere.
  base::Random random;

  const DefResObj constants;
  DelayExec delay;
  EquipPerforJudge tier;
  CheckDie watchdog;
  SceneManager& scene;
  ResourceManager resources;
  Fight fight;
  Map map;
  Marks marks;

  CoinChime coinChime;

  // Where a point of the scene stands in the picture, in surface units.
  platform::draw2d::Point OnSurface(const Vector& point) const;

  // The hero of the running stage. The camera follows whom `SetHero` names.
  base::Weak<SceneObject> master;
  void SetHero(SceneObject& hero);
  // The fight AI's characters.
  base::Value monsterCharCfg = base::Value::Record();
  // Written frames that every object passes in a tick: slow motion and the special mode change it.
  double globalFrameRate;

  // ---- What others do for the world; each may be empty.
  Effects& effects() { return effects_ ? *effects_ : noEffects_; }
  void SetEffects(Effects* effects) { effects_ = effects; }
  std::function<void(const std::string& file)> PlayMusic;  // of the scene
  std::function<void()> StopMusic;
  std::function<void(const std::string& file)> SetNoise;  // of the scene, under its music
  std::function<std::string(std::string_view key)> text;  // captions of the language table
  std::function<void(const std::string& line)> trace;
  std::function<void(const Vector& place, const Vector& target)> heroMoved;  // told each tick
  std::function<void(double progress)> addTitles;  // comments of the level, as the hero walks on
  void Trace(const std::string& line) {
    if (trace) trace(line);
  }

  // All that a stage leaves behind goes, and the world runs at its normal speed again.
  void Empty();

 private:
  Effects noEffects_;
  Effects* effects_ = nullptr;
};

}  // namespace world
