// film.h
// The steps of a cut-scene: the list in its file `taskList.cft`. Each kind of step has a class in
// cutscene/nodes.
#pragma once

#include <cmath>

#include "base/fields/table.h"
#include "writing/names.h"

namespace writing {

inline constexpr Meaning kFigure{"figure"};  // one that stands there, or a placement of the level
inline constexpr Meaning kSource{"file of that name in the list of this cut-scene"};
inline constexpr Meaning kPoint{"\"x,y,z\""};
inline constexpr Meaning kSeconds{"seconds"};

// What all of them have.
struct FilmStep {
  static constexpr Title kTitle{"step", "something that happens in a cut-scene"};
  int id = 0, idPrevType = 0;
  std::string action;
  bool isInStop = true;
  void Fields(auto&& field) {
    field("id", id, Needed());
    field("idPrevType", idPrevType, {"the step, or the branch, after which it begins"});
    field("action", action, Needed());
    field("isInStop", isInStop, {"begins anew when the game comes back from a break"});
  }
};
// It takes the time between the two.
struct Duration {
  double beginTime = 0, endTime = 0;
  void Fields(auto&& field) {
    field("beginTime", beginTime, kSeconds);
    field("endTime", endTime, kSeconds);
  }
};
struct Nothing {
  void Fields(auto&&) {}
};

// ---- How it goes on.
struct AddTouchListener : Nothing {
  static constexpr Title kTitle{"addTouchLisner", "two taps skip the rest"};
};
struct Switch {
  bool isOpen = false;
  void Fields(auto&& field) { field("isOpen", isOpen, Needed()); }
};
struct AddSkip : Switch {
  static constexpr Title kTitle{"addSkip", "here begins what is played after a skip"};
};
struct AddRestart : Switch {
  static constexpr Title kTitle{"addRestart", "here it goes on after a break"};
};
struct CompleteFun : Nothing {
  static constexpr Title kTitle{"completeFun", "the cut-scene is over"};
};
struct HideProgress {
  static constexpr Title kTitle{"hideProgress",
                                "the loading screen goes, and then a branch begins"};
  int actionId = 0;
  void Fields(auto&& field) { field("actionId", actionId, {"the branch"}); }
};
struct TimeDelay {
  static constexpr Title kTitle{"timeDelay", "it waits, half a second at least"};
  double time = 0;
  void Fields(auto&& field) { field("time", time, Needed(kSeconds)); }
};

// ---- Sounds.
struct SoundPlay : Duration {
  static constexpr Title kTitle{"soundPlay", "a sound, which is over when it ends"};
  std::string soundID;
  int curType = 0;
  double volume = 0, delayTime = 0;
  void Fields(auto&& field) {
    field("soundID", soundID, Needed(kSource));
    field("curType", curType, {"0 the part between the times, 1 and 2 all of it"});
    field("volume", volume, {"0: 1"});
    field("delayTime", delayTime, kSeconds);
    Duration::Fields(field);
  }
};
struct SoundStop {
  static constexpr Title kTitle{"soundStop", "a sound ends"};
  std::string soundPlayIndexId = "none";
  void Fields(auto&& field) {
    field("soundPlayIndexId", soundPlayIndexId, Needed({"id of its step"}));
  }
};
struct FreeSoundPlay {
  static constexpr Title kTitle{"freeSoundPlay", "a sound for which nobody waits"};
  std::string soundID;
  void Fields(auto&& field) { field("soundID", soundID, Needed(kSource)); }
};

// ---- Particles.
struct OfParticle {
  std::string className;
  void Fields(auto&& field) { field("className", className, Needed(kParticle)); }
};
struct PalyParticle : OfParticle {
  static constexpr Title kTitle{"palyParticle", "a particle effect at a place of the world"};
  double particleX = 0, particleY = 0, particleZ = 0, scale = 0;
  void Fields(auto&& field) {
    OfParticle::Fields(field);
    field("particleX", particleX);
    field("particleY", particleY);
    field("particleZ", particleZ);
    field("scale", scale, {"0: 1"});
  }
};
struct StopParticle : OfParticle {
  static constexpr Title kTitle{"stopParticle", "it ends"};
};

// ---- Figures.
struct AddRole {
  static constexpr Title kTitle{"addRoleAbsolute", "a figure comes, or is placed anew"};
  std::string roleID, sourceName, pos, scale;
  double roate = 0;
  bool visable = true;
  std::optional<int> useShadow;
  int localType = 0;
  void Fields(auto&& field) {
    field("roleID", roleID, Needed({"its name; a placement's id: he himself"}));
    field("sourceName", sourceName, kRole);
    field("pos", pos, kPoint);
    field("scale", scale, kPoint);
    field("roate", roate, kDegrees);
    field("visable", visable);
    field("useShadow", useShadow);
    field("localType", localType, {"on the screen from: 1 the left edge, 2 the right one"});
  }
};
struct AddRoleRelativeHero : AddRole {
  static constexpr Title kTitle{"addRoleRelativeHero", "the same, beside where the hero stood"};
};
struct AddRoleRelativeScreen : AddRole {
  static constexpr Title kTitle{"addRoleRelativeScreen",
                                "the same, beside the hero or an edge of the screen"};
};
struct AddHeroFromGame : AddRole {
  static constexpr Title kTitle{"addHeroFromGameAbsolute", "a second one of the hero"};
};
struct OfFigure {
  std::string roleID;
  void Fields(auto&& field) { field("roleID", roleID, Needed(kFigure)); }
};
struct RoleMove : OfFigure {
  std::string pos, relativeRoleID, moveAction = "run";
  int localType = 0;
  std::optional<int> speed;
  bool playReady = false;
  void Fields(auto&& field) {
    OfFigure::Fields(field);
    field("pos", pos, kPoint);
    field("speed", speed);
    field("moveAction", moveAction, kRoleAction);
    field("playReady", playReady, {"he stands ready when he is there"});
    field("localType", localType, {"0 beside the hero, 1 the left edge, 2 the right one"});
    field("relativeRoleID", relativeRoleID, kFigure);
  }
};
struct RoleMoveRelativeScreen : RoleMove {
  static constexpr Title kTitle{"roleMoveRelativeScreen",
                                "a figure walks to a point of the screen"};
};
struct RoleMoveRelativeRole : RoleMove {
  static constexpr Title kTitle{"roleMoveRelativeRole", "a figure walks to another one"};
};
struct GeDouRoleAction : OfFigure {
  static constexpr Title kTitle{"geDouRoleAction", "a figure plays an action"};
  std::string roleAction, actionInsert;
  int time = 0;
  void Fields(auto&& field) {
    OfFigure::Fields(field);
    field("roleAction", roleAction, Needed(kRoleAction));
    field("time", time, {"how often more; -1 for ever"});
    field("actionInsert", actionInsert, {"branches that begin meanwhile: \"FRAME,BRANCH;…\""});
  }
};
struct GeDouRoleRemove : OfFigure {
  static constexpr Title kTitle{"geDouRoleRemove", "a figure goes"};
};
struct AddOrRemoveAllRole {
  static constexpr Title kTitle{"addOrRemoveAllRole",
                                "the hero and all who fight are seen, or not"};
  bool isShow = true;
  void Fields(auto&& field) { field("isShow", isShow); }
};

// ---- Scenes.
struct AddScene {
  static constexpr Title kTitle{"addGedouAddScene", "another scene takes the place of the stage's"};
  std::string sourceName;
  void Fields(auto&& field) { field("sourceName", sourceName, Needed(kScene)); }
};
struct RemoveScene : Nothing {
  static constexpr Title kTitle{"geDouSceneRemove", "it goes"};
};

// ---- The camera.
struct NewCamera {
  static constexpr Title kTitle{"newCamera",
                                "the cut-scene has a camera of its own, or gives it back"};
  bool isNew = true;
  void Fields(auto&& field) { field("isNew", isNew); }
};
struct CameraWay : Duration {
  std::string lookAtPosition, roleID;
  int panAngle = 0, tiltAngle = 0, distance = 0;
  bool isOrbitControl = true;
  void Fields(auto&& field) {
    field("panAngle", panAngle, {"degrees; 180 is the side from which a fight is seen"});
    field("tiltAngle", tiltAngle, kDegrees);
    field("distance", distance);
    field("lookAtPosition", lookAtPosition, kPoint);
    field("roleID", roleID, kFigure);
    field("isOrbitControl", isOrbitControl, {"no: it is there at once"});
    Duration::Fields(field);
  }
};
struct CameraRelativeOld : CameraWay {
  static constexpr Title kTitle{"cameraRelativeOld",
                                "the camera goes, counted from the picture of the fight"};
};
struct RotateCamera : CameraWay {
  static constexpr Title kTitle{"rotateCamera", "the same, and looks at somebody"};
};
struct CameraRelativeRole : CameraWay {
  static constexpr Title kTitle{"cameraRelativeRole", "the camera goes round somebody"};
  std::optional<std::string> upAxisVecStr;
  void Fields(auto&& field) {
    CameraWay::Fields(field);
    field("upAxisVecStr", upAxisVecStr, kPoint);
  }
};
struct ShakeCamera {
  static constexpr Title kTitle{"shakeCamera", "the camera shakes"};
  int times = 0;
  double offset = 0, speed = 0, interval = 0;
  void Fields(auto&& field) {
    field("times", times, {"0 for ever"});
    field("offset", offset);
    field("speed", speed, kSeconds);
    field("interval", interval, kSeconds);
  }
};
struct StopShakeCamera : Nothing {
  static constexpr Title kTitle{"stopShakeCamera", "it stops"};
};

// ---- Pictures over the scene. `sourceId` is the name that they get.
struct OfPicture {
  std::string sourceId;
  void Fields(auto&& field) { field("sourceId", sourceId, Needed()); }
};
struct AddBackImage : OfPicture {
  static constexpr Title kTitle{"addBackImage", "a still picture"};
  std::string backName;
  bool isFillWithScreen = false;
  void Fields(auto&& field) {
    OfPicture::Fields(field);
    field("backName", backName, Needed(kSource));
    field("isFillWithScreen", isFillWithScreen);
  }
};
struct EaseBackImage : OfPicture, Duration {
  static constexpr Title kTitle{"easeFlowBackImage", "it grows, turns or fades"};
  double scaleEnd = NAN, alphaEnd = NAN, rotateEnd = NAN;
  void Fields(auto&& field) {
    OfPicture::Fields(field);
    field("scaleEnd", scaleEnd);
    field("alphaEnd", alphaEnd);
    field("rotateEnd", rotateEnd, {"radians"});
    Duration::Fields(field);
  }
};
struct RemoveBackImage : OfPicture {
  static constexpr Title kTitle{"removeBackImage", "it goes"};
};

// ---- Black bars and curtains. Places and sizes are shares of the screen.
struct OfQuad {
  std::string backName;
  void Fields(auto&& field) { field("backName", backName, Needed()); }
};
struct BlackQuad : OfQuad {
  static constexpr Title kTitle{"blackQuad", "a black bar, or a curtain"};
  double posX = 0, posY = 0, useWidth = 0, useHeight = 0;
  void Fields(auto&& field) {
    OfQuad::Fields(field);
    field("posX", posX);
    field("posY", posY);
    field("useWidth", useWidth, {"0: 1"});
    field("useHeight", useHeight, {"0: 1"});
  }
};
struct BlackQuadTween : Duration {
  static constexpr Title kTitle{"blackQuadTween", "it moves or fades"};
  std::string quadName;
  double moveX = 0, moveY = 0, alpha = -1;
  void Fields(auto&& field) {
    field("quadName", quadName, Needed());
    field("moveX", moveX);
    field("moveY", moveY);
    field("alpha", alpha, {"below 0: as it is"});
    Duration::Fields(field);
  }
};
struct RemoveBlackQuad : OfQuad {
  static constexpr Title kTitle{"removeBlackQuadTween", "it goes"};
};

// ---- Texts.
struct AddRollText : OfPicture {
  static constexpr Title kTitle{"addRollShowTxt", "a picture of text, still covered"};
  std::string txtName;
  int typeId = 0;
  void Fields(auto&& field) {
    OfPicture::Fields(field);
    field("txtName", txtName, Needed(kSource));
    field("typeId", typeId, {"1: in the middle"});
  }
};
inline constexpr std::string_view kStrokes[] = {"w", "h", "w_h", "h_w"};
struct ShowRollText : OfPicture, Duration {
  static constexpr Title kTitle{"showRollShowTxt", "it is uncovered, as if somebody wrote it"};
  std::string type;
  int direction = 0;
  double beginPos = 0, endPos = 0;
  void Fields(auto&& field) {
    OfPicture::Fields(field);
    field("type", type, Needed({"way", kStrokes}));
    field("direction", direction, {"-1: backwards"});
    field("beginPos", beginPos);
    field("endPos", endPos);
    Duration::Fields(field);
  }
};
struct RemoveRollText : OfPicture {
  static constexpr Title kTitle{"removeRollShowTxt", "it goes"};
};
struct Message : Duration {
  static constexpr Title kTitle{"message", "a line of text, of at most 30 letters"};
  std::string msg;
  double delayTime = 0;
  void Fields(auto&& field) {
    field("msg", msg, Needed());
    field("delayTime", delayTime, kSeconds);
    Duration::Fields(field);
  }
};

const base::FieldTable& StepTable();

}  // namespace writing
