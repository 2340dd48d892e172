// user_data.h
// Whom the player follows, and whom he does not want to hear. The server keeps both lists in the
// player's record; they follow each of its changes.
//
//   if (users.IsBlack(uid)) return;
//   for (const UserNameItem& friend : users.GetNameList(UserData::kFollowed)) …
#pragma once

#include <string>
#include <vector>

#include "core/patterns/game_calls.h"

namespace social {

struct UserNameItem {
  std::string UID;
  std::string userName;
  std::string userHead;  // the number of the head picture
};

class UserData : public base::Counted, core::GameCalls {
 public:
  enum List { kFollowed, kBlocked };

  explicit UserData(core::GameManager& game) : GameCalls(game) {}

  void init();  // at each sign-in: empty, until the new player's lists have come
  void release();

  bool IsAttention(const std::string& uid) const;
  bool IsBlack(const std::string& uid) const;
  // Good until the next change.
  const std::vector<UserNameItem>& GetNameList(int kind) const {
    return kind == kFollowed ? attention_ : blackList_;
  }
  base::Callback<> onChange;  // for the panel that shows them

 private:
  void Ask();
  void OnRecord(const base::Value& lists);
  void OnChange(core::NoticeEvent& event);
  std::vector<UserNameItem> NamesOf(const base::Value& players) const;

  bool hasInit_ = false;
  int asked_ = 0;  // an answer to an older question counts no more
  std::vector<UserNameItem> attention_, blackList_;
};

}  // namespace social
