#include "hub/calls/cmd_safe_house.h"

#include "core/names.h"
#include "hub/calls/proxy_safe_house.h"

namespace hub {

using base::Value;
using namespace core::ConstSafeHouse;

namespace {

constexpr std::pair<core::Text, void (Doors::*)()> kPlain[] = {
    {cmdTypeStartGame, &Doors::StartGame},
    {cmdTypeFuben, &Doors::Fuben},
    {cmdTypeOpenShop, &Doors::OpenShop},
    {cmdTypeBag, &Doors::Bag},
    {cmdTypeOpenChatRoom, &Doors::OpenChatRoom},
    {cmdTypeSetting, &Doors::Setting},
    {cmdTypeUserAccount, &Doors::UserAccount},
    {cmdTypeCommunity, &Doors::Community},
    {cmdTypeCollect, &Doors::Collect},
    {cmdTypeMovie, &Doors::Movie},
    {cmdTypeVip, &Doors::Vip},
    {cmdTypeUserMoney, &Doors::UserMoney},
    {cmdTypeActivity, &Doors::Activity},
    {cmdTypeTimeActivity, &Doors::TimeActivity},
    {cmdTypeGameMoney, &Doors::GameMoney},
    {cmdTypeLife, &Doors::Life},
    {cmdTypeBaoxiang, &Doors::Baoxiang},
    {cmdTypeFillLife, &Doors::FillLife},
    {cmdTypeOfflineAward, &Doors::OfflineAward},
};

}  // namespace

void CmdSafeHouse::execute(core::NoticeEvent& event) {
  const Value body = event.body;
  const core::Text type = body["type"].text();
  for (const auto& [name, open] : kPlain) {
    if (name == type) return (doors_.*open)();
  }
  const std::string hero = body["roleId"].textOr("");
  const auto proxy = GetProxy<ProxySafeHouse>();
  if (type == cmdTypeOpenRole) doors_.OpenRole(hero, body["state"].intOr(-1));
  if (type == cmdTypeGrow) doors_.Grow(hero);
  if (type == cmdTypeClothes) doors_.Clothes(hero);
  if (type == cmdTypeLianmeng) doors_.Lianmeng(body["gangOutSide"].toBool());
  if (type == cmdTypeOpenEmail) doors_.OpenEmail(body["num"].toInt(), body["talk"].toBool());
  if (type == cmdTypeTask) doors_.Task(body["cfg"]);
  if (type == cmdTypeFightData) proxy->fightData(hero);
  if (type == cmdTypeDanmuData) proxy->danmuData(body["gameId"].textOr(""));
  if (type == cmdTypeGoFight) {
    const Value& fight = body["gameObj"];
    doors_.GoFight(fight["instanceCfg"], fight["resListCfg"]);
  }
  const int seconds = type == cmdTypeReportWartime ? body["times"].toInt() : 0;
  if (seconds > 0) proxy->ReportWartime(seconds);
}

}  // namespace hub
