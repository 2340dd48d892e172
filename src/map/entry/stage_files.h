// stage_files.h
// Which files a stage needs: its own, and those of every hero who may fight there. Each has a list,
// a table of the server named after the level or the fighter.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "map/map_data.h"

namespace map {

class StageFiles {
 public:
  explicit StageFiles(const MapData& data) : data_(data) {}

  // The names of the lists to ask for: those of the whole game, the stage's own, its heroes'.
  std::vector<std::string> ListsOf(const Value& stage) const;
  // The answer. `handedIn` takes the place of the stage's own list. False when that one is missing,
  // or those of the game: the stage cannot open.
  bool Take(const std::vector<std::string>& names, const std::vector<Value>& lists,
            const Value& handedIn);
  // The files themselves, of what is known.
  std::vector<std::string> getResList(const Value& stage) const;
  void Clear() { gameResList_.clear(); }

 private:
  void Keep(const std::string& name, const Value& list, Value all);
  std::vector<std::string> FightersOf(const Value& stage, const std::string& hero) const;

  const MapData& data_;
  std::map<std::string, std::vector<std::string>> gameResList_;  // by the names of the lists
};

}  // namespace map
