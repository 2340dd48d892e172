#include "effects/kinds.h"

#include <algorithm>
#include <array>

#include "base/text/safe_path.h"
#include "camera/effects/camera_cover.h"
#include "camera/effects/camera_move.h"
#include "camera/effects/camera_rotation.h"
#include "camera/effects/camera_shake.h"
#include "effects/changes/colours.h"
#include "effects/changes/object_attri.h"
#include "effects/changes/object_rotation.h"
#include "effects/screen/sprite_effect.h"
#include "effects/sound_effect.h"
#include "effects/time/vibration_effect.h"
#include "world/objects/scene_object.h"
#include "writing/effects.h"

namespace effects {

using base::MakeRef;
using base::Ref;
using base::Value;

namespace {

int Ticks(const Playing& playing, double frames) {
  return static_cast<int>(frames * playing.effects.world.constants.frameRateScale);
}

Ref<camera::Camera> CameraOf(const Playing& playing) {
  return playing.effects.world.scene.camera().as<camera::Camera>();
}

// ---- Time and touch

void Play(const Playing& playing, const writing::TimeStop& stop) {
  playing.effects.timeStop.Play(stop.duration);
}

void Play(const Playing& playing, const writing::SlowMotion& motion) {
  playing.effects.timeSlow.Play(motion.frameRate, Ticks(playing, motion.duration));
}

void Play(const Playing& playing, const writing::PlayerPause& pause) {
  world::World& world = playing.effects.world;
  const Ref<world::DisplayObject> object(
      pause.target == "self"    ? dynamic_cast<world::DisplayObject*>(playing.source)
      : pause.target == "enemy" ? playing.context.enemy
                                : world.scene.GetObject(pause.target));
  if (!object || !object->valid()) return;
  object->pause = true;
  world.delay.DelayCall(Ticks(playing, pause.duration), [weak = base::Weak(object.get())] {
    if (const auto paused = weak.Lock()) paused->pause = false;
  });
}

void Play(const Playing& playing, const writing::Sound& written) {
  EffectManager& effects = playing.effects;
  const auto& game = effects.world.scene.currentGame();
  if ((game && !game->initOk()) || !effects.around.PlaySound) return;
  const world::SceneObject* enemy = playing.context.enemy;
  const Value& attackerSound = enemy ? enemy->totalData()["fight"]["attackerSound"] : Value();
  if (!attackerSound.isNothing() && attackerSound.toNumber() == 0) return;
  if (!effects.IsNewSound(playing.record)) return;
  const SoundEffect sound(written, effects.random);
  if (base::SafePath::Parse(sound.name)) effects.around.PlaySound(sound.name, sound.volume);
}

void Play(const Playing& playing, const writing::Vibration& vibration) {
  EffectManager& effects = playing.effects;
  const int ticks = Ticks(playing, vibration.duration);
  if (ticks <= 0 || vibration.times <= 0 || !effects.around.Vibrate) return;
  const double interval = vibration.interval ? *vibration.interval : vibration.time.value_or(0);
  effects.Own(MakeRef<VibrationEffect>(effects.world, effects.around.Vibrate, ticks,
                                       vibration.times, Ticks(playing, interval)));
}

// ---- The camera

void Play(const Playing& playing, const writing::Shake& shake) {
  constexpr int kUsual = 40;
  const auto camera = CameraOf(playing);
  if (!camera) return;
  const base::Random random(playing.effects.random.below(1 << 30));
  MakeRef<camera::CameraShake>(*camera, Ticks(playing, shake.duration),
                               shake.power == 0 ? kUsual : shake.power,
                               shake.type.value_or(camera::CameraShake::TYPE_Y), random);
}

void Play(const Playing& playing, const writing::CameraCover& cover) {
  const auto name = base::SafeName(cover.effectID);
  const auto camera = CameraOf(playing);
  if (camera && name) {
    MakeRef<camera::CameraCover>(*camera, *name, Ticks(playing, cover.duration));
  }
}

void Play(const Playing& playing, const writing::CameraMove& move) {
  if (const auto camera = CameraOf(playing)) {
    MakeRef<camera::CameraMove>(*camera, move.pos, move.speed, Ticks(playing, move.duration));
  }
}

void Play(const Playing& playing, const writing::CameraRotation& rotation) {
  if (const auto camera = CameraOf(playing)) {
    const camera::Vector degrees{rotation.rotationX, rotation.rotationY, 0};
    MakeRef<camera::CameraRotation>(*camera, degrees, rotation.speed, rotation.duration);
  }
}

// ---- In the scene

void Play(const Playing& playing, const writing::Particle& particle) {
  EffectManager& effects = playing.effects;
  auto* source = dynamic_cast<world::DisplayObject*>(playing.source);
  const bool follows = particle.follow == 1;
  if (follows ? !source : !playing.context.effectPos) return;
  const double angle = EffectManager::GetAngle(particle.angle, playing.source);
  auto settings = follows ? SuperParticle::Of(playing.record, {}, angle)
                          : SuperParticle::Of(playing.record, *playing.context.effectPos, angle,
                                              playing.context.offsetScale);
  if (follows) settings.container = source->pointer;
  if (particle.duration != 0) playing.life = particle.duration;
  if (playing.life != 0) settings.total = playing.life / effects.world.constants.frameTime;
  const int delay = Ticks(playing, particle.delay.value_or(0));
  if (delay <= 0) {
    effects.particles.Play(std::move(settings));
    return;
  }
  effects.world.delay.DelayCall(delay, [&effects, settings] { effects.particles.Play(settings); });
}

void Play(const Playing& playing, const writing::ModelEffect& model) {
  if (!playing.context.effectPos) return;
  playing.effects.models.Play(playing.record, *playing.context.effectPos,
                              EffectManager::GetAngle(model.angle, playing.source));
}

// ---- Changes of things and colours

void ChangeAttri(const Playing& playing, std::span<const std::string_view> names,
                 const writing::Change& change) {
  if (!playing.source) return;
  const auto running =
      ObjectAttri::Make(playing.effects.world, Ref<base::Host>(playing.source), names, change);
  if (running) playing.effects.Own(running);
}

void Play(const Playing& playing, const writing::ObjectAttri& change) {
  const std::string_view names[] = {change.attri};
  ChangeAttri(playing, names, change);
}

void Play(const Playing& playing, const writing::ObjectScale& change) {
  constexpr std::string_view kScales[] = {"scaleX", "scaleY", "scaleZ"};
  ChangeAttri(playing, kScales, change);
}

void Play(const Playing& playing, const writing::ObjectRotation& rotation) {
  if (!playing.source) return;
  playing.effects.Own(
      MakeRef<ObjectRotation>(playing.effects.world, Ref<base::Host>(playing.source), rotation));
}

void Play(const Playing& playing, const writing::SceneColor& colour) {
  playing.effects.ColourScene(colour);
}

void Play(const Playing& playing, const writing::Filter3D& filter) {
  playing.effects.filters.Add(playing.record, Ticks(playing, filter.duration.value_or(0)),
                              filter.filter3DID);
}

// ---- Over the picture, and behind it

void Play(const Playing& playing, const writing::ImageEffect& lines) {
  world::Map& map = playing.effects.world.map;
  playing.effects.images.Play(
      lines.type, lines.effectType, lines.playTime, [&map] { map.SetVisible(false); },
      [&map] { map.SetVisible(true); });
}

void Play(const Playing& playing, const writing::Overlay& overlay) {
  playing.effects.overlays.Show({.picture = overlay.type,
                                 .period = overlay.oneTime,
                                 .power = overlay.power,
                                 .time = overlay.time,
                                 .sound = overlay.soundName});
}

void Play(const Playing& playing, const writing::Sprite& sprite) {
  playing.effects.Own(
      MakeRef<SpriteEffect>(playing.effects.around, sprite.className, sprite.x, sprite.y));
}

template <class T>
constexpr bool kIsForHero =
    std::is_same_v<T, writing::CameraCover> || std::is_same_v<T, writing::CameraMove> ||
    std::is_same_v<T, writing::CameraRotation>;

template <class... T>
constexpr auto RowsOf(base::Kinds<T...>) {
  return std::array<std::pair<std::string_view, Kind>, sizeof...(T)>{
      {{T::kTitle.name,
        {[](const Playing& playing) { Play(playing, base::Read<T>(playing.record)); },
         kIsForHero<T>}}...}};
}

}  // namespace

const Kind* KindOf(std::string_view id) {
  static constexpr auto kKinds = RowsOf(writing::Effects());
  const auto found = std::ranges::find(kKinds, id, &std::pair<std::string_view, Kind>::first);
  return found == kKinds.end() ? nullptr : &found->second;
}

}  // namespace effects
