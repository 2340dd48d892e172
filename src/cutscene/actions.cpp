#include "cutscene/actions.h"

namespace cutscene {

Ref<GuideBaseActionModel> MakeAction(std::string_view action, GuideActionUseManager& film) {
  static const ActionTable kFamilies[] = {
      FlowActions(),   SoundActions(),   ParticleActions(), AddRoleActions(),
      RoleActions(),   SceneActions(),   CameraActions(),   PictureActions(),
      QuadActions(),   RollTextActions(), MessageActions()};
  for (const ActionTable& family : kFamilies) {
    for (const ActionRow& row : family) {
      if (row.action == action) return row.make(film);
    }
  }
  return {};
}

}  // namespace cutscene
