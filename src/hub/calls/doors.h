// doors.h
// Where one can go from the hub, and what it does. Its buttons come here, and so does data by way
// of `CmdSafeHouse`.
#pragma once

#include <string>

#include "core/patterns/game_calls.h"

namespace hub {

class Doors : private core::GameCalls {
 public:
  explicit Doors(core::GameManager& game) : GameCalls(game) {}

  // The module has a screen: its door opens. Else the player reads that there is none yet.
  bool HasScreen(core::Text module) const;
  void SaySoon();

  // Screens. Heroes are named by their keys in the player's record.
  void StartGame();
  void Fuben();
  void OpenShop();
  void OpenRole(const std::string& hero, int state);  // 0: asleep
  void Grow(const std::string& hero);                 // by his key in the table
  void Clothes(const std::string& hero);
  void Bag();
  void OpenChatRoom();
  void Setting();
  void UserAccount();
  void Lianmeng(bool outside = false);  // `outside`: a panel of the server's
  void OpenEmail(int letters, bool talk);
  void Community();
  void Task(const base::Value& call = {});  // what the server wants instead of the missions

  // Panels that the server describes.
  void Collect() { ShowPanel("activity", R"({"atype": "RoleAtlas", "cfg": "cfg"})"); }
  void Movie() { ShowPanel("activity", R"({"atype": "movie", "cfg": "cfg"})"); }
  void Vip() { ShowPanel("vip", R"({"atype": "vip"})"); }
  void UserMoney() {
    ShowPanel("activity", R"({"atype": "vip", "moduleName": "vip", "tagAct": 1, "tmp": "ok"})");
  }
  void Activity() { ShowPanel("activity", R"({"atype": "act"})"); }
  void TimeActivity() { ShowPanel("activity", R"({"atype": "reco"})"); }

  // What is only told.
  void GameMoney() { AddMsg(game.configuration.text("house", "gameMoneyTip")); }
  void Life() { AddMsg(game.configuration.text("house", "userLifeTip")); }
  void Baoxiang() { AddMsg("离线奖励功能，暂未开放。"); }

  // Calls to the server.
  void FillLife();
  void OfflineAward();
  // The map takes a practice fight from here.
  void GoFight(const base::Value& stage, const base::Value& files);

 private:
  void ShowPanel(const char* name, const char* form);
  // Writes the record of the module's state, then enters it.
  template <class Record, class Fill>
  void Enter(core::Text module, Fill fill);
  void Enter(core::Text module, int state);
};

}  // namespace hub
