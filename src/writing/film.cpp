#include "writing/film.h"

namespace writing {

const base::FieldTable& StepTable() {
  using All =
      base::Kinds<AddTouchListener, AddSkip, AddRestart, CompleteFun, HideProgress, TimeDelay,
                  SoundPlay, SoundStop, FreeSoundPlay, PalyParticle, StopParticle, AddRole,
                  AddRoleRelativeHero, AddRoleRelativeScreen, AddHeroFromGame,
                  RoleMoveRelativeScreen, RoleMoveRelativeRole, GeDouRoleAction, GeDouRoleRemove,
                  AddOrRemoveAllRole, AddScene, RemoveScene, NewCamera, CameraRelativeOld,
                  RotateCamera, CameraRelativeRole, ShakeCamera, StopShakeCamera, AddBackImage,
                  EaseBackImage, RemoveBackImage, BlackQuad, BlackQuadTween, RemoveBlackQuad,
                  AddRollText, ShowRollText, RemoveRollText, Message>;
  static const base::FieldTable table = base::FamilyOf<FilmStep>("action", All());
  return table;
}

}  // namespace writing
