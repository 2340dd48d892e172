#include "effects/effect_manager.h"

#include <algorithm>

#include "base/events/guarded.h"
#include "effects/changes/colours.h"
#include "effects/changes/lie_obj_effect.h"
#include "effects/changes/object_attri.h"
#include "effects/kinds.h"
#include "world/world.h"

namespace effects {

using base::MakeRef;
using base::Ref;
using base::Value;

EffectManager::EffectManager(Surroundings surroundings)
    : around(std::move(surroundings)),
      world(around.world),
      random(around.random.Branch("effects")) {
  world.SetEffects(this);
  timeSlow.changed = [this](double factor) { particles.SetSpeed(factor); };
}

EffectManager::~EffectManager() {
  Release();
  world.SetEffects(nullptr);
}

// ---- Lists of records

void EffectManager::Play(const Value& records, const world::EffectContext& context,
                         base::Host* source) {
  double life = 0;
  for (const Value& record : records.items()) {
    base::Guarded("effect " + record["id"].textOr(""), [&] {
      const Kind* kind = KindOf(record["id"].textOr(""));
      if (!kind || !Passes(record)) return;
      if (kind->masterOnly && (!source || source != world.master.get())) return;
      kind->play({*this, record, context, source, life});
    });
  }
}

bool EffectManager::Passes(const Value& record) {
  const Value& chance = record["rand"];
  if (!chance.isNothing() && random.next() > chance.toNumber()) return false;
  const auto hero = world.master.Lock();
  for (const Value& condition : record["condition"].items()) {
    const bool isStick = condition["attri"].text() == "direct";
    const double now = isStick && hero && hero->input() ? hero->input()->direct() : 0;
    const auto op = world::OperatorOf(condition["op"].textOr(""));
    if (!world::Compare(now, op, condition["value"].toNumber())) return false;
  }
  return true;
}

double EffectManager::GetAngle(const Value& expression, const base::Host* source) {
  if (expression.isNumber()) return expression.toNumber();
  const auto* object = dynamic_cast<const world::DisplayObject*>(source);
  if (!object || expression.isNothing()) return 0;
  return world::AngleExpression(expression.toText())
      .Evaluate(object->GetActionAngle(object->angle()));
}

// ---- What is there before the first blow

void EffectManager::Prepare(const std::vector<std::string>& names, bool usesPictures,
                            base::Callback<> done) {
  const base::Callback<> then = [this, names, done = std::move(done)] {
    models.Prepare(names, done);
  };
  usesPictures ? images.Init(then) : then();
}

// ---- What the world holds in its hands

Ref<world::ParticleEffect> EffectManager::Start(const Particle& particle) {
  auto settings = SuperParticle::Of(particle.record, particle.place, particle.angle);
  settings.container = particle.container;
  settings.total = particle.life / world.constants.frameTime;
  return particles.Play(std::move(settings));
}

Ref<world::ScreenOverlay> EffectManager::ShowOverlay(const std::string& kind) {
  return overlays.Show(
      {.picture = kind, .power = 40, .sound = "dangerous", .fromAlpha = 0.1, .toAlpha = 0.6});
}

void EffectManager::ChangeColour(const Ref<base::Host>& target, std::string_view name,
                                 const Value& change) {
  Own(MakeRef<RGBChange>(world, target, name, base::ColourOf(change["destColor"]),
                         change["time"].toInt(), change["repeat"].toBool()));
}

void EffectManager::ChangeAttri(const Ref<base::Host>& target, const writing::ObjectAttri& change,
                                base::Callback<> done) {
  const std::string_view names[] = {change.attri};
  if (const auto running = ObjectAttri::Make(world, target, names, change, std::move(done))) {
    Own(running);
  }
}

void EffectManager::ColourScene(const writing::SceneColor& colour) {
  sceneColor_.Cancel();
  sceneColor_ = running_.Own(base::Handle<>(MakeRef<SceneColor>(world, colour)));
}

bool EffectManager::IsNewSound(const Value& record) {
  const int tick = world.scene.currentFrame;
  if (std::exchange(soundTick_, tick) != tick) sounds_.clear();
  const auto isSame = [&](const Value& other) { return other.same(record); };
  if (std::ranges::any_of(sounds_, isSame)) return false;
  sounds_.push_back(record);
  return true;
}

bool EffectManager::Blink(world::SceneObject& object, double ticks, std::function<void()> done) {
  Own(MakeRef<LieObjEffect>(object, ticks, std::move(done)));
  return true;
}

void EffectManager::Release() {
  timeStop.Release();
  timeSlow.Release();
  filters.Clear();
  overlays.Clear();
  images.Clear();
  models.Clear();
  particles.Clear();
  running_.Clear();
}

}  // namespace effects
