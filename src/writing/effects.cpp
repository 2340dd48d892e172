#include "writing/effects.h"

namespace writing {

const base::FieldTable& EffectTable() {
  static const base::FieldTable table = base::FamilyOf<Effect>("id", Effects());
  return table;
}

}  // namespace writing
