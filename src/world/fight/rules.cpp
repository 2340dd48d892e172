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
  for (const Value& record : data["rules"].items()) {
    Rule rule;
    for (const Value& one : record["condition"].items()) {
      rule.condition.push_back(
          {words.Compile(one["left"]), words.Compile(one["right"]), OperatorOf(one["op"].text())});
    }
    if (const Value& action = record["action"]; action.isRecord()) {
      rule.action = {.isAttack = action["target"].text() == "attack",
                     .attribute = words.attributeOf(action["attri"].text()),
                     .value = words.Compile(action["value"])};
    }
    for (const Value& one : record["buffer"].items()) {
      rule.buffer.push_back({one["id"].toText(), one["hit"].toBool(), one["random"].numberOr(1)});
    }
    rules.push_back(std::move(rule));
  }
  if (!data["formula"].isNothing()) formula = words.Compile(data["formula"]);
}

BufferRule::BufferRule(const Value& data, const Vocabulary& words)
    : isForAttacker(data["target"].text() == "attack"), data(data) {
  for (const Value& one : data["action"].items()) {
    const std::string op = one["op"].textOr(" ");
    action.push_back({one["attri"].textOr(""), op[0], words.Compile(one["value"])});
  }
}

}  // namespace world
