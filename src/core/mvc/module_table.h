// module_table.h
// Every module of the game: when its screen is shown, what lies above what, and how its parts are
// made. The last is told by the rooms that own the modules, at the program's start; a module
// without parts is not there, and nobody minds.
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "base/value/value.h"
#include "core/mvc/ccommand.h"
#include "core/mvc/cproxy.h"
#include "core/mvc/cui.h"
#include "core/screen_state.h"

namespace core {

struct ModuleRow {
  template <class T>
  using Make = std::function<base::Ref<T>()>;
  template <class T>
  struct Part {
    std::string name;
    Make<T> clas;
  };

  std::string name;
  int pow = 0;           // a screen lies above those of lower and, when shown later, of equal value
  int defaultState = 0;  // the screen that opening the module by name leads to
  // The states in which its screen is shown. 0: no state shows or closes it; below 0: it is shown
  // above every screen (`Facade::ShowBaseUi`).
  int state = 0;
  base::Value param = {};  // written into the state's record when the module is opened by name

  std::vector<Part<CProxy>> proxy = {};  // made in this order, before the commands
  std::vector<Part<CCommand>> command = {};
  Make<CUi> ui = {};
};
using ModuleTable = std::vector<ModuleRow>;

namespace ModuleConfige {
ModuleTable MODULE_MAP();
}

}  // namespace core
