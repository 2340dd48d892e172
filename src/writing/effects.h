// effects.h
// What a blow, a step or a level sets off to be felt, heard and seen. Roles write these records
// among their triggers; the game has a function for each (effects/kinds.cpp).
#pragma once

#include "base/fields/table.h"
#include "writing/names.h"

namespace writing {

inline constexpr std::string_view kOperators[] = {"<", "<=", "==", ">=", ">", "!=", "&", "|"};
inline constexpr Meaning kOperator{"comparison", kOperators};

// What all of them have. Those that stand in one list are rolled for apart.
struct Effect {
  static constexpr Title kTitle{"trigger", "something that a frame sets off"};
  struct Condition {
    static constexpr Title kTitle{"a condition", "\"direct\": where the hero's stick is pushed"};
    std::string attri, op;
    double value = 0;
    void Fields(auto&& field) {
      field("attri", attri, Needed());
      field("op", op, Needed(kOperator));
      field("value", value, Needed());
    }
  };
  std::string id;
  std::optional<double> rand;
  std::vector<Condition> condition;
  void Fields(auto&& field) {
    field("id", id, Needed());
    field("rand", rand, kChance);
    field("condition", condition);
  }
};

struct Lasting {
  double duration = 0;
  void Fields(auto&& field) { field("duration", duration, Needed(kFrames)); }
};

// ---- Time and touch.
struct TimeStop {
  static constexpr Title kTitle{"time", "the world stands still for a moment"};
  int duration = 0;
  void Fields(auto&& field) { field("duration", duration, Needed({"ticks"})); }
};
struct SlowMotion : Lasting {
  static constexpr Title kTitle{"motion", "the world goes slowly"};
  int frameRate = 0;
  void Fields(auto&& field) {
    Lasting::Fields(field);
    field("frameRate", frameRate, Needed());
  }
};
struct PlayerPause : Lasting {
  static constexpr Title kTitle{"playerPause", "somebody stands still for a moment"};
  std::string target;
  void Fields(auto&& field) {
    Lasting::Fields(field);
    field("target", target, Needed({"\"self\", \"enemy\", or a placement's id"}));
  }
};
struct Sound {
  static constexpr Title kTitle{"sound", "a sound, or one of several: {name: weight}"};
  Value className;
  double volume = 1;
  void Fields(auto&& field) {
    field("className", className, Needed(kSound));
    field("volume", volume);
  }
};
struct Vibration : Lasting {
  static constexpr Title kTitle{"vibration", "the device shakes in the hand"};
  int times = 1;
  std::optional<double> interval, time;  // the same under two names
  void Fields(auto&& field) {
    Lasting::Fields(field);
    field("times", times);
    field("interval", interval, kFrames);
    field("time", time, kFrames);
  }
};

// ---- The camera. All but the first only when the hero sets them off.
struct Shake : Lasting {
  static constexpr Title kTitle{"scene", "the camera shakes"};
  int power = 40;
  std::optional<int> type;
  void Fields(auto&& field) {
    Lasting::Fields(field);
    field("power", power);
    field("type", type, {"direction"});
  }
};
struct CameraCover : Lasting {
  static constexpr Title kTitle{"cameraCover", "a picture lies over the scene"};
  std::string effectID;
  void Fields(auto&& field) {
    Lasting::Fields(field);
    field("effectID", effectID, Needed(kCover));
  }
};
struct CameraMove : Lasting {
  static constexpr Title kTitle{"cameraMove", "the camera comes nearer, and goes back"};
  double pos = 0, speed = 0;
  void Fields(auto&& field) {
    Lasting::Fields(field);
    field("pos", pos, Needed());
    field("speed", speed, Needed());
  }
};
struct CameraRotation {
  static constexpr Title kTitle{"cameraRotation", "the camera goes round, and back"};
  int duration = 0;
  double rotationX = 0, rotationY = 0, speed = 0;
  void Fields(auto&& field) {
    field("duration", duration, Needed({"ticks"}));
    field("rotationX", rotationX, kDegrees);
    field("rotationY", rotationY, kDegrees);
    field("speed", speed, Needed());
  }
};

// ---- In the scene.
struct Particle {
  static constexpr Title kTitle{"particle", "a particle effect, where the blow has met"};
  std::string className;
  Value angle;
  double x = 0, y = 0, z = 0, scale = 1, rotationX = 0, rotationZ = 0, duration = 0;
  std::optional<double> delay;
  int follow = 0, isShowAll = -1;
  void Fields(auto&& field) {
    field("className", className, Needed(kParticle));
    field("x", x);
    field("y", y);
    field("z", z);
    field("angle", angle, {"degrees, or from where he looks: \"same\", \"oppo\", \"same+45\""});
    field("scale", scale);
    field("rotationX", rotationX, kDegrees);
    field("rotationZ", rotationZ, kDegrees);
    field("duration", duration);
    field("delay", delay, kFrames);
    field("follow", follow, {"1: it goes with him"});
    field("isShowAll", isShowAll);
  }
};
struct ModelEffect {
  static constexpr Title kTitle{"effect", "a model that plays once, where the blow has met"};
  std::string className;
  double x = 0, y = 0, z = 0;
  Value angle;
  void Fields(auto&& field) {
    field("className", className, Needed(kModel));
    field("x", x);
    field("y", y);
    field("z", z);
    field("angle", angle, {"degrees, or from where he looks"});
  }
};

// ---- Changes of things and colours.
struct Change {
  double speed = 0;
  std::optional<double> max;
  bool repeat = false;
  int repeatNum = -1;
  void Fields(auto&& field) {
    field("max", max, {"where it ends; without it, it never does"});
    field("speed", speed, Needed());
    field("repeat", repeat, {"back and forth"});
    field("repeatNum", repeatNum);
  }
};
struct ObjectAttri : Change {
  static constexpr Title kTitle{"objectAttri", "a number of his changes step by step"};
  std::string attri;
  void Fields(auto&& field) {
    field("attri", attri, Needed(kAttribute));
    Change::Fields(field);
  }
};
struct ObjectScale : Change {
  static constexpr Title kTitle{"objectScale", "he grows or shrinks"};
};
struct ObjectRotation {
  static constexpr Title kTitle{"objectRotation", "he goes round a point"};
  double normalX = 0, normalY = 0, normalZ = 0, speed = 0;
  std::optional<double> pointX, pointY, pointZ, max;
  bool repeat = false;
  void Fields(auto&& field) {
    field("normalX", normalX);
    field("normalY", normalY);
    field("normalZ", normalZ);
    field("pointX", pointX);
    field("pointY", pointY);
    field("pointZ", pointZ);
    field("max", max, kDegrees);
    field("speed", speed, Needed());
    field("repeat", repeat);
  }
};
struct SceneColor {
  static constexpr Title kTitle{"sceneColor", "the scene takes another colour"};
  double duration = 0;
  double redMultiplier = 1, greenMultiplier = 1, blueMultiplier = 1, alphaMultiplier = 1;
  double redOffset = 0, greenOffset = 0, blueOffset = 0, alphaOffset = 0;
  void Fields(auto&& field) {
    field("duration", duration, Needed({"ticks"}));
    field("redMultiplier", redMultiplier);
    field("greenMultiplier", greenMultiplier);
    field("blueMultiplier", blueMultiplier);
    field("alphaMultiplier", alphaMultiplier);
    field("redOffset", redOffset);
    field("greenOffset", greenOffset);
    field("blueOffset", blueOffset);
    field("alphaOffset", alphaOffset);
  }
};
// Beside these fields it has those of its filter; each number may be led to another one by the same
// name with "_dest", "_speed" and "_repeat".
struct Filter3D {
  static constexpr Title kTitle{"filter3d", "a filter lies over the scene: a blur, a glow, a tone"};
  static constexpr bool kIsOpen = true;
  std::string className, filter3DID;
  std::optional<double> duration;
  void Fields(auto&& field) {
    field("className", className, Needed(kFilter));
    field("duration", duration, kFrames);
    field("filter3DID", filter3DID, {"a name of its own, for \"delFilter3d\""});
  }
};

// ---- Over the picture, and behind it.
struct ImageEffect {
  static constexpr Title kTitle{"imageEffect", "painted lines take the place of the scene"};
  int type = 0, effectType = 0;
  double playTime = 0;
  void Fields(auto&& field) {
    field("type", type, Needed({"1 to 4"}));
    field("effectType", effectType);
    field("playTime", playTime, Needed({"seconds"}));
  }
};
struct Overlay {
  static constexpr Title kTitle{"stelviIMG", "a picture pulses over the whole screen"};
  std::string type, soundName;
  int oneTime = 0, power = 0, time = 0;
  void Fields(auto&& field) {
    field("type", type, Needed(kOverlay));
    field("oneTime", oneTime, Needed({"ticks of one pulse"}));
    field("power", power, Needed());
    field("time", time, Needed({"ticks; below 0 for ever"}));
    field("soundName", soundName, kSound);
  }
};
struct Sprite {
  static constexpr Title kTitle{"sprite", "a picture of the library over the fight"};
  std::string className;
  double x = 0, y = 0;
  void Fields(auto&& field) {
    field("className", className, Needed(kSymbol));
    field("x", x);
    field("y", y);
  }
};

using Effects =
    base::Kinds<TimeStop, SlowMotion, PlayerPause, Sound, Vibration, Shake, CameraCover, CameraMove,
                CameraRotation, Particle, ModelEffect, ObjectAttri, ObjectScale, ObjectRotation,
                SceneColor, Filter3D, ImageEffect, Overlay, Sprite>;
const base::FieldTable& EffectTable();  // of these alone
using EffectList = base::ListOf<&EffectTable>;

}  // namespace writing
