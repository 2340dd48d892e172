#include "content/tool/check/panels.h"

#include <fmt/format.h>

#include <algorithm>
#include <set>

#include "base/codec/json.h"
#include "base/fields/field_check.h"
#include "content/tool/target.h"
#include "protocol/button_faces.h"

namespace content {
namespace {

using base::Spot;
using base::Value;

class Checker {
 public:
  Checker(const Folder& target, const Vocabulary& vocabulary, Findings& findings)
      : target_(target), vocabulary_(vocabulary), findings_(findings) {}

  void Panel(const Value& panel) {
    items_.clear();
    Gather(panel);
    Check(panel, {});
  }

 private:
  void Gather(const Value& node) {
    if (node.has("type") && node.has("key")) items_.insert(node["key"].toText());
    for (const Value& item : node.items()) {
      if (item.isContainer()) Gather(item);
    }
  }

  void Check(const Value& node, const Spot& spot) {
    if (node.isList()) return Items(node, spot);
    const std::string_view type = node["type"].text();
    if (type == "aScript") return Scripts(node["config"], {&spot, "config"});
    if (type == "asScript") return;  // its classes are those of scripts
    if (type == "refreshUI" && !node.has("moduleName")) Changes(node["param"], {&spot, "param"});
    if (type != "custom") Pictures(node, spot);
    for (const auto& [key, value] : node.entries()) {
      if (key != "aScriptConfig" && key != "releaseConfig") Check(value, {&spot, key});
    }
  }

  void Scripts(const Value& classes, const Spot& spot) {
    for (std::size_t i = 0; i < classes.size(); ++i) {
      const std::string url = classes[i]["url"].textOr(""),
                        name = classes[i]["className"].textOr("");
      if (url.empty()) continue;
      const Spot here{&spot, "", i};
      const auto script = target_.Read(url);
      if (!script) {
        findings_.At(Spot{&here, "url"}.path(), "there is no script " + url);
      } else if (!HasClass(script->view(), name)) {
        findings_.At(Spot{&here, "className"}.path(), fmt::format("{} has no class {}", url, name));
      }
    }
  }
  static bool HasClass(std::string_view script, std::string_view name) {
    const std::vector<std::string_view> words = WordsOf(script);
    const auto isIt = [&](std::string_view word, std::string_view next) {
      return word == "class" && next == name;
    };
    return std::ranges::adjacent_find(words, isIt) != words.end();
  }

  // Of the panel's own items.
  void Changes(const Value& changes, const Spot& spot) {
    for (std::size_t i = 0; i < changes.size(); ++i) {
      const std::string key = changes[i]["key"].textOr("");
      if (key.empty() || items_.contains(key) || vocabulary_.IsOfAScript(key)) continue;
      const Spot here{&spot, "", i};
      findings_.At(Spot{&here, "key"}.path(), "there is no item " + key);
    }
  }

  void Pictures(const Value& item, const Spot& spot) {
    for (const char* key : {"className", "upState", "downState"}) {
      const std::string name = item[key].isText() || item[key].isNumber() ? item[key].toText() : "";
      const auto isFace = [&](const auto& face) { return face.name == name; };
      const bool isThere = name.empty() || vocabulary_.HasPicture(name) ||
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
  const Vocabulary& vocabulary_;
  Findings& findings_;
  std::set<std::string> items_;  // keys of the panel's
};

}  // namespace

void CheckPanels(const Folder& target, const Vocabulary& vocabulary, Findings& findings) {
  Checker checker(target, vocabulary, findings);
  for (const std::string& file : FilesBelow(target, "res/")) {
    if (!file.ends_with(".cfg")) continue;
    const Value panel = base::ParseJson(target.Read(file)->view());
    findings.In(file);
    findings.Want(panel.has("childConfig") || !panel.has("mainConfig"),
                  {"a panel without \"childConfig\" is empty", "mainConfig"});
    checker.Panel(panel);
  }
}

}  // namespace content
