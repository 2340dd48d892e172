// fights.h
// A fight as the server sees it: which stage, who may enter it, what it costs and what it brings.
#pragma once

#include <string>

#include "base/value/value.h"
#include "common/rules/story_rules.h"
#include "localserver/world.h"

namespace localserver {

struct Fight {
  // The two of guilds are known by what they are told beside their type.
  enum Kind { Story = 0, Activity = 1, Practice = 10, Hall, Ranking };

  // From what the client tells: {gameType, roleid, gr_id, in_id, actid, propAddArr} and, of a guild
  // that is challenged, a_gang_id or {ht, a_uid}. Refuses a
  // stage that does not exist.
  Fight(const World& world, const base::Value& upload);

  Kind kind;
  std::string hero;          // "role0"
  common::StagePlace place;  // in the story
  int activity;              // the number of an activity
  std::string guild;         // that is challenged
  base::Value stage;         // its record in the tables
  base::Value items;         // taken along, each once

  bool isOfGuilds() const { return kind == Hall || kind == Ranking; }
  base::Value costs() const;
};

// Refuses who may not enter: a hero asleep, a closed stage, too little of what it costs.
void CheckEntry(const World& world, const Player& player, const Fight& fight);

// What the hero is worth in this fight, with the items that he takes along.
base::Value FighterOf(const World& world, const Player& player, const Fight& fight);

// The price of a fight that is won, and its reward, which is noted in `result`.
void PayAndReward(World& world, Player& player, const Fight& fight, const base::Value& result);

// The scores of a fight and its grade: 0 lost, 1 S, 2 A, 3 B, 4 C. One that is lost counts only the
// points that were made in it.
struct Judgement {
  int rate, total;
  base::Value parts;  // by the client's names
};
Judgement Judge(const base::Value& report, Fight::Kind kind);
// What would have brought the next grade, in at most 13 signs; "" after an S.
std::string WishFor(const base::Value& report, Fight::Kind kind);

// Notes how a stage was fought: the best grade, the best score, who won it and how often.
void KeepProgress(const World& world, Player& player, const Fight& fight, const Judgement& judged);

}  // namespace localserver
