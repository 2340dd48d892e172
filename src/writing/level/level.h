// level.h
// The description of a level: its file `data`, or what a script's `GetGameInfo` gives.
#pragma once

#include <cmath>

#include "writing/level/camera.h"
#include "writing/level/controls.h"
#include "writing/level/events.h"
#include "writing/level/objects.h"

namespace writing {

// Ground on which somebody acts. Without a height he keeps his own.
struct ActiveArea {
  static constexpr Title kTitle{"an active area", "ground on which somebody acts"};
  // All four numbers of the rectangle are marked Needed, so the zeros here are starting values and
  // not a default area.
  double x = 0, z = 0, width = 0, depth = 0;
  // An optional keeps "not given" apart from a written 0: a y of 0 is a real level, an empty y is
  // no level at all. Read them only after has_value().
  std::optional<double> y, height;
  // Each key is handed over together with a reference to its member, so one list serves whatever
  // visitor is passed in. A member that is left out here stays unknown to every visitor.
  void Fields(auto&& field) {
    field("x", x, Needed());
    field("z", z, Needed());
    field("width", width, Needed());
    field("depth", depth, Needed());
    field("y", y);
    field("height", height);
  }
};

inline constexpr std::string_view kShowTypes[] = {"now", ""};
inline constexpr Meaning kShowType{"showType", kShowTypes};
inline constexpr std::string_view kTypes[] = {"Monster", "DisplayObject", "Gold", "PropObject"};
inline constexpr Meaning kType{"type of classes", kTypes};
inline constexpr std::string_view kInputs[] = {"ArcadeInput", "GameUserAiInput", "InputBase", ""};
inline constexpr Meaning kInput{"input", kInputs};

// ---- Who stands where.
struct Placement : Place {
  static constexpr Title kTitle{"a placement", "an opponent or a thing, and its place"};
  // The class is not named directly but drawn from a list. The names in idArr are of the kind
  // kClass, a name of the same level, and the classes themselves are the Fighters in
  // Level::monsters.
  struct Choice {
    static constexpr Title kTitle{"className", "one of these classes, by chance"};
    int mode = 0;
    std::vector<std::string> idArr;
    void Fields(auto&& field) {
      field("mode", mode, {"0"});
      field("idArr", idArr, Needed(kClass));
    }
  };
  std::string id, showType, areaID, blendMode;
  std::optional<std::string> titleFormat;
  Choice className;
  // isRandom takes its room from activeAreas, and clearArea takes its victims from areaID, so each
  // of these flags means something only together with the other field.
  bool dynamic = false, isBoss = false, fly = false, clearArea = false, isRandom = false;
  // These stay empty when no rotation is given, which differs from a rotation of 0 degrees.
  std::optional<double> rotationX, rotationY, rotationZ;
  Value character;
  std::vector<ActiveArea> activeAreas;
  std::optional<int> activeAreasIndex;
  // In these events "self" is this placement, since that word names whoever the event belongs to.
  Events event;
  // This hides Place::Fields, so the base has to be called by name, or the six fields of the place
  // would not be visited. Since `field` has a name, it is passed on as an lvalue, and the base
  // works on the same visitor, not on a copy.
  void Fields(auto&& field) {
    field("id", id);
    field("className", className, Needed());
    field("showType", showType, kShowType);
    Place::Fields(field);
    field("rotationX", rotationX, kDegrees);
    field("rotationY", rotationY, kDegrees);
    field("rotationZ", rotationZ, kDegrees);
    field("character", character, kCharacter);
    field("areaID", areaID, {"the wave that he belongs to, for \"areaClear\""});
    // If three placements share the areaID "w1" and one of them has clearArea, his fall takes the
    // other two with him.
    field("clearArea", clearArea, {"all of his areaID fall with him"});
    field("isBoss", isBoss);
    field("dynamic", dynamic, {"each time another one comes"});
    field("fly", fly);
    field("activeAreas", activeAreas);
    field("isRandom", isRandom, {"he comes somewhere in his active areas"});
    field("activeAreasIndex", activeAreasIndex);
    field("titleFormat", titleFormat);
    field("blendMode", blendMode);
    field("event", event);
  }
};

// ---- What stands there.
struct Fighter {
  static constexpr Title kTitle{"a class", "opponents or things that are alike"};
  std::string id, type, url, name, headPic, input, groupID, censusId;
  std::vector<std::string> noAttackGroupID;

  // NAN marks a value that was not given, as 0 could be meant. It equals nothing, itself included,
  // so test it with std::isnan and never with ==. A sum or product with it is NAN again. crit
  // counts in per cent, so 5 is 5 in 100, while critFactor is a plain factor.
  double life = NAN, attack = NAN, defence = NAN, crit = 5, critFactor = 1.2, score = 0;
  std::optional<double> maxLife, speed;
  // isAttack and isBeAttacked start at 0, so a class whose blows hurt, or who can be hit, has to
  // say 1. They are whole numbers and not flags, unlike noHitedLife below.
  int attackedTimeBase = 0, hideTimeBase = 0, isAttack = 0, isBeAttacked = 0;
  bool noHitedLife = false;
  std::optional<double> breakOffEnemyWeight, attackOutOther, attackOutSelf, wushuangFrameRateFactor,
      wushuangGlobalFrameRateFactor, wushuangValueAttackFactor, wushuangValueDefenceFactor,
      wushuangTime, wushuangMax, yuanZhuFree;
  bool aiValid = true, faceToMaster = false, readyToMaster = false;

  double scale = 0;
  std::optional<std::string> angleMode;
  // Zero does not mean "off" throughout: showLifeMode 0 shows the life when he is hit, and 1 is
  // the value that hides it. preload starts at 1, so loading the model late has to be asked for
  // with 0.
  int useShadow = 1, showLifeMode = 0, attackRangeMode = 0, preload = 1, preloadParticle = 1;
  // There are three states here: not given, false and true. `if (lightShadows)` asks whether a
  // value is present and is true for a written false as well, so look at the value itself.
  std::optional<bool> lightShadows, lightPicker;
  bool cartoon = true, isShowAll = false, showName = false;
  std::vector<double> colorMatrix;
  // When it is given, the rules of ActiveArea hold inside it: x, z, width and depth are needed, y
  // and height are not.
  std::optional<ActiveArea> heightArea;
  std::string attackRangeAction, effectId;
  Value envmap, diffuseTexture, diffuseTextureMask, diffuseTextureMethod, diffuseTextureAlpha;

  // The order here is not that of the members: effectId, for one, comes with the fighting values.
  // The strings are the keys of the data, so a member may be renamed freely, but a changed string
  // is another key.
  void Fields(auto&& field) {
    field("id", id, {"counted by \"dieClasstimes\""});
    field("type", type, kType);
    field("url", url, Needed(kRole));
    field("name", name);
    field("showName", showName);
    field("headPic", headPic, kFile);
    field("input", input, kInput);
    field("groupID", groupID, {"who fights on the same side"});
    field("noAttackGroupID", noAttackGroupID, {"sides that he spares"});
    field("censusId", censusId, {"counted in the result"});

    field("life", life);
    field("maxLife", maxLife);
    field("attack", attack);
    field("defence", defence);
    field("crit", crit, {"per cent"});
    field("critFactor", critFactor);
    field("speed", speed);
    field("score", score);
    field("isAttack", isAttack, {"1: his blows hurt"});
    field("isBeAttacked", isBeAttacked, {"1: he can be hit"});
    field("noHitedLife", noHitedLife);
    field("attackedTimeBase", attackedTimeBase, kFrames);
    field("hideTimeBase", hideTimeBase, kFrames);
    field("breakOffEnemyWeight", breakOffEnemyWeight);
    field("attackOutOther", attackOutOther);
    field("attackOutSelf", attackOutSelf);
    field("wushuangFrameRateFactor", wushuangFrameRateFactor);
    field("wushuangGlobalFrameRateFactor", wushuangGlobalFrameRateFactor);
    field("wushuangValueAttackFactor", wushuangValueAttackFactor);
    field("wushuangValueDefenceFactor", wushuangValueDefenceFactor);
    field("wushuangTime", wushuangTime);
    field("wushuangMax", wushuangMax);
    field("yuanZhuFree", yuanZhuFree);
    field("aiValid", aiValid);
    field("faceToMaster", faceToMaster);
    field("readyToMaster", readyToMaster);
    field("effectId", effectId, {"what a shot of it plays"});

    field("scale", scale);
    // kAngleMode is declared in objects.h beside SetAngleMode, so the class, the hero and the
    // action share one list of modes.
    field("angleMode", angleMode, kAngleMode);
    field("useShadow", useShadow);
    field("lightShadows", lightShadows);
    field("lightPicker", lightPicker);
    field("cartoon", cartoon);
    field("colorMatrix", colorMatrix);
    field("heightArea", heightArea);
    field("isShowAll", isShowAll);
    field("showLifeMode", showLifeMode, {"0 when hit, 1 never, 2 always"});
    field("attackRangeMode", attackRangeMode);
    field("attackRangeAction", attackRangeAction, kRoleAction);
    field("envmap", envmap);
    field("diffuseTexture", diffuseTexture, kFile);
    field("diffuseTextureMask", diffuseTextureMask, kFile);
    field("diffuseTextureMethod", diffuseTextureMethod);
    field("diffuseTextureAlpha", diffuseTextureAlpha);
    field("preload", preload, {"0: his model is loaded when he comes"});
    field("preloadParticle", preloadParticle);
  }
};
// ---- What actions switch on and off.
inline constexpr std::string_view kAxes[] = {"x", "y", "z"};
// The line is the plane where the axis in `type` has the value `param`: type "x" with param 500 is
// the plane x = 500. What it does there is chosen by the separate fields stop, cameraLine and
// object.
struct SceneLine {
  static constexpr Title kTitle{"a scene line", "a line across the scene, which may hold the hero"};
  std::string type, object;
  double param = 0, cameraLineOffset = 0;
  bool stop = false, cameraEdge = false;
  // The member is called automatic because `auto` is a keyword; its key is still "auto". The two
  // numbers count the edges in opposite order: automatic 1 is the left edge and 2 the right, while
  // cameraLine 1 is the right edge and 2 the left. So 1 and 2 must not be carried over from one to
  // the other.
  int automatic = 0, cameraLine = 0;
  void Fields(auto&& field) {
    field("type", type, Needed({"axis", kAxes}));
    field("param", param);
    field("stop", stop, {"it holds who comes there"});
    field("auto", automatic, {"1 left edge of the picture, 2 right edge, 3 from the hero on"});
    field("cameraLine", cameraLine, {"it holds the camera: 1 at its right edge, 2 at its left"});
    field("cameraLineOffset", cameraLineOffset);
    field("object", object, kPlacement);
    field("cameraEdge", cameraEdge);
  }
};
struct SceneArea {
  static constexpr Title kTitle{"a scene area", "a box that the hero enters; sides may be open"};
  double time = 0;
  // An empty side is open. With minX = 100 alone, a hero at x = 250 is inside at any y and z, and
  // one at x = 50 is not. A 0 would be a wall at 0, so these must not turn into plain doubles.
  std::optional<double> minX, maxX, minY, maxY, minZ, maxZ;
  void Fields(auto&& field) {
    // Counted in frames at 30 a second, so 60 is two seconds.
    field("time", time, kFrames);
    field("minX", minX);
    field("maxX", maxX);
    field("minY", minY);
    field("maxY", maxY);
    field("minZ", minZ);
    field("maxZ", maxZ);
  }
};
struct StaticTime {
  static constexpr Title kTitle{"a stand-still timer", "how long the hero must not move"};
  double time = 0;
  // The unit is given as ticks and not as kFrames, so do not take it for granted that numbers can
  // be moved between this timer and a SceneArea.
  void Fields(auto&& field) { field("time", time, Needed({"ticks"})); }
};

// ---- The scene, and what this level changes in it.
inline constexpr std::string_view kSceneCameras[] = {"Camera",      "CameraFight", "CameraParkour",
                                                     "CameraShoot", "CameraPoint", "CameraHeng",
                                                     "CameraWatch", "none"};
struct CameraSettings {
  static constexpr Title kTitle{"camera", "how the scene is seen"};
  // `kind` is filled under the key "class", which as a keyword cannot name a member.
  std::string kind, scriptID, script;
  bool effect = false;
  Value lookStart, lookEnd, postionStart, postionEnd, look, postion, pointArr;
  // The Windows headers define near and far as empty macros. They must not be in force where this
  // struct is read, or these two names vanish from the declaration.
  std::optional<double> near, far, lookAtOffsetX, lookHeight, playerLookScaleY;
  std::optional<double> offsetX, offsetY, offsetZ, minY, maxY, minZ, maxZ, minPlayerZ, maxPlayerZ;
  std::optional<double> lineOffsetX, lineOffsetZ;
  std::optional<double> pointMove, distancePianScale, lookPianScale, minDistance, maxDistance;
  // Some descriptions below speak of "the next two" or "the next three", so they depend on the
  // order of these calls. A new field must not be put inside such a group, and a group moves as a
  // whole.
  void Fields(auto&& field) {
    field("class", kind, {"camera", kSceneCameras});
    field("near", near);
    field("far", far);
    field("lookAtOffsetX", lookAtOffsetX);
    field("lookHeight", lookHeight);
    field("playerLookScaleY", playerLookScaleY);
    field("minY", minY);
    field("maxY", maxY);
    field("minZ", minZ);
    field("maxZ", maxZ);
    field("minPlayerZ", minPlayerZ);
    field("maxPlayerZ", maxPlayerZ);
    field("lineOffsetX", lineOffsetX, {"how far opponents keep in sight"});
    field("lineOffsetZ", lineOffsetZ);
    // The group is offsetX, offsetY and offsetZ.
    field("offsetX", offsetX, {"of \"CameraFight\", as the next two"});
    field("offsetY", offsetY);
    field("offsetZ", offsetZ);
    // The next three are pointMove, distancePianScale and lookPianScale.
    field("pointArr", pointArr, {"rail of \"CameraHeng\", as the next three"});
    field("pointMove", pointMove);
    field("distancePianScale", distancePianScale);
    field("lookPianScale", lookPianScale);
    // The next three are postion, minDistance and maxDistance. "postion" is spelled so in the key
    // too, and has to match the data.
    field("look", look, {"of \"CameraShoot\", as the next three"});
    field("postion", postion);
    field("minDistance", minDistance);
    field("maxDistance", maxDistance);
    field("effect", effect, {"it swings over the stage first"});
    field("lookStart", lookStart);
    field("lookEnd", lookEnd);
    field("postionStart", postionStart);
    field("postionEnd", postionEnd);
    field("scriptID", scriptID);
    field("script", script, {"its text, or the name of its file"});
  }
};
struct HeroSettings {
  static constexpr Title kTitle{"master", "the hero in this scene"};
  std::string showType, angleMode;
  // Unlike a Placement, whose whole numbers start at 0, the hero has fractional coordinates that
  // may be missing, so a missing one can be told from 0.
  std::optional<double> x, y, z;
  std::vector<std::string> noAttackGroupID;
  std::optional<ActiveArea> heightArea;
  // These are empty until given, where Fighter starts useShadow at 1. This struct is laid over
  // another description, and so has to show which values were really written.
  std::optional<int> useShadow, highLightShadow;
  std::optional<bool> lightShadows, lightPicker, slide, showName;
  Value envmap, diffuseTexture, diffuseTextureMask, diffuseTextureMethod, diffuseTextureAlpha;
  void Fields(auto&& field) {
    // Just the one word brings him, and the field takes free text, whereas a Placement's showType
    // is tied to the list in kShowType.
    field("showType", showType, {"\"now\"; anything else: he does not come"});
    field("x", x);
    field("y", y);
    field("z", z);
    field("angleMode", angleMode, kAngleMode);
    field("slide", slide, {"he slides on when the stick is let go"});
    field("noAttackGroupID", noAttackGroupID, {"sides that he spares"});
    field("showName", showName);
    field("heightArea", heightArea);
    field("useShadow", useShadow);
    field("highLightShadow", highLightShadow);
    field("lightShadows", lightShadows);
    field("lightPicker", lightPicker);
    field("envmap", envmap);
    field("diffuseTexture", diffuseTexture, kFile);
    field("diffuseTextureMask", diffuseTextureMask, kFile);
    field("diffuseTextureMethod", diffuseTextureMethod);
    field("diffuseTextureAlpha", diffuseTextureAlpha);
  }
};
// These changes lie over a description that the scene already has, hence the many optionals: a
// number that is empty was not written here. None of the fields is marked Needed, so a change may
// consist of a single one.
struct SceneChange {
  static constexpr Title kTitle{"strong", "laid over the scene's own description"};
  HeroSettings master;
  CameraSettings camera;
  std::string music;
  std::optional<double> weight, weightDefault, mapDiMianHeight;
  Value terrian, object, light, particle, methodArr;
  void Fields(auto&& field) {
    field("master", master);
    field("camera", camera);
    field("music", music, kMusic);
    field("weight", weight);
    field("weightDefault", weightDefault, {"how fast a fall gets faster"});
    field("mapDiMianHeight", mapDiMianHeight, {"height of the ground"});
    field("terrian", terrian);
    field("object", object);
    field("light", light);
    field("particle", particle);
    field("methodArr", methodArr);
  }
};
struct SceneChoice {
  static constexpr Title kTitle{"scene", "where it all happens"};
  std::string id;
  // It is not marked Needed, so a level can take a scene by its id alone.
  AsWritten<SceneChange> strong;
  void Fields(auto&& field) {
    field("id", id, Needed(kScene));
    field("strong", strong);
  }
};
struct GameLevel {
  static constexpr Title kTitle{"gameLevel", "scene, placements and events"};
  SceneChoice scene;
  // Mind the singular: `monster` lists who stands where, while Level::monsters describes the
  // classes. A placement leads from here through className.idArr to a class there, and several
  // placements may share one class.
  AsWritten<std::vector<Placement>> monster;
  Events event;
  void Fields(auto&& field) {
    field("scene", scene, Needed());
    field("monster", monster);
    field("event", event);
  }
};

// Values that the server wants back, as they are at the start and at the end.
struct Asked {
  static constexpr Title kTitle{"a value", "something that the server wants to know"};
  // `key` says which value, `type` says whose. The id names a placement and so belongs to type 2;
  // that is why it is not marked Needed, as types 0 and 1 do without it.
  std::string key, id;
  int type = 0;
  void Fields(auto&& field) {
    field("key", key, Needed());
    field("type", type, {"0 of the result, 1 of the hero, 2 of a placement"});
    field("id", id, kPlacement);
  }
};
struct ReturnData {
  static constexpr Title kTitle{"returnData", "what the server wants to know"};
  // The lists are separate: a value that is wanted at both moments has to stand in both.
  std::vector<Asked> start, end;
  void Fields(auto&& field) {
    field("start", start);
    field("end", end);
  }
};

inline constexpr std::string_view kStages[] = {"GameCopyFightUI", "GameCopyShoot", "GameCopyBase"};

struct Level {
  static constexpr Title kTitle{"a level", "the file `data` of its folder"};
  std::string id, gameClass, userInput, danmu, danmuFont;
  GameLevel gameLevel;
  // A std::map holds one entry for each key and runs through them sorted by key, so nothing may
  // depend on their order in the file. Fighter::id is a field of its own beside this key. The four
  // maps below work alike.
  AsWritten<std::map<std::string, Fighter>> monsters;
  AsWritten<std::map<std::string, Condition>> conditions;
  AsWritten<std::map<std::string, SceneLine>> sceneStop;
  AsWritten<std::map<std::string, SceneArea>> sceneArea;
  AsWritten<std::map<std::string, StaticTime>> staticTime;
  std::vector<std::string> perLoadParticleArr;
  // Each inner list is read by position, both x before both z: [100, 300, -50, 50] reaches from x
  // 100 to 300 and from z -50 to 50. The type does not fix the length at four, so check it before
  // indexing.
  std::vector<std::vector<double>> prisons;
  std::vector<std::string> nets;
  Value versionLimitMin, versionLimitMax, targetPointArr, methodArr;
  AsWritten<ReturnData> returnData;
  double specular = 1, gloss = 0;
  std::optional<Colour> stage3DBackColor;
  Value diffuseTexture, diffuseTextureMask, diffuseTextureMethod, diffuseTextureAlpha;
  // isOverHuan alone starts as true, so a level without the swing at the end has to say false.
  bool xNoRetreat = false, zNoRetreat = false, isOverHuan = true, pauseQuit = false;
  int autoFightTextIsVisible = 0, globalIndex = 0, groupIndex = 0;
  void Fields(auto&& field) {
    field("id", id);
    field("gameClass", gameClass, {"stage", kStages});
    field("userInput", userInput, kDevice);
    // This is the only field of the level that is marked Needed; through it a scene id is needed
    // as well.
    field("gameLevel", gameLevel, Needed());
    field("monsters", monsters);
    field("conditions", conditions);
    field("sceneStop", sceneStop);
    field("sceneArea", sceneArea);
    field("staticTime", staticTime);
    field("perLoadParticleArr", perLoadParticleArr, kParticle);
    field("danmu", danmu, kFile);
    field("danmuFont", danmuFont, kFile);
    field("prisons", prisons, {"jails of the controls to catch: [min x, max x, min z, max z]"});
    field("nets", nets, {"scenery that is seen there, and lit when a throw would reach it"});
    field("returnData", returnData);
    field("versionLimitMin", versionLimitMin);
    field("versionLimitMax", versionLimitMax);
    field("targetPointArr", targetPointArr);
    field("xNoRetreat", xNoRetreat);
    field("zNoRetreat", zNoRetreat);
    field("isOverHuan", isOverHuan, {"the camera swings round the hero at the end"});
    field("pauseQuit", pauseQuit);
    field("autoFightTextIsVisible", autoFightTextIsVisible);
    field("globalIndex", globalIndex);
    field("groupIndex", groupIndex);
    field("specular", specular);
    field("gloss", gloss);
    field("stage3DBackColor", stage3DBackColor);
    field("methodArr", methodArr);
    field("diffuseTexture", diffuseTexture, kFile);
    field("diffuseTextureMask", diffuseTextureMask, kFile);
    field("diffuseTextureMethod", diffuseTextureMethod);
    field("diffuseTextureAlpha", diffuseTextureAlpha);
  }
};

}  // namespace writing
