/*
 * Builds, on the first call, the one table of all triggers: the fighters' own kinds joined with
 * the effects.
 */
#include "writing/role/triggers.h"

namespace writing {

const base::FieldTable& TriggerTable() {
  using Own = base::Kinds<PlayActionTrigger, ShowButton, SetParam, DeleteParam, UseSkill,
                          GameShowObject, Die, ChangeGroup, Stop>;
  static const base::FieldTable table = base::FamilyOf<Effect>("id", Own() + Effects());
  return table;
}

}  // namespace writing
