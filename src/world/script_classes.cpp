/*
 * Builds two host classes, one with event names and one that leads to the scene manager, and
 * allows both to the script engine. The World constructor calls it once its members exist.
 */
#include "world/script_classes.h"

#include "world/clock/scene_manager.h"

namespace world {

using base::MakeRef;
using base::Value;
using E = WorldEvent;

namespace {

// A script can name an event through `WorldEvent` only if it is listed here or set by hand in
// `AllowClasses`, so a new one must be added. The order has no meaning.
constexpr const char* kEvents[] = {
    // of any object
    E::LOAD_ERROR, E::RELEASE, E::SET_ASIDE, E::CHANGE_ACTION, E::LOAD_ANIMATION_OK,
    E::LOAD_ANIMATION_ERROE,
    // of fighters
    E::HIT, E::HITED, E::DIE, E::BE_CATCH, E::CHANGE_LIFE, E::COMBOHIT, E::SCORE, E::PROP_SCORE,
    E::WUSHUANG_POWER, E::WUSHUANGMINUS, E::WUSHUANGMINUSOK, E::HIDE_ATTACK_ARRANGE,
    E::FUTURESHOWSTATE, E::ROAD_MOVE_STOP, E::SCENE_LINE, E::SCENE_AREA, E::STATIC,
    // of drivers and effects
    E::COMBINE_KEY, E::GUIDE_PLAY_SKILL_OVER, E::OBJECT_ATTRI, E::OBJECT_ROTATION,
    // of the clock
    E::PAUSE, E::RESTORE, E::GAME_INIT_ERROR, E::SCRIPT_START, E::SCRIPT_OVER, E::INPRISION,
    // of the stage
    E::MAP_COMPLETE, E::MASTER_COMPLETE, E::MONSTER_COMPLETE, E::ACTIVE_MONSTER,
    E::GAME_INIT_PROCESS_BAR_HIDE, E::GAME_COMPLETE, E::GAME_READY, E::GAME_WIN, E::GAME_FAILED,
    E::GAME_QUIT, E::FIGHTOVERDATA, E::PHP_CALLBACK, E::AREA_CLEAR, E::SET_MAP};

}  // namespace

void AllowClasses(script::Script& scripts, SceneManager& scene) {
  const auto events = MakeRef<script::HostClass>("WorldEvent");
  // Each becomes a name here: scripts listen to known ones. Most are called what they are.
  for (const char* event : kEvents) events->members.Set(base::Name(event).text(), event);
  // These two are set apart from the loop, which uses one text as both member name and value; here
  // the member name is written out.
  events->members.Set("COMPLETE", base::Name(E::COMPLETE).text());
  events->members.Set("ENTER_FRAME", base::Name(E::ENTER_FRAME).text());
  scripts.Allow(events);

  const auto clock = MakeRef<script::HostClass>("SceneManager");
  // The same text as in `WorldEvent`, so a script may take it from either class.
  clock->members.Set("ENTER_FRAME", base::Name(E::ENTER_FRAME).text());
  // Held weakly, so a script engine that outlives the world doesn't keep the manager alive. Each
  // call locks anew and yields an empty reference once it is gone.
  clock->members.Set("getInstance", Value::FunctionOf([known = base::Weak<SceneManager>(&scene)](
                                                          auto) { return Value(known.Lock()); }));
  scripts.Allow(clock);
}

}  // namespace world
