// fight.h
// The rules of combat, which are data: who hits whom in a frame, what a blow does, and what frames
// set off. Tables come from the program's files, and a stage may bring the server's own.
//
//   triggers.cpp  what a frame sets off
//   hits.cpp      who is hit, and what is picked up
//   damage.cpp    what a hit costs, gives and leaves behind
#pragma once

#include "world/fight/rules.h"
#include "world/neighbours.h"
#include "world/objects/blow.h"

namespace world {

class World;

class Fight {
 public:
  explicit Fight(World& world);

  // ---- The tables in force. Times of the fight table were written for 30 frames a second.
  void Init();  // reads the program's own, once
  void SetFightConfig(const base::Value& written);
  void SetSkillConfig(const base::Value& rules);
  void SetBufferConfig(const base::Value& buffers);
  const base::Value& fightConfig() const { return fightConfig_; }  // times in ticks or ms
  const base::Value& bufferConfig() const { return bufferConfig_; }
  double clearComboHitTime() const { return clearComboHitTime_; }  // ticks
  double goldCombitTime() const { return goldCombitTime_; }        // ms
  // The pace of the special mode, by a formula over the fighter's own values.
  double RateOf(const SceneObject& object, const std::string& formula) const;
  // Particles that the buffers of a rule set show.
  void CountParticles(const std::string& ruleSet, std::vector<std::string>& names) const;

  // True when the object itself began an action or died: then its present frame is over.
  bool Trigger(const TriggerList& list, SceneObject& object, const EffectContext& context = {});

  // A frame of the attacker strikes.
  enum class Outcome { Done, NoAttack, Jumped };  // Jumped: he went on to another action
  Outcome Process(SceneObject& attacker, const FrameRecord& frame);
  // Whatever lies where he stands is his.
  void CheckProp(SceneObject& picker);

  // A buffer of the table, from the level: its formulas find him on both sides.
  void GiveBuffer(const std::string& id, SceneObject& receiver) const;

 private:
  // The values of both sides during one hit, as formulas see them.
  struct Sides {
    std::vector<double> values;                   // by `words_.words`
    std::vector<bool> attackFixed, defenceFixed;  // an element wins over the fighter's own
  };
  struct Pair {  // the boxes that count
    double attack = 1, defence = 1;
    Vector attackPos;
  };
  struct Hit;

  bool SetOff(const world::Trigger& trigger, SceneObject& object, const EffectContext& context);
  bool PlayAction(const world::Trigger::Action& play, const world::Trigger& trigger,
                  SceneObject& object, const EffectContext& context);
  SceneObject* TargetOf(const world::Trigger& trigger, SceneObject& object,
                        const EffectContext& context);
  void MoveThere(const world::Trigger::Action& play, SceneObject& target, const Vector& to);
  void Push(const world::Trigger::Action& play, SceneObject& object, SceneObject& target,
            double angle);
  void ChangeGroup(const world::Trigger& trigger, SceneObject& object,
                   const EffectContext& context);
  void UseSkill(const std::string& ruleSet, SceneObject& object);

  bool IsTarget(const SceneObject& attacker, const SceneObject& object) const;
  std::optional<Pair> FindPair(const SceneObject& attacker, const SceneObject& object,
                               const FrameRecord& frame) const;
  Sides SidesOf(const Hit& hit, const SceneObject& victim, const Pair& pair) const;
  void Strike(Hit& hit, SceneObject& victim, const Pair& pair);
  void Count(SceneObject& owner, int hits, double lastTime);

  void Tell(const char* what, std::string_view name, const std::vector<std::string>& slips) const;
  const RuleSet* RulesOf(const std::string& name) const;
  const RuleSet* RulesOf(const SceneObject& object, bool isAttack) const;
  Sides SidesOf(const SceneObject* attacker, const SceneObject* defender) const;
  void Fill(const SceneObject& object, std::size_t from, std::vector<double>& values,
            std::vector<bool>& fixed) const;
  void Apply(const RuleSet* rules, Sides& sides) const;
  double DamageOf(const SceneObject& attacker, const SceneObject& victim, const RuleSet* rules,
                  Sides& sides, bool& isCrit) const;
  base::Ref<Buffer> CreateOneBuff(const BufferRule& rule, const Sides& sides) const;
  void GiveBuffers(const RuleSet* rules, SceneObject& attacker, SceneObject* defender,
                   const Sides& sides, const Blow* blow);
  void SetOther(Sides& sides, std::string_view name, double value) const;

  World& world_;
  base::Value fightConfig_ = base::Value::Record(), skillConfig_, bufferConfig_;
  Vocabulary words_;
  std::map<std::string, RuleSet, std::less<>> rules_;
  std::map<std::string, BufferRule, std::less<>> buffers_;
  base::Expression killScore_, hitScore_, gaugeAttack_, gaugeDefence_;
  std::vector<base::Name> gaugeNames_;
  std::vector<std::string> gaugeWords_;
  double comboHitTime_ = 0, clearComboHitTime_ = 0, goldCombitTime_ = 0;
  bool loaded_ = false;
};

}  // namespace world
