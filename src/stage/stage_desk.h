// stage_desk.h
// What a stage needs of the rooms round it. Rooms above fill its slots; an empty one answers at
// once, so a level runs without AI, cut-scenes or comments.
#pragma once

#include <functional>
#include <string>

#include "control/game_user_input_device.h"
#include "core/game_manager.h"
#include "world/world.h"

namespace stage {

class GameCopyBase;

struct StageDesk {
  core::GameManager& game;
  world::World& world;
  control::Joystick::Picture picture;  // of the UI's atlases

  // Who thinks for the fighters that nobody steers.
  struct Mind {
    std::function<void(GameCopyBase&)> Start = [](GameCopyBase&) {};
    std::function<void()> Stop = [] {}, Continue = [] {};
    std::function<void(bool)> AttackBack = [](bool) {};
  } mind = {};

  // Asks the server: 0 a revival, 1 an assist, 2 a comment on the stage.
  std::function<void(int type, const base::Value& data, base::Callback<bool> answer)> ask = {};
  // Plays a cut-scene from its folder; false: there is none, and `done` is never called.
  std::function<bool(const std::string& url, bool canSkip, std::function<void()> done)> PlayScript =
      {};
  std::function<void()> StopScript = {};
  std::function<void(const std::string& text)> caption = {};  // slides across the screen
  std::function<base::Ref<control::CountDown>()> countDown = {};  // of the skill, over its button
  // Comments run over a stage from the one to the other: those of the level, as the hero walks on,
  // and those of players, a JSON record a line, where they stood along this axis (0 x, 1 y, 2 z).
  std::function<void(GameCopyBase&)> openComments = {};
  std::function<void()> closeComments = {};
  std::function<void(double progress)> addTitles = {};
  std::function<void(const std::string& lines, int axis)> addPlayerTitles = {};
  // The player writes a comment on the stage, which is paused; `done` when he has, or has not.
  std::function<void(GameCopyBase&, std::function<void()> done)> writeComment = {};
};

}  // namespace stage
