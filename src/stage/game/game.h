// game.h
// The screen of a fight: gathers hero and tables, enters the level, hands in how it went and gives
// the stage its reward to show.
#pragma once

#include "core/patterns/base_ui.h"
#include "stage/game/fight_data.h"
#include "stage/main_world_fun.h"

namespace stage {

class Game : public core::BaseUi {
 public:
  Game(core::GameManager& game, MainWorldFun& fights);
  void init() override;
  void release() override;

 private:
  void Gather(base::Value FightSources::*part, const base::Value& names,
              const base::Value& values);
  void CreateMaster();
  void EnterGame(const base::Value& fighter);
  void EnterGameErr(const std::string& text);

  void OnGameLevel(const std::string& result);
  void Leave();
  bool isFirstFight() const { return local_["newPlayer"].toBool(); }
  void SaveFirstFight(std::string_view end, std::function<void(bool)> answer);
  void SendResult();
  void GameOverHandler(core::NoticeEvent& event) { GiveBackData(event.body["result"]); }
  void GiveBackData(const base::Value& result);
  base::Value Prizes(const base::Value& result) const;
  void ActGuide(bool graded);
  void CloseGame();
  void ForceQuit();
  void CallCbFun(int type, const base::Value& data, base::Callback<bool> answer);

  MainWorldFun& fights_;
  bool running_ = false;
  int entered_ = 0;  // counts them: late answers of an earlier fight are void
  base::Value upload_, local_;
  FightSources sources_;
  int gathered_ = 0;  // of two
  base::Value levelUp_, localResult_;
};

}  // namespace stage
