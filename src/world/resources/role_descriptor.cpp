/*
 * Turns a role's loosely written description into the typed records that ticks read. The
 * constructor completes the description, takes the role's figures from "fight", reads each action
 * of "baseAct" with its frames, and links actions to their followers only when all are in. After
 * that, the methods here change nothing but the area lists, and they do so in the shared records:
 * objects of the same role see the effect together.
 */
#include "world/resources/role_descriptor.h"

#include <algorithm>

#include "world/resources/role_reading.h"

namespace world {
namespace {

using base::Value;

constexpr std::string_view kReady[] = {"ready", "readySide", "ready1", "rest", "catchReadySide"};
constexpr std::string_view kRun[] = {"walk",     "run",      "fastRun",   "move",
                                     "FastRun",  "walkLeft", "walkBack",  "walkRight",
                                     "runLeft",  "runBack",  "runRight",  "catchWalk"};

template <std::size_t N>
bool IsOneOf(const std::string_view (&names)[N], std::string_view name) {
  return std::find(std::begin(names), std::end(names), name) != std::end(names);
}

std::optional<Element> ReadElement(const Value& data) {
  if (!data.isRecord()) return std::nullopt;
  Element element;
  for (const auto& [name, value] : data.entries()) {
    element.emplace(std::string(name), value.toNumber());
  }
  return element;
}

// A description is shared; what its author left out is filled in where others look for it.
Value WithDefaults(const Value& data) {
  Value role = data;
  if (!role["fight"].isRecord()) role.Set("fight", Value::Record());
  Value fight = role["fight"];
  constexpr std::pair<const char*, int> kDefaults[] = {
      {"speed", 13}, {"attackedTime", 50}, {"operateDifficult", 1}, {"hideTime", 20}};
  for (const auto& [key, value] : kDefaults) {
    // Reaches the returned role because a copied Value still refers to the same record. A figure
    // that is there stays, even 0: {speed: 0} keeps its 0 and gets the three others.
    if (fight[key].isNothing()) fight.Set(key, value);
  }
  return role;
}

ActionRecord ReadAction(std::string_view name, const Value& data) {
  ActionRecord action;
  // Comes first, so that the fields set below have the last word.
  base::ReadInto(action, data);
  action.name = name;
  action.element = ReadElement(data["element"]);
  action.isCatch = data["catch"].toInt() != 0;
  action.isReady = IsOneOf(kReady, name);
  action.isRun = IsOneOf(kRun, name);
  // Unlike the two lists above, any part of the name will do: "attack12" is an attack, though
  // "run2" is no run.
  action.isPickUp = name.find("pickUp") != name.npos;
  action.isAttack = name.find("attack") != name.npos;
  const auto frames = data["show"].items();
  action.frames.reserve(frames.size());
  for (const Value& frame : frames) action.frames.push_back(ReadFrame(frame));
  return action;
}

// Figures of particles are written without marks of what may break them off.
void MarkBreakOffs(ActionRecord& action) {
  constexpr std::string_view kPlayedOut[] = {"dodge",   "defense", "pickUp",  "hit",    "hitFlyOut",
                                             "attack0", "attack1", "attack2", "attack3"};
  const bool isPlayedOut = IsOneOf(kPlayedOut, action.name);
  for (FrameRecord& frame : action.frames) {
    // Dropped even where it was written, while breakoff_self is only filled in where it is
    // missing, and only for the names above: "attack1" gets 0, "attack10" stays without.
    frame.breakoff_enmy.reset();
    if (isPlayedOut && !frame.breakoff_self) frame.breakoff_self = 0;
  }
}

std::vector<Area>& AreasOf(FrameRecord& frame, RoleDescriptor::Kind kind) {
  return kind == RoleDescriptor::Kind::Attack    ? frame.attack_area
         : kind == RoleDescriptor::Kind::Defence ? frame.defence_area
                                                 : frame.none_area;
}

// Weight and rotationY are left out. Exact comparison is enough, as appended areas are copies of
// those they are compared with.
bool Same(const Area& a, const Area& b) {
  return a.box.center == b.box.center && a.box.size == b.box.size;
}

// Calls `change` with the two lists of each frame that is meant.
template <class Change>
void EachFrame(RoleDescriptor& role, std::string_view name, int frame, Change change) {
  const auto action = role.actions.find(name);
  if (action == role.actions.end()) return;
  auto& frames = action->second.frames;
  for (int i = 0; i < static_cast<int>(frames.size()); ++i) {
    if (frame < 0 || frame == i) change(frames[i]);
  }
}

}  // namespace

RoleDescriptor::RoleDescriptor(const Value& given) : data(WithDefaults(given)) {
  const Value& fight = data["fight"];
  base::ReadInto(*this, fight);
  for (const auto& [name, action] : data["baseAct"].entries()) {
    actions.emplace(std::string(name), ReadAction(name, action));
  }
  const bool isParticle = data["mesh"].text().ends_with(".awp");
  for (auto& [name, action] : actions) {
    // Needs a pass of its own: "jump" may be read before "jump_1". The pointers lead into the map
    // itself, whose nodes stay put when others are added; erasing an action would leave a pointer
    // to it dangling.
    action.next = Find(name + "_1");
    if (isParticle) MarkBreakOffs(action);
  }
  if (data["bound"].isRecord()) bound = common::ReadSphere(data["bound"]);
  if (fight["meshBound"].isRecord()) meshBound = common::ReadBox(fight["meshBound"]);
  // A scale that reads as false keeps the default of 1.
  if (fight["playerScale"].toBool()) playerScale = fight["playerScale"].toNumber();
  useShadow = fight["useShadow"].isNothing() ? data["useShadow"].toInt() : fight["useShadow"].toInt();
  const double scale = data["shadowScale"].numberOr(1);
  shadowScale = {data["shadowScaleX"].numberOr(scale), data["shadowScaleY"].numberOr(scale),
                 data["shadowScaleZ"].numberOr(scale)};
  cartoonShowInner = data["cartoonShowInner"].boolOr(true);
  element = ReadElement(fight["element"]);
  beCatchOffsetX = fight["beCatchOffset"]["x"].number();
  beCatchOffsetY = fight["beCatchOffset"]["y"].number();
  beCatchOffsetZ = fight["beCatchOffset"]["z"].number();
  musicCombit = data["musicCombit"].textOr("");
}

const ActionRecord* RoleDescriptor::Find(std::string_view action) const {
  const auto found = actions.find(action);
  return found == actions.end() ? nullptr : &found->second;
}

std::optional<RoleDescriptor::Kind> RoleDescriptor::KindOf(std::string_view name) {
  if (name == "attack_area") return Kind::Attack;
  if (name == "defence_area") return Kind::Defence;
  if (name == "none_area") return Kind::None;
  return std::nullopt;
}

void RoleDescriptor::ChangeAreaType(Kind from, Kind to, std::string_view action, int frame) {
  EachFrame(*this, action, frame, [&](FrameRecord& record) {
    const std::vector<Area> moved = AreasOf(record, from);
    std::vector<Area>& areas = AreasOf(record, to);
    const auto isLast = [&](const Area& area) { return Same(area, moved.back()); };
    // The last area stands for the whole list: once it is among the target's, nothing is added
    // again. With attack [A, B] and none [C], the first call makes none [C, A, B]; the second
    // finds B and stops. The source list keeps its areas.
    if (moved.empty() || std::any_of(areas.begin(), areas.end(), isLast)) return;
    areas.insert(areas.end(), moved.begin(), moved.end());
  });
}

void RoleDescriptor::RestoreAreaType(Kind from, Kind to, std::string_view action, int frame) {
  EachFrame(*this, action, frame, [&](FrameRecord& record) {
    const std::vector<Area>& moved = AreasOf(record, from);
    std::vector<Area>& areas = AreasOf(record, to);
    if (moved.empty()) return;
    const auto last = std::find_if(areas.rbegin(), areas.rend(),
                                   [&](const Area& area) { return Same(area, moved.back()); });
    // The base of a reverse iterator lies one past the element found, so the run to erase ends
    // there. With none [C, A, B] and moved [A, B], end is at 3 and 1 to 3 goes, which leaves [C].
    // If fewer areas than that precede end, nothing is erased. Only the last area is compared; the
    // length comes from the source list, which must not have changed in between.
    const auto end = last.base();
    const auto count = static_cast<std::ptrdiff_t>(moved.size());
    if (last == areas.rend() || end - areas.begin() < count) return;
    areas.erase(end - count, end);
  });
}

}  // namespace world
