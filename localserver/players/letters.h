// letters.h
// The letters of a player. They lie in his own file, so that taking a gift and getting it is one
// write: what the house sends, and his conversations with others.
//
//   {count, heard, list: [{id, ptime, msgType, title, msg, userName, props, endT, nd}],
//    talks: {uid: [{who, ptime, msg}]}, unread: {uid: 1}, answers: [{uid, at}]}
//
// `count` and `heard` only ever grow: clients compare them with what they saw last.
#pragma once

#include <string>

#include "base/value/value.h"
#include "localserver/world.h"

namespace localserver {

class Letters {
 public:
  // A new player finds the welcome; letters past their end are gone, but for those with gifts.
  Letters(World& world, Player& player);

  int count() const { return box_["count"].toInt(); }  // that he ever got
  int heard() const { return box_["heard"].toInt(); }  // messages that others wrote to him

  // As clients read them: [{id, msg: JSON {pushTime, msgStr: JSON}}], newest first.
  base::Value All(int most) const;
  base::Value Find(const std::string& id) const;  // as it is kept; none without one
  // One more: {title, msg, msgType, userName}. Of too many, the oldest without a gift goes.
  void Receive(base::Value letter);
  // Unless the house wants it kept.
  void Delete(const std::string& id);
  // The gifts go into the player's bag: {id, msgObj: {msgStr}, del}. Refuses when there are none.
  base::Value TakeGifts(const std::string& id);

  base::Value Talks(int most) const;  // {uid: {ptime, userName, msg, userHead}}
  base::Value Talk(const std::string& uid, int most) const;  // texts, each the JSON of one message
  void MarkAsRead(const std::string& uid);
  // Keeps what `who` wrote, in the talk with `uid`.
  void Hear(const std::string& uid, const std::string& who, const std::string& text);
  // An invented neighbour takes his time to answer.
  void AwaitAnswer(const std::string& uid);

 private:
  void Welcome();
  void DropOutdated();
  void TakeAnswers();
  std::string LeastTalk(const std::string& except) const;
  void Keep() { player_.Keep("letters", box_); }

  World& world_;
  Player& player_;
  base::Value box_;
};

}  // namespace localserver
