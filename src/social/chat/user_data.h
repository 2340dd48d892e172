// user_data.h
// Whom the player follows, and whom he does not want to hear, as the server keeps it in his record.
//
//   if (users.IsBlack(uid)) return;
//   for (const UserNameItem& friend : users.GetNameList(UserData::kFollowed)) …
#pragma once

#include <string>
#include <vector>

#include "base/value/value.h"

namespace core {
class GameManager;
}

namespace social {

struct UserNameItem {
  std::string UID;
  std::string userName;
  std::string userHead;  // the number of the head picture
};

class UserData {
 public:
  enum List { kFollowed, kBlocked };

  explicit UserData(core::GameManager& game) : game_(game) {}

  // At each sign-in: both lists are empty until the new player's have come. Again when they did
  // not.
  void init();

  bool IsAttention(const std::string& uid) const { return Has(kFollowed, uid); }
  bool IsBlack(const std::string& uid) const { return Has(kBlocked, uid); }
  std::vector<UserNameItem> GetNameList(List list) const;

 private:
  const base::Value& PlayersOf(List list) const;
  bool Has(List list, std::string_view uid) const;

  core::GameManager& game_;
};

}  // namespace social
