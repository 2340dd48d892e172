// cmd_safe_house.h
// The way out of the hub: each order leads to a screen, a panel, a message or a call to the server.
//
//   {type: cmdTypeOpenRole, roleId: "role0", state: 1}
//
// A door without a room behind it says so, and nothing changes.
#pragma once

#include "core/patterns/base_command.h"

namespace hub {

class ProxySafeHouse;

// The module has a screen: its door opens.
bool HasScreen(core::GameManager& game, core::Text module);
// Says that it has none yet.
void SaySoon(core::GameManager& game);

class CmdSafeHouse : public core::BaseCommand {
 public:
  using BaseCommand::BaseCommand;
  void execute(core::NoticeEvent& event) override;

 private:
  using Body = const base::Value&;
  struct Order {
    core::Text type;
    void (CmdSafeHouse::*run)(Body body);
  };
  static const Order kOrders[];

  // Writes the record of the module's state, then enters it.
  template <class Record, class Fill>
  void Enter(core::Text module, Fill fill);
  void Enter(core::Text module, int state);

  void StartGame(Body);
  void Fuben(Body);
  void OpenShop(Body);
  void OpenRole(Body body);
  void Grow(Body body);
  void Clothes(Body body);
  void Bag(Body);
  void OpenChatRoom(Body);
  void Setting(Body);
  void UserAccount(Body);
  void Lianmeng(Body body);
  void OpenEmail(Body body);
  void Community(Body);
  void Task(Body body);
  void FillLife(Body);
  void OfflineAward(Body);
  void FightData(Body body);
  void DanmuData(Body body);
  void GoFight(Body body);
  void ReportWartime(Body body);

  base::Ref<ProxySafeHouse> proxy();
};

}  // namespace hub
