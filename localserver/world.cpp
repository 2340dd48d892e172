#include "localserver/world.h"

#include <fmt/core.h>

#include <fstream>
#include <stdexcept>

#include "base/codec/codec.h"
#include "base/codec/json.h"
#include "base/text/safe_path.h"
#include "base/text/text.h"
#include "base/time/dates.h"

namespace localserver {
namespace {

std::string FileOf(const std::string& uid) { return "players/" + uid + ".json"; }

// Their names stand in the file as people read them.
base::Value ReadNeighbours(const platform::storage::Folder& content) {
  const auto bytes = content.Read("server/neighbours.json");
  base::Value neighbours = bytes ? base::ParseJson(bytes->view()) : base::Value();
  for (const base::Value& neighbour : neighbours.items()) {
    base::Value profile = neighbour["4"];
    profile.Set("nickName", base::EncodeBase64(profile["nickName"].text()));
  }
  return neighbours;
}

}  // namespace

std::string TimeText(std::int64_t epochMs) {
  const base::DateFields date = base::UtcFields(epochMs);
  return fmt::format("{:04}-{:02}-{:02} {:02}:{:02}:{:02}", date.year, date.month, date.day,
                     date.hour, date.minute, date.second);
}

World::World(const Options& options, const std::string& address)
    : content(options.content),
      tables(content, address),
      neighbours(ReadNeighbours(content)),
      accounts(options.data),
      comments(options.data),
      random(options.seed),
      options_(options),
      data_(options.data) {
  if (!data_.Prepare()) throw std::runtime_error("nothing can be written to " + options.data);
}

Player* World::Find(const std::string& uid) {
  const auto known = players_.find(uid);
  if (known != players_.end()) return known->second.get();
  if (!base::SafeName(uid)) return nullptr;
  const std::string file = FileOf(uid);
  if (!data_.Exists(file)) return nullptr;
  const auto bytes = data_.Read(file);
  base::Value record = bytes ? base::ParseJson(bytes->view()) : nullptr;
  // A damaged record is nobody's: a new one in its place would lose the old one for good.
  if (!record.isRecord()) throw std::runtime_error("the record of " + uid + " cannot be read");
  return (players_[uid] = std::make_unique<Player>(uid, std::move(record))).get();
}

Player& World::Enter(const std::string& uid) {
  if (Player* known = Find(uid)) return *known;
  auto& made = players_[uid];
  made = std::make_unique<Player>(uid, NewRecord(tables.Get("roleCon"), nowText()));
  Save(*made);
  return *made;
}

void World::Welcome(Player& player) {
  const std::string last = player.Get("0.analytics.lastDay").textOr("");
  if (last == today()) return;
  player.Set("0.analytics.lastDay", today());
  if (!last.empty()) {
    player.Add("0.analytics.days", 1);
    player.Set("0.lxjl", 1);
  }
  player.TakeChanges();  // the client reads the whole record next
  Save(player);
}

void World::Log(std::string_view text) {
  constexpr const char* kFile = "log.txt";
  constexpr std::uint64_t kLongest = 1 << 20;  // bytes; then it begins anew
  const bool full = data_.Size(kFile) > kLongest;
  std::ofstream file(data_.place() + "/" + kFile, full ? std::ios::trunc : std::ios::app);
  file << nowText() << ' ' << base::ReplaceAll(text, "\n", " ") << '\n';
}

void World::Save(const Player& player) {
  if (!data_.Write(FileOf(player.uid()), base::WriteJson(player.record()).value())) {
    throw std::runtime_error("the record cannot be saved");
  }
}

bool World::seesFirstFight(const Player& player) const {
  return options_.firstFight && !player.Get("0.guideRemember.guideEnd").toBool();
}

}  // namespace localserver
