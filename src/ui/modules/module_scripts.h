// module_scripts.h
// Scripts that descriptions bring along:
//
//   {type: "regist", className, url or codeStr, doAction}, {type: "do", className, doAction}
#pragma once

#include <string_view>

#include "script/as_script_manager.h"

namespace ui {

class SLUIMaker;

class ModuleScripts {
 public:
  explicit ModuleScripts(SLUIMaker& maker) : maker_(maker) {}

  // A class that cannot be loaded ends the module.
  void RegistAScript(std::string_view module, const base::Value& scripts);
  // How the script manager gets its texts and tells of errors.
  script::ASCriptManager::Slots slots();

 private:
  SLUIMaker& maker_;
};

}  // namespace ui
