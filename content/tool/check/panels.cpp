#include "content/tool/check/panels.h"

#include <set>

#include "base/codec/json.h"
#include "base/codec/xml.h"
#include "content/tool/target.h"

namespace content {
namespace {

using base::Value;

class Checker {
 public:
  Checker(std::set<std::string> pictures, Findings& findings)
      : pictures_(std::move(pictures)), findings_(findings) {}

  void Check(const Value& node) {
    if (node.isList()) Items(node);
    // A button's colour stands for its picture.
    for (const char* key : {"className", "upState", "downState"}) {
      const std::string name = node[key].textOr("");
      const bool isThere =
          name.empty() || pictures_.contains(name) || pictures_.contains("CPublic_btn_" + name);
      findings_.Want(isThere, {"there is no picture " + name, name, key});
    }
    for (const Value& item : node.items()) Check(item);
  }

 private:
  // A second item of the same key would take the place of the first.
  void Items(const Value& list) {
    std::set<std::string> keys;
    for (const Value& item : list.items()) {
      const std::string key = item.has("type") ? item["key"].textOr("") : "";
      const bool isNew = key.empty() || keys.insert(key).second;
      findings_.Want(isNew, {"key " + key + " stands twice", key, "key", 1});
    }
  }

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
  Checker checker(PicturesOf(target, files), findings);
  for (const std::string& file : files) {
    if (!file.ends_with(".cfg")) continue;
    const Value panel = base::ParseJson(target.Read(file)->view());
    findings.In(file);
    findings.Want(panel.has("childConfig") || !panel.has("mainConfig"),
                  {"a panel without \"childConfig\" is empty", "mainConfig"});
    checker.Check(panel);
  }
}

}  // namespace content
