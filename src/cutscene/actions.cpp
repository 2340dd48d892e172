#include "cutscene/actions.h"

namespace cutscene {

static const ActionRow* Find(std::string_view action) {
  static const ActionTable kFamilies[] = {
      FlowActions(),   SoundActions(),   ParticleActions(), AddRoleActions(),
      RoleActions(),   SceneActions(),   CameraActions(),   PictureActions(),
      QuadActions(),   RollTextActions(), MessageActions()};
  for (const ActionTable& family : kFamilies) {
    for (const ActionRow& row : family) {
      if (row.action == action) return &row;
    }
  }
  return nullptr;
}

bool IsAction(std::string_view action) { return Find(action); }

Ref<GuideBaseActionModel> MakeAction(std::string_view action, GuideActionUseManager& film) {
  const ActionRow* row = Find(action);
  return row ? row->make(film) : Ref<GuideBaseActionModel>();
}

}  // namespace cutscene
