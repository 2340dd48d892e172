// module_scripts.h
// Scripts that descriptions bring along:
//
//   {type: "regist", className, url or codeStr, doAction}, {type: "do", className, doAction}
//
// Shift and D make their objects anew, for those who write them.
#pragma once

#include "script/as_script_manager.h"
#include "ui/widget.h"

namespace ui {

class ModuleScripts {
 public:
  ModuleScripts(SLUIMaker& maker, SLKeyboardEvent& keys);

  // A class that cannot be loaded ends the module.
  void RegistAScript(Text module, const Value& scripts);
  // How the script manager gets its texts and tells of errors.
  script::ASCriptManager::Slots slots();

 private:
  void Regist(const std::string& module, const Value& script);

  SLUIMaker& maker_;
};

}  // namespace ui
