/*
 * Builds, at the first call, the one table of all events, told apart by "type".
 */
#include "writing/level/events.h"

namespace writing {

// A new event has to stand in this list, or its type stays unknown.
const base::FieldTable& EventTable() {
  using All =
      base::Kinds<OnInit, OnDie, OnHit, OnHited, OnInput, OnTimer, OnSceneLine, OnSceneArea,
                  OnStatic, OnAreaClear, OnPlayScript, OnPlayScriptOver, OnSetMap, OnChangeOver,
                  OnWin, OnFailed, OnGameInit, OnProcessBarHide, OnGuidePlaySkillOver>;
  static const base::FieldTable table = base::FamilyOf<Event>("type", All());
  return table;
}

}  // namespace writing
