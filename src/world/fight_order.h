// fight_order.h
// All that a fight is told before it begins: who fights on which level, by which rules, and what
// the player sees of it. Who wants a fight names the level and whatever is special there;
// `stage/order` adds what player, tables and settings say. From then on it travels unchanged to the
// stage, the controls and the screen.
#pragma once

#include <optional>
#include <string>

#include "common/rules/story_rules.h"
#include "platform/draw2d/texture/texture.h"
#include "protocol/game_type.h"

namespace world {

// The hero, as the server has him: times in seconds. `Master::Take` makes a figure of him.
struct Fighter {
  std::string id, name;
  std::string url;  // his model; a level may bring one of its own
  std::string headPic;
  int vip = 0;
  int attack = 0, defence = 0;
  double life = 0;
  double crit = 0, critFactor = 1.2;  // per cent; how much harder such a blow is
  double speed = 25;                  // units in a written frame
  bool jumps = false;
  double chargeTime = 10, chargeSpeed = 0.2;  // of the charged skill
  std::string character = "charMaster";       // of the AI, when it plays for him

  struct Special {                                         // mode
    double time = 0;                                       // 0: he has none
    double gauge = 30;                                     // full with so many points
    double frameRate = 1, globalFrameRate = 1, speed = 1;  // factors of his own pace
    double attack = 1, defence = 1;                        // what blows add to the gauge
  } special;
};

// What brings him back when he has fallen.
struct Revival {
  int times = 0;        // that he may and can pay; -1: any number
  base::Value costs;    // of each one, in coins
  int seconds = 10;     // in which the player decides
  bool isFree = false;  // he stands up by himself when they are over
};

// Helpers whom he may call.
struct Assists {
  int most = 3, free = 1;
  int items = 2;  // whistles for those that aren't free
  int price = 0;  // of the others
};

// The name of the stage, as it flies across the screen and stands over a pause.
struct Banner {
  base::Ref<platform::draw2d::Texture> name, kind;
  std::string level;  // below it
  std::string file;   // outside of the story: of the name over a pause
};

struct Look {
  double lifeBar = 1, specialBar = 1;  // lengths
  double buttons = 1, comments = 1;    // opacities
  bool floatingStick = false;
  bool arrow = true;  // on the ground, where the AI leads him
  bool noRetreat = false, noAutoFight = false, deafAutoFight = false;  // buttons
};

// Which parts a result has; see `hud::FightResult`.
struct Ending {
  std::optional<int> kind, kindAfterQuit;
  std::string timeOut;  // said when the time was over
};

// Tables of the server; what is missing is taken from the program's own files.
struct Rules {
  base::Value fight, buffers, skills, characters;
};

// How hard his skills hit.
struct Factors {
  double skill = 1, assist = 1, special = 1;
};

struct StageBrief {
  bool isFirstFight = false;    // of a new account, before it has seen the hub
  std::optional<bool> wasHere;  // only told of the story's stages
  bool isFirstVisit() const { return isFirstFight || wasHere == false; }
  bool needsHints() const { return !wasHere.value_or(false); }

  std::optional<common::StagePlace> place;  // in the story
  std::string title;                        // on the card while it loads
  int stamina = 0;                          // that it takes
  double difficulty = 0;
  std::string playerName;
  Revival revival;
  Assists assists;
  Banner banner;
  Look look;
  Ending ending;
  Factors factors;
  Rules rules;
  // Data for data: what the server changes of the level, players' comments on it, and what the
  // server wants to know at its beginning and end.
  base::Value changes, comments, asked;
  // What else the request has told by name: conditions of the level may ask for it.
  base::Value facts = base::Value::Record();
};

struct FightOrder {
  std::string level;
  protocol::GameType type = protocol::GameType::Story;
  Fighter hero;
  StageBrief brief;
  // The first level teaches whoever has not fought there.
  bool isLesson() const { return brief.wasHere == false && level == "gamelevel1-1"; }

  bool isReady = false;           // it needs no ticket
  base::Value upload, closeOpen;  // to the server as it stands; a call of data's at the end
};

}  // namespace world
