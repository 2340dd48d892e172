#include "hub/calls/proxy_safe_house.h"

#include "core/names.h"
#include "protocol/game_type.h"
#include "protocol/request.h"

namespace hub {

using base::Value;
using core::Reply, core::Request;
using namespace core::ConstSafeHouse;
using core::ModuleConfige::safehouse;

void ProxySafeHouse::FillLife() {
  game.Ask(Request::FILL_STAMINA, Value::Record(), {}, {.busy = ""});
}

void ProxySafeHouse::offlineAward() {
  game.Ask(Request::OFFLINE_AWARD, Value::Record(), {}, {.busy = ""});
}

void ProxySafeHouse::ReportWartime(int seconds) {
  game.Ask(Request::FIGHT_RESULT,
           Value::Record({{"gameType", int(protocol::GameType::Practice)}, {"fwartime", seconds}}),
           {}, {.busy = ""});
}

void ProxySafeHouse::fightData(const std::string& roleId, const Answer& answer) {
  const auto tell = [this, answer](const Reply& reply) {
    const Value& fight = reply.data["combineObject"];
    const Value result = reply.done() && fight.toBool() ? fight : Value(nullptr);
    DispatchEvent(safehouse, proxyFightData, Value::Record({{"result", result}}));
    answer(result);
  };
  game.Ask(Request::PRACTICE_FIGHT, Value::Record({{"roleid", roleId}}), {this, tell},
           {.busy = "", .lost = "", .speaks = core::Manner::Successes});
}

void ProxySafeHouse::danmuData(const std::string& gameId, const Answer& answer) {
  constexpr int kMost = 20;
  const auto tell = [this, answer](const Reply& reply) {
    const Value comments = reply.done() && reply.data.toBool() ? reply.data : Value(nullptr);
    DispatchEvent(safehouse, proxyDanmuData, Value::Record({{"danmu", comments}}));
    answer(comments);
  };
  game.Ask(Request::GET_BULLET_COMMENTS, Value::Record({{"level", gameId}, {"num", kMost}}),
           {this, tell}, {.busy = "", .lost = ""});
}

}  // namespace hub
