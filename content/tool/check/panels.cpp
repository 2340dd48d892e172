#include "content/tool/check/panels.h"

#include <algorithm>
#include <set>

#include "base/codec/json.h"
#include "base/codec/xml.h"
#include "base/fields/field_check.h"
#include "content/tool/target.h"
#include "protocol/button_faces.h"

namespace content {
namespace {

using base::Spot;
using base::Value;

class Checker {
 public:
  Checker(const Folder& target, std::set<std::string> pictures, Findings& findings)
      : target_(target), pictures_(std::move(pictures)), findings_(findings) {}

  void Check(const Value& node, const Spot& spot) {
    if (node.isList()) return Items(node, spot);
    const std::string_view type = node["type"].text();
    if (type == "aScript") return Scripts(node["config"], {&spot, "config"});
    if (type == "asScript") return;  // its classes are those of scripts
    if (type != "custom") Pictures(node, spot);
    for (const auto& [key, value] : node.entries()) {
      if (key != "aScriptConfig" && key != "releaseConfig") Check(value, {&spot, key});
    }
  }

 private:
  void Scripts(const Value& classes, const Spot& spot) {
    for (std::size_t i = 0; i < classes.size(); ++i) {
      const std::string url = classes[i]["url"].textOr("");
      if (url.empty() || target_.Exists(url)) continue;
      const Spot here{&spot, "", i};
      findings_.At(Spot{&here, "url"}.path(), "there is no script " + url);
    }
  }

  void Pictures(const Value& item, const Spot& spot) {
    for (const char* key : {"className", "upState", "downState"}) {
      const std::string name = item[key].textOr("");
      const auto isFace = [&](const auto& face) { return face.name == name; };
      const bool isThere = name.empty() || pictures_.contains(name) ||
                           std::ranges::any_of(protocol::kButtonFaces, isFace);
      if (!isThere) findings_.At(Spot{&spot, key}.path(), "there is no picture " + name);
    }
  }

  // A second item of the same key would take the place of the first.
  void Items(const Value& list, const Spot& spot) {
    std::set<std::string> keys;
    for (std::size_t i = 0; i < list.size(); ++i) {
      const Spot here{&spot, "", i};
      const std::string key = list[i].has("type") ? list[i]["key"].textOr("") : "";
      const bool isNew = key.empty() || keys.insert(key).second;
      if (!isNew) findings_.At(Spot{&here, "key"}.path(), "key " + key + " stands twice");
      Check(list[i], here);
    }
  }

  const Folder& target_;
  const std::set<std::string> pictures_;
  Findings& findings_;
};

// Of all sheets, and those that are made by name.
std::set<std::string> PicturesOf(const Folder& target, const std::vector<std::string>& files) {
  const auto symbols = target.Read("res/library/symbols.json");
  const std::vector<std::string> made = base::ParseJson(symbols ? symbols->view() : "").keys();
  std::set<std::string> names(made.begin(), made.end());
  for (const std::string& file : files) {
    const auto xml =
        file.ends_with(".xml") ? base::ParseXml(target.Read(file)->view()) : std::nullopt;
    for (const base::XmlNode& picture : xml ? xml->children : std::vector<base::XmlNode>()) {
      names.insert(picture.attribute("name").toText());
    }
  }
  return names;
}

}  // namespace

void CheckPanels(const Folder& target, Findings& findings) {
  const std::vector<std::string> files = FilesBelow(target, "res/");
  Checker checker(target, PicturesOf(target, files), findings);
  for (const std::string& file : files) {
    if (!file.ends_with(".cfg")) continue;
    const Value panel = base::ParseJson(target.Read(file)->view());
    findings.In(file);
    findings.Want(panel.has("childConfig") || !panel.has("mainConfig"),
                  {"a panel without \"childConfig\" is empty", "mainConfig"});
    checker.Check(panel, {});
  }
}

}  // namespace content
