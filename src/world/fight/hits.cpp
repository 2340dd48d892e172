// Who is hit by a frame. Spheres keep the boxes to those who are near; nobody remembers whom an
// earlier frame has hit.
#include <cmath>

#include "world/fight/fight.h"
#include "world/fight/hit_boxes.h"
#include "world/objects/scene_object.h"
#include "world/objects/things/prop_object.h"
#include "world/world.h"

namespace world {

using base::Ref;

namespace {

common::Sphere SphereOf(const SceneObject& object) {
  const auto& bound = object.role()->bound;
  if (!bound) return {};
  return object.scaleX() == 1 ? *bound : common::SphereZoom3D(*bound, object.scaleX());
}

}  // namespace

// One frame of one attacker. A victim may strike back in the middle of it, which is a hit of its
// own.
struct Fight::Hit {
  SceneObject& attacker;
  const FrameRecord& frame;
  bool isCatch;
  double blood = 0;  // of the last victim
  int count = 0;
  Ref<SceneObject> owner = {};  // who is credited
};

bool Fight::IsTarget(const SceneObject& attacker, const SceneObject& object) const {
  const FrameRecord* frame = object.currentData();
  if (!frame || frame->defence_area.empty()) return false;
  if (!object.valid() || object.isBeAttacked == 0 || !(object.life() > 0) || !object.visible()) {
    return false;
  }
  if (object.currentGroupID == attacker.currentGroupID || object.InInvalidMap()) return false;
  const auto& spared = attacker.noAttackGroupID;
  return std::find(spared.begin(), spared.end(), object.groupID()) == spared.end();
}

// The heaviest striking box that meets a body, and the lightest place of that body.
std::optional<Fight::Pair> Fight::FindPair(const SceneObject& attacker, const SceneObject& object,
                                           const FrameRecord& frame) const {
  if (attacker.attackAreaFactor == 0 || object.defenceAreaFactor == 0) return std::nullopt;
  std::optional<Pair> best;
  const double attackScale = attacker.attackAreaFactor * attacker.scaleX();
  const double defenceScale = object.defenceAreaFactor * object.scaleX();
  for (const Area& striking : frame.attack_area) {
    if (best && best->attack > striking.weight) continue;
    const common::Box fist = GetArea(striking, attackScale, TurnOf(attacker));
    for (const Area& hurt : object.currentData()->defence_area) {
      const common::Box body = GetArea(hurt, defenceScale, TurnOf(object));
      if (!common::OBB3D(fist, body, attacker.place(), object.place())) continue;
      const bool isBetter = !best || striking.weight > best->attack ||
                            (striking.weight == best->attack && hurt.weight < best->defence);
      if (isBetter) best = {striking.weight, hurt.weight, object.place() + body.center};
    }
  }
  return best;
}

// The values of both, under their rules and by the boxes that met.
Fight::Sides Fight::SidesOf(const Hit& hit, const SceneObject& victim, const Pair& pair) const {
  Sides sides = SidesOf(&hit.attacker, &victim);
  const auto weigh = [&](const char* name, std::size_t from, const std::vector<bool>& fixed,
                         double weight) {
    const int index = words_.attributeOf(name);
    if (index >= 0 && !fixed[index]) sides.values[from + index] *= weight;
  };
  weigh("attack", 0, sides.attackFixed, pair.attack);
  weigh("defence", words_.attributes.size(), sides.defenceFixed, pair.defence);
  Apply(RulesOf(hit.attacker, true), sides);
  Apply(RulesOf(victim, false), sides);
  const Ref<RunningStage>& stage = world_.scene.currentGame();
  SetOther(sides, "skillAckFactor", stage ? stage->skillAckFactor : 1);
  SetOther(sides, "yuanZhuAckFactor", stage ? stage->yuanZhuAckFactor : 1);
  SetOther(sides, "wuShuangAckFactor", stage ? stage->wuShuangAckFactor : 1);
  SetOther(sides, "blood", hit.blood);
  return sides;
}

void Fight::Strike(Hit& hit, SceneObject& victim, const Pair& pair) {
  SceneObject& attacker = hit.attacker;
  const RuleSet* attackRules = RulesOf(attacker, true);
  const RuleSet* defenceRules = RulesOf(victim, false);
  Sides sides = SidesOf(hit, victim, pair);
  Blow blow{.attacker = &attacker, .attackPos = pair.attackPos};
  blow.life = hit.blood = DamageOf(attacker, victim, attackRules, sides, blow.isCrit);
  SetOther(sides, "blood", hit.blood);

  attacker.attackTime = world_.scene.GetTimer();
  if (!hit.isCatch) victim.Update();  // he answers in the same tick
  blow.killScore = std::trunc(killScore_.Evaluate(sides.values).value_or(0));
  GiveBuffers(attackRules, attacker, &victim, sides, &blow);
  GiveBuffers(defenceRules, attacker, &victim, sides, &blow);

  // What the blow does to him may change his frame; he answers by the one in which he was hit.
  const Ref<ResourceData> model = victim.model();
  const FrameRecord* hurtFrame = victim.currentData();
  Trigger(hit.frame.attack_trigger, attacker, {.enemy = &victim, .effectPos = pair.attackPos});
  if (hurtFrame) Trigger(hurtFrame->defence_trigger, victim, {.effectPos = pair.attackPos});

  ++hit.count;
  hit.owner = Ref<SceneObject>(attacker.owner());
  const Ref<SceneObject> owner = hit.owner;
  HitReport report(WorldEvent::HIT, victim, blow);
  if (hit.isCatch) {
    if (owner) owner->Dispatch(report);
    if (!owner || !owner->valid() || !attacker.valid() || !victim.valid()) return;
    owner->catchSlave = &victim;
    victim.BeCatch(attacker, {std::trunc(hit.frame.catchOffsetX.value_or(0)),
                              std::trunc(hit.frame.catchOffsetY.value_or(0)),
                              std::trunc(hit.frame.catchOffsetZ.value_or(0))});
    return;
  }
  if (owner) {
    owner->SetScore(owner->score() + hitScore_.Evaluate(sides.values).value_or(0));
    owner->AddWuShuangValue(owner->GetExpressValue(gaugeAttack_, gaugeNames_));
    victim.AddWuShuangValue(owner->GetExpressValue(gaugeDefence_, gaugeNames_));
    owner->Dispatch(report);
  }
  if (victim.valid()) victim.Hited(blow);
}

// Blows that follow each other closely make a row.
void Fight::Count(SceneObject& owner, int hits, double lastTime) {
  owner.SetHitTimes(owner.hitTimes() + hits);
  const bool isCombo = world_.scene.GetTimer() - lastTime < comboHitTime_;
  if (isCombo) owner.SetComboHit(owner.comboHit() + hits);
}

Fight::Outcome Fight::Process(SceneObject& attacker, const FrameRecord& frame) {
  if (frame.attack_area.empty() || !attacker.role()) return Outcome::NoAttack;
  const Ref<SceneObject> keep(&attacker);
  const double lastTime = attacker.attackTime;
  const ActionRecord* const action = attacker.currentActionData();
  Hit hit{.attacker = attacker, .frame = frame, .isCatch = action && action->isCatch};
  if (hit.isCatch && attacker.catchSlave) return Outcome::NoAttack;
  const common::Sphere reach = SphereOf(attacker);
  world_.scene.Each([&](DisplayObject& other) {
    if (!attacker.valid() || attacker.isAttack == 0) return false;
    SceneObject* victim = other.AsSceneObject();
    if (!victim || victim == &attacker || !victim->role() || !IsTarget(attacker, *victim)) {
      return true;
    }
    const bool isFree = victim->isBeCatch != 0 && !victim->catchSlave && !victim->catchMaster;
    if (hit.isCatch && !isFree) return true;
    if (!common::SphereIntersect(reach, SphereOf(*victim), attacker.place(), victim->place())) {
      return true;
    }
    if (const auto pair = FindPair(attacker, *victim, frame)) Strike(hit, *victim, *pair);
    return !hit.isCatch || hit.count == 0;  // one pair of hands holds one
  });

  if (hit.count > 0) {
    // A projectile ends with its first hit, also when its shooter is no longer there.
    if (hit.owner != keep) attacker.SetHitTimes(attacker.hitTimes() + hit.count);
    if (hit.owner && hit.owner->valid()) Count(*hit.owner, hit.count, lastTime);
  }
  const bool goesOn = attacker.valid() && attacker.currentActionData() == action;
  if (!goesOn || !attacker.input()) return Outcome::Done;
  return attacker.input()->ProcessHitAction(hit.count > 0, frame) ? Outcome::Jumped : Outcome::Done;
}

void Fight::CheckProp(SceneObject& picker) {
  const auto body = picker.bound();
  if (!body) return;
  // A grown body reaches further to one side: its corner is taken from its middle.
  const auto grown = [](common::Box box, double scale) {
    box = common::BoundZoom3D(box, scale);
    box.center = box.center + box.size * 0.5;
    return box;
  };
  const common::Box reach = grown(*body, picker.scaleX());
  std::vector<Ref<PropObject>> picked;
  world_.scene.Each([&](DisplayObject& other) {
    auto* prop = dynamic_cast<PropObject*>(other.AsSceneObject());
    if (!prop || !prop->currentData() || prop->life() == 0 || prop->isBeAttacked == 0) return true;
    const auto bound = prop->bound();
    if (!bound) return true;
    const common::Box box = prop->scaleX() == 1 ? *bound : grown(*bound, prop->scaleX());
    if (common::AABB3D(reach, box, picker.place(), prop->place())) picked.emplace_back(prop);
    return true;
  });
  for (const Ref<PropObject>& prop : picked) {
    prop->Hited({.attacker = &picker, .life = prop->life()});
  }
}

}  // namespace world
