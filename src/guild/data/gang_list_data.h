// gang_list_data.h
// All guilds of the server in their order: those that have fought for their rank, then the others
// by level, members and name. An answer is ordered once; each question after that is a look-up.
#pragma once

#include <string>
#include <unordered_map>
#include <vector>

#include "guild/data/guild_data.h"

namespace guild {

struct GuildRow {
  std::string id, name;
  std::string url;  // of its emblem
  int picture = 0;  // the emblem's number
  int level = 0;    // from 0
  int members = 0;
  int rank = 0;  // 0: the first
};

// The emblem with this number; 0 when none is given.
std::string GangPicUrl(const base::Value& number);

class GangListData : public GuildData {
 public:
  using GuildData::GuildData;

  // Asks anew.
  void getAllGangData(const base::Callback<>& answer);
  // While they are shown: when they don't come the old ones stay.
  void Renew(const base::Callback<>& answer);
  void Take(const base::Value& returndata);
  void releseData();

  const std::vector<GuildRow>& rows() const { return rows_; }
  const GuildRow* Find(const std::string& id) const;
  // Beyond the last one for an unknown guild.
  int myGangRank(const std::string& id) const;
  // Places of the guilds whose name contains the text.
  std::vector<int> Search(std::string_view text) const;
  // Of so many emblems one that no guild has; any, but not `except`, when all are taken.
  int FreePicture(int count, int except = -1) const;

 private:
  std::vector<GuildRow> rows_;
  std::unordered_map<std::string, int> places_;  // by id
};

}  // namespace guild
