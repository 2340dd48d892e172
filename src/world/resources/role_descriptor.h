// role_descriptor.h
// What a role's description says of its actions, frame by frame: read once when the model arrives,
// shared by all objects of the role. Ticks read only these records; `data` is the description as it
// was written. Their plain numbers stand in writing/role/facts.h.
#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "base/numbers/expression.h"
#include "base/value/value.h"
#include "common/maths/collision.h"
#include "writing/role/facts.h"

namespace world {

// What data compares: {attri, op, value}.
enum class Operator { Less, LessEqual, Equal, GreaterEqual, Greater, NotEqual, And, Or, Unknown };
Operator OperatorOf(std::string_view text);
bool Compare(double left, Operator op, double right);

struct Condition {
  std::string attri;
  Operator op = Operator::Unknown;
  double value = 0;
};

// A direction that may be told from where a fighter looks: "same", "oppo", "90", "same+45".
class AngleExpression {
 public:
  AngleExpression() = default;
  explicit AngleExpression(std::string_view text);
  double Evaluate(double actionAngle) const;

 private:
  base::Expression expression_;
};

// A part of a body in one frame, from where the object stands.
struct Area {
  common::Box box;
  double weight = 1;     // of overlapping boxes the heavier one counts
  double rotationY = 0;  // as it is drawn, and its mark on the ground
};

// On to another action.
struct Jump : writing::JumpFacts {
  bool keepsAngle = false, isOppo = false;
  std::optional<base::Expression> angleOnce;  // a turn by the enemy's "angle" and "distance"
  std::vector<Condition> condition;
};

// What a frame sets off.
struct Trigger {
  enum class Kind {
    PlayAction,
    ShowButton,
    SetParam,
    DeleteParam,
    Skill,
    GameShowObject,
    Die,
    ChangeGroup,
    Stop,
    Effect,  // played by the effects' room
  };
  enum class Who { Self, Enemy, CatchSlave, CatchMaster, Rand, Nobody };
  struct Action : writing::Move {
    AngleExpression angle;
    bool isLine = false;  // always faces who triggered it
  };

  Kind kind = Kind::Effect;
  double chance = 1;
  Who target = Who::Nobody, group = Who::Nobody;
  std::shared_ptr<const Action> play;  // of PlayAction
  base::Value data;
};

struct TriggerList {
  explicit TriggerList(const base::Value& records = {});
  std::vector<Trigger> records;
  base::Value data;
  bool empty() const { return records.empty(); }
};

struct FrameRecord : writing::FrameFacts {
  TriggerList frame_trigger, attack_trigger, defence_trigger;
  std::vector<Area> attack_area, defence_area, none_area;
  enum class Goto { Always, Normal, Special } wushuangGoto = Goto::Always;
  std::optional<Jump> frame_goto, noinput_goto, hit_goto, miss_goto;
  std::vector<Jump> input_goto;
  std::optional<double> headNameOffset;  // height of name and life bar
  common::Vector shadowOffset;
};

using Element = std::map<std::string, double, std::less<>>;  // values that win over a fighter's own

struct ActionRecord : writing::ActionFacts {
  std::string name;
  std::vector<FrameRecord> frames;
  std::optional<Element> element;
  bool isCatch = false;

  // Read off its name.
  bool isReady = false, isRun = false, isPickUp = false, isAttack = false;
  const ActionRecord* next = nullptr;  // what follows on landing: name + "_1"
};

class RoleDescriptor : public base::Counted, public writing::FightFacts {
 public:
  explicit RoleDescriptor(const base::Value& data);

  const base::Value data;
  std::map<std::string, ActionRecord, std::less<>> actions;
  const ActionRecord* Find(std::string_view action) const;

  std::optional<common::Sphere> bound;
  std::optional<common::Box> meshBound;
  double playerScale = 1;
  int useShadow = 0;
  common::Vector shadowScale{1, 1, 1};
  bool cartoonShowInner = true;
  std::optional<Element> element;
  std::optional<double> beCatchOffsetX, beCatchOffsetY, beCatchOffsetZ;
  std::string musicCombit;

  // Adds the areas of one kind to another, as long as somebody wants it so. `frame` -1: all.
  enum class Kind { Attack, Defence, None };
  static std::optional<Kind> KindOf(std::string_view name);
  void ChangeAreaType(Kind from, Kind to, std::string_view action, int frame = -1);
  void RestoreAreaType(Kind from, Kind to, std::string_view action, int frame = -1);
};

}  // namespace world
