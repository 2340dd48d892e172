#include "hub/calls/proxy_safe_house.h"

#include "core/names.h"
#include "protocol/request.h"

namespace hub {

using base::Value;
using core::Request;
using namespace core::ConstSafeHouse;
using core::ModuleConfige::safehouse;

namespace {

constexpr int kPractice = 10;  // the kind of fight

bool isRefused(const Value& reply) {
  return reply["msg"].text() != "ok" && !reply["error"].isNothing();
}

}  // namespace

void ProxySafeHouse::FillLife() { Send(Request::FILL_STAMINA, Value::Record()); }

void ProxySafeHouse::offlineAward() { Send(Request::OFFLINE_AWARD, Value::Record()); }

void ProxySafeHouse::ReportWartime(int seconds) {
  Send(Request::FIGHT_RESULT, Value::Record({{"gameType", kPractice}, {"fwartime", seconds}}));
}

void ProxySafeHouse::Send(Request type, const Value& payload) {
  Call(type, payload, {this, &ProxySafeHouse::OnReply},
       {.tip = "", .failed = {this, [this] { OnReply(nullptr); }}});
}

void ProxySafeHouse::OnReply(const Value& reply) {
  if (game.server.late()) return;
  if (!reply.isRecord()) return AddMsg(game.configuration.text("base", "net_err"));
  if (isRefused(reply)) return AddMsg(reply["error"].toText());
  ReturnUpdata(reply["update"]);
  ReturnAct(reply["act"]);
}

// ---- For a practice fight

void ProxySafeHouse::fightData(const std::string& roleId) {
  Call(Request::PRACTICE_FIGHT, Value::Record({{"roleid", roleId}}),
       {this, &ProxySafeHouse::OnFightData},
       {.tip = "", .failed = {this, [this] { OnFightData(nullptr); }}});
}

void ProxySafeHouse::OnFightData(const Value& reply) {
  if (game.server.late()) return;
  const Value result = isRefused(reply) ? Value() : reply["returndata"]["combineObject"];
  if (result.toBool()) {
    ReturnAct(reply["act"]);
    ReturnUpdata(reply["update"]);
  }
  DispatchEvent(safehouse, proxyFightData,
                Value::Record({{"result", result.toBool() ? result : Value(nullptr)}}));
}

void ProxySafeHouse::danmuData(const std::string& gameId, int count) {
  Call(Request::GET_BULLET_COMMENTS, Value::Record({{"level", gameId}, {"num", count}}),
       {this, &ProxySafeHouse::OnDanmuData},
       {.tip = "", .failed = {this, [this] { OnDanmuData(nullptr); }}});
}

void ProxySafeHouse::OnDanmuData(const Value& reply) {
  if (game.server.late()) return;
  const bool refused = isRefused(reply);
  if (refused) AddMsg(reply["error"].toText());
  const Value& comments = reply["returndata"];
  DispatchEvent(safehouse, proxyDanmuData,
                Value::Record({{"danmu", refused || !comments.toBool() ? Value(nullptr) : comments}}));
}

}  // namespace hub
