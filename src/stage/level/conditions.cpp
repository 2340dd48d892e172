// Whether the conditions of a level's records hold.
#include <cmath>

#include "stage/game_copy_base.h"
#include "stage/level/level_events.h"
#include "stage/order/order.h"

namespace stage {

using base::Value;

namespace {

bool Holds(const Value& left, std::string_view op, const Value& right) {
  if (op == "==") {
    if (left.isNothing() || right.isNothing()) return left.isNothing() && right.isNothing();
    return left.isText() && right.isText() ? left.text() == right.text()
                                           : left.toNumber() == right.toNumber();
  }
  if (op == "&") return (left.toInt() & right.toInt()) != 0;
  if (op == "|") return (left.toInt() | right.toInt()) != 0;
  if (left.isNothing() || right.isNothing()) return false;
  if (left.isText() && right.isText()) {
    const int order = left.text().compare(right.text());
    return op == "<" ? order < 0 : op == "<=" ? order <= 0 : op == ">" ? order > 0 : op == ">=" && order >= 0;
  }
  const double a = left.toNumber(), b = right.toNumber();
  return op == "<" ? a < b : op == "<=" ? a <= b : op == ">" ? a > b : op == ">=" && a >= b;
}

}  // namespace

Value LevelEvents::GetValueByName(const Value& reference, const EventContext& context) const {
  const std::string type = reference["type"].textOr("");
  const std::string param = GetRealID(reference["param"], context);
  const auto times = [&](const std::map<std::string, int>& counts) {
    const auto found = counts.find(param);
    return found == counts.end() ? Value() : Value(found->second);
  };
  if (type == "dieClasstimes") return times(stage_.tallies.dieClassTimes);
  if (type == "dietimes") return times(stage_.tallies.dieTimes);
  if (type == "playerAttri") {
    const auto* object = stage_.world.scene.GetObject(param);
    return object ? object->GetProperty(reference["attri"].textOr("")) : Value();
  }
  if (type == "score" || type == "exp") return 0;
  if (type == "time") return stage_.world.scene.GetTimer() - stage_.startTime();
  if (type == "cutlife") return stage_.tallies.cutlife;
  if (type == "other") return Told(stage_.order, param);  // {jump, …}
  if (type == "timeCount") return context.data["timerCount"];
  return {};
}

bool LevelEvents::CheckCondition(const Value& group, const EventContext& context) const {
  const auto holds = [&](const Value& name) {
    const Value& entry = stage_.config()["conditions"][name.toText()];
    const Value& right = entry["value"];
    return Holds(GetValueByName(entry, context), entry["op"].text(),
                 right.isRecord() ? GetValueByName(right, context) : right);
  };
  const auto names = group["condition"].items();
  const int mode = group["mode"].isNothing() ? -1 : group["mode"].toInt();
  if (mode == 0) return std::all_of(names.begin(), names.end(), holds);
  if (mode == 1) return std::any_of(names.begin(), names.end(), holds);
  if (mode != 2) return false;
  int count = 0, needed = static_cast<int>(group["list"].size());
  for (const Value& name : names) {
    const bool isTrue = holds(name);
    const auto must = group["list"].items();
    const bool isNeeded = std::any_of(must.begin(), must.end(),
                                      [&](const Value& one) { return one.same(name); });
    if (isNeeded && !isTrue) return false;
    needed -= isNeeded;
    count += isTrue;
  }
  const int num = group["num"].toInt();
  return needed <= 0 && (group["numType"].toBool() ? count == num : count >= num);
}

}  // namespace stage
