#include "social/chat/user_data.h"

#include <algorithm>

#include "common/encoding.h"
#include "core/game_manager.h"
#include "core/player/player.h"
#include "core/server/configuration.h"

namespace social {

using base::Value;
namespace record = protocol::record;

namespace {

// Players stand there by their ids, with a letter before them.
std::string_view UidOf(std::string_view key) {
  return key.substr(std::min<std::size_t>(1, key.size()));
}

}  // namespace

void UserData::init() { game_.player.Fetch({std::string(record::kPeople)}, {}); }

const Value& UserData::PlayersOf(List list) const {
  return game_.player.record()[record::kPeople][list == kFollowed ? "attention" : "goout"];
}

bool UserData::Has(List list, std::string_view uid) const {
  return std::ranges::any_of(PlayersOf(list).entries(),
                             [&](const Value::Entry& player) { return UidOf(player.key) == uid; });
}

std::vector<UserNameItem> UserData::GetNameList(List list) const {
  std::vector<UserNameItem> names;
  for (const auto& [key, player] : PlayersOf(list).entries()) {
    const std::string name = common::Base64Decode(player["nickName"].textOr(""));
    names.push_back(
        {.UID = std::string(UidOf(key)),
         .userName = name.empty() ? game_.configuration.text("chatroom", "hasNoName") : name,
         .userHead = player["headPic"].textOr("")});
  }
  return names;
}

}  // namespace social
