// cinema.h
// A fight with its HUD, effects, opponents who think, and cut-scenes.
#pragma once

#include "ai/game_world.h"
#include "cutscene/cutscenes.h"
#include "effects/effect_manager.h"
#include "tests/hud/hud_game.h"

struct Cinema : HudGame {
  Cinema() { mind.Attach(fights.desk); }
  ~Cinema() { fights.world.Empty(); }

  // The hero stands on the last screen of the third stage, and the captain comes.
  bool MeetTheCaptain(const base::Value& more = {}) {
    return ReachThePier(more) && Until([this] { return films.playing() != nullptr; }, 0.1);
  }
  // His next step is that onto the last screen.
  bool ReachThePier(const base::Value& more = {}) {
    using base::Value;
    if (!Enter("level3", more)) return false;
    auto& stage = *fights.currentGame();
    for (const char* id : {"a1", "a2"}) stage.placements.RemoveObject(id);
    const auto act = [](const char* type, const char* id) {
      return Value::Record({{"type", type}, {"id", id}});
    };
    stage.events.DoActionArr(
        Value::List({act("removeSceneLine", "gate1"), act("addSceneArea", "pier")}), {});
    hero().SetPosition({1690, 0, 250});
    Step(60);  // the camera follows
    hero().SetPosition({1710, 0, 250});
    return true;
  }

  effects::EffectManager effects{effects::Of(ground, fights.world)};
  ai::GameWorld mind{fights.world};
  cutscene::Cutscenes films{fights, effects.particles};
};
