/*
 * Runs one tick of the fight AI: it refreshes the shared situation, lets the group update its
 * roles from it, then asks each steered role for its keys. The order matters, as the roles decide
 * by what was refreshed before.
 */
#include "ai/arcade_fight_ai_ctrl.h"

#include "ai/role/acd_role.h"
#include "base/events/guarded.h"

namespace ai {

void ArcadeFightAiCtrl::reset() {
  answers_.clear();
  now_.reset();
  group_.reset();
}

void ArcadeFightAiCtrl::setCamaraSize(double width, double depth) {
  now_.camara.camaraWidth = static_cast<int>(width);
  now_.camara.camaraHeight = static_cast<int>(depth);
}

std::span<const ArcadeFightAiCtrl::Answer> ArcadeFightAiCtrl::getArcadeFightAiCtrl(
    std::span<const std::string_view> steered) {
  ++now_.gameRTime;
  now_.camara.centerVector3D = now_.out.getCamaraCenter();
  now_.truce = now_.out.isTruce();
  group_.runFrameCtrlFun(now_.out.getAllFighterGroup(), steered);
  answers_.clear();
  for (const std::string_view tag : steered) {
    FSMAcdRole* role = group_.getArcadeRole(tag);
    // Somebody without a role, or not under control, gets no answer.
    if (!role || !role->underCtrl) continue;
    base::Guarded("fight AI", [&] {
      role->BeginScript();
      if (role->curChar->ctrlMode == RChar::Mode::CustomScript) {
        return role->RunScript(role->curChar->custScript);
      }
      if (role->curChar->ctrlMode != RChar::Mode::Normal) return;
      const control::KeyBoardCtrl* keys = role->doCurStateOrGoNextState();
      // Null means nothing new, so no answer is given.
      if (keys) answers_.push_back({role->roleTag, keys});
    });
  }
  return answers_;
}

}  // namespace ai
