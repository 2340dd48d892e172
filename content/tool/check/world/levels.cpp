/*
 * Wants a data file in each level's folder and hands every level that reads as a record to
 * writing::CheckLevel. After that it looks at what no single record shows: each placement leads to
 * its bodies in "monsters", from there to a role and a character, and these must fit together. All
 * findings of Run go to the data file that CheckLevels has set before.
 */
#include "content/tool/check/world/levels.h"

#include <fmt/format.h>

#include "writing/level/check.h"

namespace content {
namespace {

using base::Value;

constexpr const char* kLevels = "res/world/gamelevel/";

// Visits a record before those inside it, at every depth, so the visitor need not know how steps
// are nested.
void EachRecord(const Value& node, const std::function<void(const Value&)>& visit) {
  if (node.isRecord()) visit(node);
  for (const Value& item : node.items()) EachRecord(item, visit);
}

class Checker {
 public:
  Checker(const Names& names, Findings& findings) : names_(names), findings_(findings) {}

  void Run(const std::string& folder, const Value& level) {
    writing::CheckLevel(
        level,
        [&](const base::Meaning& meaning, const std::string& name) {
          // Names without a folder are looked for in the level's own.
          return names_.Knows(meaning, name, folder);
        },
        [&](const base::Spot& spot, const std::string& slip) { findings_.At(spot.path(), slip); });
    const Value& placements = level["gameLevel"]["monster"];
    for (std::size_t i = 0; i < placements.size(); ++i) Opponent(level, placements[i], i);
  }

 private:
  // Can this body do what its character wants?
  void Opponent(const Value& level, const Value& placement, std::size_t number) {
    const std::string character = placement["character"].textOr("");
    const std::vector<std::string> here = {"gameLevel", "monster", std::to_string(number),
                                           "character"};
    for (const Value& key : placement["className"]["idArr"].items()) {
      const Value& attri = level["monsters"][key.text()];
      if (!attri.isRecord()) continue;
      // Only who has a character or is steered by input needs life. The negated comparison also
      // catches a value that is not a number.
      const bool isFighter = !character.empty() || attri["input"].toBool();
      if (isFighter && !(attri["life"].toNumber() > 0)) {
        findings_.At({"monsters", key.toText(), "life"}, fmt::format("{} has no life", key.text()));
      }
      const std::string url = attri["url"].toText();
      // The last part of the url is the role's name: "x/y" gives "y", and without a slash npos + 1
      // is 0, which keeps the whole.
      const auto role = names_.roles().find(url.substr(url.rfind('/') + 1));
      const bool isKnown = role != names_.roles().end() && names_.characters().has(character);
      if (isKnown) Moves(role->second, character, here);
    }
  }
  void Moves(const Value& role, const std::string& character,
             const std::vector<std::string>& here) {
    // Buttons of a step and the actions they start: a step with "c" set needs "K1" in the role's
    // "baseAct".
    static const std::map<std::string_view, std::string> kButtons = {
        {"a", "attack0"}, {"b", "K0"}, {"c", "K1"}, {"d", "K2"},
        {"e", "K3"},      {"f", "K4"}, {"g", "K5"}};
    EachRecord(names_.characters()[character], [&](const Value& step) {
      for (const auto& [button, action] : kButtons) {
        if (!step[button].toBool() || role["baseAct"].has(action)) continue;
        // Told at the placement's character, as the step and the role are each fine alone and only
        // their pairing fails.
        findings_.At(here, fmt::format("{} wants {}, which its fighter lacks", character, action));
      }
    });
  }

  const Names& names_;
  Findings& findings_;
};

}  // namespace

void CheckLevels(const platform::storage::Folder& target, const Names& names, Findings& findings) {
  Checker checker(names, findings);
  for (const std::string& name : target.List(kLevels)) {
    const std::string folder = kLevels + name;
    findings.In(folder);
    findings.Want(target.Exists(folder + "data"),
                  {"a level is a folder with a file data.json", ""});
    findings.In(folder + "data");
    // ReadLevel adds "data" to the folder itself and also accepts a script, so the level may come
    // from either form.
    const Value level = ReadLevel(target, folder);
    if (level.isRecord()) checker.Run(folder, level);
  }
}

}  // namespace content
