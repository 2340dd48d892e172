#include "world/fight/fight.h"

#include <fmt/format.h>

#include "base/codec/json.h"
#include "base/events/guarded.h"
#include "base/fields/field_check.h"
#include "world/objects/scene_object.h"
#include "world/world.h"

namespace world {

using base::Expression;
using base::Value;

Fight::Fight(World& world) : world_(world) {}

void Fight::Init() {
  if (std::exchange(loaded_, true)) return;
  const auto read = [&](const std::string& name) {
    const auto bytes = world_.files.Read("res/world/config/" + name);
    const Value table = bytes ? base::ParseJson(bytes->view()) : Value();
    if (!table.isRecord()) base::ReportError("fight", "the table \"" + name + "\" cannot be read");
    return table;
  };
  SetFightConfig(read("fight"));
  SetSkillConfig(read("skill"));
  SetBufferConfig(read("buffer"));
}

void Fight::SetFightConfig(const Value& written) {
  if (!written.isRecord()) return;
  fightConfig_ = written.Clone();
  const double scale = world_.constants.frameRateScale;
  for (const char* key : {"clearComboHitTime", "attackPeriod", "skillBufferStartTime",
                          "goldCombitTime", "skillWaitFrame"}) {
    const double time = fightConfig_[key].toNumber();  // a missing one is left to its readers
    if (!std::isnan(time)) fightConfig_.Set(key, time * scale);
  }
  comboHitTime_ = fightConfig_["comboHitTime"].numberOr(0) * DefResObj::standPeriod;
  fightConfig_.Set("comboHitTime", comboHitTime_);
  clearComboHitTime_ = fightConfig_["clearComboHitTime"].numberOr(0);
  goldCombitTime_ = fightConfig_["goldCombitTime"].numberOr(0) * world_.constants.framePeriod;

  words_ = Vocabulary(fightConfig_["allAttri"], fightConfig_["other"]);
  killScore_ = words_.Compile(fightConfig_["killScore"]);
  hitScore_ = words_.Compile(fightConfig_["hitScore"]);
  gaugeNames_.clear();
  gaugeWords_.clear();
  for (const Value& name : fightConfig_["wushuangAttri"].items()) {
    gaugeNames_.emplace_back(name.toText());
    gaugeWords_.push_back(name.toText());
  }
  gaugeAttack_ = Expression::Compile(fightConfig_["wushuangValueAttack"].textOr("0"), gaugeWords_);
  gaugeDefence_ =
      Expression::Compile(fightConfig_["wushuangValueDefence"].textOr("0"), gaugeWords_);
  SetSkillConfig(skillConfig_);
  SetBufferConfig(bufferConfig_);
}

void Fight::SetSkillConfig(const Value& rules) {
  if (!rules.isRecord()) return;
  skillConfig_ = rules;
  rules_.clear();
  for (const auto& [name, data] : rules.entries()) {
    Tell("skill", name, base::SlipsOf(base::TableOf<writing::Skill>(), data));
    rules_.emplace(std::string(name), RuleSet(data, words_));
  }
}

// What a server sends is read as far as it goes.
void Fight::Tell(const char* what, std::string_view name,
                 const std::vector<std::string>& slips) const {
  for (const std::string& slip : slips) world_.Trace(fmt::format("{} {}: {}", what, name, slip));
}

void Fight::SetBufferConfig(const Value& buffers) {
  if (!buffers.isRecord()) return;
  bufferConfig_ = buffers;
  buffers_.clear();
  for (const auto& [name, data] : buffers.entries()) {
    Tell("buffer", name, base::SlipsOf(base::TableOf<writing::BufferRecord>(), data));
    buffers_.emplace(std::string(name), BufferRule(data, words_));
  }
}

double Fight::RateOf(const SceneObject& object, const std::string& formula) const {
  return object.GetExpressValue(Expression::Compile(formula, gaugeWords_), gaugeNames_);
}

void Fight::CountParticles(const std::string& ruleSet, std::vector<std::string>& names) const {
  const RuleSet* rules = RulesOf(ruleSet);
  if (!rules) return;
  for (const Rule& rule : rules->rules) {
    for (const auto& given : rule.buffer) {
      const auto buffer = buffers_.find(given.id);
      if (buffer == buffers_.end()) continue;
      const std::string name = buffer->second.effect["className"].textOr("");
      if (!name.empty() && std::find(names.begin(), names.end(), name) == names.end()) {
        names.push_back(name);
      }
    }
  }
}

}  // namespace world
