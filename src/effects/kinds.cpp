#include "effects/kinds.h"

#include <algorithm>
#include <cmath>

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

namespace effects {

using base::MakeRef;
using base::Ref;
using base::Value;

namespace {

// Frames of the data, in ticks.
int Ticks(const Playing& playing, const char* key, int missing = 0) {
  const Value& frames = playing.record[key];
  if (frames.isNothing()) return missing;
  return static_cast<int>(frames.toNumber() * playing.effects.world.constants.frameRateScale);
}

Ref<camera::Camera> CameraOf(const Playing& playing) {
  return playing.effects.world.scene.camera().as<camera::Camera>();
}

void PlaySound(const Playing& playing) {
  EffectManager& effects = playing.effects;
  const auto& game = effects.world.scene.currentGame();
  if ((game && !game->initOk()) || !effects.around.PlaySound) return;
  const world::SceneObject* enemy = playing.context.enemy;
  const Value& attackerSound = enemy ? enemy->totalData()["fight"]["attackerSound"] : Value();
  if (!attackerSound.isNothing() && attackerSound.toNumber() == 0) return;
  if (!effects.IsNewSound(playing.record)) return;
  const SoundEffect sound(playing.record, effects.random);
  if (base::SafePath::Parse(sound.name)) effects.around.PlaySound(sound.name, sound.volume);
}

void Pause(const Playing& playing) {
  const std::string target = playing.record["target"].textOr("");
  world::World& world = playing.effects.world;
  const Ref<world::DisplayObject> object(
      target == "self"    ? dynamic_cast<world::DisplayObject*>(playing.source)
      : target == "enemy" ? playing.context.enemy
                          : world.scene.GetObject(target));
  if (!object || !object->valid()) return;
  object->pause = true;
  world.delay.DelayCall(Ticks(playing, "duration"), [weak = base::Weak(object.get())] {
    if (const auto paused = weak.Lock()) paused->pause = false;
  });
}

void Vibrate(const Playing& playing) {
  EffectManager& effects = playing.effects;
  const int ticks = Ticks(playing, "duration"), times = playing.record["times"].intOr(1);
  if (ticks <= 0 || times <= 0 || !effects.around.Vibrate) return;
  const char* const interval = playing.record["interval"].isNothing() ? "time" : "interval";
  effects.Own(MakeRef<VibrationEffect>(effects.world, effects.around.Vibrate, ticks, times,
                                       Ticks(playing, interval)));
}

void PlayParticle(const Playing& playing) {
  const Value& record = playing.record;
  EffectManager& effects = playing.effects;
  auto* source = dynamic_cast<world::DisplayObject*>(playing.source);
  const bool follows = record["follow"].toInt() == 1;
  if (follows ? !source : !playing.context.effectPos) return;
  const double angle = EffectManager::GetAngle(record["angle"], playing.source);
  auto settings = follows ? SuperParticle::Of(record, {}, angle)
                          : SuperParticle::Of(record, *playing.context.effectPos, angle,
                                              playing.context.offsetScale);
  if (follows) settings.container = source->pointer;
  if (const double life = record["duration"].numberOr(0); life != 0) playing.life = life;
  if (playing.life != 0) settings.total = playing.life / effects.world.constants.frameTime;
  const int delay = Ticks(playing, "delay");
  if (delay <= 0) {
    effects.particles.Play(std::move(settings));
    return;
  }
  effects.world.delay.DelayCall(delay, [&effects, settings] { effects.particles.Play(settings); });
}

void PlayModel(const Playing& playing) {
  if (!playing.context.effectPos) return;
  playing.effects.models.Play(playing.record, *playing.context.effectPos,
                              EffectManager::GetAngle(playing.record["angle"], playing.source));
}

void ChangeAttri(const Playing& playing, std::span<const std::string_view> names) {
  if (!playing.source) return;
  const auto change = ObjectAttri::Make(playing.effects.world, Ref<base::Host>(playing.source),
                                        names, playing.record);
  if (change) playing.effects.Own(change);
}

constexpr std::pair<std::string_view, Kind> kKinds[] = {
    // ---- Time and touch.
    {"time", {[](const Playing& p) { p.effects.timeStop.Play(p.record["duration"].toInt()); }}},
    {"motion",
     {[](const Playing& p) {
       p.effects.timeSlow.Play(p.record["frameRate"].toInt(), Ticks(p, "duration"));
     }}},
    {"playerPause", {Pause}},
    {"sound", {PlaySound}},
    {"vibration", {Vibrate}},

    // ---- The camera.
    {"scene",
     {[](const Playing& p) {
       constexpr int kUsual = 40;
       const int power = p.record["power"].toInt();
       if (const auto camera = CameraOf(p)) {
         const base::Random random(p.effects.random.below(1 << 30));
         MakeRef<camera::CameraShake>(*camera, Ticks(p, "duration"), power == 0 ? kUsual : power,
                                      p.record["type"].intOr(camera::CameraShake::TYPE_Y), random);
       }
     }}},
    {"cameraCover",
     {[](const Playing& p) {
        const auto name = base::SafeName(p.record["effectID"].textOr(""));
        const auto camera = CameraOf(p);
        if (camera && name) MakeRef<camera::CameraCover>(*camera, *name, Ticks(p, "duration"));
      },
      true}},
    {"cameraMove",
     {[](const Playing& p) {
        if (const auto camera = CameraOf(p)) {
          MakeRef<camera::CameraMove>(*camera, p.record["pos"].toNumber(),
                                      p.record["speed"].toNumber(), Ticks(p, "duration"));
        }
      },
      true}},
    {"cameraRotation",
     {[](const Playing& p) {
        if (const auto camera = CameraOf(p)) {
          const camera::Vector degrees{p.record["rotationX"].numberOr(0),
                                       p.record["rotationY"].numberOr(0), 0};
          MakeRef<camera::CameraRotation>(*camera, degrees, p.record["speed"].toNumber(),
                                          p.record["duration"].toInt());
        }
      },
      true}},

    // ---- In the scene.
    {"particle", {PlayParticle}},
    {"effect", {PlayModel}},

    // ---- Changes of things and colours.
    {"objectAttri",
     {[](const Playing& p) {
       const std::string name = p.record["attri"].textOr("");
       const std::string_view names[] = {name};
       ChangeAttri(p, names);
     }}},
    {"objectScale",
     {[](const Playing& p) {
       constexpr std::string_view kScales[] = {"scaleX", "scaleY", "scaleZ"};
       ChangeAttri(p, kScales);
     }}},
    {"objectRotation",
     {[](const Playing& p) {
       if (!p.source) return;
       p.effects.Own(MakeRef<ObjectRotation>(p.effects.world, Ref<base::Host>(p.source), p.record));
     }}},
    {"sceneColor", {[](const Playing& p) { p.effects.ColourScene(p.record); }}},
    {"filter3d",
     {[](const Playing& p) {
       p.effects.filters.Add(p.record, Ticks(p, "duration"), p.record["filter3DID"].textOr(""));
     }}},

    // ---- Over the picture, and behind it.
    {"imageEffect",
     {[](const Playing& p) {
       world::Map& map = p.effects.world.map;
       p.effects.images.Play(
           p.record["type"].toInt(), p.record["effectType"].toInt(),
           p.record["playTime"].numberOr(0), [&map] { map.SetVisible(false); },
           [&map] { map.SetVisible(true); });
     }}},
    {"stelviIMG",
     {[](const Playing& p) {
       p.effects.overlays.Show({.picture = p.record["type"].textOr(""),
                                .period = p.record["oneTime"].toInt(),
                                .power = p.record["power"].toInt(),
                                .time = p.record["time"].toInt(),
                                .sound = p.record["soundName"].textOr("")});
     }}},
    {"sprite",
     {[](const Playing& p) {
       p.effects.Own(MakeRef<SpriteEffect>(p.effects.around, p.record["className"].textOr(""),
                                           p.record["x"].numberOr(0), p.record["y"].numberOr(0)));
     }}},
};

}  // namespace

const Kind* KindOf(std::string_view id) {
  const auto found = std::find_if(std::begin(kKinds), std::end(kKinds),
                                  [&](const auto& kind) { return kind.first == id; });
  return found == std::end(kKinds) ? nullptr : &found->second;
}

}  // namespace effects
