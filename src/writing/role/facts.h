// facts.h
// The plain numbers of a role's description: its tables hold them beside what a writer says of
// shapes and triggers, the game's records (world/resources/role_descriptor.h) beside what was made
// of these.
#pragma once

#include "writing/names.h"

namespace writing {

// How somebody plays an action that was set off.
struct Move {
  // The action's name is the one thing a move can't do without; the numbers below all have a value
  // of their own if nobody writes them.
  std::string action;
  int frame = 0, times = 0;
  // An empty optional keeps "not written" apart from a written 0: destX 0 is a place to go to,
  // while no destX at all leaves it to the push.
  std::optional<double> destX, destY, destZ, move, moveMax, jumpMax, jumpWeight;
  // These have plain defaults instead, so a left out key can't be told from its default. Note
  // moveAccele: it starts at 20, not at 0.
  double angle1 = 0, moveAccele = 20, jump = 0, jumpFactor = 0, jumpStayTime = 0;
  bool isTeleport = false, restore = false, isThrown = false;
  // Hands each member to the visitor together with its key in the data. PlayActionTrigger calls
  // this from its own Fields, so a key added here turns up in that trigger as well.
  void Fields(auto&& field) {
    field("action", action, Needed(kRoleAction));
    field("frame", frame);
    field("times", times, {"how often more; -1 for ever"});
    field("move", move, {"push over the ground, units a frame"});
    field("moveMax", moveMax);
    field("moveAccele", moveAccele);
    field("angle1", angle1, kDegrees);
    field("jump", jump, {"push upwards"});
    field("jumpMax", jumpMax);
    field("jumpWeight", jumpWeight);
    field("jumpFactor", jumpFactor);
    field("jumpStayTime", jumpStayTime);
    field("destX", destX, {"ahead of him, instead of a push"});
    field("destY", destY);
    field("destZ", destZ);
    field("isTeleport", isTeleport);
    field("restore", restore);
    // The key is a keyword of C++, so the member has to be called something else.
    field("throw", isThrown);
  }
};

// On to another action or frame.
struct JumpFacts {
  // Its key is "rand". The strings in Fields are the format of the data: a member may be renamed
  // freely, a key may not.
  double chance = 1;
  std::string action;  // "": the one that plays
  // Frame 0 is a real frame, so -1 stands for a bound that was not given.
  int frame = 0, randMaxFrame = -1, endFrame = -1;
  void Fields(auto&& field) {
    field("rand", chance, kChance);
    field("action", action, kOwnAction);
    field("frame", frame);
    field("randMaxFrame", randMaxFrame);
    field("endFrame", endFrame);
  }
};

// FrameRecord adds areas, triggers and jumps to these and visits them after its own keys.
struct FrameFacts {
  std::optional<double> displayFrame;
  double distance = 0;
  std::optional<double> catchOffsetX, catchOffsetY, catchOffsetZ;
  // There are three states here: not written, 0, and another number. A bool would lose the first.
  std::optional<int> breakoff_self, breakoff_self_skill, breakoff_enmy;
  bool no_input = false;
  std::optional<double> gunOffsetX, gunOffsetY, gunOffsetZ;
  void Fields(auto&& field) {
    field("displayFrame", displayFrame);
    field("distance", distance, {"units ahead"});
    field("catchOffsetX", catchOffsetX, {"where he holds whom he has caught"});
    field("catchOffsetY", catchOffsetY);
    field("catchOffsetZ", catchOffsetZ);
    field("breakoff_self", breakoff_self, {"0: he cannot break it off"});
    field("breakoff_self_skill", breakoff_self_skill, {"0: not for a skill either"});
    field("breakoff_enmy", breakoff_enmy, {"0: no blow breaks it off"});
    field("no_input", no_input);
    field("gunOffsetX", gunOffsetX, {"where his shots begin"});
    field("gunOffsetY", gunOffsetY);
    field("gunOffsetZ", gunOffsetZ);
  }
};

struct ActionFacts {
  std::string url, elementAttackRule, elementDefenceRule;
  double playerMove = 0;  // a share of the speed; 0: he cannot walk
  bool playerControlMove = false, playerAgain = false;
  // They speak for the whole action, as the breakoff keys of FrameFacts do for a single frame, and
  // are optional for the same reason.
  std::optional<int> breakoff_action_self, breakoff_action_self_skill, breakoff_action_enmy;
  void Fields(auto&& field) {
    field("url", url, {"a file with its clip, if it is not the model's"});
    field("playerMove", playerMove, {"a share of his speed; 0: he cannot walk"});
    field("playerControlMove", playerControlMove);
    field("playerAgain", playerAgain, {"it may follow itself"});
    field("breakoff_action_self", breakoff_action_self, {"0: he cannot break it off"});
    field("breakoff_action_self_skill", breakoff_action_self_skill);
    field("breakoff_action_enmy", breakoff_action_enmy, {"0: no blow breaks it off"});
    field("elementAttackRule", elementAttackRule, kSkill);
    field("elementDefenceRule", elementDefenceRule, kSkill);
  }
};

struct FightFacts {
  double attackedTime = 50, hideTime = 20;
  // ActionFacts has the same two keys, so rules can be named for the whole fighter and for a
  // single action.
  std::string elementAttackRule, elementDefenceRule;
  std::string wushuangGlobalFrameRate, wushuangFrameRate;  // formulas; "": those of the fight
  void Fields(auto&& field) {
    field("attackedTime", attackedTime, kFrames);
    field("hideTime", hideTime, kFrames);
    field("elementAttackRule", elementAttackRule, kSkill);
    field("elementDefenceRule", elementDefenceRule, kSkill);
    field("wushuangGlobalFrameRate", wushuangGlobalFrameRate);
    field("wushuangFrameRate", wushuangFrameRate);
  }
};

}  // namespace writing
