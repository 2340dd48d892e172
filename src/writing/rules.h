// rules.h
// Skills and buffers: what a hit costs beside its damage, and what it leaves behind. Formulas know
// both sides by "attack.life" and "defence.life", with the names that world/config/fight.json
// lists.
#pragma once

#include "base/fields/table.h"
#include "writing/effects.h"

namespace writing {

inline constexpr Meaning kFormula{"formula"};
// These are the two words that the formulas put before a name, as in "attack.life".
inline constexpr std::string_view kSides[] = {"attack", "defence"};
inline constexpr Meaning kSide{"side", kSides};

// Any number of conditions, at most one change, any number of buffers. Each buffer has its own
// chance, so one rule may give some of them and not others.
struct RuleRecord {
  static constexpr Title kTitle{"a rule",
                                "under its conditions it changes a number, and gives buffers"};
  struct Condition {
    static constexpr Title kTitle{"a condition", "compares two formulas"};
    // Values, so that a side may be a bare number as well as the text of a formula.
    Value left, right;
    std::string op;
    void Fields(auto&& field) {
      field("left", left, Needed(kFormula));
      field("op", op, Needed(kOperator));
      field("right", right, Needed(kFormula));
    }
  };
  struct Change {
    static constexpr Title kTitle{"an action", "a number of one side during this hit"};
    // The side and the name together point at one number: "defence" and "life" are what a formula
    // calls "defence.life".
    std::string target, attri;
    Value value;
    void Fields(auto&& field) {
      field("target", target, Needed(kSide));
      field("attri", attri, Needed(kListed));
      field("value", value, Needed(kFormula));
    }
  };
  struct Given {
    static constexpr Title kTitle{"a buffer", "a buffer that somebody gets"};
    std::string id;
    // As they start, hit and random ask for nothing: no blow has to have met, and the chance is 1.
    bool hit = false;
    double random = 1;
    void Fields(auto&& field) {
      field("id", id, Needed(kBuffer));
      field("hit", hit, {"only when a blow has met"});
      field("random", random, kChance);
    }
  };
  std::vector<Condition> condition;
  std::optional<Change> action;
  std::vector<Given> buffer;
  void Fields(auto&& field) {
    field("condition", condition);
    field("action", action);
    field("buffer", buffer);
  }
};
struct Skill {
  static constexpr Title kTitle{"a skill", "an entry of world/config/skill.json"};
  std::vector<RuleRecord> rules;
  Value formula;
  void Fields(auto&& field) {
    field("rules", rules);
    field("formula", formula, {"formula"});
  }
};

// What a buffer may do to a number. The op of a condition is something else: it compares, and is
// described by kOperator.
inline constexpr std::string_view kOperations[] = {"+", "*", "="};

// BufferRecord adds the side and the changes to these, and visits them after the keys here.
struct BufferFacts {
  std::string id;
  // Neither number has a useful default: 0 is none of the two modes that are described, and no
  // periods.
  int mode = 0, num = 0;
  std::vector<std::string> cover;
  double time = 0;
  Value effect;
  void Fields(auto&& field) {
    field("id", id, Needed());
    field("mode", mode, {"1 changes his numbers, 2 does something once in each period"});
    // With mode 2, time 30 and num 4 something is done once in each of four periods of 30 frames,
    // which makes 120 frames.
    field("time", time, {"frames of a period; 0: it stays"});
    field("num", num, {"periods"});
    field("cover", cover, kBuffer);
    field("effect", effect, {"a particle effect, as that of a trigger"});
  }
};
// A buffer holds a list of changes, where a rule has one at most. All of them go with the one
// target.
struct BufferRecord : BufferFacts {
  static constexpr Title kTitle{"a buffer", "an entry of world/config/buffer.json"};
  struct Action {
    static constexpr Title kTitle{"an action", "what it does to a number"};
    std::string attri, op;
    Value value;
    void Fields(auto&& field) {
      field("attri", attri, Needed(kAttribute));
      field("op", op, Needed({"operation", kOperations}));
      field("value", value, Needed(kFormula));
    }
  };
  std::string target;
  std::vector<Action> action;
  void Fields(auto&& field) {
    BufferFacts::Fields(field);
    field("target", target, kSide);
    field("action", action);
  }
};

}  // namespace writing
