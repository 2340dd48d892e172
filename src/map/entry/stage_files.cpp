#include "map/entry/stage_files.h"

#include <algorithm>

#include "base/value/value_path.h"
#include "core/ground.h"
#include "net/packs/web_res_loader.h"

namespace map {
namespace {

// A stage that is handed in may have an id of its own, and names its level.
std::string OwnList(const Value& stage) {
  const Value& level = stage["local"]["gameId"];
  return (level.isNothing() ? stage["id"] : level).textOr("") + "_res";
}

// What a table tells about itself beside its files.
bool IsFile(std::string_view key) { return key != "fileName" && key != "finished" && key != "ver"; }

}  // namespace

std::vector<std::string> StageFiles::ListsOf(const Value& stage) const {
  std::vector<std::string> names = {"resAll", "packAllNew", OwnList(stage)};
  for (const Value& hero : stage["roles"].items()) {
    const Value& given = stage["fightClassMap"][hero.toText()];
    const std::string dress = data_.player.heroes.OfType(hero.toText()).worn.id;
    const Value& worn = data_.game.tables.dress(dress)["fightClass"];
    const std::string fighter = (given.isNothing() ? worn : given).textOr("");
    const std::string name = fighter + "_res";
    if (!fighter.empty() && !std::ranges::count(names, name)) names.push_back(name);
  }
  return names;
}

bool StageFiles::Take(const std::vector<std::string>& names, const std::vector<Value>& lists,
                      const Value& handedIn) {
  enum { All, Packs, Own };
  const bool hasAll = lists.size() == names.size() && lists[All].isContainer();
  if (!hasAll || !lists[Packs].isContainer()) return false;
  data_.game.ground.webResources.init(lists[All], lists[Packs]);
  for (std::size_t i = Own; i < names.size(); ++i) {
    if (lists[i].isRecord()) Keep(names[i], lists[i], lists[All]);
  }
  if (handedIn.isRecord()) Keep(names[Own], handedIn, lists[All]);
  return gameResList_.contains(names[Own]);
}

void StageFiles::Keep(const std::string& name, const Value& list, Value all) {
  base::path::Merge(all, list);  // there the download looks for the files
  std::vector<std::string> files = list.keys();
  std::erase_if(files, [](const std::string& key) { return !IsFile(key); });
  gameResList_[name] = std::move(files);
}

// He may change his clothes, so those of all are wanted.
std::vector<std::string> StageFiles::FightersOf(const Value& stage, const std::string& hero) const {
  const Value& given = stage["fightClassMap"][hero];
  if (!given.isNothing()) return {given.toText()};
  std::vector<std::string> fighters;
  for (const Value& dress : data_.game.tables.hero(hero)["dress"].items()) {
    const Value& clothing = data_.game.tables.dress(dress.toText());
    if (clothing.isRecord()) fighters.push_back(clothing["fightClass"].textOr(""));
  }
  return fighters;
}

std::vector<std::string> StageFiles::getResList(const Value& stage) const {
  std::vector<std::string> files;
  const auto add = [&](const std::string& name) {
    const auto known = gameResList_.find(name);
    if (known != gameResList_.end()) {
      files.insert(files.end(), known->second.begin(), known->second.end());
    }
  };
  add(OwnList(stage));
  for (const Value& hero : stage["roles"].items()) {
    for (const std::string& fighter : FightersOf(stage, hero.toText())) add(fighter + "_res");
  }
  return files;
}

}  // namespace map
