#include "guild/data/gang_list_data.h"

#include <algorithm>
#include <tuple>

#include "core/ground.h"
#include "protocol/request.h"

namespace guild {

using base::Value;

namespace {

GuildRow RowOf(const Value& guild) {
  return {.id = guild["id"].toText(),
          .name = guild["name"].textOr(""),
          .url = GangPicUrl(guild["pic"]),
          .picture = guild["pic"].toInt(),
          .level = guild["level"].toInt(),
          .members = guild["num"].toInt()};
}

}  // namespace

std::string GangPicUrl(const Value& number) {
  return "res/nomalRes/gang/" + std::to_string(std::max(number.toInt(), 0)) + ".png";
}

void GangListData::getAllGangData(const base::Callback<>& answer) {
  const auto take = [this, answer](const core::Reply& reply) {
    Take(reply.data);
    answer();
  };
  Fetch(core::Request::GUILD_LIST, Value::Record(), take);
}

void GangListData::Renew(const base::Callback<>& answer) {
  const auto take = [this, answer](const Value& returndata) {
    Take(returndata);
    answer();
  };
  AskQuietly(core::Request::GUILD_LIST, Value::Record(), opening_.Guard(take));
}

void GangListData::Take(const Value& returndata) {
  const Value& guilds = returndata["list_gang"]["gang"];
  rows_.clear();
  places_.clear();
  for (const Value& pair : returndata["list_pws"].items()) {
    const Value& guild = guilds[pair[1].toText()];
    if (!guild.isRecord() || !places_.emplace(guild["id"].toText(), int(rows_.size())).second)
      continue;
    rows_.push_back(RowOf(guild));
    rows_.back().rank = pair[0].toInt();
  }
  const std::size_t fought = rows_.size();
  for (const Value& guild : guilds.items()) {
    if (guild.isRecord() && !places_.contains(guild["id"].toText())) rows_.push_back(RowOf(guild));
  }
  std::sort(rows_.begin() + std::ptrdiff_t(fought), rows_.end(),
            [](const GuildRow& a, const GuildRow& b) {
              return std::tie(a.level, a.members, a.name) > std::tie(b.level, b.members, b.name);
            });
  for (std::size_t i = fought; i < rows_.size(); ++i) {
    rows_[i].rank = int(i);
    places_[rows_[i].id] = int(i);
  }
}

void GangListData::releseData() {
  opening_.Clear();
  rows_.clear();
  places_.clear();
}

const GuildRow* GangListData::Find(const std::string& id) const {
  const auto found = places_.find(id);
  return found == places_.end() ? nullptr : &rows_[std::size_t(found->second)];
}

int GangListData::myGangRank(const std::string& id) const {
  const GuildRow* guild = Find(id);
  return guild ? guild->rank : int(rows_.size());
}

std::vector<int> GangListData::Search(std::string_view text) const {
  std::vector<int> found;
  for (std::size_t i = 0; i < rows_.size(); ++i) {
    if (rows_[i].name.find(text) != std::string::npos) found.push_back(int(i));
  }
  return found;
}

int GangListData::FreePicture(int count, int except) const {
  std::vector<int> free, others;
  constexpr int kMostPictures = 1000;
  for (int i = 0; i < std::min(count, kMostPictures); ++i) {
    if (i == except) continue;
    others.push_back(i);
    if (std::ranges::find(rows_, i, &GuildRow::picture) == rows_.end()) free.push_back(i);
  }
  const std::vector<int>& choice = free.empty() ? others : free;
  if (choice.empty()) return 0;
  return choice[std::size_t(game.ground.random.below(int(choice.size())))];
}

}  // namespace guild
