#include "ui/module_record.h"

namespace ui {

const base::PropertyTable& ModuleRecord::properties() const {
  static const base::PropertyTable table =
      base::PropertyTable::Of<ModuleRecord>("module")
          .Whole<&ModuleRecord::parentEvtPow>("parentEvtPow")
          .Bool<&ModuleRecord::stopEvent>("stopEvent")
          .Bool<&ModuleRecord::canTouch>("canTouch")
          .Bool<&ModuleRecord::needEvent>("needEvent")
          .Value<&ModuleRecord::touchCallParam>("touchCallParam")
          .Bool<&ModuleRecord::resetBasePos>("resetBasePos")
          .Number<&ModuleRecord::baseX>("baseX")
          .Number<&ModuleRecord::baseY>("baseY");
  return table;
}

}  // namespace ui
