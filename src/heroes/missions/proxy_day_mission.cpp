#include "heroes/missions/proxy_day_mission.h"

#include "core/mvc/notice.h"
#include "protocol/request.h"

namespace heroes {

using base::Value;
using core::Request;

namespace {

enum DoType { kReward = 1, kAnotherBoy, kGameWard };

}  // namespace

void ProxyDayMission::getMissionReward(int index, const Answer& answer) {
  const auto tell = [this, index, answer](const core::Reply& reply) {
    const Value reward = Value::Record({{"index", index}});
    if (reply.done()) game.notice.dispatchEvent(core::ConstDayMission::getReward, reward);
    answer(reply);
  };
  game.Ask(Request::DAILY_MISSION, Value::Record({{"index", index}, {"doType", int(kReward)}}),
           {this, tell}, {.busy = ""});
}

void ProxyDayMission::getAnotherBoy() {
  game.Ask(Request::DAILY_MISSION, Value::Record({{"doType", int(kAnotherBoy)}}), {}, {.busy = ""});
}
void ProxyDayMission::getGameWard() {
  game.Ask(Request::DAILY_MISSION, Value::Record({{"doType", int(kGameWard)}}), {}, {.busy = ""});
}

}  // namespace heroes
