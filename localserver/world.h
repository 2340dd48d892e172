// world.h
// Everything the server knows: tables, accounts and players. One lock guards all of it; whoever
// calls anything here holds it.
//
// One call is one change: what it does to players, guilds and comments is on the disk with `Keep`,
// all of it or nothing.
//
//   world.Change(uid)->Add("0.gameMoney", 100);
//   world.guilds.Keep(draft);
//   world.Keep();
#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "base/numbers/random.h"
#include "common/time/game_day.h"
#include "localserver/guilds/guild_book.h"
#include "localserver/players/accounts.h"
#include "localserver/players/comments.h"
#include "localserver/players/orders.h"
#include "localserver/players/player.h"
#include "localserver/players/scores.h"
#include "localserver/players/voices.h"
#include "localserver/tables.h"

namespace localserver {

// "YYYY-MM-DD hh:mm:ss" in UTC, as the client reads it.
std::string TimeText(std::int64_t epochMs);

class World {
 public:
  struct Options {
    std::string data;     // the folder of accounts and players
    std::string content;  // the built content
    std::function<std::int64_t()> epochMs;
    std::uint64_t seed = 1;
    bool firstFight = false;  // new players fight before they see anything else
    std::string newcomer;     // JSON: what new players have beside the usual
    bool lively = false;      // the neighbours do something of themselves
    std::string signer;       // the class that signs results, in place of the usual
  };
  World(const Options& options, const std::string& address);

  const platform::storage::Folder content;
  const Tables tables;
  // Invented players who keep rankings from being empty: records by uid, as those of real ones.
  const base::Value neighbours;
  Accounts accounts;
  Comments comments;
  GuildBook guilds;
  Scores scores;
  OrderBook orders;
  base::Random random;
  Voices voices;

  // Null when there is no such player, or his record is lost.
  const Player* Find(const std::string& uid);
  // Real ones and invented neighbours alike: is there such a one, a part of his record, and what he
  // is called.
  bool isPlayer(const std::string& uid) { return neighbours[uid].isRecord() || Find(uid); }
  base::Value PartOf(const std::string& uid, std::string_view path);
  std::string NameOf(const std::string& uid);
  // As those keep him who follow or block him: {nickName, headPic}.
  base::Value FaceOf(const std::string& uid);

  // As `Find`, to change him.
  Player* Change(const std::string& uid);
  // One more file of the change.
  void Write(platform::storage::KeptFiles::File file) { files_.push_back(std::move(file)); }
  // Only then may anybody be told. Throws a Refusal when the disk is full.
  void Keep();
  // All is again as it was at the last `Keep`.
  void Undo();

  // Where nobody has a record yet. What is left of a damaged one is put aside. Throws a Refusal
  // when the disk is full.
  void Make(const std::string& uid);
  bool hasRecord(const std::string& uid) const { return data_.Exists(RecordFileOf(uid)); }
  // At each sign-in: completes an older record, hands out what his payments and chests bring by
  // now, learns how others are called, and counts the days; whoever was away since another one
  // finds a reward. Who is known comes in on a full disk too.
  void Welcome(const std::string& uid);

  bool lively() const { return options_.lively; }
  const std::string& signer() const { return options_.signer; }
  bool seesFirstFight(const Player& player) const;
  // It comes only once; who won it has its reward.
  void EndFirstFight(Player& player, bool won) const;
  // Adds a line to the log among the data: what clients report.
  void Log(std::string_view text);
  std::int64_t now() const { return options_.epochMs(); }
  std::string nowText() const { return TimeText(now()); }
  std::string today() const { return common::CreateDateString(double(now())); }

 private:
  void Complete(Player& player) const;
  void LearnNames(Player& player);  // of those whom he follows or blocks
  void CountDay(Player& player) const;

  Options options_;
  platform::storage::Folder data_;
  platform::storage::KeptFiles kept_;
  std::map<std::string, std::unique_ptr<Player>> players_;
  // Since the last `Keep`:
  std::map<std::string, Player> before_;  // those who may have changed, as they were
  std::vector<platform::storage::KeptFiles::File> files_;
};

}  // namespace localserver
