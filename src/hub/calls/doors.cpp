#include "hub/calls/doors.h"

#include "base/codec/json.h"
#include "core/mvc/module_table.h"
#include "core/names.h"
#include "core/states/state_records.h"
#include "hub/calls/proxy_safe_house.h"
#include "hub/safe_house.h"
#include "protocol/request.h"

namespace hub {

using base::Value;
namespace module = core::ModuleConfige;

bool Doors::HasScreen(core::Text module) const {
  const core::ModuleRow* row = game.facade.row(module);
  return row && row->ui;
}

void Doors::SaySoon() { AddMsg(game.configuration.text("house", "soon")); }

void Doors::ShowPanel(const char* name, const char* form) {
  ShowCallCbUI(name, Value::Record({{"cbType", int(protocol::Request::ACTIVITY_PANEL)},
                                    {"param", base::ParseJson(form)}}));
}

template <class Record, class Fill>
void Doors::Enter(core::Text module, Fill fill) {
  if (!HasScreen(module)) return SaySoon();
  fill(GetStateItem<Record>());
  SetState(Record::kState);
}

void Doors::Enter(core::Text module, int state) { HasScreen(module) ? SetState(state) : SaySoon(); }

// ---- Screens

void Doors::StartGame() {
  Enter<core::StateMap>(module::map, [](auto& map) { map.clearStyle(); });
}

void Doors::Fuben() {
  Enter<core::StateMap>(module::map, [](auto& map) {
    map.clearStyle();
    map.type = 1;
  });
}

void Doors::OpenShop() {
  Enter<core::StateShop>(module::shop, [](auto& shop) { shop.clearStyle(); });
}

void Doors::OpenRole(const std::string& hero, int state) {
  if (state == 0) return Grow(hero);
  if (state != 1) return;
  Enter<core::StateRole>(module::role, [&](auto& role) {
    role.clearStyle();
    role.roleId = hero;
  });
}

void Doors::Grow(const std::string& hero) {
  Enter<core::StateGrow>(module::grow, [&](auto& grow) {
    grow.clearStyle();
    grow.roleId = hero;
  });
}

void Doors::Clothes(const std::string& hero) {
  Enter<core::StateRole>(module::role, [&](auto& role) {
    role.clearStyle();
    role.tebType = 1;
    role.roleId = hero;
  });
}

void Doors::Bag() {
  Enter<core::StateBag>(module::bag, [](auto& bag) { bag.clearStyle(); });
}

void Doors::OpenChatRoom() {
  Enter<core::StateChatroom>(module::chatroom, [this](auto& chat) {
    chat.clearStyle();
    chat.closeToOpenModule = curState();
  });
}

void Doors::Setting() {
  Enter<core::StateSet>(module::gameSet, [](auto& set) { set.clearStyle(); });
}

void Doors::UserAccount() {
  Enter<core::StateSet>(module::gameSet, [](auto& set) {
    set.clearStyle();
    set.type = 1;
  });
}

void Doors::Lianmeng(bool outside) {
  if (!outside) return Enter(module::gang, core::STATE_GANG);
  ShowPanel("activity", R"({"atype": "gang", "cfg": "cfg"})");
}

void Doors::OpenEmail(int letters, bool talk) {
  Enter<core::MailState>(module::mail, [&](auto& mail) {
    mail.clearStyle();
    mail.newMailNum = letters;
    mail.newTalk = talk;
  });
}

void Doors::Community() {
  const auto& forum = game.slots.channel.EnterForumCenter;
  forum.filled() ? forum() : SaySoon();
}

void Doors::Task(const Value& call) {
  call.toBool() ? game.CallFun(call) : Enter(module::dayMission, core::STATE_DAYMISSION);
}

// ---- The server

void Doors::FillLife() { GetProxy<ProxySafeHouse>()->FillLife(); }
void Doors::OfflineAward() { GetProxy<ProxySafeHouse>()->offlineAward(); }

void Doors::GoFight(const Value& stage, const Value& files) {
  if (!stage.isRecord()) return;
  SafeHouse::Of(game)->setReportWarT();
  core::StateMap::HandIn(game.facade, stage, files);
}

}  // namespace hub
