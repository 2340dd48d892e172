#include "content/tool/check/fights.h"

#include <fmt/format.h>

#include <algorithm>
#include <functional>
#include <map>
#include <set>
#include <span>

#include "base/codec/json.h"
#include "platform/draw3d/model/model.h"
#include "protocol/fight_names.h"

namespace content {
namespace {

using base::Value;
using platform::storage::Folder;

constexpr const char* kRoles = "res/world/role/";

// Visits every record in a tree.
void EachRecord(const Value& node, const std::function<void(const Value&)>& visit) {
  if (node.isRecord()) visit(node);
  for (const Value& item : node.items()) EachRecord(item, visit);
}

// A name, or the names that are drawn from by weight.
std::vector<std::string> NamesOf(const Value& className) {
  return className.isRecord() ? className.keys() : std::vector{className.toText()};
}

class Checker {
 public:
  Checker(const Folder& folder, Findings& findings)
      : folder_(folder),
        findings_(findings),
        symbols_(Json("res/library/symbols.json")),
        characters_(Json("res/world/config/monsterChar")) {}

  void Run() {
    for (const std::string& name : folder_.List(kRoles)) {
      if (!name.ends_with('/')) continue;
      const Value role = Json(kRoles + name + "data");
      if (role.isRecord()) roles_[name.substr(0, name.size() - 1)] = role;
    }
    for (const auto& [name, role] : roles_) Role(name, role);
    findings_.In("res/world/config/monsterChar");
    EachRecord(characters_, [&](const Value& record) { Terms(record["term"]); });
  }

 private:
  Value Json(const std::string& file) const {
    const auto bytes = folder_.Read(file);
    return bytes ? base::ParseJson(bytes->view()) : Value();
  }

  // `word` and `key` lead to the line; see `Slip`.
  void Want(bool there, const std::string& what, std::string_view word = "",
            std::string_view key = "") {
    if (!there) findings_.Want(false, {what, std::string(word), std::string(key)});
  }

  // A fight passes over what it does not know, without a word.
  void WantWord(std::span<const std::string_view> words, const char* kind, const Value& word) {
    Want(std::find(words.begin(), words.end(), word.text()) != words.end(),
         fmt::format("there is no {} {}", kind, word.toText()), word.text());
  }
  void WantKeys(std::span<const std::string_view> words, const char* kind, const Value& record) {
    for (const std::string& key : record.keys()) {
      Want(std::find(words.begin(), words.end(), key) != words.end(),
           fmt::format("{} has no \"{}\"", kind, key), key, Slip::kIsKey);
    }
  }

  // ---- roles
  void Role(const std::string& name, const Value& role) {
    findings_.In(kRoles + name + "/data");
    const Value& actions = role["baseAct"];
    const std::map<std::string, int> clips = Clips(kRoles + name + "/", role);
    for (const auto& [action, record] : actions.entries()) {
      const auto clip = clips.find(std::string(action));
      Want(clip != clips.end() || clips.empty(), fmt::format("{} has no clip", action), action,
           Slip::kIsKey);
      if (clip != clips.end()) Frames(action, record["show"], clip->second);
      WantKeys(protocol::kRoleActionKeys, "an action", record);
      for (const Value& frame : record["show"].items()) Words(frame["fight"]);
    }
    EachRecord(actions, [&](const Value& record) { Named(record, actions); });
  }

  void Words(const Value& frame) {
    WantKeys(protocol::kRoleFrameKeys, "a frame", frame);
    for (const char* list : {"frame_trigger", "attack_trigger", "defence_trigger"}) {
      for (const Value& record : frame[list].items()) {
        WantWord(protocol::kRoleTriggers, "trigger", record["id"]);
      }
    }
  }

  void Frames(std::string_view action, const Value& show, int frames) {
    Want(static_cast<int>(show.size()) == frames,
         fmt::format("{} has {} frames, its clip has {}", action, show.size(), frames), action,
         Slip::kIsKey);
    for (const Value& frame : show.items()) {
      for (const char* jump : {"frame_goto", "hit_goto", "miss_goto"}) {
        const Value& to = frame["fight"][jump];
        const bool stays = !to.has("action") || to["action"].text() == action;
        Want(!stays || to["frame"].toInt() < frames,
             fmt::format("{} ends before frame {}", action, to["frame"].toInt()), action,
             Slip::kIsKey);
      }
    }
  }

  // The clips of a role's model, and of the files that single actions name, with their frames. The
  // model's meshes want their textures.
  std::map<std::string, int> Clips(const std::string& folder, const Value& role) {
    std::map<std::string, int> clips;
    const auto read = [&](const Value& name) {
      const std::string file = folder + name.toText();
      const auto bytes = folder_.Read(file);
      Want(bytes != nullptr, "there is no " + file);
      auto model = bytes ? platform::draw3d::DecodeModel(bytes->span()) : platform::draw3d::Model();
      for (const auto& clip : model.AllClips()) clips[clip->name] = clip->frames;
      return model;
    };
    for (const auto& part : read(role["mesh"]).parts) {
      Want(role["mesh_texture"].has(part.name), fmt::format("mesh {} has no texture", part.name));
    }
    for (const auto& [name, action] : role["baseAct"].entries()) {
      if (action["url"].toBool()) read(action["url"]);
    }
    for (const auto& [name, texture] : role["texture"].entries()) {
      const std::string file = folder + texture["url"].toText();
      Want(folder_.Exists(file), "there is no " + file);
    }
    return clips;
  }

  // What one record of a role leads to: jumps, blows, sounds, effects.
  void Named(const Value& record, const Value& actions) {
    for (const char* jump : {"frame_goto", "noinput_goto", "hit_goto", "miss_goto"}) {
      WantAction(actions, record[jump]["action"]);
    }
    for (const Value& jump : record["input_goto"].items()) WantAction(actions, jump["action"]);

    const std::string_view id = record["id"].text();
    if (id == "playaction" && record["target"].text() == "self") {
      WantAction(actions, record["action"]);
    } else if (id == "playaction") {
      for (const auto& [name, role] : roles_) {  // whoever can be hit at all
        if (!role["baseAct"].has("hit")) continue;
        Want(role["baseAct"].has(record["action"].text()),
             fmt::format("{} has no {} to answer a blow with", name, record["action"].text()),
             record["action"].text());
      }
    }
    Effect(record);
  }
  void WantAction(const Value& actions, const Value& action) {
    Want(action.isNothing() || actions.has(action.text()),
         fmt::format("there is no action {}", action.text()), action.text(), "action");
  }

  void Effect(const Value& record) {
    const std::string_view id = record["id"].text();
    if (id != "sound" && id != "particle" && id != "effect") return;
    for (const std::string& name : NamesOf(record["className"])) {
      const std::string file = id == "particle" ? "res/world/Particle/" + name + "/particle.zip"
                               : id == "effect" ? "res/world/effect/" + name + "/data"
                                                : name;
      Want(folder_.Exists(file) || (id == "sound" && symbols_[name]["kind"].text() == "sound"),
           fmt::format("there is no {} {}", id, name), name);
    }
  }

  // An opponent does nothing whose terms nobody knows.
  void Terms(const Value& terms) {
    for (const auto& [key, term] : terms.entries()) {
      if (term.isRecord()) WantWord(protocol::kAiTerms, "term", term["type"]);
    }
  }

  const Folder& folder_;
  Findings& findings_;
  const Value symbols_, characters_;
  std::map<std::string, Value> roles_;
};

}  // namespace

void CheckFights(const Folder& target, Findings& findings) { Checker(target, findings).Run(); }

}  // namespace content
