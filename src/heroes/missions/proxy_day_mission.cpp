#include "heroes/missions/proxy_day_mission.h"

#include "protocol/request.h"

namespace heroes {

using base::Value;

namespace {

enum DoType { kReward = 1, kAnotherBoy, kGameWard };

}  // namespace

void ProxyDayMission::Send(const Value& body, base::Callback<const Value&> done) {
  Ask(core::Request::DAILY_MISSION, body, std::move(done), {.tip = ""});
}

void ProxyDayMission::getMissionReward(int index) {
  const auto tell = [this, index](const Value& reply) {
    if (reply["msg"].text() != "ok") return;
    game.notice.dispatchEvent(core::ConstDayMission::getReward, Value::Record({{"index", index}}));
  };
  Send(Value::Record({{"index", index}, {"doType", int(kReward)}}), {this, tell});
}

void ProxyDayMission::getAnotherBoy() { Send(Value::Record({{"doType", int(kAnotherBoy)}})); }
void ProxyDayMission::getGameWard() { Send(Value::Record({{"doType", int(kGameWard)}})); }

}  // namespace heroes
