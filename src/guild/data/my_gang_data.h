// my_gang_data.h
// The player's own guild: its record, its members, who asks to be let in, its news and activities.
// Each question gets its own answer; after the release there is none.
#pragma once

#include <string>
#include <vector>

#include "guild/data/guild_data.h"

namespace guild {

struct Member {
  std::string uid, name;
  std::string job;  // "0" member, "10" elder, "100" leader
  int vip = 0;
  std::int64_t total = 0, today = 0;  // what he has contributed
};

// A line of the news, or somebody who asks to be let in.
struct News {
  std::string text, shown;  // `shown` ends where its line does
  std::string time;         // how long ago
  double age = 0;           // ms
  std::string applicant;    // his uid; "": a line of the news
  std::string name, words;  // his
};

// As many characters from the text's start as have room in this width of the news.
std::string CutText(const std::string& text, double width);
// "5分钟前"
std::string AgeText(double ms);

// Somebody who asks to be let in, as his record tells of him.
struct Stranger {
  int days = 1;                // that he has played
  int chapter = 0, stage = 0;  // the furthest one that he has won
};

class MyGangData : public GuildData {
 public:
  using GuildData::GuildData;

  // ---- The record: {all, sel, man, apply, record, pwstime}, see the server's reply.
  const base::Value& data() const { return data_; }
  // At once when it is there, unless `force` asks anew.
  void getMyGangData(const std::string& id, const base::Callback<>& answer, bool force = false);
  void Renew(const std::string& id, const base::Callback<>& answer);  // while it is shown
  void resetGangData(const base::Value& record);  // nothing changes for an empty one
  void releseData();

  std::string checkMemberJob() const;  // the player's own
  bool isOfficer() const { return checkMemberJob() != "0"; }
  int getCanGiveWelfareNum() const;  // members below him
  int getNowGangApplyNum() const;
  std::int64_t contribution() const;  // his own
  std::string getGangPic() const;

  // ---- What takes a question of its own.

  // The leader first, then by contribution.
  void getGangMemberData(const base::Callback<const std::vector<Member>&>& answer);
  // Who asks to be let in, for officers, then the news, the newest first.
  void getInfoData(const base::Callback<const std::vector<News>&>& answer);
  // With the pictures on this device under "url".
  void getGangActiveData(const base::Callback<const base::Value&>& answer);
  void getGangMemberDetailed(const std::string& uid, const base::Callback<const Stranger&>& answer);
  void getOneMemberHeadPic(const std::string& uid,
                           const base::Callback<const std::string&>& answer);

 private:
  std::vector<News> Applications(const base::Value& names) const;
  void AddNews(std::vector<News>& list, const base::Value& days) const;
  void StorePictures(const base::Value& activities,
                     const base::Callback<const base::Value&>& answer);

  base::Value data_, activities_;
};

}  // namespace guild
