/*
 * Puts the parts of a world together, empties it between stages and at its end, and ties the hero
 * to the camera.
 */
#include "world/world.h"

#include "base/codec/json.h"
#include "world/objects/scene_object.h"
#include "world/script_classes.h"

namespace world {

namespace {

base::Value ReadTiers(const platform::storage::Files& files) {
  // A file that can't be read gives an empty value instead of an error.
  const auto bytes = files.Read("res/world/config/equipPerforJudgeCfg");
  return bytes ? base::ParseJson(bytes->view()) : base::Value();
}

}  // namespace

// Members are built in the order the class declares them, which `tier`, `watchdog`, `scene` and
// `globalFrameRate` need, as they read earlier ones.
World::World(Surroundings around)
    : scene_(base::MakeRef<SceneManager>(*this)),
      time(around.time),
      files(around.files),
      view(std::move(around.view)),
      scripts(around.scripts),
      random(around.random.Branch("world")),
      constants(around.frameTime),
      tier(ReadTiers(files), std::move(around.performance)),
      watchdog(time.timers),
      scene(*scene_),
      resources(*this),
      fight(*this),
      map(*this),
      marks(files),
      globalFrameRate(constants.realFrameRate) {
  AllowClasses(scripts, scene);
}

// Runs while all members still exist, as `Empty` uses most of them.
World::~World() { Empty(); }

void World::Empty() {
  scene.LeaveScene();
  effects().Release();
  scene.Stop();
  scene.Clear();
  map.Release();
  resources.ReleaseAll();
  effects().IgnoreSlowMotion(false);
  delay.Release();
  watchdog.Stop();
  globalFrameRate = constants.realFrameRate;
}

void World::SetHero(SceneObject& hero) {
  master = &hero;
  // Without a camera only `master` is set.
  if (scene.camera()) scene.camera()->SetTarget(&hero);
}

platform::draw2d::Point World::OnSurface(const Vector& point) const {
  const auto at = view->Project({float(point.x), float(point.y), float(point.z)});
  // An area at (100, 50) and a projected point (20, 30) give (120, 80).
  return {view->area().x + at.x, view->area().y + at.y};
}

}  // namespace world
