// terms.h
// Conditions of a character: when a combo may start, when it goes on elsewhere, when the fighter
// becomes another character. All of a group must hold; the first that fails ends the look.
#pragma once

#include <string>
#include <vector>

#include "base/numbers/expression.h"
#include "base/value/value.h"
#include "writing/character.h"

namespace ai {

class FSMAcdRole;
struct Term;

// One kind of condition, found by its name when a character is read.
using TermRule = bool (*)(const Term& term, FSMAcdRole& role);

struct Term : writing::TermFacts {
  static Term Read(const base::Value& record);

  TermRule rule = nullptr;  // null: never holds

  // "calcMode": the formula, and which word each of its variables is.
  base::Expression calc;
  std::vector<int> words;

  // "rDataCompare": what is compared, and how.
  struct Operand {
    base::Value literal;  // none: `path` of the named fighter, or of the asking one
    std::string roleTag, path;
  };
  Operand data0, data1;
};

class TermGroup {
 public:
  static TermGroup Read(const base::Value& record);
  bool caseMatchTermGroup(FSMAcdRole& role) const;

 private:
  std::vector<Term> terms_;
};

// Where to go on: to the first entry whose conditions hold.
class JumpGroup {
 public:
  static JumpGroup Read(const base::Value& record);
  int getJumpIndex(FSMAcdRole& role) const;  // -1: nowhere else

 private:
  struct Jump {
    int nextIndex;
    TermGroup term;
  };
  std::vector<Jump> jumps_;
};

}  // namespace ai
