// character.h
// How somebody fights: the characters of the AI, which choose between rows of key presses. What is
// a plain number stands apart, for the game's own records (ai/character).
#pragma once

#include <cmath>

#include "base/fields/table.h"
#include "protocol/fight_names.h"
#include "writing/effects.h"

namespace writing {

struct ScriptFacts {
  std::string custScriptCName, custScriptStr, custScriptFName;
  std::vector<Value> custScriptPList;
  void Fields(auto&& field) {
    field("custScriptCName", custScriptCName, {"its class"});
    field("custScriptStr", custScriptStr, {"its text, or the name of its file"});
    field("custScriptFName", custScriptFName, {"the method that is called"});
    field("custScriptPList", custScriptPList, {"for the method, after the fighter's tag"});
  }
};
struct ScriptCall : ScriptFacts {
  static constexpr Title kTitle{"custScript", "a method of a script"};
};

// ---- When: all terms of a group must hold.
inline constexpr Meaning kTermType{"term", protocol::kAiTerms};
struct TermFacts {
  std::string roleTag, rst;
  int hp = 0, times = 0, dur = 0, time = 0, num = 0;
  double hpScale = NAN, dis = NAN, rnd = NAN;
  void Fields(auto&& field) {
    field("roleTag", roleTag, {"whom \"role…\" terms ask for"});
    field("hp", hp, {"for \"hpMore\", \"hpLess\""});
    field("times", times, {"for \"btTimes…\""});
    field("dur", dur, {"for \"btDur…\""});
    field("time", time, {"for \"gameRt…\", \"charRt…\""});
    field("num", num, {"for \"enemyNear…\", \"enemyMid…\", \"enemyFar…\""});
    field("hpScale", hpScale, {"share of his whole life"});
    field("dis", dis, {"for \"disF…\""});
    field("rnd", rnd, kChance);
    field("rst", rst, {"comparison of \"rDataCompare\""});
  }
};
struct Term : TermFacts {
  static constexpr Title kTitle{"a term", "a condition of a character"};
  std::string type, calc;
  std::vector<std::string> reKey;
  Value data0, data1;
  void Fields(auto&& field) {
    field("type", type, Needed(kTermType));
    TermFacts::Fields(field);
    field("calc", calc, {"the formula of \"calcMode\""});
    field("reKey", reKey, {"word of formulas", protocol::kAiWords});
    field("data0", data0, {"of \"rDataCompare\""});
    field("data1", data1);
  }
};
struct TermGroup {
  static constexpr Title kTitle{"a group of terms", "all of them must hold"};
  base::Numbered<Term> term;
  void Fields(auto&& field) { field("term", term); }
};
struct NextStep {
  static constexpr Title kTitle{"a jump", "where to go on when its terms hold"};
  int nextIndex = 0;
  TermGroup term;
  void Fields(auto&& field) {
    field("nextIndex", nextIndex, Needed());
    field("term", term);
  }
};
struct NextSteps {
  static constexpr Title kTitle{"jumps", "the first whose terms hold"};
  base::Numbered<NextStep> jump;
  void Fields(auto&& field) { field("jump", jump); }
};

// ---- What he presses.
inline constexpr std::string_view kDirections[] = {"normal", "faceCd", "awayCd", "farFE"};
struct DirectFacts {
  double up = 0, down = 0, left = 0, right = 0;
  bool justTurnDirect = false;
  void Fields(auto&& field) {
    field("up", up, {"for \"normal\""});
    field("down", down);
    field("left", left);
    field("right", right);
    field("justTurnDirect", justTurnDirect, {"not at all when he looks there already"});
  }
};
struct Direct : DirectFacts {
  static constexpr Title kTitle{"direct", "where he goes or turns"};
  std::string type, coord;
  double power = 1;
  void Fields(auto&& field) {
    field("type", type, Needed({"direction", kDirections}));
    field("coord", coord, kPlaceName);
    field("power", power);
    DirectFacts::Fields(field);
  }
};
struct StepFacts {
  int delay = 0, end = 0;
  void Fields(auto&& field) {
    field("delay", delay, {"ticks since the combo began"});
    field("end", end, {"1: the combo ends here"});
  }
};
// Beside these it names the buttons that are pressed: {"a": 1}.
struct Step : StepFacts {
  static constexpr Title kTitle{"a step", "what he does at that tick"};
  static constexpr bool kIsOpen = true;
  Direct direct;
  NextSteps jumpNext;
  ScriptCall custScript;
  Value mark;
  void Fields(auto&& field) {
    StepFacts::Fields(field);
    field("direct", direct);
    field("jumpNext", jumpNext);
    field("custScript", custScript);
    field("mark", mark, {"announces a blow on the ground"});
  }
};

struct ComboFacts {
  int costEnergy = 0, coolDown = 0, weight = 0, uTimes = 10'000;
  void Fields(auto&& field) {
    field("costEnergy", costEnergy);
    field("coolDown", coolDown, {"ticks"});
    field("weight", weight, {"of several the heavier is likelier"});
    field("uTimes", uTimes, {"how often in one fight"});
  }
};
struct Combo : ComboFacts {
  static constexpr Title kTitle{"a combo", "a row of key presses, as a player would learn it"};
  Value checkMoment;
  TermGroup term;
  base::Numbered<Step> ctrl;
  void Fields(auto&& field) {
    ComboFacts::Fields(field);
    field("checkMoment", checkMoment, {"what he must be doing; else standing or walking"});
    field("term", term);
    field("ctrl", ctrl);
  }
};
struct Combos {
  static constexpr Title kTitle{"actCombineGroup", "the combos that he knows"};
  base::Numbered<Combo> actCombine;
  void Fields(auto&& field) { field("actCombine", actCombine); }
};

struct CharacterFacts {
  double reactionRate = 0, rRateFloatRange = 0, bravery = 0, reckless = 0;
  double bDAttBackPr = 0, bDShieldPr = 0, guardAreaScale = 1, maxEnergy = 0, energyRate = 0;
  int aiPlusWorked = 1, sneakAtt = 0;
  void Fields(auto&& field) {
    field("reactionRate", reactionRate, {"0 slow, 1 fast"});
    field("rRateFloatRange", rRateFloatRange, {"how much that varies"});
    field("bravery", bravery, {"chance to attack"});
    field("reckless", reckless, kChance);
    field("bDAttBackPr", bDAttBackPr, {"chance to strike back when thrown"});
    field("bDShieldPr", bDShieldPr, {"chance to guard when thrown"});
    field("aiPlusWorked", aiPlusWorked, {"the stage's difficulty sharpens him"});
    field("guardAreaScale", guardAreaScale);
    field("sneakAtt", sneakAtt, {"attacks from behind: 0 as the stage wants, 1 yes, 2 no"});
    field("maxEnergy", maxEnergy);
    field("energyRate", energyRate);
  }
};
inline constexpr std::string_view kControlModes[] = {protocol::kAiNormal, protocol::kAiCustomScript,
                                                     ""};
struct Character : CharacterFacts, ScriptFacts {
  static constexpr Title kTitle{"a character", "how somebody fights"};
  std::string ctrlMode;
  Combos actCombineGroup;
  NextSteps jumpChar;
  void Fields(auto&& field) {
    CharacterFacts::Fields(field);
    field("ctrlMode", ctrlMode, {"control mode", kControlModes});
    ScriptFacts::Fields(field);
    field("actCombineGroup", actCombineGroup);
    field("jumpChar", jumpChar, {"when he becomes another one of the group"});
  }
};
struct CharacterGroup {
  static constexpr Title kTitle{"a group of characters",
                                "an entry of world/config/monsterChar.json"};
  std::string ver;
  base::Numbered<std::string> dis;
  base::Numbered<Character> character;
  void Fields(auto&& field) {
    field("ver", ver, Needed({"1.4"}));
    field("dis", dis, {"what is read while he fights for the player"});
    field("char", character, Needed());
  }
};

}  // namespace writing
