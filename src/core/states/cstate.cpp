#include "core/states/cstate.h"

namespace core {

const base::PropertyTable& CState::Properties() {
  static const base::PropertyTable table =
      base::PropertyTable::Of<CState>("CState").Value<&CState::guideCfg>("guideCfg");
  return table;
}

}  // namespace core
