#include "social/chat/user_data.h"

#include <algorithm>

#include "common/encoding.h"

namespace social {

using base::Value;

namespace {

constexpr std::string_view kLists = "5";  // the part of the record
constexpr core::Text kNotices[] = {core::ConstShell::cmdDataTypeChange,
                                   core::ConstShell::cmdDataTypeDelete};

bool Has(const std::vector<UserNameItem>& list, const std::string& uid) {
  return std::ranges::find(list, uid, &UserNameItem::UID) != list.end();
}

}  // namespace

void UserData::init() {
  release();
  hasInit_ = true;
  for (const auto notice : kNotices) {
    AddEventListener(core::ModuleConfige::shell, notice, {this, &UserData::OnChange});
  }
  Ask();
}

void UserData::release() {
  if (!std::exchange(hasInit_, false)) return;
  for (const auto notice : kNotices) {
    RemoveEventListener(core::ModuleConfige::shell, notice, {this, &UserData::OnChange});
  }
  attention_.clear();
  blackList_.clear();
  onChange();
}

bool UserData::IsAttention(const std::string& uid) const { return Has(attention_, uid); }
bool UserData::IsBlack(const std::string& uid) const { return Has(blackList_, uid); }

void UserData::Ask() {
  const auto take = [this, question = ++asked_](const Value&, const Value& values) {
    if (hasInit_ && question == asked_) OnRecord(values[0]);
  };
  GetUsrData({std::string(kLists)}, {this, take});
}

void UserData::OnRecord(const Value& lists) {
  if (lists.isNothing()) return;
  attention_ = NamesOf(lists["attention"]);
  blackList_ = NamesOf(lists["goout"]);
  onChange();
}

void UserData::OnChange(core::NoticeEvent& event) {
  const auto paths = event.body.items();
  const auto isOurs = [](const Value& path) { return path.text().starts_with(kLists); };
  if (std::any_of(paths.begin(), paths.end(), isOurs)) Ask();
}

std::vector<UserNameItem> UserData::NamesOf(const Value& players) const {
  std::vector<UserNameItem> names;
  for (const auto& [key, player] : players.entries()) {
    const std::string name = common::Base64Decode(player["nickName"].textOr(""));
    names.push_back({.UID = std::string(key.substr(std::min<std::size_t>(1, key.size()))),
                     .userName = name.empty() ? lanCon()["chatroom"]["hasNoName"].textOr("") : name,
                     .userHead = player["headPic"].textOr("")});
  }
  return names;
}

}  // namespace social
