/*
 * Reads combos from their descriptions and plays their steps on a fighter's keys. A combo holds
 * the moments and conditions under which it may start, and a list of steps; canStart checks the
 * former against the role. Each step presses a direction, which may depend on where others stand,
 * and then its buttons.
 */
#include "ai/character/combos.h"

#include <algorithm>

#include "ai/character/reading.h"
#include "ai/role/acd_role.h"
#include "base/text/text.h"
#include "protocol/fight_names.h"

namespace ai {
namespace {

using base::Value;
using control::KeyBoardCtrl;

// Every other key of a step is one.
bool isButton(std::string_view key) { return !base::TableOf<writing::Step>().Find(key); }

constexpr struct {
  const char* name;
  KeyBoardCtrl::Key KeyBoardCtrl::*key;
} kDirections[] = {{"up", &KeyBoardCtrl::up},
                   {"down", &KeyBoardCtrl::down},
                   {"left", &KeyBoardCtrl::left},
                   {"right", &KeyBoardCtrl::right}};

// The four directions are fields of their own and are set there; any other name goes to Press as a
// button.
void PressByName(KeyBoardCtrl& keys, const std::string& name, double value) {
  for (const auto& direction : kDirections) {
    if (name == direction.name) return (keys.*direction.key).Set(value);
  }
  keys.Press(name, value);
}

// Without a state, a combo may start while moving or ready. "extrasState" adds its list to these
// two, "normalState" allows only its list, and any other type leaves no moment, so the combo never
// starts. Names that KeyNamed does not know are skipped.
std::vector<ActionNameKey> ReadMoments(const Value& state) {
  const std::vector<ActionNameKey> free = {ActionNameKey::MOVE, ActionNameKey::READY};
  if (state.isNothing()) return free;
  const std::string type = state["type"].textOr("");
  std::vector<ActionNameKey> keys;
  if (type == "extrasState") keys = free;
  if (type != "extrasState" && type != "normalState") return keys;
  for (const Value& name : state["stateList"].items()) {
    if (const auto key = KeyNamed(name.text())) keys.push_back(*key);
  }
  return keys;
}

}  // namespace

// Splits a name from its first argument: "name(3,4)" keeps "3". Without a parenthesis the argument
// is empty, and an unknown name gives the default Coordinate. The position in kAiPlaces becomes
// the Kind, so both need the same order.
Coordinate Coordinate::Read(std::string_view text) {
  const std::size_t open = std::min(text.find('('), text.size());
  const auto& names = protocol::kAiPlaces;
  const auto found = std::find(std::begin(names), std::end(names), text.substr(0, open));
  if (found == std::end(names)) return {};
  std::string_view argument = text.substr(std::min(open + 1, text.size()));
  argument = argument.substr(0, argument.find_first_of(",)"));
  return {static_cast<Kind>(found - std::begin(names)), std::string(argument)};
}

Direct Direct::Read(const Value& record) {
  constexpr std::pair<std::string_view, Type> kTypes[] = {
      {"normal", Normal}, {"faceCd", FaceCd}, {"awayCd", AwayCd}, {"farFE", FarFE}};
  Direct direct;
  for (const auto& [name, type] : kTypes) {
    if (record["type"].text() == name) direct.type = type;
  }
  base::ReadInto(direct, record);
  direct.coord = Coordinate::Read(record["coord"].text());
  // A power of 0 or none keeps the value that stood before.
  if (record["power"].toBool()) direct.power = record["power"].toNumber();
  return direct;
}

// Every type but Normal works out a vector on the ground and leaves the keys to PressMove. Normal
// sets all four directions as described, so its zeros also release a direction.
void Direct::setRoleMoveDirect(FSMAcdRole& role, KeyBoardCtrl& keys) const {
  constexpr double kSameWay = 5;  // degrees
  Point way;
  switch (type) {
    case None:
      return;
    case Normal:
      way = {right - left, 0, up - down};
      break;
    case FaceCd:
      way = role.PlaceOf(coord) - role.place;
      break;
    case AwayCd:
      way = role.place - role.PlaceOf(coord);
      break;
    case FarFE:
      if (role.enemyOnStage) way = role.place - role.enemyOnStage->place;
      break;
  }
  // With justTurnDirect nothing is pressed once the role faces within 5 degrees of the way: at 88
  // for a way of 90 he stays as he is.
  if (justTurnDirect && AngleBetween(getDirect(way.x, way.z), role.curDirect) < kSameWay) return;
  if (type != Normal) return PressMove(keys, way, power);
  keys.up.Set(up);
  keys.down.Set(down);
  keys.left.Set(left);
  keys.right.Set(right);
}

SingleCtrl SingleCtrl::Read(const Value& record) {
  SingleCtrl step;
  if (!record.isRecord()) return step;
  // Tells a step that was described from the default one returned for anything that is not a
  // record.
  step.exists = true;
  base::ReadInto(step, record);
  step.direct = Direct::Read(record["direct"]);
  step.jumpNext = JumpGroup::Read(record["jumpNext"]);
  step.custScript = base::Read<CustScript>(record["custScript"]);
  if (record["mark"].toBool()) step.mark = record["mark"];
  for (const auto& [key, value] : record.entries()) {
    // Keys that are not fields of a step are its buttons; those with a false value, such as 0, are
    // dropped.
    if (isButton(key) && value.toBool()) step.buttons.emplace_back(key, value.toNumber());
  }
  return step;
}

// Buttons come second, so a direction named among them overrides what direct has set.
void SingleCtrl::Press(FSMAcdRole& role, KeyBoardCtrl& keys) const {
  direct.setRoleMoveDirect(role, keys);
  for (const auto& [name, value] : buttons) PressByName(keys, name, value);
}

ActCmb::ActCmb(const Value& record, int number) : number(number) {
  base::ReadInto(*this, record);
  moments_ = ReadMoments(record["checkMoment"]["state"]);
  term_ = TermGroup::Read(record["term"]);
  steps = ReadParts<SingleCtrl>(record, "ctrlNum", "ctrl",
                                [](const Value& step, int) { return SingleCtrl::Read(step); });
}

// The largest single delay, not the sum: 3, 10 and 5 give 10. Without steps it is -1.
int ActCmb::lastDelay() const {
  int last = -1;
  for (const SingleCtrl& step : steps) last = std::max(last, step.delay);
  return last;
}

// times counts the uses so far: with uTimes 2, a third start fails, as 2 < 2 is false.
bool ActCmb::canStart(FSMAcdRole& role) const {
  const auto& [times, coolsDown] = role.UseOf(number);
  const bool mayAgain = uTimes == U_TIMES_INFINITE || times < uTimes;
  const bool isMoment =
      std::find(moments_.begin(), moments_.end(), role.curActionKey) != moments_.end();
  // Conditions come last: they draw from the fight's chance.
  return mayAgain && isMoment && role.caseEnergyEnough(costEnergy) && coolsDown <= 0 &&
         term_.caseMatchTermGroup(role);
}

}  // namespace ai
