#include "hub/data/house_data.h"

#include "common/time/game_day.h"
#include "core/ground.h"
#include "core/player/player.h"
#include "net/files/cookie.h"

namespace hub {

const Value& HouseData::RuleOf(std::string_view key) const {
  return game.tables["localPubinfo"]["houseBtnOpen"][key];
}

bool HouseData::Holds(const Value& rule) const {
  return game.player.Meets(Value::List({Value::List({rule})}));
}

HouseData::Open HouseData::HandleBtnState(std::string_view key) const {
  const Value condition = RuleOf(key)["condition"];
  if (condition.size() == 0) return kOpen;
  if (!Holds(condition[0])) return kLocked;
  const bool visited = GetUserState(uid() + std::string(key))["isOpen"].toBool();
  return condition[1].toBool() && !visited ? kNew : kOpen;
}

bool HouseData::isHidden(std::string_view key) const { return RuleOf(key)["hidden"].toBool(); }

int HouseData::missionsDone() const {
  const std::string today = common::CreateDateString(double(GetTime()));
  return int(game.player.profile.missions(today).complete.size());
}

bool HouseData::BtnsState() const {
  const Value& all = RuleOf("all_btns");
  return !all.isRecord() || Holds(all["condition"][0]);
}

std::string HouseData::LockedText(std::string_view key) const {
  const std::string soon = game.configuration.text("house", "soon");
  return game.configuration.text("house", RuleOf(key)["msg"].textOr(""), soon);
}

Value HouseData::GetUserState(const std::string& key) const {
  const Value& record = game.ground.cookie.userCookie()["instance"]["safehouse"][key];
  return record.isNothing() ? Value(nullptr) : record;
}

void HouseData::SetUserState(const std::string& key, const Value& record) {
  Value place = game.ground.cookie.userCookie();
  if (!place.isRecord()) return;
  for (const char* step : {"instance", "safehouse"}) {
    if (!place[step].isRecord()) place.Set(step, Value::Record());
    place = Value(place[step]);
  }
  place.Set(key, record);
  game.ground.cookie.FlushCookie();
}

void HouseData::SetVisited(std::string_view key) {
  SetUserState(uid() + std::string(key), Value::Record({{"isOpen", true}}));
}

}  // namespace hub
