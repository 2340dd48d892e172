// neighbours.h
// What the world asks of the rooms above it. Drivers, cameras and stages derive from the classes
// here; effects and particles fill `Effects`. What is not there yet answers at once and does
// nothing, so a world runs without any of them.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "common/maths/collision.h"
#include "platform/draw3d/scene/node.h"
#include "world/event_source.h"
#include "world/resources/role_descriptor.h"

namespace platform::draw3d {
class Camera;
}  // namespace platform::draw3d

namespace writing {
struct ObjectAttri;
}

namespace world {

using common::Vector;
class DisplayObject;
class SceneObject;

// Who steers a fighter: a player's hand, the fight AI, or nobody.
class InputDriver : public EventSource {
 public:
  virtual void SetTarget(SceneObject* target) = 0;
  virtual void Start() = 0;
  virtual void Stop() = 0;
  virtual void Release() = 0;  // stops, and forgets its target
  virtual void Clear() {}      // forgets what was pressed
  virtual void Update() {}     // once for each frame that the fighter's action passes
  virtual bool isActive() const = 0;

  // Conditions of `input_goto`; all must hold. `ClearCheck` uses up what they asked for.
  virtual bool Check(std::span<const Condition> conditions) = 0;
  virtual void ClearCheck(std::span<const Condition> conditions) = 0;
  // After a frame that strikes: true when the fighter went on with `hit_goto` or `miss_goto`.
  virtual bool ProcessHitAction(bool hit, const FrameRecord& frame) = 0;
  // For so many ticks; none: for good.
  virtual void EnableButton(const std::string& /*button*/, std::optional<double> /*ticks*/) {}
  virtual void DisableButton(const std::string& /*button*/) {}
  virtual void ClearButtonDown() {}
  virtual void EnableJoystick(bool /*enabled*/) {}

  // A driver with a stick tells more.
  virtual bool isDown() const { return false; }              // the stick is held
  virtual double angle() const { return 0; }                 // where it points
  virtual std::optional<double> clickAngle() const { return {}; }  // where it pointed at the press
  virtual SceneObject* enemy() const { return nullptr; }           // the nearest one
  virtual std::optional<double> enemyAngle() const { return {}; }  // from where the fighter looks
  virtual std::optional<double> enemyDistance() const { return {}; }
  // 1 up, 2 down, 3 left, 4 right; 0: the stick rests.
  virtual int direct() const { return 0; }
};

// What looks at a fight. Tells which of its own lines it reaches, as "SCENE_LINE".
class StageCamera : public EventSource {
 public:
  virtual void Init(const base::Value& config) = 0;
  virtual void Release() = 0;
  virtual SceneObject* target() const = 0;
  virtual void SetTarget(SceneObject* target) = 0;  // null: it follows nobody
  virtual Vector position() const = 0;              // where it is going to stand
  virtual platform::draw3d::Camera& camera3D() const = 0;
  bool xNoRetreat = false, zNoRetreat = false;  // the level lets the hero not walk back
};

// A fight from its title card to its result.
class RunningStage : public EventSource {
 public:
  using EventSource::EventSource;
  virtual void Release() = 0;
  virtual bool isInScript() const { return false; }  // a cut-scene plays
  virtual bool initOk() const { return true; }       // loading has ended
  virtual void AddOneScene(int /*block*/) {}         // an endless scene went on
  virtual void ShowObject(const std::string& /*objectID*/) {}
  // It ends as the level says. `record`: of the action that brought the end.
  virtual void GameOver(bool /*won*/, const base::Value& /*record*/ = {}) {}
  // Factors of a hit that the stage's data knows.
  double skillAckFactor = 1, yuanZhuAckFactor = 1, wuShuangAckFactor = 1;
};

// Where and against whom the effects of a frame play.
struct EffectContext {
  SceneObject* enemy = nullptr;
  std::optional<Vector> effectPos;
  double offsetScale = 1;
};

// An effect of particles that somebody holds.
class ParticleEffect : public base::Counted {
 public:
  virtual void Release() = 0;
  virtual bool valid() const = 0;
  virtual double alpha() const { return 1; }
  virtual void SetAlpha(double) {}
};

// A picture over the whole screen that pulses.
class ScreenOverlay : public base::Counted {
 public:
  virtual void ChangeEffect(double fromAlpha, double toAlpha) = 0;
  virtual void Release() = 0;
};

class Effects {
 public:
  virtual ~Effects() = default;

  // Plays a list of effect records; `target`: on whom, none: in the world.
  virtual void Play(const base::Value& /*records*/, const EffectContext& /*context*/,
                    base::Host* /*target*/) {}
  // Starts what a record names, in a container or, without one, in the world.
  struct Particle {
    const base::Value& record;
    Vector place = {};
    double angle = 0;
    base::Ref<platform::draw3d::Node> container = {};
    double life = 100'000'000;  // ticks
  };
  virtual base::Ref<ParticleEffect> Start(const Particle&) { return {}; }
  // Loads particle packages; answers in any case, perhaps inside the call.
  virtual void Preload(const std::vector<std::string>& /*names*/, base::Callback<> done) { done(); }
  // The same for effect models, and for full-screen pictures.
  virtual void Prepare(const std::vector<std::string>& /*models*/, bool /*usesPictures*/,
                       base::Callback<> done) {
    done();
  }
  virtual base::Ref<ScreenOverlay> ShowOverlay(const std::string& /*kind*/) { return {}; }
  // Leads a colour that a thing holds to another one.
  virtual void ChangeColour(const base::Ref<base::Host>& /*target*/, std::string_view /*name*/,
                            const base::Value& /*change*/) {}
  // Ends slow motion, and lets none begin until it is allowed again.
  virtual void IgnoreSlowMotion(bool /*ignored*/) {}
  // A body lies blinking for so many ticks, then `done` runs. False: it does not blink.
  virtual bool Blink(SceneObject& /*object*/, double /*ticks*/, std::function<void()> /*done*/) {
    return false;
  }
  // Leads the number that `change` names to another value; `done` when it has arrived.
  virtual void ChangeAttri(const base::Ref<base::Host>& /*target*/,
                           const writing::ObjectAttri& /*change*/,
                           base::Callback<> /*done*/) {}
  // Ends the post filter of this id.
  virtual void DeleteFilter(const std::string& /*id*/) {}
  // The stage is over, and with it all that goes on.
  virtual void Release() {}
};

}  // namespace world
