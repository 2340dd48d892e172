#include "core/states/cstate.h"

#include "base/properties/properties_builder.h"

namespace core {

const base::PropertyTable& CState::Properties() {
  static const base::PropertyTable table =
      base::PropertyTable::Of<CState>("CState").Value<&CState::guideCfg>("guideCfg");
  return table;
}

}  // namespace core
