/*
 * Demands kept as data are evaluated here against a tree of values. LogicJudge treats groups as
 * alternatives and hands their conditions to BasicLogicJudge, which fetches the tested value
 * through Read or Sum and compares it. The foreach types call LogicJudge again with a member as
 * the data, so demands can nest and inner paths start at that member. LogicGetJudgeObj and
 * LogicGetJudgeNum go through the same conditions with EachCondition, to tell what fails or how
 * far a number has come.
 */
#include "common/rules/rules.h"

#include <algorithm>

#include "base/value/value_path.h"

namespace common {
namespace {

using base::Value;

Value Read(const Value& data, const Value& condition, const Value& path) {
  const Value& file = condition["file"];
  const std::string front = file.toBool() ? file.toText() + "." : "";
  return base::path::Get(data, front + path.textOr(""));
}

double Sum(const Value& data, const Value& condition) {
  double sum = 0;
  for (const Value& path : condition["pathArr"].items()) {
    // A path without a number adds 0, so a sum is compared even when nothing is found, whereas
    // "cmpNum" fails on a missing value.
    sum += Read(data, condition, path).numberOr(0);
  }
  return sum;
}

bool DataCmpStr(const std::string& a, const std::string& b, std::string_view relation) {
  // Texts know no order: a relation such as "<" gives false.
  return relation == "==" ? a == b : relation == "!=" && a != b;
}

// Nothing holds for NaN but "!=".
bool DataCmpNum(double a, double b, std::string_view relation) {
  if (relation == "==") return a == b;
  if (relation == "!=") return a != b;
  if (relation == ">") return a > b;
  if (relation == "<") return a < b;
  if (relation == ">=") return a >= b;
  if (relation == "<=") return a <= b;
  return false;
}

bool DataForeachHas(const Value& container, const Value& demand) {
  const auto members = container.items();
  return std::any_of(members.begin(), members.end(),
                     [&](const Value& member) { return LogicJudge(member, demand); });
}

bool DataForeachAll(const Value& container, const Value& demand) {
  const auto members = container.items();
  // An empty container is refused explicitly, because all_of is true for no members.
  // DataForeachHas needs no such test, as any_of is false there.
  return !members.empty() && std::all_of(members.begin(), members.end(), [&](const Value& member) {
    return LogicJudge(member, demand);
  });
}

bool BasicLogicJudge(const Value& data, const Value& condition) {
  if (!condition.isRecord()) return true;
  const std::string_view type = condition["type"].text();
  const std::string_view relation = condition["relation"].text();
  const Value& value = condition["value"];
  if (type == "cmpSumNum") return DataCmpNum(Sum(data, condition), value.toNumber(), relation);

  const Value tested = Read(data, condition, condition["path"]);
  // The value says which answer is wanted: with false, the condition is met when nothing stands at
  // the path.
  if (type == "exists") return !tested.isNothing() == value.toBool();
  if (type == "cmpStr") return DataCmpStr(tested.toText(), value.toText(), relation);
  if (type == "cmpNum") {
    // A missing value fails here even for "!=", before it is turned into a number.
    return !tested.isNothing() && DataCmpNum(tested.toNumber(), value.toNumber(), relation);
  }
  const Value& demand = condition["demand"];
  // An empty inner demand is met whatever the container holds, even if it has no members.
  if (type == "foreachHas") return demand.items().empty() || DataForeachHas(tested, demand);
  if (type == "foreachAll") return demand.items().empty() || DataForeachAll(tested, demand);
  return false;
}

// Calls `visit` for each condition of each group, until it answers true.
template <class Visit>
void EachCondition(const Value& demand, Visit visit) {
  for (const Value& group : demand.items()) {
    if (!group.isList()) continue;
    // This ends the whole walk and not just the group, so later groups are not visited once
    // `visit` has answered true.
    if (std::any_of(group.items().begin(), group.items().end(), visit)) return;
  }
}

}  // namespace

bool LogicJudge(const Value& data, const Value& demand) {
  if (demand.items().empty()) return true;
  if (!data.toBool()) return false;
  const auto holds = [&](const Value& group) {
    const auto conditions = group.items();
    // An empty group does not hold. Without this test all_of would accept it, and one empty group
    // would meet the whole demand.
    return group.isList() && !conditions.empty() &&
           std::all_of(conditions.begin(), conditions.end(),
                       [&](const Value& condition) { return BasicLogicJudge(data, condition); });
  };
  return std::any_of(demand.items().begin(), demand.items().end(), holds);
}

Value LogicGetJudgeObj(const Value& data, const Value& demand) {
  // Null means that there was nothing to judge, while an empty list means that every condition
  // visited is met.
  if (demand.items().empty() || !data.toBool()) return nullptr;
  Value failing = Value::List();
  EachCondition(demand, [&](const Value& condition) {
    // Failures of all groups are gathered, so the list can have entries although another group
    // holds and LogicJudge is true. The path is noted without its `file`.
    if (!BasicLogicJudge(data, condition)) failing.Push(condition["path"]);
    return false;
  });
  return failing;
}

double LogicGetJudgeNum(const Value& data, const Value& demand) {
  if (!data.toBool()) return 0;
  double number = 0;
  EachCondition(demand, [&](const Value& condition) {
    const std::string_view type = condition["type"].text();
    if (type == "cmpNum") number = Read(data, condition, condition["path"]).numberOr(0);
    if (type == "cmpSumNum") number = Sum(data, condition);
    // True at the first numeric condition stops the walk, so a later one cannot overwrite the
    // number, even if the first gave 0.
    return type == "cmpNum" || type == "cmpSumNum";
  });
  return number;
}

}  // namespace common
