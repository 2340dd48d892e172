// fight_names.h
// Names that the code of a fight and its content share: levels, roles and characters write them as
// text.
#pragma once

#include <string_view>

namespace protocol {

// ---- The fight AI.
// Who drives a fighter: the character's numbers and combos, or its script.
inline constexpr std::string_view kAiNormal = "normal";
inline constexpr std::string_view kAiCustomScript = "customScript";
// What a fighter is doing.
inline constexpr std::string_view kAiActionKeys[] = {"ready",  "attack",   "move",
                                                     "beaten", "beThrown", "canDoNothing"};
// Places that a step may face: a point of the own area, the enemy, oneself, a named fighter, the
// next point of the way through the stage.
inline constexpr std::string_view kAiPlaces[] = {"moveAreaCd", "enemyCd", "myCd", "roleCd",
                                                 "guideCd"};
// Words of calculated conditions.
inline constexpr std::string_view kAiWords[] = {"randomNum", "curHp", "maxHp", "beatenTime",
                                                "distSquared"};

// What the terms of a character ask for.
inline constexpr std::string_view kAiTerms[] = {
    "calcMode", "enemyExist", "enemyNull", "enemyLock", "enemyLost", "teammateExist", "teammateNull",
    "roleExist", "roleNull", "beatenWhenReady", "btDownWhenReady", "hpMoreScale", "hpLessScale",
    "hpMore", "hpLess", "disFEnemyMore", "disFEnemyLess", "disFRoleMore", "disFRoleLess",
    "btTimesMore", "btTimesEqual", "btTimesLess", "btDurMore", "btDurEqual", "btDurLess",
    "randomMore", "randomLess", "gameRtMore", "gameRtLess", "charRtMore", "charRtLess",
    "enemyNearMore", "enemyNearLess", "enemyMidMore", "enemyMidLess", "enemyFarMore",
    "enemyFarLess", "rDataCompare"};

// ---- The actions of a role: what each may have, what their frames may have, and what these set off.
inline constexpr std::string_view kRoleActionKeys[] = {
    "show", "url", "playerMove", "playerControlMove", "playerAgain", "breakoff_action_self",
    "breakoff_action_self_skill", "breakoff_action_enmy", "element", "elementAttackRule",
    "elementDefenceRule", "catch"};
inline constexpr std::string_view kRoleFrameKeys[] = {
    "displayFrame", "distance", "frame_trigger", "attack_trigger", "defence_trigger", "attack_area",
    "defence_area", "none_area", "wushuangGoto", "frame_goto", "noinput_goto", "hit_goto", "miss_goto",
    "input_goto", "catchOffsetX", "catchOffsetY", "catchOffsetZ", "breakoff_self",
    "breakoff_self_skill", "breakoff_enmy", "no_input", "gunOffsetX", "gunOffsetY", "gunOffsetZ"};
inline constexpr std::string_view kRoleTriggers[] = {
    "playaction", "showbutton", "setparam", "deleteparam", "skill", "gameShowObject", "die",
    "changeGroup", "stop",
    "time", "motion", "playerPause", "sound", "vibration", "scene", "cameraCover", "cameraMove",
    "cameraRotation", "particle", "effect", "objectAttri", "objectScale", "objectRotation",
    "sceneColor", "filter3d", "imageEffect", "stelviIMG", "sprite"};

// ---- What may happen in a level. The first five happen to somebody, whom their record names.
inline constexpr std::string_view kEventInit = "init", kEventDie = "die", kEventHit = "hit",
                                  kEventHited = "hited", kEventInput = "input",
                                  kEventTimer = "timer", kEventSceneLine = "sceneLine",
                                  kEventSceneArea = "sceneArea", kEventStatic = "static",
                                  kEventAreaClear = "areaClear", kEventPlayScript = "playScript",
                                  kEventPlayScriptOver = "playScriptOver", kEventSetMap = "setMap",
                                  kEventChangeObjectAttriOver = "changeObjectAttriOver",
                                  kEventWin = "win", kEventFailed = "failed",
                                  kEventGameInit = "gameInit",
                                  kEventProcessBarHide = "processBarHide",
                                  kEventGuidePlaySkillOver = "guidePlaySkillOver";

// ---- What the records of a level may be called. The stage passes over what it does not know, so the
// content tool names it.
inline constexpr std::string_view kLevelEvents[] = {
    kEventInit,       kEventDie,         kEventHit,          kEventHited,
    kEventInput,      kEventTimer,       kEventSceneLine,    kEventSceneArea,
    kEventStatic,     kEventAreaClear,   kEventPlayScript,   kEventPlayScriptOver,
    kEventSetMap,     kEventChangeObjectAttriOver,           kEventWin,
    kEventFailed,     kEventGameInit,    kEventProcessBarHide, kEventGuidePlaySkillOver};
inline constexpr std::string_view kLevelActions[] = {
    // Those who stand in it.
    "showObject", "removeObject", "setRoad", "jumpTo", "addprop", "playAction", "lifechange",
    "addbuffer", "jumpVec", "jumpHor", "setAngleMode", "forceAngle", "objectpause",
    "changeObjectScale", "changeRotation", "changeObjectAttri",
    // How it goes on.
    "script", "addSceneLine", "removeSceneLine", "setMap", "addSceneArea", "removeSceneArea",
    "addStaticTime", "removeStaticTime", "addEvent", "removeEvent", "win", "failed", "quit", "prize",
    "releaseResource", "attackBack",
    // The camera.
    "setCamera", "cameraZ", "cameraSetNear", "cameraFightOffset", "cameraLineTarget",
    "cameradymictarget", "cameraVerticalTarget", "cameraFirstPerson", "setDistanceAdd",
    "setCameraOffsetYAngle", "setLastLookAt", "cameraCallMethod", "camerashootparam",
    "cameraShootChange", "cameraShootStop",
    // Controls, sight and sound.
    "setUserInput", "joystickTip", "removeJoystickTip", "buttonTip", "removeButtonTip",
    "enablebutton", "disablebutton", "setbuttonok", "setMasterSlide", "setparkourparam",
    "changezidan", "addTitles", "playparticle", "playsound", "addFilter3d", "delFilter3d",
    "changeMusic", "showTimer", "hideTimer", "addTime", "showStartTimer", "bossTips", "showBossLife",
    "hideBossLife", "showTitlesEffect", "showCameraBut", "hideCameraBut", "backMapPlayEffect",
    "backMapHideEffect"};
// What a record of an event may have, for the same reason.
inline constexpr std::string_view kLevelEventKeys[] = {
    "type", "id", "target", "condition", "action", "interval", "timeType", "repeat", "showTimer", "key",
    "sceneStopID", "sceneAreaID", "in", "staticTimeID", "static", "areaID", "scriptID", "className",
    "eventID"};
// The same for its classes of opponents and things, and for who is placed.
inline constexpr std::string_view kLevelClassKeys[] = {
    "id", "censusId", "type", "url", "name", "headPic", "input", "groupID", "noAttackGroupID",
    // Strength.
    "life", "maxLife", "attack", "defence", "crit", "critFactor", "speed", "score", "isAttack",
    "isBeAttacked", "noHitedLife", "attackedTimeBase", "hideTimeBase", "breakOffEnemyWeight",
    "attackOutOther", "attackOutSelf", "wushuangFrameRateFactor", "wushuangGlobalFrameRateFactor",
    "wushuangValueAttackFactor", "wushuangValueDefenceFactor", "wushuangTime", "wushuangMax",
    "yuanZhuFree", "aiValid", "faceToMaster", "readyToMaster", "effectId",
    // Looks.
    "scale", "angleMode", "useShadow", "lightShadows", "lightPicker", "cartoon", "colorMatrix",
    "heightArea", "isShowAll", "showName", "showLifeMode", "attackRangeMode", "attackRangeAction",
    "envmap", "diffuseTexture", "diffuseTextureMask", "diffuseTextureMethod", "diffuseTextureAlpha",
    "preload", "preloadParticle"};
inline constexpr std::string_view kLevelPlacementKeys[] = {
    "id", "className", "showType", "x", "y", "z", "xOnPlayer", "yOnPlayer", "zOnPlayer", "rotationX",
    "rotationY", "rotationZ", "character", "activeAreas", "activeAreasIndex", "isRandom", "areaID",
    "clearArea", "isBoss", "dynamic", "fly", "titleFormat", "blendMode", "event"};
// What its conditions compare, and how.
inline constexpr std::string_view kLevelValues[] = {
    "dieClasstimes", "dietimes", "playerAttri", "score", "exp", "time", "cutlife", "timeCount", "other"};
inline constexpr std::string_view kLevelOperators[] = {"<", "<=", "==", ">=", ">", "&", "|"};

// ---- What a step of a cut-scene may do.
inline constexpr std::string_view kFilmActions[] = {
    "completeFun", "timeDelay", "addTouchLisner", "addSkip", "addRestart", "hideProgress",
    "newCamera", "cameraRelativeOld", "cameraRelativeRole", "rotateCamera", "shakeCamera",
    "stopShakeCamera",
    "addRoleAbsolute", "addRoleRelativeHero", "addRoleRelativeScreen", "addHeroFromGameAbsolute",
    "geDouRoleAction", "geDouRoleRemove", "roleMoveRelativeRole", "roleMoveRelativeScreen",
    "addOrRemoveAllRole", "addGedouAddScene", "geDouSceneRemove",
    "message", "addRollShowTxt", "showRollShowTxt", "removeRollShowTxt", "addBackImage",
    "easeFlowBackImage", "removeBackImage", "blackQuad", "blackQuadTween", "removeBlackQuadTween",
    "palyParticle", "stopParticle", "soundPlay", "soundStop", "freeSoundPlay"};

// ---- What keyboards and pads have in common.
inline constexpr std::string_view kPadUp = "padUp", kPadDown = "padDown", kPadLeft = "padLeft",
                                  kPadRight = "padRight", kPadA = "padA", kPadB = "padB",
                                  kPadX = "padX", kPadY = "padY";

}  // namespace protocol
