#include "guild/data/my_gang_data.h"

#include <fmt/format.h>

#include <algorithm>
#include <memory>
#include <tuple>

#include "base/text/safe_path.h"
#include "base/text/text.h"
#include "base/time/dates.h"
#include "common/encoding.h"
#include "common/record_tree.h"
#include "common/time/game_day.h"
#include "core/ground.h"
#include "core/player/player.h"
#include "core/player/player_lookup.h"
#include "guild/const_gang.h"
#include "guild/data/gang_list_data.h"
#include "platform/draw2d/text/measure.h"
#include "protocol/record.h"
#include "protocol/request.h"

namespace guild {

using base::Value;
using core::Request;

namespace {

constexpr double kNewsWidth = 678;  // of a line, in the measuring font

std::string UidOf(std::string_view key) {
  return std::string(key.substr(std::min<std::size_t>(1, key.size())));
}

// Whoever left, or was answered, may leave an empty value behind.
bool IsSomebody(const Value& entry) { return entry.isRecord(); }

std::string NameIn(const Value& players, const std::string& uid) {
  const Value& name = players[uid]["nickName"];
  return name.toBool() ? name.toText() : uid;
}

// Where the picture of this activity is kept. Its version may be a moment, with ":" in it.
std::optional<base::SafePath> PictureFile(const Value& activity) {
  const std::string name = activity["activeName"].textOr("") + activity["activeTime"].textOr("");
  if (name.empty() || name.find('/') != name.npos) return {};
  return base::SafePath::Parse("res/gangActivePic/" + base::ReplaceAll(name, ":", "-") + ".png");
}

}  // namespace

std::string CutText(const std::string& text, double width) {
  const platform::draw2d::TextFormat format{.size = 23, .bold = true};
  const double whole = platform::draw2d::Measure(text, format).width;
  if (text.empty() || whole < width) return text;
  const base::Utf16 units(text);
  std::size_t length = units.size();
  std::string shown = text;
  for (double wide = whole; wide >= width && length > 0;) {
    length = std::min(std::size_t(width / wide * double(length)), length - 1);
    shown = units.sub(0, length);
    wide = platform::draw2d::Measure(shown, format).width;
  }
  return shown + "...";
}

std::string AgeText(double ms) {
  constexpr struct {
    double seconds;
    const char* text;
  } kSteps[] = {{31'536'000, "{}年前"},
                {2'592'000, "{}个月前"},
                {86'400, "{}天前"},
                {3'600, "{}小时前"},
                {60, "{}分钟前"}};
  for (const auto& [seconds, text] : kSteps) {
    const int count = int(ms / 1000 / seconds);
    if (count > 0) return fmt::format(fmt::runtime(text), count);
  }
  return "刚刚";
}

// ---- The record

void MyGangData::getMyGangData(const std::string& id, const base::Callback<>& answer, bool force) {
  if (data_.isRecord() && !force) return answer();
  const auto take = [this, answer](const core::Reply& reply) {
    if (!reply.data["list_man"].isRecord()) {
      const Value& texts = game.configuration.lanCon()["gang"];
      return Miss(reply.told ? "" : texts["ownDataError"].textOr("帮派数据加载失败,请联系客服~"));
    }
    data_ = reply.data["list_man"];
    answer();
  };
  Fetch(Request::GUILD_INFO, Value::Record({{"gang_id", id}}), take);
}

void MyGangData::Renew(const std::string& id, const base::Callback<>& answer) {
  const auto take = [this, answer](const Value& returndata) {
    resetGangData(returndata["list_man"]);
    answer();
  };
  AskQuietly(Request::GUILD_INFO, Value::Record({{"gang_id", id}}), opening_.Guard(take));
}

void MyGangData::resetGangData(const Value& record) {
  if (record.isRecord() && record.size() > 0) data_ = record;
}

void MyGangData::releseData() {
  opening_.Clear();
  data_ = activities_ = Value();
}

std::string MyGangData::checkMemberJob() const {
  return data_["man"]["u" + game.session.uid]["job"].textOr("0");
}

int MyGangData::getCanGiveWelfareNum() const {
  const int own = Value(checkMemberJob()).toInt();
  const auto members = data_["man"].items();
  return int(std::ranges::count_if(members, [&](const Value& member) {
    return IsSomebody(member) && member["job"].toInt() < own;
  }));
}

int MyGangData::getNowGangApplyNum() const {
  return int(std::ranges::count_if(data_["apply"].items(), IsSomebody));
}

std::int64_t MyGangData::contribution() const {
  return data_["man"]["u" + game.session.uid]["ctbt"].toInt64();
}

std::string MyGangData::getGangPic() const { return GangPicUrl(data_["all"]["pic"]); }

// ---- Members

void MyGangData::getGangMemberData(const base::Callback<const std::vector<Member>&>& answer) {
  std::vector<Member> members;
  std::vector<std::string> uids;
  const std::string day = common::CreateDateString(double(GetTime()));
  for (const auto& [key, member] : data_["man"].entries()) {
    if (!IsSomebody(member)) continue;
    const bool today = member["ctbt_time"].textOr("").starts_with(day);
    members.push_back({.uid = UidOf(key),
                       .job = member["job"].textOr("0"),
                       .total = member["ctbt"].toInt64(),
                       .today = today ? member["ctbt_today"].toInt64() : 0});
    uids.push_back(members.back().uid);
  }
  std::ranges::stable_sort(members, [](const Member& a, const Member& b) {
    return std::tuple(Value(a.job).toInt(), a.total) > std::tuple(Value(b.job).toInt(), b.total);
  });
  if (uids.empty()) return answer(members);
  // Without their names they stand there by their ids.
  const auto named = [answer, members](int, const Value& players) {
    std::vector<Member> known = members;
    for (Member& member : known) {
      member.name = NameIn(players, member.uid);
      member.vip = players[member.uid]["vipLevel"].toInt();
    }
    answer(known);
  };
  game.players.GetUsrHeadOrNickName(uids, opening_.Guard(named), 0);
}

void MyGangData::getGangMemberDetailed(const std::string& uid,
                                       const base::Callback<const Stranger&>& answer) {
  const std::string account(protocol::record::kAccount), fight(protocol::record::kFight);
  const auto take = [answer](const std::vector<Value>& found) {
    answer({.days = found[0].intOr(1), .chapter = found[1].toInt(), .stage = found[2].toInt()});
  };
  game.player.Fetch({account + ".analytics.days", fight + ".war.now_g", fight + ".war.now_i"},
                    opening_.Guard(take), uid);
}

void MyGangData::getOneMemberHeadPic(const std::string& uid,
                                     const base::Callback<const std::string&>& answer) {
  const auto found = [answer, uid](int, const Value& players) {
    const std::string url = players[uid]["url"].textOr("");
    if (!url.empty()) answer(url);
  };
  game.players.GetUsrHeadOrNickName({uid}, opening_.Guard(found), 1, true);
}

// ---- News

void MyGangData::getInfoData(const base::Callback<const std::vector<News>&>& answer) {
  const auto askForNews = [this, answer](const std::vector<News>& list) {
    const auto take = [this, answer, list](const core::Reply& reply) {
      std::vector<News> all = list;
      AddNews(all, reply.data["gang_log_arr"]);
      answer(all);
    };
    Fetch(Request::GUILD_LOG, Value::Record(), take);
  };
  std::vector<std::string> uids;
  for (const auto& [key, application] : data_["apply"].entries()) {
    if (IsSomebody(application)) uids.push_back(UidOf(key));
  }
  if (uids.empty() || !isOfficer()) return askForNews({});
  const auto named = [this, askForNews](int, const Value& players) {
    askForNews(Applications(players));
  };
  game.players.GetUsrHeadOrNickName(uids, opening_.Guard(named), 0);
}

std::vector<News> MyGangData::Applications(const Value& players) const {
  std::vector<News> list;
  for (const auto& [key, application] : data_["apply"].entries()) {
    if (!IsSomebody(application)) continue;
    const std::string uid = UidOf(key), name = NameIn(players, uid);
    const double age = double(GetTime()) - base::ParseServerTime(application["at"].textOr(""));
    const std::string text = name + "，申请加入";
    list.push_back({.text = text,
                    .shown = text,
                    .time = AgeText(age),
                    .age = age,
                    .applicant = uid,
                    .name = name,
                    .words = application["apMsg"].textOr("")});
  }
  std::ranges::stable_sort(list, {}, &News::age);
  return list;
}

void MyGangData::AddNews(std::vector<News>& list, const Value& days) const {
  std::vector<News> lines;
  for (const auto& [day, entries] : days.entries()) {
    for (const Value& entry : entries.items()) {
      const double time = base::ParseServerTime(std::string(day) + " " + entry[0].textOr(""));
      const double age = double(GetTime()) - time;
      const std::string text = entry[1].textOr("");
      lines.push_back(
          {.text = text, .shown = CutText(text, kNewsWidth), .time = AgeText(age), .age = age});
    }
  }
  // Of one second the later line is the newer one.
  std::ranges::reverse(lines);
  std::ranges::stable_sort(lines, {}, &News::age);
  list.insert(list.end(), lines.begin(), lines.end());
}

// ---- Activities

void MyGangData::getGangActiveData(const base::Callback<const Value&>& answer) {
  if (activities_.isList()) return answer(activities_);
  const auto take = [this, answer](const core::Reply& reply) {
    const Value activities = common::Listed(reply.data["groupActive"]["active"]);
    if (reply.done()) activities_ = activities;  // else the next look asks again
    StorePictures(activities, answer);
  };
  Fetch(Request::GUILD_ACTION, Value::Record({{"ht", "6"}}), take);
}

// Pictures come inside the reply. Each is kept on this device by the activity's name and version;
// one that cannot be kept is missing on its card.
void MyGangData::StorePictures(const Value& activities,
                               const base::Callback<const Value&>& answer) {
  const auto waiting = std::make_shared<int>(1);
  const auto done = opening_.Guard([=] {
    if (--*waiting == 0) answer(activities);
  });
  auto& files = game.ground.files;
  for (Value activity : activities.items()) {
    const auto file = PictureFile(activity);
    if (!file) continue;
    const std::string& path = file->text();
    if (files.storage().Exists(path)) {
      activity.Set("url", path);
      continue;
    }
    const auto picture = common::StrToByteArr(activity["className"].text());
    if (!picture || picture->size() == 0) continue;
    ++*waiting;
    files.WriteAsync(path, picture, {this, [activity, path, done](bool written) mutable {
                                       if (written) activity.Set("url", path);
                                       done();
                                     }});
  }
  done();
}

}  // namespace guild
