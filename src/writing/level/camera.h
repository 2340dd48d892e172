// camera.h
// Actions on the camera. Most are for one class of cameras, and do nothing to the others.
#pragma once

#include "writing/level/actions.h"

namespace writing {

// The class names that go with the field "camera" of "setCamera"; a new camera class needs its
// name here.
inline constexpr std::string_view kCameras[] = {"Camera",      "CameraFight", "CameraParkour",
                                                "CameraShoot", "CameraPoint", "CameraHeng",
                                                "CameraWatch"};
inline constexpr Meaning kCamera{"camera", kCameras};

struct SetCamera {
  static constexpr Title kTitle{"setCamera", "another camera looks on"};
  std::string camera;
  Value config;  // none: that of the scene
  void Fields(auto&& field) {
    field("camera", camera, Needed(kCamera));
    field("config", config);
  }
};

// The four limits have no default. They are optional in memory so that a missing one differs from
// 0, and Needed() marks them as required. A missing speed stays 30.
struct CameraZ {
  static constexpr Title kTitle{"cameraZ", "how deep the camera goes when the hero does"};
  std::optional<double> minZ, maxZ, minPlayerZ, maxPlayerZ;
  double speed = 30;
  void Fields(auto&& field) {
    field("minZ", minZ, Needed());
    field("maxZ", maxZ, Needed());
    field("minPlayerZ", minPlayerZ, Needed());
    field("maxPlayerZ", maxPlayerZ, Needed());
    field("speed", speed);
  }
};

struct CameraSetNear {
  static constexpr Title kTitle{"cameraSetNear", "nothing nearer than this is seen"};
  std::optional<double> near;
  void Fields(auto&& field) { field("near", near, Needed()); }
};

// It has no title and is no action itself: the two structs below add one each. An offset that the
// level leaves out stays empty, which is not the same as 0.
struct CameraOffset {
  std::optional<double> offsetX, offsetY, offsetZ;
  void Fields(auto&& field) {
    field("offsetX", offsetX, {"from the camera to the hero, as the next two"});
    field("offsetY", offsetY);
    field("offsetZ", offsetZ);
  }
};
struct CameraFightOffset : CameraOffset {
  static constexpr Title kTitle{"cameraFightOffset",
                                "CameraFight: it stands elsewhere; usually 162, -340, 629"};
  double speed = 30;
  // This hides the Fields of the base, so it has to call it. Without that call the three offsets
  // would be missing, and "speed" alone would be left.
  void Fields(auto&& field) {
    CameraOffset::Fields(field);
    field("speed", speed);
  }
};
// It takes over the Fields of the base unchanged: three offsets and no speed.
struct CameraFirstPerson : CameraOffset {
  static constexpr Title kTitle{"cameraFirstPerson", "CameraFight: through the hero's eyes"};
};

struct CameraDynamicTarget {
  // The first text is what a level writes as "type", letter for letter. Another spelling here
  // would no longer match the levels that use this one.
  static constexpr Title kTitle{"cameradymictarget",
                                "CameraFight: past the hero to whom he fights"};
  std::optional<double> offsetY, offsetDis;
  double offsetSpeed = 30, angle = 0;
  void Fields(auto&& field) {
    field("offsetY", offsetY);
    field("offsetSpeed", offsetSpeed);
    field("angle", angle, kDegrees);
    field("offsetDis", offsetDis);
  }
};
// The same fields as "cameradymictarget", and "id" besides. Because "id" carries kWho, WhomKey
// answers "id" for this action and "" for the other one.
struct CameraLineTarget : CameraDynamicTarget {
  static constexpr Title kTitle{"cameraLineTarget", "CameraFight: past the hero to somebody"};
  std::string id;
  void Fields(auto&& field) {
    field("id", id, Needed(kWho));
    CameraDynamicTarget::Fields(field);
  }
};

// Here "id" comes from ToSomebody, not from the dynamic target, so there is neither "angle" nor
// "offsetDis".
struct CameraVerticalTarget : ToSomebody {
  static constexpr Title kTitle{"cameraVerticalTarget",
                                "CameraFight: from the other side, the hero and somebody"};
  std::optional<double> offsetY;
  double offsetSpeed = 30;
  void Fields(auto&& field) {
    ToSomebody::Fields(field);
    field("offsetY", offsetY);
    field("offsetSpeed", offsetSpeed);
  }
};

// A meaning with words alone and no list of names, shared by the two fields below.
inline constexpr Meaning kPastTheHero{"only with \"cameraLineTarget\" or \"cameradymictarget\""};
struct SetDistanceAdd {
  static constexpr Title kTitle{"setDistanceAdd",
                                "how much farther it goes for each unit between hero and enemy"};
  // Neither is needed, so a level may give one alone; the other stays empty and can be told from
  // 0.
  std::optional<double> distanceAdd, angleAdd;
  void Fields(auto&& field) {
    field("distanceAdd", distanceAdd, kPastTheHero);
    field("angleAdd", angleAdd, kPastTheHero);
  }
};

struct SetCameraOffsetYAngle {
  static constexpr Title kTitle{"setCameraOffsetYAngle", "how steeply it looks down"};
  std::optional<double> yAngle;
  void Fields(auto&& field) {
    field("yAngle", yAngle, {"degrees; only with \"cameraLineTarget\" or \"cameradymictarget\""});
  }
};

struct SetLastLookAt {
  static constexpr Title kTitle{"setLastLookAt", "CameraHeng: where its rail ends"};
  // A point on the ground plan: x and z, with no height. Both may be missing.
  std::optional<double> lastLookX, lastLookZ;
  void Fields(auto&& field) {
    field("lastLookX", lastLookX);
    field("lastLookZ", lastLookZ);
  }
};

struct CameraCallMethod {
  static constexpr Title kTitle{"cameraCallMethod", "a method of the camera or of its script"};
  std::string funName;
  // The arguments in their order, each of whatever kind the method takes. Nothing here says how
  // many there must be, and the list may be empty.
  std::vector<Value> param;
  void Fields(auto&& field) {
    field("funName", funName, Needed({"camera method"}));
    field("param", param);
  }
};

using CameraActions =
    base::Kinds<SetCamera, CameraZ, CameraSetNear, CameraFightOffset, CameraLineTarget,
                CameraDynamicTarget, CameraVerticalTarget, CameraFirstPerson, SetDistanceAdd,
                SetCameraOffsetYAngle, SetLastLookAt, CameraCallMethod>;

}  // namespace writing
