#include "localserver/world.h"

#include <fmt/core.h>

#include <stdexcept>

#include "base/codec/json.h"
#include "base/text/safe_path.h"
#include "base/time/dates.h"

namespace localserver {
namespace {

std::string FileOf(const std::string& uid) { return "players/" + uid + ".json"; }

}  // namespace

std::string TimeText(std::int64_t epochMs) {
  const base::DateFields date = base::UtcFields(epochMs);
  return fmt::format("{:04}-{:02}-{:02} {:02}:{:02}:{:02}", date.year, date.month, date.day,
                     date.hour, date.minute, date.second);
}

World::World(const Options& options, const std::string& address)
    : options_(options),
      data_(options.data),
      content(options.content),
      tables(content, address),
      accounts(data_),
      random(options.seed) {}

Player* World::Find(const std::string& uid) {
  const auto known = players_.find(uid);
  if (known != players_.end()) return known->second.get();
  if (!base::SafeName(uid)) return nullptr;
  const auto bytes = data_.Read(FileOf(uid));
  if (!bytes) return nullptr;
  base::Value record = base::ParseJson(bytes->view());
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

void World::Save(const Player& player) {
  if (!data_.Write(FileOf(player.uid()), base::WriteJson(player.record()).value())) {
    throw std::runtime_error("the record cannot be saved");
  }
}

bool World::seesFirstFight(const Player& player) const {
  return options_.firstFight && !player.Get("0.guideRemember.guideEnd").toBool();
}

}  // namespace localserver
