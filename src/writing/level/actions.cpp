/*
 * Joins the six action groups into one table, told apart by "type", and finds in it which field of
 * an action names a fighter.
 */
#include "writing/level/actions.h"

#include <algorithm>

#include "writing/level/camera.h"
#include "writing/level/controls.h"
#include "writing/level/flow.h"
#include "writing/level/objects.h"
#include "writing/level/screen.h"

namespace writing {

const base::FieldTable& ActionTable() {
  static const base::FieldTable table =
      base::FamilyOf<Action>("type", ObjectActions() + FlowActions() + CameraActions() +
                                         ControlActions() + ScreenActions() + ShootActions());
  return table;
}

// The first field that carries kWho wins; an unknown action gives "". "addSceneLine" gives
// "target", as its "id" carries kLine.
std::string_view WhomKey(std::string_view action) {
  const base::FieldTable* table = ActionTable().KindOf(action);
  if (!table) return "";
  const auto names = [](const base::Field& field) { return field.meaning.what == kWho.what; };
  const auto found = std::ranges::find_if(table->fields, names);
  return found == table->fields.end() ? "" : found->name;
}

}  // namespace writing
