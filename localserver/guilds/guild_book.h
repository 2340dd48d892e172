// guild_book.h
// All guilds, in one file that alone knows who belongs where. What players have in "0.gang" is
// brought in line with it at each of their calls.
//
// The book is {next: the next id, ranks: [id, …], all: {id: guild}}, a guild is
//
//   {id, name, level, pic, info, tip, exp, man, apply, record, pwstime, log}
//
// with its members and applicants by "u" and their uids, as clients want them. Levels count from 0.
#pragma once

#include <string>
#include <vector>

#include "base/value/value.h"
#include "platform/storage/kept_files.h"

namespace localserver {

class Player;
class World;

class GuildBook {
 public:
  // Begins with the guilds that the content brings.
  GuildBook(const std::string& folder, const platform::storage::Folder& content);

  // Read only.
  const base::Value& data() const { return data_; }
  // A copy to change, which counts once it is kept.
  base::Value Draft() const { return data_.Clone(); }
  void Keep(const base::Value& draft);

  // For `World::Keep` and `Undo`, which end the change.
  bool isChanged() const { return !before_.isNothing(); }
  platform::storage::KeptFiles::File file() const;
  void Settle() { before_ = {}; }
  void Undo();

 private:
  base::Value data_;
  base::Value before_;  // none without a change
};

enum GuildJob { kMember = 0, kElder = 10, kLeader = 100 };

inline std::string MemberKey(const std::string& uid) { return "u" + uid; }

// The guild that has this player, or into which he has asked to be let; none without one.
base::Value GuildOf(const base::Value& book, const std::string& uid);
base::Value GuildAskedBy(const base::Value& book, const std::string& uid);
GuildJob JobOf(const base::Value& guild, const std::string& uid);
std::string LeaderOf(const base::Value& guild);  // his uid

// All ids, the best first: those who have fought for their place, then the others by their size.
std::vector<std::string> RanksOf(const base::Value& book);
constexpr std::size_t kFoughtRanks = 10;

// Changes of a draft.
void Join(base::Value book, base::Value guild, const std::string& uid, GuildJob job);
void Withdraw(base::Value book, const std::string& uid);  // what he has asked for
void EndGuild(base::Value book, const std::string& id);
void TellGuild(base::Value guild, const std::string& time, const std::string& news);
// A member has done something for his guild.
void Contribute(base::Value guild, const std::string& uid, const std::string& time, int gain,
                int experience);

// Tells the player's client where he belongs; his counters begin anew with each day.
void AlignGuild(World& world, Player& player);

}  // namespace localserver
