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
struct CustScript : writing::ScriptFacts {
  bool exists() const { return !custScriptStr.empty(); }
};

// Where a step moves the fighter.
struct Direct : writing::DirectFacts {
  enum Type { None, Normal, FaceCd, AwayCd, FarFE };
  Type type = None;
  Coordinate coord;
  double power = 1;  // how far the stick is pushed

  static Direct Read(const base::Value& record);
  void setRoleMoveDirect(FSMAcdRole& role, control::KeyBoardCtrl& keys) const;
};

struct SingleCtrl : writing::StepFacts {
  bool exists = false;  // a missing step presses nothing
  Direct direct;
  JumpGroup jumpNext;
  CustScript custScript;
  base::Value mark;  // announces a blow on the ground
  std::vector<std::pair<std::string, double>> buttons;

  static SingleCtrl Read(const base::Value& record);
  void Press(FSMAcdRole& role, control::KeyBoardCtrl& keys) const;
};

class ActCmb : public base::Counted, public writing::ComboFacts {
 public:
  static constexpr int U_TIMES_INFINITE = 10'000;

  // `number` tells the combos of a fighter apart, also those of his other characters.
  ActCmb(const base::Value& record, int number);

  int number;
  std::vector<SingleCtrl> steps;

  int lastDelay() const;  // -1 without steps
  bool canStart(FSMAcdRole& role) const;

 private:
  // What the fighter must be doing; empty: it never starts.
  std::vector<ActionNameKey> moments_;
  TermGroup term_;
};

}  // namespace ai
