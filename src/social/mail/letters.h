// letters.h
// What lies in the letter box, sorted into the tabs of its screen: rules without pictures.
#pragma once

#include <algorithm>
#include <array>
#include <set>
#include <string>
#include <vector>

#include "base/value/value.h"

namespace social {

// "03/05 09:05:07" of the device's calendar.
std::string ShortTime(double moment);

struct MailRow {
  std::string id = {};  // of the letter; of a conversation, the other player's uid
  base::Value given = {};  // the letter's id as the server wrote it
  std::string title = {};
  std::string time = {};  // as it is shown
  std::string userName = {};
  std::string text = {}, gifts = {},
              endTime = {};  // the letter, what comes with it, until when; or ""
  std::string headPic = {};  // a picture's path, or ""
  base::Value props = base::Value::List();
  double sortTime = 0;
  bool up = false;  // ends within a day: it goes to the top
  bool canDelete = true;
  bool isMarkup = false;  // its text: the game or its operators wrote it

  bool hasGifts() const { return props.size() > 0; }
};

class Letters {
 public:
  enum Tab { kHouse, kGuild, kGifts, kFriends, kTabs };

  bool hasGifts() const { return std::ranges::any_of(rows_[kGifts], &MailRow::hasGifts); }

  // A visit begins: so many of the newest letters are new, by the first list that comes, and
  // perhaps what a friend has written.
  void Open(int newMailNum, bool newTalk);
  // What of it has not come yet.
  int missingMail() const { return newMailNum_; }
  bool missesTalk() const { return newTalk_; }

  // As the server gives them; see `localserver/players/letters.h`. `items`: the table of all items.
  // `now`: the server's time.
  void TakeLetters(const base::Value& list, const base::Value& items, double now);
  void TakeConversations(const base::Value& conversations);
  // The gifts of a letter were taken, or some of them: {id, msgObj: {msgStr}, del}.
  void TakeGiftAnswer(const base::Value& answer, const base::Value& items);

  const std::vector<MailRow>& rows(int tab) const { return rows_[tab]; }
  bool isNew(int tab, const MailRow& row) const { return new_[tab].contains(row.id); }
  void Read(int tab, const MailRow& row) { new_[tab].erase(row.id); }
  // Something new that the player has not looked at.
  bool hasNew(int tab) const { return newTabs_[tab]; }
  void See(int tab) { newTabs_[tab] = false; }
  int firstNewTab() const;  // 0 without one

 private:
  std::array<std::vector<MailRow>, kTabs> rows_;
  std::array<bool, kTabs> newTabs_{};
  std::array<std::set<std::string>, kTabs> new_;
  int newMailNum_ = 0;
  bool newTalk_ = false;
};

}  // namespace social
