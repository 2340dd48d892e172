// growth.h
// What a hero can still become, by the tables. A hero and his clothes are given as the player's
// record has them.
#pragma once

#include <string>

#include "base/value/value.h"
#include "localserver/world.h"

namespace localserver {

// His row in "roleCon".
const base::Value& TypeOf(const World& world, const base::Value& hero);
// Whether he can wear the clothing with this id.
bool Fits(const World& world, const base::Value& hero, const std::string& clothing);
// What the next level of his skill costs, "wsL" or "ssL"; empty when he has learnt all of it.
const base::Value& NextLesson(const World& world, const base::Value& hero,
                              const std::string& skill);
// What a level of the clothing with this id gives and wants: a row of "propsExCon".
const base::Value& LevelOf(const World& world, const std::string& clothing, int level);
// The row by which the clothing is forged next; none when it is as good as it can be.
const base::Value& NextForge(const World& world, const base::Value& clothing);

// The player can pay for it now.
bool CanLearn(const World& world, const Player& player, const base::Value& hero);
// So he can for something that the hero wears, or that hangs in the wardrobe for him.
bool CanForge(const World& world, const Player& player, const base::Value& hero);
// He sleeps, and wants more before his lantern opens. What that costs may be far away still: who is
// led there learns of him.
bool CanBeFed(const World& world, const Player& player, const base::Value& hero);

}  // namespace localserver
