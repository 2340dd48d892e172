// combos.h
// Rows of key presses, as a player would learn them: each step fires on its tick, turns the fighter
// and presses buttons.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "ai/action_key.h"
#include "ai/character/terms.h"
#include "control/key_board_ctrl.h"

namespace ai {

// A place that a step names, such as "enemyCd" or "roleCd(master)".
struct Coordinate {
  enum Kind { MOVE_AREAS_V3D, ENEMY_V3D, MY_V3D, CUSTOM_ROLE_V3D, NEXT_GUIDE_V3D };
  Kind kind = MY_V3D;
  std::string roleTag;

  static Coordinate Read(std::string_view text);
};

// A function of a script that comes with the character.
struct CustScript {
  std::string className, source, method;
  std::vector<base::Value> arguments;  // after the fighter's tag

  static CustScript Read(const base::Value& record);
  bool exists() const { return !source.empty(); }
};

// Where a step moves the fighter.
struct Direct {
  enum Type { None, Normal, FaceCd, AwayCd, FarFE };
  Type type = None;
  double up = 0, down = 0, left = 0, right = 0;  // the keys of "normal"
  Coordinate coord;
  double power = 1;             // how far the stick is pushed
  bool justTurnDirect = false;  // not at all when the fighter looks there already

  static Direct Read(const base::Value& record);
  void setRoleMoveDirect(FSMAcdRole& role, control::KeyBoardCtrl& keys) const;
};

struct SingleCtrl {
  bool exists = false;  // a missing step presses nothing
  int delay = 0;        // ticks since the combo began
  int end = 0;          // not 0: the combo's last tick becomes this one
  Direct direct;
  JumpGroup jumpNext;
  CustScript custScript;
  base::Value mark;  // announces a blow on the ground
  std::vector<std::pair<std::string, double>> buttons;

  static SingleCtrl Read(const base::Value& record);
  void Press(FSMAcdRole& role, control::KeyBoardCtrl& keys) const;
};

class ActCmb : public base::Counted {
 public:
  static constexpr int U_TIMES_INFINITE = 10'000;

  // `number` tells the combos of a fighter apart, also those of his other characters.
  ActCmb(const base::Value& record, int number);

  int number;
  int costEnergy = 0, coolDown = 0, weight = 0;
  int uTimes = U_TIMES_INFINITE;  // how often a fighter may start it
  std::vector<SingleCtrl> steps;

  int lastDelay() const;  // -1 without steps
  bool canStart(FSMAcdRole& role) const;

 private:
  // What the fighter must be doing; empty: it never starts.
  std::vector<ActionNameKey> moments_;
  TermGroup term_;
};

}  // namespace ai
