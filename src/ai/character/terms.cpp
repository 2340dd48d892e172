#include "ai/character/terms.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <limits>

#include "ai/character/reading.h"
#include "ai/role/acd_role.h"
#include "protocol/fight_names.h"

namespace ai {
namespace {

using base::Value;
using Role = FSMAcdRole;

constexpr std::size_t kMostVariables = 16;  // of one formula

// Bodies only ever enlarge a distance that was written for two fighters of usual size.
double ScaledDistance2(double distance, const Role& me, const Role& other) {
  constexpr double kReach = Role::DEFAULT_ATT_RANGE, kBody = Role::DEFAULT_ROLE_RADIUS;
  constexpr double kUsual = kReach + kBody;
  const double bodies = kReach * me.bodyScale + kBody * other.bodyScale;
  const double scaled =
      distance < kUsual ? distance * bodies / kUsual : bodies + (distance - kUsual);
  const double longest = std::max(scaled, distance);
  return longest * longest;
}

bool FartherThan(const Term& term, Role& role, const Role* other) {
  if (!other) return false;
  const double least = ScaledDistance2(term.dis, role, *other) * (1 - role.Chance());
  return role.getDistance2FromRole(other) > least;
}

bool NearerThan(const Term& term, Role& role, const Role* other) {
  if (!other) return false;
  const double most = ScaledDistance2(term.dis, role, *other) * (1 + 3 * role.Chance());
  return role.getDistance2FromRole(other) < most;
}

double WordOf(int word, Role& role) {
  switch (word) {
    case 0:
      return role.Chance();
    case 1:
      return role.life;
    case 2:
      return role.maxLife;
    case 3:
      return role.beatenDuration;
    case 4:
      return role.getDistance2FromRole(role.enemyOnStage);
    default:
      return 0;
  }
}

bool Calculate(const Term& term, Role& role) {
  std::array<double, kMostVariables> values{};
  for (std::size_t i = 0; i < term.words.size(); ++i) values[i] = WordOf(term.words[i], role);
  const auto result = term.calc.Evaluate(std::span(values).first(term.words.size()));
  return result && *result >= 0;
}

// Deeply equal; of records the keys of the first one count.
bool isEqual(const Value& a, const Value& b) {
  if (a.kind() != b.kind()) return false;
  if (a.isList()) {
    const auto one = a.items(), other = b.items();
    return std::equal(one.begin(), one.end(), other.begin(), other.end(), isEqual);
  }
  if (!a.isRecord()) return a.same(b);
  const auto entries = a.entries();
  return std::all_of(entries.begin(), entries.end(),
                     [&](const Value::Entry& entry) { return isEqual(entry.value, b[entry.key]); });
}

Value ValueOf(const Term::Operand& operand, Role& role) {
  if (!operand.literal.isNone()) return operand.literal;
  const Role* owner = operand.roleTag.empty() ? &role : role.group.NamedBy(role, operand.roleTag);
  return owner ? owner->getSceneObjectData(operand.path) : Value();
}

bool Compare(const Term& term, Role& role) {
  const Value a = ValueOf(term.data0, role);
  const Value b = ValueOf(term.data1, role);
  if (a.isNothing() || b.isNothing()) return false;
  if (term.rst == "==") return isEqual(a, b);
  if (term.rst == "!=") return !isEqual(a, b);
  if (term.rst == ">") return base::Less(b, a);
  if (term.rst == "<") return base::Less(a, b);
  if (term.rst == ">=") return base::LessEqual(b, a);
  return term.rst == "<=" && base::LessEqual(a, b);
}

bool BeatenWhenReady(const Term&, Role& role) {
  constexpr int kLately = 100;  // ticks
  return role.beatenTimes > 0 && role.beatenTimes_lastTime < kLately &&
         role.curActionKey == ActionNameKey::READY;
}

const Role* Named(const Term& term, const Role& role) {
  return term.roleTag.empty() ? nullptr : role.group.getArcadeRole(term.roleTag);
}

constexpr struct {
  const char* type;
  TermRule holds;
} kRules[] = {
    {"calcMode", Calculate},
    {"enemyExist", [](const Term&, Role& r) { return r.enemyOnStage != nullptr; }},
    {"enemyNull", [](const Term&, Role& r) { return r.enemyOnStage == nullptr; }},
    {"enemyLock", [](const Term&, Role& r) { return r.enemyLockOn != nullptr; }},
    {"enemyLost", [](const Term&, Role& r) { return r.enemyLockOn == nullptr; }},
    {"teammateExist",
     [](const Term&, Role& r) { return r.group.getTeamMemberForRole(r) != nullptr; }},
    {"teammateNull",
     [](const Term&, Role& r) { return r.group.getTeamMemberForRole(r) == nullptr; }},
    {"roleExist", [](const Term& t, Role& r) { return Named(t, r) != nullptr; }},
    {"roleNull", [](const Term& t, Role& r) { return Named(t, r) == nullptr; }},
    {"beatenWhenReady", BeatenWhenReady},
    {"btDownWhenReady", BeatenWhenReady},
    {"hpMoreScale",
     [](const Term& t, Role& r) {
       return r.maxLife > 0 && double(r.life) / r.maxLife > t.hpScale;
     }},
    {"hpLessScale",
     [](const Term& t, Role& r) {
       return r.maxLife > 0 && double(r.life) / r.maxLife < t.hpScale;
     }},
    {"hpMore", [](const Term& t, Role& r) { return r.life > t.hp; }},
    {"hpLess", [](const Term& t, Role& r) { return r.life < t.hp; }},
    {"disFEnemyMore", [](const Term& t, Role& r) { return FartherThan(t, r, r.enemyOnStage); }},
    {"disFEnemyLess", [](const Term& t, Role& r) { return NearerThan(t, r, r.enemyOnStage); }},
    {"disFRoleMore", [](const Term& t, Role& r) { return FartherThan(t, r, Named(t, r)); }},
    {"disFRoleLess", [](const Term& t, Role& r) { return NearerThan(t, r, Named(t, r)); }},
    {"btTimesMore", [](const Term& t, Role& r) { return r.btLastTimes > t.times; }},
    {"btTimesEqual", [](const Term& t, Role& r) { return r.btLastTimes == t.times; }},
    {"btTimesLess", [](const Term& t, Role& r) { return r.btLastTimes < t.times; }},
    {"btDurMore", [](const Term& t, Role& r) { return r.beatenDuration > t.dur; }},
    {"btDurEqual", [](const Term& t, Role& r) { return r.beatenDuration == t.dur; }},
    {"btDurLess", [](const Term& t, Role& r) { return r.beatenDuration < t.dur; }},
    {"randomMore", [](const Term& t, Role& r) { return r.Chance() > t.rnd; }},
    {"randomLess", [](const Term& t, Role& r) { return r.Chance() < t.rnd; }},
    {"gameRtMore", [](const Term& t, Role& r) { return r.now.gameRTime > t.time; }},
    {"gameRtLess", [](const Term& t, Role& r) { return r.now.gameRTime < t.time; }},
    {"charRtMore", [](const Term& t, Role& r) { return r.charRTime > t.time; }},
    {"charRtLess", [](const Term& t, Role& r) { return r.charRTime < t.time; }},
    {"enemyNearMore", [](const Term& t, Role& r) { return r.enemyNearNum > t.num; }},
    {"enemyNearLess", [](const Term& t, Role& r) { return r.enemyNearNum < t.num; }},
    {"enemyMidMore", [](const Term& t, Role& r) { return r.enemyMidNum > t.num; }},
    {"enemyMidLess", [](const Term& t, Role& r) { return r.enemyMidNum < t.num; }},
    {"enemyFarMore", [](const Term& t, Role& r) { return r.enemyFarNum > t.num; }},
    {"enemyFarLess", [](const Term& t, Role& r) { return r.enemyFarNum < t.num; }},
    {"rDataCompare", Compare},
};

TermRule RuleOf(std::string_view type) {
  const auto found = std::find_if(std::begin(kRules), std::end(kRules),
                                  [&](const auto& row) { return type == row.type; });
  return found == std::end(kRules) ? nullptr : found->holds;
}

void ReadFormula(Term& term, const Value& record) {
  const std::string text = record["calc"].textOr("");
  std::vector<std::string> names;
  for (const Value& key : record["reKey"].items()) {
    const std::string name = key.toText();
    if (name.empty() || text.find(name) == text.npos) continue;
    const auto& words = protocol::kAiWords;
    names.push_back(name);
    term.words.push_back(
        static_cast<int>(std::find(std::begin(words), std::end(words), name) - std::begin(words)));
  }
  if (names.size() > kMostVariables) throw CharacterError("a formula has too many words");
  term.calc = base::Expression::Compile(text, names);
}

Term::Operand ReadOperand(const Value& value) {
  if (value.isNothing()) return {.literal = nullptr, .roleTag = {}, .path = {}};
  const bool isReference =
      value.isRecord() && (!value["roleTag"].isNothing() || !value["sDataKey"].isNothing() ||
                           !value["rDataKey"].isNothing());
  if (!isReference) return {.literal = value, .roleTag = {}, .path = {}};
  return {
      .literal = {}, .roleTag = value["roleTag"].textOr(""), .path = value["sDataKey"].textOr("")};
}

}  // namespace

Term Term::Read(const Value& record) {
  Term term;
  const std::string type = record["type"].textOr("");
  term.rule = RuleOf(type);
  base::ReadInto(term, record);
  if (type == "calcMode") ReadFormula(term, record);
  if (type == "rDataCompare") {
    term.data0 = ReadOperand(record["data0"]);
    term.data1 = ReadOperand(record["data1"]);
  }
  return term;
}

TermGroup TermGroup::Read(const Value& record) {
  TermGroup group;
  group.terms_ = ReadParts<Term>(record, "termNum", "term",
                                 [](const Value& term, int) { return Term::Read(term); });
  return group;
}

bool TermGroup::caseMatchTermGroup(FSMAcdRole& role) const {
  return std::all_of(terms_.begin(), terms_.end(),
                     [&](const Term& term) { return term.rule && term.rule(term, role); });
}

JumpGroup JumpGroup::Read(const Value& record) {
  JumpGroup group;
  group.jumps_ = ReadParts<Jump>(record, "jumpNum", "jump", [](const Value& jump, int) {
    const int next = jump.isRecord() ? jump["nextIndex"].toInt() : -1;
    return Jump{next, TermGroup::Read(jump["term"])};
  });
  return group;
}

int JumpGroup::getJumpIndex(FSMAcdRole& role) const {
  const auto found = std::find_if(jumps_.begin(), jumps_.end(), [&](const Jump& jump) {
    return jump.term.caseMatchTermGroup(role);
  });
  return found == jumps_.end() ? -1 : found->nextIndex;
}

}  // namespace ai
