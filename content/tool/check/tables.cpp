#include "content/tool/check/tables.h"

#include <fmt/format.h>

#include "content/tool/check/world/names.h"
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
    Stages(rows, {});
    if (table == "roleCon.json") Outfits(rows);
    if (table == "instance.json") Lamps(rows);
  }

 private:
  // Whatever is named by its path, and what is given or asked for.
  void Each(const Value& node, const Way& way) {
    const bool isFile = node.isText() && node.text().starts_with("res/");
    if (isFile && !folder_.Exists(node.text())) findings_.At(way, "missing file: " + node.toText());
    const bool isItem = node.has("num") && node["type"].intOr(-1) == int(protocol::Goods::Item);
    const std::string id = node["id"].textOr("");
    if (isItem && !items_.has(id) && !outfits_.has(id)) {
      findings_.At(Further(way, "id"), "there is no item " + id);
    }
    if (node.isList()) {
      for (std::size_t i = 0; i < node.size(); ++i) Each(node[i], Further(way, std::to_string(i)));
    }
    for (const auto& [key, value] : node.entries()) Each(value, Further(way, key));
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
      if (!folder_.Exists("res/world/gamelevel/" + id + "/data")) {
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

  // A stage without a place of its own stands upon its neighbour's lamp.
  void Lamps(const Value& chapters) {
    const Value places = ReadTarget(folder_, "res/nomalRes/uicfg/worldMap.cfg")["posArr"];
    for (std::size_t i = 0; chapters.has(fmt::format("group{}", i)); ++i) {
      const std::string group = fmt::format("group{}", i), lamps = fmt::format("a{}", i);
      const std::size_t count = chapters[group]["instance"].size();
      for (std::size_t stage = places[lamps].size(); stage < count; ++stage) {
        findings_.At({group, "instance", fmt::format("instance{}", stage)},
                     fmt::format("its lamp has no place in \"{}\" of worldMap.cfg", lamps));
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
