#include "cutscene/inventory.h"

#include <algorithm>
#include <functional>

#include "base/codec/json.h"
#include "world/clock/scene_manager.h"

namespace cutscene {
namespace {

using base::Value;
using platform::storage::Files;
using Names = std::vector<std::string>;

void AddOnce(Names& names, const std::string& name) {
  if (std::find(names.begin(), names.end(), name) == names.end()) names.push_back(name);
}

// Visits each name under the key in the steps of a folder; `except`: but for those of this action.
void EachName(const Files& files, const std::string& folder, const char* key,
              const std::function<void(const std::string&)>& visit, std::string_view except = "") {
  const auto steps = files.Read(folder + "/taskList.cft");
  const Value list = steps ? base::ParseJson(steps->view())["list"] : Value();
  for (const Value& entry : list.items()) {
    if (!entry[key].isNothing() && entry["action"].text() != except) visit(entry[key].toText());
  }
}

}  // namespace

Names ScriptFolders(const Files& files) {
  const std::string levels = "res/world/gamelevel/";
  Names folders;
  for (const std::string& level : files.application().List(levels)) {
    for (const std::string& name : files.application().List(levels + level)) {
      const std::string folder = levels + level + name;
      if (!name.ends_with('/') || !files.application().Exists(folder + "taskList.cft")) continue;
      folders.push_back(folder.substr(0, folder.size() - 1));
    }
  }
  return folders;
}

Names getSoureceList(const Files& files) {
  Names names;
  for (const std::string& folder : ScriptFolders(files)) {
    for (const char* key : {"className", "sourceName"}) {
      EachName(files, folder, key, [&](const std::string& name) { AddOnce(names, name); });
    }
  }
  return names;
}

void addFgtParToArr(const Files& files, const Names& folders, Names& roles, Names& particles) {
  for (const std::string& folder : folders) {
    EachName(files, folder, "className", [&](const std::string& name) {
      AddOnce(particles, "res/world/Particle/" + name + "/particle.zip");
    });
    EachName(files, folder, "sourceName", [&](const std::string& name) {
      AddOnce(roles, world::SceneManager::GetResourcePath(world::SceneManager::OBJECTTYPE_ROLE, name));
    }, "addGedouAddScene");
  }
}

}  // namespace cutscene
