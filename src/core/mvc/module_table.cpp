#include "core/mvc/module_table.h"

#include "core/mvc/module_rows.h"

namespace core {

ModuleTable ModuleConfige::MODULE_MAP() {
  ModuleTable table;
  for (const ScreenRow& row : kScreenRows) {
    if (row.name.empty()) continue;
    // The hub stays built under every screen that is opened from it.
    const int more = row.name == safehouse ? StatesWith(OverHub) : 0;
    table.push_back({.name = std::string(row.name),
                     .pow = row.pow,
                     .defaultState = row.state,
                     .state = row.traits & Unseen ? 0 : row.state | more});
  }
  return table;
}

}  // namespace core
