#include "world/fight/rules.h"

#include <algorithm>

namespace world {

using base::Expression;
using base::Value;

Vocabulary::Vocabulary(const Value& names, const Value& more) {
  for (const Value& name : names.items()) attributes.emplace_back(name.toText());
  for (const Value& name : more.items()) others.push_back(name.toText());
  for (const char* side : {"attack.", "defence."}) {
    for (const base::Name& name : attributes) words.push_back(side + name.text());
  }
  words.insert(words.end(), others.begin(), others.end());
}

int Vocabulary::attributeOf(std::string_view name) const {
  const auto found = std::find_if(attributes.begin(), attributes.end(),
                                  [&](const base::Name& other) { return other.text() == name; });
  return found == attributes.end() ? -1 : static_cast<int>(found - attributes.begin());
}

Expression Vocabulary::Compile(const Value& text) const {
  return Expression::Compile(text.isNothing() ? "0" : text.toText(), words);
}

RuleSet::RuleSet(const Value& data, const Vocabulary& words) {
  const auto skill = base::Read<writing::Skill>(data);
  for (const writing::RuleRecord& record : skill.rules) {
    Rule rule;
    for (const auto& one : record.condition) {
      rule.condition.push_back(
          {words.Compile(one.left), words.Compile(one.right), OperatorOf(one.op)});
    }
    if (record.action) {
      rule.action = {.isAttack = record.action->target == "attack",
                     .attribute = words.attributeOf(record.action->attri),
                     .value = words.Compile(record.action->value)};
    }
    rule.buffer = record.buffer;
    rules.push_back(std::move(rule));
  }
  if (!skill.formula.isNothing()) formula = words.Compile(skill.formula);
}

BufferRule::BufferRule(const Value& data, const Vocabulary& words) {
  const auto buffer = base::Read<writing::BufferRecord>(data);
  static_cast<writing::BufferFacts&>(*this) = buffer;
  isForAttacker = buffer.target == "attack";
  for (const auto& one : buffer.action) {
    action.push_back({one.attri, one.op.empty() ? ' ' : one.op[0], words.Compile(one.value)});
  }
}

}  // namespace world
