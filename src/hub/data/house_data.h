// house_data.h
// What the hub reads: the player's record, the tables, what is open, and what this device remembers
// of the player. Step down from the record at each read: an update may put a new node in the place
// of one that you hold.
#pragma once

#include <map>
#include <string>
#include <string_view>

#include "core/patterns/game_calls.h"

namespace hub {

using base::Value;

class HouseData : public base::Counted, private core::GameCalls {
 public:
  explicit HouseData(core::GameManager& game) : GameCalls(game) {}

  Value Data_userAll;  // the whole record, by categories
  std::map<std::string, Value, std::less<>> tables;

  const Value& Data0data() const { return Data_userAll["0"]; }  // money, stamina, marks
  const Value& roles() const { return Data_userAll["1"]["roles"]; }
  const Value& Data3data() const { return Data_userAll["6"]; }  // progress
  const Value& Data_4data() const { return Data_userAll["4"]; }  // profile
  const Value& table(std::string_view name) const;
  const Value& pubdata() const { return table("pubinfo"); }
  const Value& roledata() const { return table("roleCon"); }
  const Value& modeldata() const { return table("modelCon"); }
  const Value& Data_localpubdata() const { return table("localPubinfo"); }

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
  bool Holds(const Value& rule) const;
};

}  // namespace hub
