// house_data.h
// What the hub may open, and what this device remembers of the player.
#pragma once

#include <string>
#include <string_view>

#include "core/patterns/game_calls.h"

namespace hub {

using base::Value;

class HouseData : public base::Counted, private core::GameCalls {
 public:
  explicit HouseData(core::GameManager& game) : GameCalls(game) {}

  // Daily missions whose reward waits.
  int missionsDone() const;

  // The hub is the screen in front, and nothing lies over it.
  bool isInFront() const { return curState() == core::STATE_HOUSE && !hasBase(); }

  // Whether a button or card may be used. `New`: it may, and the player has not done it yet.
  enum Open { kLocked, kNew, kOpen };
  Open HandleBtnState(std::string_view key) const;
  // A door to a room that this house doesn't have: nothing is to be seen of it.
  bool isHidden(std::string_view key) const;
  bool BtnsState() const;  // there are buttons at all
  // What is said to who touches a locked one.
  std::string LockedText(std::string_view key) const;

  // Marks of the player on this device, under keys that begin with his id.
  std::string uid() const { return game.session.uid; }
  Value GetUserState(const std::string& key) const;  // null without one
  void SetUserState(const std::string& key, const Value& record);
  void SetVisited(std::string_view key);

 private:
  const Value& RuleOf(std::string_view key) const;  // of a button or card
  bool Holds(const Value& rule) const;
};

}  // namespace hub
