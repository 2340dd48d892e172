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

Value LevelEvents::GetValueByName(const writing::Reference& asked,
                                  const EventContext& context) const {
  const std::string& type = asked.type;
  const std::string param = GetRealID(asked.param, context);
  const auto times = [&](const std::map<std::string, int>& counts) {
    const auto found = counts.find(param);
    return found == counts.end() ? Value() : Value(found->second);
  };
  if (type == "dieClasstimes") return times(stage_.tallies.dieClassTimes);
  if (type == "dietimes") return times(stage_.tallies.dieTimes);
  if (type == "playerAttri") {
    const auto* object = stage_.world.scene.GetObject(param);
    return object ? object->GetProperty(asked.attri) : Value();
  }
  if (type == "score" || type == "exp") return 0;
  if (type == "time") return stage_.world.scene.GetTimer() - stage_.startTime();
  if (type == "cutlife") return stage_.tallies.cutlife;
  if (type == "other") return Told(stage_.order, param);  // {jump, …}
  if (type == "timeCount") return context.data["timerCount"];
  return {};
}

bool LevelEvents::CheckCondition(const writing::ConditionGroup& group,
                                 const EventContext& context) const {
  const auto holds = [&](const Value& name) {
    const auto entry = base::Read<writing::Condition>(stage_.config()["conditions"][name.toText()]);
    const Value right = entry.value.isRecord()
                            ? GetValueByName(base::Read<writing::Reference>(entry.value), context)
                            : entry.value;
    return Holds(GetValueByName(entry, context), entry.op, right);
  };
  const auto names = group.condition.items();
  if (group.mode == 0) return std::all_of(names.begin(), names.end(), holds);
  if (group.mode == 1) return std::any_of(names.begin(), names.end(), holds);
  if (group.mode != 2) return false;
  const auto must = group.list.items();
  int count = 0, needed = static_cast<int>(must.size());
  for (const Value& name : names) {
    const bool isTrue = holds(name);
    const bool isNeeded = std::any_of(
        must.begin(), must.end(), [&](const Value& one) { return base::LooseEqual(one, name); });
    if (isNeeded && !isTrue) return false;
    needed -= isNeeded;
    count += isTrue;
  }
  return needed <= 0 && (group.numType ? count == group.num : count >= group.num);
}

}  // namespace stage
