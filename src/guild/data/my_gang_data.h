// my_gang_data.h
// The player's own guild: its record, its members, who asks to be let in, its news and activities.
// Each question gets its own answer; after the release there is none.
#pragma once

#include <string>
#include <vector>

#include "core/patterns/base_proxy.h"

namespace guild {

struct Member {
  std::string uid, name;
  std::string job;  // "0" member, "10" elder, "100" leader
  int vip = 0;
  int total = 0, today = 0;  // what he has contributed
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

class MyGangData : public core::BaseProxy {
 public:
  using BaseProxy::BaseProxy;

  // ---- The record: {all, sel, man, apply, record, pwstime}, see the server's reply.
  const base::Value& data() const { return data_; }
  // At once when it is there, unless `force` asks anew. The module closes when it cannot be had.
  void getMyGangData(const std::string& id, const base::Callback<>& answer, bool force = false);
  void resetGangData(const base::Value& record);  // nothing changes for an empty one
  void releseData();

  std::string checkMemberJob() const;  // the player's own
  bool isOfficer() const { return checkMemberJob() != "0"; }
  int getCanGiveWelfareNum() const;    // members below him
  int getNowGangApplyNum() const;
  int contribution() const;            // his own
  std::string getGangPic() const;

  // ---- What takes a question of its own.

  // The leader first, then by contribution.
  void getGangMemberData(const base::Callback<const std::vector<Member>&>& answer);
  // Who asks to be let in, for officers, then the news, the newest first.
  void getInfoData(const base::Callback<const std::vector<News>&>& answer);
  // With the pictures on this device under "url".
  void getGangActiveData(const base::Callback<const base::Value&>& answer);
  // {days, now_g, now_i}
  void getGangMemberDetailed(const std::string& uid, const base::Callback<const base::Value&>& answer);
  void getOneMemberHeadPic(const std::string& uid, const base::Callback<const std::string&>& answer);

 private:
  // An answer that is heard only while the guild is open.
  template <class F>
  auto ForThis(F function) {
    return [this, opening = opening_, function](const auto&... arguments) {
      if (opening == opening_ && !game.server.late()) function(arguments...);
    };
  }
  // The answer hears "returndata", which some servers leave out when there is nothing.
  void Ask(core::Request request, const base::Value& payload,
           const base::Callback<const base::Value&>& answer);
  void Fail(const std::string& text);  // "": he has been told
  std::string text(core::Text key) const { return game.configuration.text("gang", key); }
  std::vector<News> Applications(const base::Value& names) const;
  void AddNews(std::vector<News>& list, const base::Value& days) const;
  void StorePictures(const base::Value& activities, const base::Callback<const base::Value&>& answer);

  base::Value data_, activities_;
  int opening_ = 0;  // counts them
};

}  // namespace guild
