// Frames, areas, jumps and triggers, from the records that a role's author wrote.
#include <algorithm>

#include "world/resources/role_descriptor.h"
#include "world/resources/role_reading.h"

namespace world {
namespace {

using base::Value;

constexpr std::pair<std::string_view, Trigger::Kind> kKinds[] = {
    {"playaction", Trigger::Kind::PlayAction},   {"showbutton", Trigger::Kind::ShowButton},
    {"setparam", Trigger::Kind::SetParam},       {"deleteparam", Trigger::Kind::DeleteParam},
    {"skill", Trigger::Kind::Skill},             {"gameShowObject", Trigger::Kind::GameShowObject},
    {"die", Trigger::Kind::Die},                 {"changeGroup", Trigger::Kind::ChangeGroup},
    {"stop", Trigger::Kind::Stop},
};

Trigger::Who WhoOf(const Value& value) {
  constexpr std::pair<std::string_view, Trigger::Who> kNames[] = {
      {"self", Trigger::Who::Self},
      {"enemy", Trigger::Who::Enemy},
      {"catchSlave", Trigger::Who::CatchSlave},
      {"catchMaster", Trigger::Who::CatchMaster},
      {"rand", Trigger::Who::Rand}};
  for (const auto& [name, who] : kNames) {
    if (value.text() == name) return who;
  }
  return Trigger::Who::Nobody;
}

Trigger::Action ReadAction(const Value& data) {
  Trigger::Action action;
  base::ReadInto(action, data);
  action.isLine = data["angle"].text() == "line";
  if (!action.isLine) action.angle = AngleExpression(data["angle"].textOr("same"));
  return action;
}

Trigger ReadTrigger(const Value& data) {
  Trigger trigger;
  const auto kind = std::find_if(std::begin(kKinds), std::end(kKinds),
                                 [&](const auto& row) { return data["id"].text() == row.first; });
  if (kind != std::end(kKinds)) trigger.kind = kind->second;
  trigger.chance = data["rand"].numberOr(1);
  trigger.target = WhoOf(data["target"]);
  trigger.group = WhoOf(data["group"]);
  trigger.data = data;
  if (trigger.kind == Trigger::Kind::PlayAction) {
    trigger.play = std::make_shared<const Trigger::Action>(ReadAction(data));
  }
  return trigger;
}

std::vector<Area> ReadAreas(const Value& list) {
  std::vector<Area> areas;
  for (const Value& area : list.items()) {
    if (!area.isRecord()) continue;
    areas.push_back(
        {common::ReadBox(area), area["weight"].numberOr(1), area["rotationY"].numberOr(0)});
  }
  return areas;
}

std::vector<Condition> ReadConditions(const Value& list) {
  std::vector<Condition> conditions;
  for (const Value& data : list.items()) {
    conditions.push_back({data["attri"].textOr(""), OperatorOf(data["op"].text()),
                          data["value"].toNumber()});
  }
  return conditions;
}

std::optional<Jump> ReadJump(const Value& data) {
  if (!data.isRecord()) return std::nullopt;
  static const std::string kNames[] = {"angle", "distance"};
  Jump jump;
  base::ReadInto(jump, data);
  jump.keepsAngle = data["angle1"].toBool();
  jump.isOppo = data["angle1"].text() == "oppo";
  if (data["angleOnce"].toBool()) {
    jump.angleOnce = base::Expression::Compile(data["angleOnce"].toText(), kNames);
  }
  jump.condition = ReadConditions(data["condition"]);
  return jump;
}

FrameRecord::Goto GotoOf(const Value& value) {
  if (value.isNothing()) return FrameRecord::Goto::Always;
  const int rule = value.toInt();
  return rule == 0   ? FrameRecord::Goto::Normal
         : rule == 2 ? FrameRecord::Goto::Special
                     : FrameRecord::Goto::Always;
}

}  // namespace

Operator OperatorOf(std::string_view text) {
  constexpr std::pair<std::string_view, Operator> kOperators[] = {
      {"<", Operator::Less},          {"<=", Operator::LessEqual}, {"==", Operator::Equal},
      {">=", Operator::GreaterEqual}, {">", Operator::Greater},    {"!=", Operator::NotEqual},
      {"&", Operator::And},           {"|", Operator::Or}};
  for (const auto& [name, op] : kOperators) {
    if (text == name) return op;
  }
  return Operator::Unknown;
}

bool Compare(double left, Operator op, double right) {
  const auto bits = [](double number) { return Value(number).toInt(); };
  switch (op) {
    case Operator::Less:
      return left < right;
    case Operator::LessEqual:
      return left <= right;
    case Operator::Equal:
      return left == right;
    case Operator::GreaterEqual:
      return left >= right;
    case Operator::Greater:
      return left > right;
    case Operator::NotEqual:
      return left != right;
    case Operator::And:
      return (bits(left) & bits(right)) != 0;
    case Operator::Or:
      return (bits(left) | bits(right)) != 0;
    default:
      return false;
  }
}

AngleExpression::AngleExpression(std::string_view text) {
  static const std::string kNames[] = {"oppo", "same"};
  expression_ = base::Expression::Compile(text, kNames);
}

double AngleExpression::Evaluate(double actionAngle) const {
  const double values[] = {std::fmod(actionAngle + 180, 360), actionAngle};
  const double angle = expression_.Evaluate(values).value_or(0);
  return std::isnan(angle) ? 0 : angle;
}

TriggerList::TriggerList(const Value& list) : data(list) {
  for (const Value& record : list.items()) {
    if (record.isRecord()) records.push_back(ReadTrigger(record));
  }
}

FrameRecord ReadFrame(const Value& data) {
  const Value& fight = data["fight"];
  const Value& extras = data["extras"];
  FrameRecord frame;
  base::ReadInto(frame, fight);
  frame.frame_trigger = TriggerList(fight["frame_trigger"]);
  frame.attack_trigger = TriggerList(fight["attack_trigger"]);
  frame.defence_trigger = TriggerList(fight["defence_trigger"]);
  frame.attack_area = ReadAreas(fight["attack_area"]);
  frame.defence_area = ReadAreas(fight["defence_area"]);
  frame.none_area = ReadAreas(fight["none_area"]);
  frame.wushuangGoto = GotoOf(fight["wushuangGoto"]);
  frame.frame_goto = ReadJump(fight["frame_goto"]);
  frame.noinput_goto = ReadJump(fight["noinput_goto"]);
  frame.hit_goto = ReadJump(fight["hit_goto"]);
  frame.miss_goto = ReadJump(fight["miss_goto"]);
  for (const Value& jump : fight["input_goto"].items()) {
    if (auto read = ReadJump(jump)) frame.input_goto.push_back(std::move(*read));
  }
  frame.headNameOffset = extras["headNameOffset"]["y"].number();
  frame.shadowOffset = {extras["shadowOffset"]["x"].numberOr(0),
                        extras["shadowOffset"]["y"].numberOr(0), 0};
  return frame;
}

}  // namespace world
