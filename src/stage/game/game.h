// game.h
// The screen of a fight: makes its order whole, enters the level, hands in how it went and gives
// the stage its reward to show.
#pragma once

#include "core/patterns/base_ui.h"
#include "stage/main_world_fun.h"

namespace stage {

class Game : public core::BaseUi {
 public:
  Game(core::GameManager& game, MainWorldFun& fights);
  void init() override;
  void release() override;

 private:
  void EnterGameErr(const std::string& text);
  void OnGameLevel(const std::string& result);
  void Leave();
  void SaveFirstFight(std::string_view end, std::function<void(bool)> answer);
  void SendResult();
  void GiveBackData(const base::Value& result);
  base::Value Prizes(const base::Value& result) const;
  void NoteStats(bool after);
  void ActGuide(bool graded);
  void CloseGame();
  void ForceQuit();
  void CallCbFun(int type, const base::Value& data, base::Callback<bool> answer);

  MainWorldFun& fights_;
  world::FightOrder order_;
  std::string hero_;  // his key in the record
  base::Value levelUp_, localResult_;
};

}  // namespace stage
