// rules.h
// The tables of the fight, read once: rule sets with their formulas, and the definitions of
// buffers. A formula knows both sides by "attack.NAME" and "defence.NAME".
#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "base/numbers/expression.h"
#include "base/text/name.h"
#include "world/objects/buffer.h"
#include "world/resources/role_descriptor.h"
#include "writing/rules.h"

namespace world {

// The names that formulas may use, in the order of their values.
class Vocabulary {
 public:
  Vocabulary() = default;
  Vocabulary(const base::Value& attributes, const base::Value& others);

  std::vector<base::Name> attributes;  // of a fighter
  std::vector<std::string> others;     // of the hit
  std::vector<std::string> words;      // of formulas: both sides' attributes, then the others

  int attributeOf(std::string_view name) const;  // -1: none
  base::Expression Compile(const base::Value& text) const;
};

struct Rule {
  struct Compared {
    base::Expression left, right;
    Operator op = Operator::Unknown;
  };
  std::vector<Compared> condition;
  struct Change {
    bool isAttack = false;
    int attribute = -1;
    base::Expression value;
  };
  std::optional<Change> action;
  std::vector<writing::RuleRecord::Given> buffer;
};

struct RuleSet {
  RuleSet() = default;
  RuleSet(const base::Value& data, const Vocabulary& words);
  std::vector<Rule> rules;
  std::optional<base::Expression> formula;
};

struct BufferRule : writing::BufferFacts {
  BufferRule() = default;
  BufferRule(const base::Value& data, const Vocabulary& words);
  bool isForAttacker = false;
  struct Action {
    std::string attri;
    char op = '+';
    base::Expression value;
  };
  std::vector<Action> action;
};

}  // namespace world
