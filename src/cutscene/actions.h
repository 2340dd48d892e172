// actions.h
// What scripts may do, by the names that they use. Each family of steps has a file below nodes/,
// with one row for each action at its end.
#pragma once

#include <span>
#include <string_view>

#include "cutscene/guide_base_action_model.h"

namespace cutscene {

struct ActionRow {
  std::string_view action;
  Ref<GuideBaseActionModel> (*make)(GuideActionUseManager& film);
};
using ActionTable = std::span<const ActionRow>;

template <class T>
Ref<GuideBaseActionModel> Make(GuideActionUseManager& film) {
  return MakeRef<T>(film);
}

bool IsAction(std::string_view action);
// Null for a name that nobody knows.
Ref<GuideBaseActionModel> MakeAction(std::string_view action, GuideActionUseManager& film);

ActionTable FlowActions();
ActionTable SoundActions();
ActionTable ParticleActions();
ActionTable AddRoleActions();
ActionTable RoleActions();
ActionTable SceneActions();
ActionTable CameraActions();
ActionTable PictureActions();
ActionTable QuadActions();
ActionTable RollTextActions();
ActionTable MessageActions();

}  // namespace cutscene
