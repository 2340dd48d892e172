// What a hit costs, gives and leaves behind.
#include <algorithm>
#include <cmath>

#include "world/fight/fight.h"
#include "world/objects/scene_object.h"
#include "base/events/guarded.h"
#include "world/world.h"

namespace world {

using base::MakeRef;
using base::Ref;

// Null when there is no such set; the callers decide whether that is an error.
const RuleSet* Fight::RulesOf(const std::string& name) const {
  const auto found = rules_.find(name);
  return found == rules_.end() ? nullptr : &found->second;
}

// The action's rule comes before the role's, and the default serves when neither names one. A name
// that is given but unknown yields null, not the default.
const RuleSet* Fight::RulesOf(const SceneObject& object, bool isAttack) const {
  const ActionRecord* action = object.currentActionData();
  const RoleDescriptor* role = object.role();
  std::string name;
  if (action) name = isAttack ? action->elementAttackRule : action->elementDefenceRule;
  if (name.empty() && role) name = isAttack ? role->elementAttackRule : role->elementDefenceRule;
  if (name.empty()) name = isAttack ? "default_attack" : "default_defence";
  return RulesOf(name);
}

// His attributes, or what the element of his action or role says in their place.
void Fight::Fill(const SceneObject& object, std::size_t from, std::vector<double>& values,
                 std::vector<bool>& fixed) const {
  const ActionRecord* action = object.currentActionData();
  const RoleDescriptor* role = object.role();
  // The action's element hides the role's as a whole: an attribute it lacks is read from the
  // object, not from the role's element.
  const Element* element = action && action->element ? &*action->element
                           : role && role->element  ? &*role->element
                                                    : nullptr;
  fixed.assign(words_.attributes.size(), false);
  for (std::size_t i = 0; i < words_.attributes.size(); ++i) {
    const std::string& name = words_.attributes[i].text();
    const auto own = element ? element->find(name) : Element::const_iterator();
    if (element && own != element->end()) {
      values[from + i] = own->second;
      // What an element sets is marked as fixed, and Apply will not overwrite it.
      fixed[i] = true;
    } else if (const base::Property* property = object.Resolve(name); property && property->get) {
      const double value = property->get(object).toNumber();
      // An attribute that is not a number counts as 0, so it cannot spoil the formulas.
      values[from + i] = std::isnan(value) ? 0 : value;
    }
  }
}

// The values lie in one row: attacker's attributes, defender's attributes, then the other words.
// With 5 attributes the attacker has 0 to 4, the defender 5 to 9, and the others start at 10. A
// side that is absent stays at 0. Formulas read by these positions, so the order must not change.
Fight::Sides Fight::SidesOf(const SceneObject* attacker, const SceneObject* defender) const {
  Sides sides;
  sides.values.assign(words_.words.size(), 0);
  sides.attackFixed.assign(words_.attributes.size(), false);
  sides.defenceFixed = sides.attackFixed;
  if (attacker) Fill(*attacker, 0, sides.values, sides.attackFixed);
  if (defender) Fill(*defender, words_.attributes.size(), sides.values, sides.defenceFixed);
  return sides;
}

void Fight::SetOther(Sides& sides, std::string_view name, double value) const {
  const auto found = std::find(words_.others.begin(), words_.others.end(), name);
  // A name that is not among the other words is ignored.
  if (found == words_.others.end()) return;
  sides.values[2 * words_.attributes.size() + (found - words_.others.begin())] = value;
}

void Fight::Apply(const RuleSet* rules, Sides& sides) const {
  if (!rules) return;
  const auto value = [&](const base::Expression& expression) {
    return expression.Evaluate(sides.values).value_or(0);
  };
  // Rules run in order and write into the same values they read, so a later rule sees what an
  // earlier one changed. A rule without conditions holds.
  for (const Rule& rule : rules->rules) {
    const bool holds = std::all_of(
        rule.condition.begin(), rule.condition.end(), [&](const Rule::Compared& one) {
          // And and Or compare nothing; a condition that carries one counts as not met, and its
          // rule is skipped.
          const bool isKnown = one.op != Operator::And && one.op != Operator::Or;
          return isKnown && Compare(value(one.left), one.op, value(one.right));
        });
    if (!holds || !rule.action || rule.action->attribute < 0) continue;
    const auto& [isAttack, attribute, formula] = *rule.action;
    const auto& fixed = isAttack ? sides.attackFixed : sides.defenceFixed;
    if (fixed[attribute]) continue;
    sides.values[(isAttack ? 0 : words_.attributes.size()) + attribute] = value(formula);
  }
}

double Fight::DamageOf(const SceneObject& attacker, const SceneObject& victim,
                       const RuleSet* rules, Sides& sides, bool& isCrit) const {
  constexpr int kSpread = 3;
  const RuleSet* usual = RulesOf("default_attack");
  // A rule set without a formula of its own borrows that of "default_attack".
  const auto& formula = rules && rules->formula ? rules->formula
                        : usual                 ? usual->formula
                                                : std::nullopt;
  double damage = formula ? std::trunc(formula->Evaluate(sides.values).value_or(0)) : 0;
  // Written as a negation so that a result that is not a number also becomes 1.
  if (!(damage > 0)) damage = 1;
  isCrit = world_.random.next() * 100 < attacker.crit;
  // Take a formula giving 41.7 and a critFactor of 1.5: 41.7 is cut to 41, the critical hit makes
  // 61.5, cut to 61, and a draw of 0.7 adds 2, which gives 63. A victim with 50 life loses 50.
  if (isCrit && attacker.critFactor > 0) damage = std::trunc(damage * attacker.critFactor);
  // Added after the critical factor, so the spread is not multiplied.
  damage += std::trunc(kSpread * world_.random.next());
  return std::min(damage, victim.life());
}

Ref<Buffer> Fight::CreateOneBuff(const BufferRule& rule, const Sides& sides) const {
  auto buffer = MakeRef<Buffer>();
  buffer->id = rule.id;
  buffer->mode = rule.mode;
  buffer->effect = rule.effect;
  buffer->cover = rule.cover;
  // Rules give the time in frames at 30 a second: 90 frames are 180 ticks in a world of 60 ticks a
  // second.
  buffer->leftTimeOrg = rule.time * world_.constants.frameRateScale;
  buffer->leftTime = buffer->leftTimeOrg;
  buffer->leftNum = rule.num;
  for (const auto& [attri, op, value] : rule.action) {
    // Worked out now: the buffer keeps plain numbers and does not follow later changes of the
    // attributes.
    buffer->action.push_back({attri, op, value.Evaluate(sides.values).value_or(0)});
  }
  return buffer;
}

void Fight::GiveBuffer(const std::string& id, SceneObject& receiver) const {
  const auto known = buffers_.find(id);
  if (known == buffers_.end()) return;
  // The receiver stands on both sides, so formulas may name either. No rules are applied first.
  receiver.AddBuffer(CreateOneBuff(known->second, SidesOf(&receiver, &receiver)));
}

// `blow`: none when a skill gives them.
void Fight::GiveBuffers(const RuleSet* rules, SceneObject& attacker, SceneObject* defender,
                        const Sides& sides, const Blow* blow) {
  if (!rules) return;
  for (const Rule& rule : rules->rules) {
    for (const auto& given : rule.buffer) {
      // Buffers tied to a hit are left out when a skill gives them.
      if (given.hit && !blow) continue;
      // A chance of 1 or more is given without a draw. With 0.3, a draw of 0.2 gives the buffer
      // and 0.5 does not.
      if (given.random < 1 && world_.random.next() > given.random) continue;
      const auto known = buffers_.find(given.id);
      if (known == buffers_.end()) {
        base::ReportError("fight", "there is no buffer \"" + given.id + "\"");
        continue;
      }
      const BufferRule& definition = known->second;
      SceneObject* receiver = definition.isForAttacker ? &attacker : defender;
      // A skill has no defender, so buffers meant for one are passed over here.
      if (!receiver || !receiver->valid()) continue;
      const auto buffer = CreateOneBuff(definition, sides);
      // The buffer names the opposite side as its attacker; for a skill's buffer on its user that
      // is null.
      buffer->attacker = definition.isForAttacker ? defender : &attacker;
      if (blow) {
        buffer->killScore = static_cast<int>(blow->killScore);
        buffer->fightPos = blow->attackPos;
      }
      receiver->AddBuffer(buffer);
    }
  }
}

void Fight::UseSkill(const std::string& ruleSet, SceneObject& object) {
  const RuleSet* rules = RulesOf(ruleSet);
  if (!rules) {
    base::ReportError("fight", "there is no skill \"" + ruleSet + "\"");
    return;
  }
  Sides sides = SidesOf(&object, nullptr);
  // Must come before GiveBuffers, whose formulas read the values that the rules have changed.
  Apply(rules, sides);
  GiveBuffers(rules, object, nullptr, sides, nullptr);
}

}  // namespace world
