#include "content/tool/check/tables.h"

#include <fmt/format.h>

#include <set>

#include "common/rules/story_rules.h"
#include "content/tool/check/world/names.h"
#include "platform/draw3d/model/model.h"
#include "protocol/goods.h"
#include "protocol/wardrobe.h"

namespace content {
namespace {

using base::Value;
using platform::storage::Folder;
using Way = std::vector<std::string>;

Way Further(Way way, std::string_view key) {
  way.emplace_back(key);
  return way;
}

class Checker {
 public:
  Checker(const Folder& folder, Findings& findings)
      : folder_(folder),
        findings_(findings),
        items_(ReadTarget(folder, "tables/propsCon.json")),
        outfits_(ReadTarget(folder, "tables/propsConFas.json")),
        models_(ReadTarget(folder, "tables/modelCon.json")) {}

  void Check(const std::string& table) {
    findings_.In("tables/" + table);
    const Value rows = ReadTarget(folder_, "tables/" + table);
    Each(rows, {});
    Copied(rows);
    Stages(rows, {});
    if (table == "roleCon.json") Outfits(rows);
    if (table == "instance.json") Story(rows);
    if (table == "modelCon.json") Clips(rows);
  }

 private:
  // Whatever is named by its path, and what is given or asked for.
  void Each(const Value& node, const Way& way) {
    const bool isFile = node.isText() && node.text().starts_with("res/");
    if (isFile && !folder_.Exists(node.text())) findings_.At(way, "missing file: " + node.toText());
    const std::string level = node["gameId"].textOr("");
    if (!level.empty() && !HasLevel(level)) {
      findings_.At(Further(way, "gameId"), "there is no level " + level);
    }
    const bool isGood = node.has("num") && node.has("type");
    if (isGood && !protocol::GoodsOf(protocol::Goods(node["type"].toInt()))) {
      findings_.At(Further(way, "type"), "there is no good " + node["type"].toText());
    }
    const bool isItem = isGood && node["type"].toInt() == int(protocol::Goods::Item);
    const std::string id = node["id"].textOr("");
    if (isItem && !items_.has(id) && !outfits_.has(id)) {
      findings_.At(Further(way, "id"), "there is no item " + id);
    }
    if (node.isList()) {
      for (std::size_t i = 0; i < node.size(); ++i) Each(node[i], Further(way, std::to_string(i)));
    }
    for (const auto& [key, value] : node.entries()) Each(value, Further(way, key));
  }

  // Where rows are called by their ids, one that was copied still has the old one.
  void Copied(const Value& rows) {
    int same = 0;
    std::vector<std::string> others;
    for (const auto& [key, row] : rows.entries()) {
      const std::string id = row["id"].toText();
      if (id == key) ++same;
      if (row.has("id") && id != key) others.emplace_back(key);
    }
    if (same < 2 || others.size() != 1) return;
    findings_.At({others[0], "id"}, fmt::format("the id of this row is \"{}\"", others[0]));
  }

  bool HasLevel(const std::string& id) const {
    return folder_.Exists("res/world/gamelevel/" + id + "/data");
  }

  // The rows "instance0", "instance1", …: only as many as "num" says are shown.
  void Stages(const Value& table, const Way& way) {
    const bool isInner = table["instance"].isRecord();
    const Value& rows = isInner ? table["instance"] : table;
    int count = 0;
    for (; rows.has(fmt::format("instance{}", count)); ++count) {
      const std::string key = fmt::format("instance{}", count);
      const Way here = Further(isInner ? Further(way, "instance") : way, key);
      const std::string id = rows[key]["id"].toText();
      if (!HasLevel(id)) {
        findings_.At(Further(here, "id"), "there is no level " + id);
      }
      const std::string card = rows[key]["picName"].textOr("");
      if (!card.empty() && !folder_.Exists("res/map/fuben/" + card + ".xml")) {
        findings_.At(Further(here, "picName"), "there is no sheet res/map/fuben/" + card);
      }
    }
    const int shown = table["num"].toInt();
    if (count != 0 && count != shown) {
      findings_.At(Further(way, "num"),
                   fmt::format("\"num\" is {}, and there are {} stages", shown, count));
    }
    for (const auto& [name, group] : table.entries()) {
      if (name.starts_with("group")) Stages(group, Further(way, name));
    }
  }

  void Story(const Value& chapters) {
    const Value places = ReadTarget(folder_, "res/nomalRes/uicfg/worldMap.cfg")["posArr"];
    for (int i = 0; chapters.has(fmt::format("group{}", i)); ++i) {
      const std::string group = fmt::format("group{}", i), lamps = fmt::format("a{}", i);
      for (int stage = 0; stage < int(chapters[group]["instance"].size()); ++stage) {
        const Way here = {group, "instance", fmt::format("instance{}", stage)};
        // Without a place of its own it stands upon its neighbour's lamp.
        if (stage >= int(places[lamps].size())) {
          findings_.At(here, fmt::format("its lamp has no place in \"{}\" of worldMap.cfg", lamps));
        }
        const Value& achievements = common::StageOf(chapters, {i, stage})["achievement"];
        Achieved(achievements, Further(here, "achievement"), common::StageKey({i, stage}));
      }
    }
  }
  // What was copied from another stage still asks for that one.
  void Achieved(const Value& node, const Way& way, const std::string& stage) {
    const std::string path = node["path"].textOr("");
    if (path.starts_with("story.g") && !path.starts_with("story." + stage + ".")) {
      findings_.At(Further(way, "path"), fmt::format("this stage is \"story.{}\"", stage));
    }
    for (std::size_t i = 0; node.isList() && i < node.size(); ++i) {
      Achieved(node[i], Further(way, std::to_string(i)), stage);
    }
    for (const auto& [key, value] : node.entries()) {
      if (value.isContainer()) Achieved(value, Further(way, key), stage);
    }
  }

  // What those who stand in the house do.
  void Clips(const Value& models) {
    for (const auto& [model, row] : models.entries()) {
      const auto bytes = folder_.Read(row["modelPath"].text());
      if (!bytes) continue;
      std::set<std::string> clips;
      for (const auto& clip : platform::draw3d::DecodeModel(bytes->span()).AllClips()) {
        clips.insert(clip->name);
      }
      for (const char* list : {"touchAct", "standAct", "runAct"}) {
        for (std::size_t i = 0; i < row[list].size(); ++i) {
          const std::string clip = row[list][i]["name"].toText();
          if (clips.contains(clip)) continue;
          findings_.At({std::string(model), list, std::to_string(i), "name"},
                       "there is no clip " + clip);
        }
      }
    }
  }

  void Outfits(const Value& heroes) {
    for (const auto& [hero, row] : heroes.entries()) {
      const Value& all = row["dress"];
      for (std::size_t i = 0; i < all.size(); ++i) {
        const Way here = {std::string(hero), "dress", std::to_string(i)};
        if (!outfits_.has(all[i].text()))
          findings_.At(here, "there is no outfit " + all[i].toText());
        const std::string model = "m" + outfits_[all[i].text()]["id"].toText();
        if (!models_.has(model)) findings_.At(here, "modelCon has no " + model + " for the house");
        if (i >= protocol::kOutfits) {
          findings_.At(here, fmt::format("a hero has at most {} outfits", protocol::kOutfits));
        }
      }
    }
  }

  const Folder& folder_;
  Findings& findings_;
  const Value items_, outfits_, models_;
};

}  // namespace

void CheckTables(const Folder& target, Findings& findings) {
  Checker checker(target, findings);
  for (const std::string& table : target.List("tables")) checker.Check(table);
}

}  // namespace content
