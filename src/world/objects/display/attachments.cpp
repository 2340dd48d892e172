// What hangs on an object, and what its actions can set off.
#include <algorithm>

#include "platform/draw3d/model/animator.h"
#include "world/objects/display/display_object.h"
#include "world/world.h"

namespace world {

using base::MakeRef;
using base::Ref;
using base::Value;

// ---- Joints

Vector DisplayObject::GetSkeletonPose(int joint) const {
  // A zero vector when there is no body or it has no animator, so callers can add the result
  // without asking first.
  if (bodyList_.empty() || !bodyList_[0]->animator) return {};
  using namespace platform::draw3d;
  // The joint's own origin carried through its global pose gives its point in the model. That is
  // turned by actionAngle_, where the model looks, and scaled by the first mesh's scaleX on all
  // three axes. The scale of pointer is not in it.
  const Vec3 pose = TransformPoint(bodyList_[0]->animator->GlobalPose(joint), Vec3(0));
  const Vec3 turned = Turn(TurnOf({0, float(actionAngle_), 0}), pose) * bodyList_[0]->scaleX;
  return {turned.x, turned.y, turned.z};
}

// One node per joint name, shared by all who ask for it; the first call makes it and hangs it on
// pointer. While there is no animator the joint's index is stored as -1.
Ref<Node> DisplayObject::GetSkeletonPoseSprite(const std::string& joint) {
  for (const Joint& known : joints_) {
    if (known.name == joint) return known.sprite;
  }
  const auto animator = bodyList_.empty() ? nullptr : bodyList_[0]->animator;
  joints_.push_back({joint, animator ? animator->skeleton->Find(joint) : -1, MakeRef<Node>()});
  pointer->Add(joints_.back().sprite);
  return joints_.back().sprite;
}

void DisplayObject::PutSkeletonPosSprite(const Ref<Node>& sprite) {
  // Several effects may hang on the same joint's node, so it stays as long as it has a child.
  if (!sprite || !sprite->children().empty()) return;
  sprite->RemoveFromParent();
  std::erase_if(joints_, [&](const Joint& joint) { return joint.sprite == sprite; });
}

// ---- Particles

Ref<ParticleEffect> DisplayObject::AddParticle(const std::string& place, const Value& record,
                                               const Vector& at, double angle, double life) {
  // Effects that have ended are swept out here, when the next one is added. The loop runs over a
  // copy because DelParticle erases from attached_.
  for (const Attached& old : std::vector(attached_)) {
    if (old.particle && !old.particle->valid()) DelParticle(old.particle);
  }
  Attached attached;
  Ref<Node> container;
  if (place == "shadow") {
    container = shadowContain;
  } else if (place == "pointer") {
    container = pointer;
  } else if (place != "null") {
    // Only a joint's node is noted in the entry. For the other places sprite stays empty, and
    // PutSkeletonPosSprite then has nothing to give back.
    container = attached.sprite = GetSkeletonPoseSprite(place);
  }
  attached.particle = world.effects().Start(
      {.record = record, .place = at, .angle = angle, .container = container, .life = life});
  attached_.push_back(attached);
  return attached.particle;
}

void DisplayObject::DelParticle(const Ref<ParticleEffect>& particle) {
  if (!particle) return;
  particle->Release();
  const auto found = std::find_if(attached_.begin(), attached_.end(), [&](const Attached& one) {
    return one.particle == particle;
  });
  if (found == attached_.end()) return;
  // Copied before the erase, which destroys the entry that found points to.
  const Ref<Node> sprite = found->sprite;
  attached_.erase(found);
  PutSkeletonPosSprite(sprite);
}

// ---- What its actions can set off

namespace {

void AddOnce(std::vector<std::string>& names, std::string_view name) {
  if (name.empty() || std::find(names.begin(), names.end(), name) != names.end()) return;
  names.emplace_back(name);
}

}  // namespace

void DisplayObject::CountTriggers(const TriggerList& list, Census& census) const {
  for (const Trigger& trigger : list.records) {
    const std::string id = trigger.data["id"].textOr("");
    const Value& name = trigger.data["className"];
    if (id == "particle") {
      AddOnce(census.particles, name.textOr(""));
      // Counts each trigger, while the list above takes a name once: "spark" in three frames is
      // one entry in particles with a count of 3.
      ++census.particleCounts[name.textOr("")];
    } else if (id == "effect") {
      AddOnce(census.effects, name.textOr(""));
    } else if (id == "imageEffect") {
      const int type = trigger.data["type"].toInt();
      auto& types = census.imageEffects;
      if (std::find(types.begin(), types.end(), type) == types.end()) types.push_back(type);
    } else if (id == "skill") {
      // A skill brings its particles into the same list, but particleCounts is not handed on and
      // does not grow.
      world.fight.CountParticles(trigger.data["skillID"].textOr(""), census.particles);
    } else if (id == "sound" && name.isRecord()) {
      // A sound may be a record with the names as its keys; each key then counts as a sound.
      for (const std::string& key : name.keys()) AddOnce(census.sounds, key);
    } else if (id == "sound") {
      AddOnce(census.sounds, name.textOr(""));
    }
  }
}

void DisplayObject::CountEffect(Census& census) const {
  // The actions come with the model, so before it has arrived the census stays as it was.
  if (!role()) return;
  for (const auto& [name, action] : role()->actions) {
    world.fight.CountParticles(action.elementAttackRule, census.particles);
    world.fight.CountParticles(action.elementDefenceRule, census.particles);
    for (const FrameRecord& frame : action.frames) {
      CountTriggers(frame.frame_trigger, census);
      CountTriggers(frame.attack_trigger, census);
      CountTriggers(frame.defence_trigger, census);
    }
  }
  if (animatorType() == ANIMATION_PARTICLE) {
    const std::string mesh = totalData()["mesh"].textOr("");
    // Cut as OnModel cuts it, so the name is the one that is started: "fire//big" gives "fire",
    // and a name without "//" stays whole.
    AddOnce(census.particles, mesh.substr(0, mesh.find("//")));
  }
}

}  // namespace world
