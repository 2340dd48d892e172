#include "social/mail/letters.h"

#include <fmt/format.h>

#include <algorithm>

#include "base/codec/json.h"
#include "base/time/dates.h"
#include "common/record_tree.h"

namespace social {

using base::Value;

namespace {

enum Kind { kOfGame = 0, kOfGuild = 1, kOfOperators = 2 };

constexpr double kDay = 24 * 3600 * 1000;

double MomentOf(const Value& time, double fallback) {
  const std::string text = time.textOr("");
  return text.empty() ? fallback : base::ParseServerTime(text);
}

int TabOf(const MailRow& row, int type) {
  if (row.hasGifts()) return Letters::kGifts;
  return type == kOfGuild ? Letters::kGuild : Letters::kHouse;
}

// "(热汤面X2缠手带X1)"; the last item gives the picture, and without any the writer.
void TakeGifts(MailRow& row, const Value& props, const Value& items) {
  row.props = common::Listed(props);
  row.gifts.clear();
  row.headPic = row.userName == "GM" && !row.hasGifts() ? "res/nomalRes/headIcon/sys.png" : "";
  for (const Value& prop : row.props.items()) {
    const Value& item = items[prop["id"].toText()];
    if (prop["type"].text() != "prop" || !item.isRecord()) continue;
    row.gifts += item["name"].textOr("") + "X" + prop["num"].toText();
    row.headPic = "res/nomalRes/props/" + item["picID"].toText() + ".png";
  }
  if (row.hasGifts()) row.gifts = "(" + row.gifts + ")";
}

MailRow RowOf(const Value& entry, const Value& content, const Value& pushTime, const Value& items,
              double now) {
  const int kind = content["msgType"].toInt();
  MailRow row{.id = entry["id"].toText(),
              .given = entry["id"],
              .title = content["title"].textOr(""),
              .userName = content["userName"].textOr(""),
              .text = content["msg"].textOr(""),
              .sortTime = MomentOf(pushTime, now),
              .canDelete = content["nd"].toInt() == 0,
              .isMarkup = kind == kOfGame || kind == kOfOperators};
  row.time = ShortTime(row.sortTime);
  TakeGifts(row, content["props"], items);
  if (!content["endT"].toBool()) return row;
  const double end = MomentOf(content["endT"], now);
  const std::string shown = ShortTime(end);
  row.endTime = shown.substr(0, shown.find(':')) + ":00:00";
  row.up = end - now < kDay;
  if (row.up) row.time = "今天过期哦~";
  return row;
}

// Those that end soon first, the oldest of them on top; the others newest first.
void Sort(std::vector<MailRow>& rows) {
  std::ranges::stable_sort(rows, [](const MailRow& one, const MailRow& other) {
    if (one.up != other.up) return one.up;
    return one.up ? one.sortTime < other.sortTime : one.sortTime > other.sortTime;
  });
}

}  // namespace

std::string ShortTime(double moment) {
  const base::DateFields date = base::LocalFields(moment);
  return fmt::format("{:02}/{:02} {:02}:{:02}:{:02}", date.month, date.day, date.hour, date.minute,
                     date.second);
}

void Letters::Open(int newMailNum, bool newTalk) {
  *this = {};
  newMailNum_ = newMailNum;
  newTalk_ = newTalk;
}

void Letters::TakeLetters(const Value& list, const Value& items, double now) {
  for (int tab = 0; tab < kFriends; ++tab) rows_[tab].clear();
  std::vector<std::pair<MailRow, int>> all;
  for (const Value& entry : list.items()) {
    const Value envelope = base::ParseJson(entry["msg"].textOr(""));
    const Value content = base::ParseJson(envelope["msgStr"].textOr(""));
    if (!content.isRecord()) continue;
    const MailRow row = RowOf(entry, content, envelope["pushTime"], items, now);
    all.emplace_back(row, TabOf(row, content["msgType"].toInt()));
  }
  std::ranges::stable_sort(all, [](const auto& one, const auto& other) {
    return one.first.sortTime > other.first.sortTime;
  });
  for (const auto& [row, tab] : all) {
    if (newMailNum_ > 0) {
      --newMailNum_;
      newTabs_[tab] = true;
      new_[tab].insert(row.id);
    }
    rows_[tab].push_back(row);
  }
  newMailNum_ = 0;
  std::ranges::for_each(rows_, Sort);
}

void Letters::TakeConversations(const Value& conversations) {
  rows_[kFriends].clear();
  for (const auto& [uid, talk] : conversations.entries()) {
    const double moment = MomentOf(talk["ptime"], 0);
    const std::string name = talk["userName"].textOr("");
    rows_[kFriends].push_back({.id = std::string(uid),
                               .title = name + "的邮件",
                               .time = ShortTime(moment),
                               .userName = name,
                               .sortTime = moment});
  }
  Sort(rows_[kFriends]);
  if (!std::exchange(newTalk_, false) || rows_[kFriends].empty()) return;
  newTabs_[kFriends] = true;
  new_[kFriends].insert(rows_[kFriends][0].id);
}

void Letters::TakeGiftAnswer(const Value& answer, const Value& items) {
  const Value content = base::ParseJson(answer["msgObj"]["msgStr"].textOr(""));
  auto& gifts = rows_[kGifts];
  const auto taken = std::ranges::find(gifts, answer["id"].toText(), &MailRow::id);
  if (!content.isRecord() || taken == gifts.end()) return;
  if (answer["del"].toInt() == 1) {
    gifts.erase(taken);
    return;
  }
  taken->title = content["title"].textOr("");
  taken->text = content["msg"].textOr("");
  taken->endTime.clear();
  TakeGifts(*taken, content["props"], items);
}

int Letters::firstNewTab() const {
  const auto first = std::ranges::find(newTabs_, true);
  return first == newTabs_.end() ? 0 : int(first - newTabs_.begin());
}

}  // namespace social
