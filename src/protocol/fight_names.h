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

// ---- What keyboards and pads have in common.
inline constexpr std::string_view kPadUp = "padUp", kPadDown = "padDown", kPadLeft = "padLeft",
                                  kPadRight = "padRight", kPadA = "padA", kPadB = "padB",
                                  kPadX = "padX", kPadY = "padY";

}  // namespace protocol
