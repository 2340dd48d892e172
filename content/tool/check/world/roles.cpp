/*
 * Checks each role against its own files and the other roles, and the shared tables of characters,
 * skills and buffers against their fields. For a role, Clips reads the models first, Frames
 * compares them with the actions, and then a FieldCheck walks the whole record. Its hooks answer
 * from the role or from Names, and `look` adds what fields alone cannot say about triggers and
 * filters. CheckRules walks its three tables the same way and adds the buttons of steps.
 */
#include "content/tool/check/world/roles.h"

#include <fmt/format.h>

#include <algorithm>
#include <map>
#include <tuple>

#include "base/fields/field_check.h"
#include "platform/draw3d/model/model.h"
#include "writing/character.h"
#include "writing/role/role.h"
#include "writing/rules.h"

namespace content {
namespace {

using base::FieldTable;
using base::Spot;
using base::TableOf;
using base::Value;
using platform::storage::Folder;

// Checks one role. It keeps references to the role and the names, so it must not outlive them.
class Checker {
 public:
  Checker(const Folder& folder, const Names& names, Findings& findings, const std::string& name,
          const Value& role)
      : folder_(folder),
        names_(names),
        findings_(findings),
        place_("res/world/role/" + name + "/"),
        role_(role) {}

  void Run() {
    // Has to come first, since Clips already tells of missing files.
    findings_.In(place_ + "data");
    const std::map<std::string, int> clips = Clips();
    for (const auto& [action, record] : role_["baseAct"].entries()) {
      // Without any clip there is nothing to compare with, as for a ".awp" mesh or a missing
      // model; otherwise every action would be told to lack one.
      if (!clips.empty()) Frames(std::string(action), record["show"], clips);
    }
    base::FieldCheck check;
    check.tell = [this](const Spot& spot, const std::string& slip) {
      findings_.At(spot.path(), slip);
    };
    check.knows = [this](const base::Meaning& meaning, const std::string& name) {
      // An own action must be in this role. A role action passes here, because who needs it
      // depends on the target, which Plays reads from the trigger.
      if (meaning.what == writing::kOwnAction.what) return role_["baseAct"].has(name);
      return meaning.what == writing::kRoleAction.what || names_.Knows(meaning, name, place_);
    };
    check.look = [this](const FieldTable&, const FieldTable* kind, const Value& record,
                        const Spot& spot) {
      // Tables are told apart by address, which works because TableOf gives a reference to the
      // same table for a type each time.
      if (kind == &TableOf<writing::PlayActionTrigger>()) Plays(record, {&spot, "action"});
      if (kind == &TableOf<writing::Filter3D>()) CheckFilter(record, spot, findings_);
    };
    check.Record(TableOf<writing::Role>(), role_);
  }

 private:
  // Whoever plays it must have it: he himself, or all who can be hit at all.
  void Plays(const Value& record, const Spot& spot) const {
    const std::string action = record["action"].textOr("");
    if (record["target"].text() == "self" && !role_["baseAct"].has(action)) {
      findings_.At(spot.path(), fmt::format("there is no action {}", action));
    }
    if (record["target"].text() == "self") return;
    // An action meant for others is told once for each role that has "hit" but lacks it, so one
    // trigger may give several findings at the same spot.
    for (const auto& [name, role] : names_.roles()) {
      if (!role["baseAct"].has("hit") || role["baseAct"].has(action)) continue;
      findings_.At(spot.path(), fmt::format("{} has no {} to answer a blow with", name, action));
    }
  }

  void Frames(const std::string& action, const Value& show,
              const std::map<std::string, int>& clips) {
    const auto clip = clips.find(action);
    const std::vector<std::string> here = {"baseAct", action};
    if (clip == clips.end()) return findings_.At(here, action + " has no clip");
    const int frames = clip->second;
    // "show" holds one entry for each frame, so its length must equal that of the clip.
    if (static_cast<int>(show.size()) != frames) {
      findings_.At(here,
                   fmt::format("{} has {} frames, its clip has {}", action, show.size(), frames));
    }
    for (const Value& frame : show.items()) {
      for (const char* jump : {"frame_goto", "hit_goto", "miss_goto"}) {
        const Value& to = frame["fight"][jump];
        // A jump that names no action stays in this one. Jumps to another action are passed over,
        // as `frames` says nothing about their length.
        const bool stays = !to.has("action") || to["action"].text() == action;
        // Frames count from 0: with 20 of them a jump to 19 passes and one to 20 is told.
        if (!stays || to["frame"].toInt() < frames) continue;
        findings_.At(here, fmt::format("{} ends before frame {}", action, to["frame"].toInt()));
      }
    }
  }

  // The clips of the model, and of the files that single actions name, with their frames. The
  // model's meshes want their textures.
  std::map<std::string, int> Clips() {
    std::map<std::string, int> clips;
    // Adds the clips of a file to the map as it reads; a later clip of the same name replaces the
    // earlier. A missing file is told and gives an empty model, so the loops over it do nothing.
    const auto read = [&](const Value& name, const std::vector<std::string>& way) {
      const std::string file = place_ + name.toText();
      const auto bytes = folder_.Read(file);
      if (!bytes) findings_.At(way, "there is no " + file);
      auto model = bytes ? platform::draw3d::DecodeModel(bytes->span()) : platform::draw3d::Model();
      for (const auto& clip : model.AllClips()) clips[clip->name] = clip->frames;
      return model;
    };
    // Such a mesh is not decoded here. The empty map makes Run skip the frames, and the textures
    // and the files of actions are not looked at either.
    if (role_["mesh"].text().ends_with(".awp")) return clips;
    // Binding to the member `parts` keeps the whole returned model alive during the loop; a
    // function that returned a reference to it would not.
    for (const auto& part : read(role_["mesh"], {"mesh"}).parts) {
      if (role_["mesh_texture"].has(part.name)) continue;
      findings_.At({"mesh_texture"}, fmt::format("mesh {} has no texture", part.name));
    }
    for (const auto& [name, action] : role_["baseAct"].entries()) {
      // Called only for the clips that it adds; the model itself is not needed.
      if (action["url"].toBool()) read(action["url"], {"baseAct", std::string(name), "url"});
    }
    for (const auto& [name, texture] : role_["texture"].entries()) {
      const std::string file = place_ + texture["url"].toText();
      if (folder_.Exists(file)) continue;
      findings_.At({"texture", std::string(name), "url"}, "there is no " + file);
    }
    return clips;
  }

  const Folder& folder_;
  const Names& names_;
  Findings& findings_;
  const std::string place_;  // the role's folder
  const Value& role_;
};

// Beside its fields a step names the buttons that it presses: those of fighters, of the hero, and
// any that a level listens for.
void Presses(const Names& names, const Value& step, const Spot& spot, Findings& findings) {
  constexpr std::string_view kKeys[] = {"a", "b",  "c",    "d",    "e",    "f",
                                        "g", "up", "down", "left", "right"};
  for (const auto& [key, value] : step.entries()) {
    const bool isKnown = TableOf<writing::Step>().Find(key) ||
                         std::ranges::find(kKeys, key) != std::end(kKeys) ||
                         std::ranges::find(writing::kButtons, key) != std::end(writing::kButtons) ||
                         names.Knows(writing::kPressed, std::string(key), "");
    if (!isKnown) findings.At(Spot{&spot, key}.path(), fmt::format("a step has no \"{}\"", key));
  }
}

}  // namespace

void CheckRoles(const Folder& target, const Names& names, Findings& findings) {
  // The checker lives for this one statement, while name and role stay in `names`.
  for (const auto& [name, role] : names.roles()) Checker(target, names, findings, name, role).Run();
}

void CheckRules(const Names& names, Findings& findings) {
  base::FieldCheck check;
  check.tell = [&](const Spot& spot, const std::string& slip) { findings.At(spot.path(), slip); };
  // These tables have no folder of their own, so a bare file name is looked for from the root.
  check.knows = [&](const base::Meaning& meaning, const std::string& name) {
    return names.Knows(meaning, name, "");
  };
  check.look = [&](const FieldTable& table, const FieldTable*, const Value& record,
                   const Spot& spot) {
    // Here the record's own table decides, not its kind: only steps may carry buttons beside their
    // fields.
    if (&table == &TableOf<writing::Step>()) Presses(names, record, spot, findings);
  };
  // Each file with its entries and the table for one entry. The tuples hold references, so nothing
  // is copied.
  const std::tuple<const char*, const Value&, const FieldTable&> kFiles[] = {
      {"monsterChar", names.characters(), TableOf<writing::CharacterGroup>()},
      {"skill", names.skills(), TableOf<writing::Skill>()},
      {"buffer", names.buffers(), TableOf<writing::BufferRecord>()}};
  const Spot top;
  for (const auto& [file, entries, table] : kFiles) {
    findings.In(std::string("res/world/config/") + file);
    // The spot starts with the entry's name, so every path told leads from the root of the file.
    for (const auto& [name, entry] : entries.entries()) check.Record(table, entry, {&top, name});
  }
}

}  // namespace content
