/*
 * Keeps players in memory and brings their changes to disk as one step. A player is read from his
 * file at first use and stays in `players_`. `Change` puts a copy of him into `before_` ahead of
 * the first change; `Keep` then gathers the changed records, guilds and scores with the files
 * added by `Write`, and writes them together, while `Undo` puts the copies back. `Make` and
 * `Welcome` stand outside this cycle and write their files directly. `Welcome` needs a player who
 * is already in memory.
 */
#include "localserver/world.h"

#include <fmt/core.h>

#include <fstream>
#include <stdexcept>

#include "base/codec/codec.h"
#include "base/codec/json.h"
#include "base/text/safe_path.h"
#include "base/text/text.h"
#include "base/time/dates.h"
#include "base/value/value_path.h"
#include "localserver/calls/refusal.h"
#include "localserver/players/goods.h"
#include "localserver/players/membership.h"
#include "localserver/players/missions.h"
#include "localserver/players/wardrobe.h"
#include "protocol/constants.h"

namespace localserver {
namespace {

// Stands only in records that were made with it: players from before have learnt to fight by now.
constexpr char kOwesFirstFight[] = "0.owesFirstFight";

// Their names stand in the file as people read them.
base::Value ReadNeighbours(const platform::storage::Folder& content) {
  const auto bytes = content.Read("server/neighbours.json");
  base::Value neighbours = bytes ? base::ParseJson(bytes->view()) : base::Value();
  for (const base::Value& neighbour : neighbours.items()) {
    base::Value profile = neighbour["4"];
    // Encoded here because `NameOf` decodes names of neighbours and real players in the same way.
    profile.Set("nickName", base::EncodeBase64(profile["nickName"].text()));
  }
  return neighbours;
}

// Before anything is read there: a change that was cut off may still have to be finished.
const std::string& Prepared(const std::string& data) {
  if (platform::storage::Folder(data).Prepare()) return data;
  throw std::runtime_error("nothing can be written to " + data);
}

}  // namespace

std::string TimeText(std::int64_t epochMs) {
  const base::DateFields date = base::UtcFields(epochMs);
  return fmt::format("{:04}-{:02}-{:02} {:02}:{:02}:{:02}", date.year, date.month, date.day,
                     date.hour, date.minute, date.second);
}

// Members are initialised in the order of their declaration, not of this list. `accounts` goes
// through `Prepared` before the other stores open the same folder, and `random` must exist before
// `voices` takes a branch of it. Keep both orders when members are moved in the header.
World::World(const Options& options, const std::string& address)
    : content(options.content),
      tables(content, address),
      neighbours(ReadNeighbours(content)),
      accounts(Prepared(options.data)),
      comments(options.data),
      guilds(options.data, content),
      scores(options.data),
      random(options.seed),
      voices(options.data, random.Branch("voices")),
      options_(options),
      data_(options.data),
      kept_(data_) {}

const Player* World::Find(const std::string& uid) {
  const auto known = players_.find(uid);
  if (known != players_.end()) return known->second.get();
  // The uid becomes part of a file name, so it is checked before any path is made of it.
  if (!base::SafeName(uid)) return nullptr;
  base::Value record;
  // Does two things: it keeps the parsed record for use below, and tells the reader whether the
  // text was a usable record.
  const auto take = [&](std::string_view text) {
    record = ReadRecord(text);
    return record.isRecord();
  };
  if (kept_.Read(RecordFileOf(uid), take) != platform::storage::KeptFiles::Found::Whole) {
    return nullptr;
  }
  // Only a found player is remembered. A failed search leaves no trace, so a record made later is
  // found.
  return (players_[uid] = std::make_unique<Player>(uid, std::move(record))).get();
}

base::Value World::PartOf(const std::string& uid, std::string_view path) {
  // Neighbours come first: a uid that stands among them never reaches the disk.
  const base::Value& neighbour = neighbours[uid];
  if (neighbour.isRecord()) return base::path::Get(neighbour, path);
  const Player* player = Find(uid);
  return player ? player->Get(path) : base::Value();
}

std::string World::NameOf(const std::string& uid) {
  const std::string name = base::DecodeBase64(PartOf(uid, "4.nickName").textOr(""));
  // A player without a name is called by his uid, so the result is empty only for an empty uid.
  return name.empty() ? uid : name;
}

base::Value World::FaceOf(const std::string& uid) {
  return base::Value::Record({{"nickName", base::EncodeBase64(NameOf(uid))},
                              {"headPic", PartOf(uid, "4.headPic").toInt()}});
}

// ---- Changes

Player* World::Change(const std::string& uid) {
  if (!Find(uid)) return nullptr;
  Player& player = *players_.at(uid);
  // Copied only once between two calls of `Keep`. A second copy would hold half of the change, and
  // `Undo` would return to that.
  if (!before_.contains(uid)) before_.emplace(uid, player.Copy());
  return &player;
}

void World::Keep() {
  for (const auto& [uid, before] : before_) {
    const Player& player = *players_.at(uid);
    // A player may have been asked for by `Change` and left as he was; then his file is not
    // written again.
    if (player.unsaved()) Write({RecordFileOf(uid), base::WriteJson(player.record()).value()});
  }
  if (guilds.isChanged()) Write(guilds.file());
  if (scores.isChanged()) Write(scores.file());
  // Throws while the copies are still there, so the caller can still call `Undo`. They are dropped
  // only after the write has succeeded.
  if (!files_.empty() && !kept_.Write(files_)) throw NotKept(data_);
  for (const auto& [uid, before] : before_) players_.at(uid)->MaySaveLater();
  before_.clear();
  files_.clear();
  guilds.Settle();
  scores.Settle();
}

void World::Undo() {
  // Assigns into the existing object instead of replacing it, so pointers from `Find` and `Change`
  // stay valid.
  for (auto& [uid, before] : before_) *players_.at(uid) = std::move(before);
  before_.clear();
  files_.clear();
  guilds.Undo();
  scores.Undo();
}

// ---- Coming in

void World::Make(const std::string& uid) {
  kept_.PutAside(RecordFileOf(uid));
  base::Value record = NewRecord(tables.Get("roleCon"), nowText());
  if (options_.firstFight) base::path::Merge(record, 1, kOwesFirstFight);
  if (!options_.newcomer.empty()) base::path::Merge(record, base::ParseJson(options_.newcomer));
  // The disk comes first: if this fails, no player without a file appears in `players_`.
  if (!kept_.Write({{RecordFileOf(uid), base::WriteJson(record).value()}})) throw NotKept(data_);
  players_[uid] = std::make_unique<Player>(uid, std::move(record));
}

void World::Welcome(const std::string& uid) {
  // Throws `std::out_of_range` for a player who was not loaded by `Find` or `Make` before.
  Player& player = *players_.at(uid);
  orders.SignedIn(uid);
  // Stands before the other steps so that they meet a record with all its usual parts.
  Complete(player);
  FollowPayments(*this, player);
  UnpackChests(*this, player);
  LearnNames(player);
  CountDay(player);
  OfferMissions(*this, player);
  // The client reads the whole record next; what is lost is counted again.
  player.TakeChanges();
  std::vector<platform::storage::KeptFiles::File> files;
  scores.Follow(player);
  if (scores.isChanged()) files.push_back(scores.file());
  scores.Settle();
  if (player.unsaved())
    files.push_back({RecordFileOf(uid), base::WriteJson(player.record()).value()});
  // A failed write is not thrown: the sign-in goes on with what is in memory.
  if (!files.empty() && kept_.Write(files)) player.MaySaveLater();
}

void World::LearnNames(Player& player) {
  for (const std::string list : {"5.attention", "5.goout"}) {
    for (const std::string& key : player.Get(list).keys()) {
      const std::string uid = key.substr(1);  // of "u10001"
      // One who can't be found keeps the name and picture last noted in the list.
      if (!isPlayer(uid)) continue;
      const base::Value face = FaceOf(uid);
      for (const auto& [part, value] : face.entries()) {
        player.Set(list + "." + key + "." + std::string(part), value);
      }
    }
  }
}

void World::CountDay(Player& player) const {
  const std::string last = player.Get("0.analytics.lastDay").textOr("");
  // The new day is already stored, so a second sign-in on the same day finds `last` equal to today
  // and adds nothing. The very first sign-in only notes the day.
  player.Set("0.analytics.lastDay", today());
  // A day that lies ahead, by a clock that was wrong, counts as today.
  if (last.empty() || last >= today()) return;
  player.Add("0.analytics.days", 1);
  player.Set("0.lxjl", 1);
}

// Programs and tables learn new things: each part and each hero gets what it lacks.
void World::Complete(Player& player) const {
  // Fills one level and never replaces a value: a part with {a: 5} and the usual {a: 1, b: 2}
  // becomes {a: 5, b: 2}. What lies deeper in an existing value is not looked at.
  const auto complete = [&](const std::string& path, const base::Value& usual) {
    for (const auto& [key, value] : usual.entries()) {
      const std::string place = path + "." + std::string(key);
      if (player.Get(place).isNothing()) player.Set(place, value);
    }
  };
  const base::Value usual = NewRecord(tables.Get("roleCon"), nowText());
  for (const auto& [part, content] : usual.entries()) complete(std::string(part), content);
  // Needs its own pass, because "roles" already exists in part "1" and the pass above doesn't go
  // into it.
  for (const auto& [key, hero] : usual["1"]["roles"].entries()) {
    complete("1.roles." + std::string(key), hero);
  }
}

void World::Log(std::string_view text) {
  constexpr const char* kFile = "log.txt";
  constexpr std::uint64_t kLongest = 1 << 20;  // bytes; then it begins anew
  // Measured before the line is added, so the file may pass 1,048,576 bytes by one entry; the next
  // call then empties it.
  const bool full = data_.Size(kFile) > kLongest;
  std::ofstream file(data_.place() + "/" + kFile, full ? std::ios::trunc : std::ios::app);
  // Line breaks become blanks, so that one call makes one line.
  file << nowText() << ' ' << base::ReplaceAll(text, "\n", " ") << '\n';
}

bool World::seesFirstFight(const Player& player) const {
  return player.Get(kOwesFirstFight).toBool();
}

void World::EndFirstFight(Player& player, bool won) const {
  if (!seesFirstFight(player)) return;
  // Removed before the result is looked at: a lost fight ends it too, and a second call returns
  // above without another reward.
  player.Delete(kOwesFirstFight);
  if (!won) return;
  using protocol::kFirstReward;
  for (const auto& [type, number] : {std::pair{Goods::Gold, kFirstReward.gold},
                                     {Goods::Experience, kFirstReward.experience},
                                     {Goods::Souls, kFirstReward.souls}}) {
    Give(*this, player, "role0", Amount(type, number), base::Value::Record());
  }
}

}  // namespace localserver
