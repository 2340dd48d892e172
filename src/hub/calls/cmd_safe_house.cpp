#include "hub/calls/cmd_safe_house.h"

#include "base/codec/json.h"
#include "core/names.h"
#include "core/states/state_records.h"
#include "hub/calls/proxy_safe_house.h"
#include "hub/safe_house.h"
#include "protocol/request.h"

namespace hub {

using base::Value;
using namespace core::ConstSafeHouse;
namespace module = core::ModuleConfige;

namespace {

// Those that the server describes.
constexpr struct {
  core::Text type;
  const char *name, *param;
} kPanels[] = {
    {cmdTypeCollect, "activity", R"({"atype": "RoleAtlas", "cfg": "cfg"})"},
    {cmdTypeMovie, "activity", R"({"atype": "movie", "cfg": "cfg"})"},
    {cmdTypeVip, "vip", R"({"atype": "vip"})"},
    {cmdTypeUserMoney, "activity",
     R"({"atype": "vip", "moduleName": "vip", "tagAct": 1, "tmp": "ok"})"},
    {cmdTypeActivity, "activity", R"({"atype": "act"})"},
    {cmdTypeTimeActivity, "activity", R"({"atype": "reco"})"},
};

// What is only told, by keys of the section "house".
constexpr std::pair<core::Text, const char*> kTexts[] = {
    {cmdTypeGameMoney, "gameMoneyTip"},
    {cmdTypeLife, "userLifeTip"},
};

Value PanelRequest(const char* param) {
  return Value::Record(
      {{"cbType", int(core::Request::ACTIVITY_PANEL)}, {"param", base::ParseJson(param)}});
}

}  // namespace

const CmdSafeHouse::Order CmdSafeHouse::kOrders[] = {
    {cmdTypeStartGame, &CmdSafeHouse::StartGame},
    {cmdTypeFuben, &CmdSafeHouse::Fuben},
    {cmdTypeOpenShop, &CmdSafeHouse::OpenShop},
    {cmdTypeOpenRole, &CmdSafeHouse::OpenRole},
    {cmdTypeGrow, &CmdSafeHouse::Grow},
    {cmdTypeClothes, &CmdSafeHouse::Clothes},
    {cmdTypeBag, &CmdSafeHouse::Bag},
    {cmdTypeOpenChatRoom, &CmdSafeHouse::OpenChatRoom},
    {cmdTypeSetting, &CmdSafeHouse::Setting},
    {cmdTypeUserAccount, &CmdSafeHouse::UserAccount},
    {cmdTypeLianmeng, &CmdSafeHouse::Lianmeng},
    {cmdTypeOpenEmail, &CmdSafeHouse::OpenEmail},
    {cmdTypeCommunity, &CmdSafeHouse::Community},
    {cmdTypeTask, &CmdSafeHouse::Task},
    {cmdTypeFillLife, &CmdSafeHouse::FillLife},
    {cmdTypeOfflineAward, &CmdSafeHouse::OfflineAward},
    {cmdTypeFightData, &CmdSafeHouse::FightData},
    {cmdTypeDanmuData, &CmdSafeHouse::DanmuData},
    {cmdTypeGoFight, &CmdSafeHouse::GoFight},
    {cmdTypeReportWartime, &CmdSafeHouse::ReportWartime},
};

void CmdSafeHouse::execute(core::NoticeEvent& event) {
  const Value body = event.body;
  const core::Text type = body["type"].text();
  for (const Order& order : kOrders) {
    if (order.type == type) return (this->*order.run)(body);
  }
  for (const auto& panel : kPanels) {
    if (panel.type == type) return ShowCallCbUI(panel.name, PanelRequest(panel.param));
  }
  for (const auto& [told, key] : kTexts) {
    if (told == type) return AddMsg(game.configuration.text("house", key));
  }
  if (type == cmdTypeBaoxiang) AddMsg("离线奖励功能，暂未开放。");
}

// ---- Screens

bool HasScreen(core::GameManager& game, core::Text module) {
  const core::ModuleRow* row = game.facade.row(module);
  return row && row->ui;
}

void SaySoon(core::GameManager& game) { game.AddMsg(game.configuration.text("house", "soon")); }

template <class Record, class Fill>
void CmdSafeHouse::Enter(core::Text module, Fill fill) {
  if (!HasScreen(game, module)) return SaySoon(game);
  fill(GetStateItem<Record>());
  SetState(Record::kState);
}

void CmdSafeHouse::Enter(core::Text module, int state) {
  HasScreen(game, module) ? SetState(state) : SaySoon(game);
}

void CmdSafeHouse::StartGame(Body) {
  Enter<core::StateMap>(module::map, [](auto& map) { map.clearStyle(); });
}

void CmdSafeHouse::Fuben(Body) {
  Enter<core::StateMap>(module::map, [](auto& map) {
    map.clearStyle();
    map.type = 1;
  });
}

void CmdSafeHouse::OpenShop(Body) {
  Enter<core::StateShop>(module::shop, [](auto& shop) { shop.clearStyle(); });
}

void CmdSafeHouse::OpenRole(Body body) {
  const std::string roleId = body["roleId"].textOr("");
  const Value& state = body["state"];
  if (state.isNumber() && state.toInt() == 0) return Grow(body);
  if (state.toInt() != 1) return;
  Enter<core::StateRole>(module::role, [&](auto& role) { role.roleId = roleId; });
}

void CmdSafeHouse::Grow(Body body) {
  Enter<core::StateGrow>(module::grow, [&](auto& grow) {
    grow.clearStyle();
    grow.roleId = body["roleId"].textOr("");
  });
}

void CmdSafeHouse::Clothes(Body body) {
  Enter<core::StateRole>(module::role, [&](auto& role) {
    role.tebType = 1;
    role.roleId = body["roleId"].textOr("");
  });
}

void CmdSafeHouse::Bag(Body) {
  Enter<core::StateBag>(module::bag, [](auto& bag) { bag.clearStyle(); });
}

void CmdSafeHouse::OpenChatRoom(Body) {
  Enter<core::StateChatroom>(module::chatroom, [this](auto& chat) {
    chat.clearStyle();
    chat.closeToOpenModule = curState();
  });
}

void CmdSafeHouse::Setting(Body) {
  Enter<core::StateSet>(module::gameSet, [](auto& set) { set.clearStyle(); });
}

void CmdSafeHouse::UserAccount(Body) {
  Enter<core::StateSet>(module::gameSet, [](auto& set) {
    set.clearStyle();
    set.type = 1;
  });
}

// Guilds may still be an activity that the server describes.
void CmdSafeHouse::Lianmeng(Body body) {
  if (!body["gangOutSide"].toBool()) return Enter(module::gang, core::STATE_GANG);
  ShowCallCbUI("activity", PanelRequest(R"({"atype": "gang", "cfg": "cfg"})"));
}

void CmdSafeHouse::OpenEmail(Body body) {
  Enter<core::MailState>(module::mail, [&](auto& mail) {
    mail.clearStyle();
    mail.newMailNum = body["num"].toInt();
    mail.newTalk = body["talk"].toBool();
  });
}

void CmdSafeHouse::Community(Body) {
  const auto& forum = game.slots.channel.EnterForumCenter;
  forum.filled() ? forum() : SaySoon(game);
}

void CmdSafeHouse::Task(Body body) {
  const Value& call = body["cfg"];
  call.toBool() ? game.CallFun(call) : Enter(module::dayMission, core::STATE_DAYMISSION);
}

// ---- The server

base::Ref<ProxySafeHouse> CmdSafeHouse::proxy() {
  return GetProxy<ProxySafeHouse>(module::safehouse, proxySafeHouse);
}

void CmdSafeHouse::FillLife(Body) { proxy()->FillLife(); }
void CmdSafeHouse::OfflineAward(Body) { proxy()->offlineAward(); }
void CmdSafeHouse::FightData(Body body) { proxy()->fightData(body["roleId"].textOr("")); }
void CmdSafeHouse::DanmuData(Body body) { proxy()->danmuData(body["gameId"].textOr("")); }

void CmdSafeHouse::ReportWartime(Body body) {
  if (const int seconds = body["times"].toInt()) proxy()->ReportWartime(seconds);
}

// The map takes the practice fight from here.
void CmdSafeHouse::GoFight(Body body) {
  const Value fight = body["gameObj"];
  if (!fight.toBool()) return;
  SafeHouse::Of(game)->setReportWarT();
  DispatchEvent(module::map, core::ConstMap::cmdMap, fight);
}

}  // namespace hub
