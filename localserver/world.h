// world.h
// Everything the server knows: tables, accounts and players. One lock guards all of it; whoever
// calls anything here holds it.
#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <string>

#include "base/numbers/random.h"
#include "common/time/game_day.h"
#include "localserver/accounts.h"
#include "localserver/comments.h"
#include "localserver/guilds/guild_book.h"
#include "localserver/orders.h"
#include "localserver/player.h"
#include "localserver/tables.h"
#include "localserver/voices.h"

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
  };
  World(const Options& options, const std::string& address);

  const platform::storage::Folder content;
  const Tables tables;
  // Invented players who keep rankings from being empty: records by uid, as those of real ones.
  const base::Value neighbours;
  Accounts accounts;
  Comments comments;
  GuildBook guilds;
  OrderBook orders;
  base::Random random;
  Voices voices;

  // Null when there is no such player, or the record is damaged.
  Player* Find(const std::string& uid);
  // Real ones and invented neighbours alike: is there such a one, a part of his record, and what he
  // is called.
  bool isPlayer(const std::string& uid) { return neighbours[uid].isRecord() || Find(uid); }
  base::Value PartOf(const std::string& uid, std::string_view path);
  std::string NameOf(const std::string& uid);
  // Makes the record of a new player; throws when the old one is damaged.
  Player& Enter(const std::string& uid);
  // At each sign-in: completes an older record, and counts the days; whoever was away since another
  // one finds a reward.
  void Welcome(Player& player);
  // Only then may the change be told to anybody. Throws a Refusal when the disk is full.
  void Save(const Player& player);

  bool lively() const { return options_.lively; }
  bool seesFirstFight(const Player& player) const;
  // Adds a line to the log among the data: what clients report.
  void Log(std::string_view text);
  std::int64_t now() const { return options_.epochMs(); }
  std::string nowText() const { return TimeText(now()); }
  std::string today() const { return common::CreateDateString(double(now())); }

 private:
  void Complete(Player& player) const;
  bool Write(const Player& player);

  Options options_;
  platform::storage::Folder data_;
  std::map<std::string, std::unique_ptr<Player>> players_;
};

}  // namespace localserver
