// map_room.h
// Enters the map into the game's modules, and a download panel into the loader of resources, which
// hub and start need before any map opens. Made once, after the shell.
//
// How the room is divided:
//
//   map.h        the screen: opens, listens to its panels, closes
//   entry/       may this fight begin, with what request, with which files
//   chapters/    the pages of the story
//   stage/       one stage, to weigh up
//   lists/       activities, rankings, achievements
//   parts/       what the panels are made of
#pragma once

#include "map/cmd_map.h"
#include "map/loading_ui.h"
#include "shell/shell.h"

namespace map {

class MapRoom : public base::Counted {
 public:
  explicit MapRoom(shell::Shell& shell);
  ~MapRoom() override;

  FightSlot startFight;  // filled by the program

 private:
  void OnPanel(base::Event& event);

  core::GameManager& game_;
  const Ref<loadingUI> panel_;  // of the loader
};

}  // namespace map
