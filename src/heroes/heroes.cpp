#include "heroes/heroes.h"

#include "core/module_parts.h"
#include "core/names.h"
#include "heroes/bag/bag.h"
#include "heroes/bag/cmd_bag.h"
#include "heroes/bag/proxy_bag.h"
#include "heroes/grow/cmd_grow.h"
#include "heroes/grow/grow.h"
#include "heroes/grow/proxy_grow.h"
#include "heroes/missions/cmd_day_mission.h"
#include "heroes/missions/day_mission_ui.h"
#include "heroes/missions/proxy_day_mission.h"
#include "heroes/role/cmd_role.h"
#include "heroes/role/proxy_role.h"
#include "heroes/role/role.h"
#include "heroes/shop/cmd_shop.h"
#include "heroes/shop/proxy_shop.h"
#include "heroes/shop/shop.h"
#include "shell/shell.h"

namespace heroes {

namespace module = core::ModuleConfige;

Heroes::Heroes(shell::Shell& shell)
    : propMsgBox(MakeRef<PropMsgBox>(shell.maker)), game_(shell.game) {
  ui::SLUIMaker& maker = shell.maker;
  PropMsgBox& box = *propMsgBox;
  game_.Module(module::bag)
      .Ui<Bag>(maker, box)
      .Command<CmdBag>(core::ConstBag::cmdBag)
      .Proxy<ProxyBag>(core::ConstBag::proxyBag);
  game_.Module(module::shop)
      .Ui<Shop>(maker, box)
      .Command<CmdShop>(core::ConstShop::cmdShop)
      .Proxy<ProxyShop>(core::ConstShop::proxyShop);
  game_.Module(module::role)
      .Ui<Role>(maker)
      .Command<CmdRole>(core::ConstRole::cmdRole)
      .Proxy<ProxyRole>(core::ConstRole::proxyRole);
  game_.Module(module::dayMission)
      .Ui<DayMissionUi>(maker)
      .Command<CmdDayMission>(core::ConstDayMission::cmdDayMission)
      .Proxy<ProxyDayMission>(core::ConstDayMission::proxyDayMission);
  game_.Module(module::grow)
      .Ui<Grow>(maker)
      .Command<CmdGrow>(core::ConstGrow::cmdGrow)
      .Proxy<ProxyGrow>(core::ConstGrow::proxyGrow);
}

Heroes::~Heroes() {
  game_.CloseModules();
}

}  // namespace heroes
