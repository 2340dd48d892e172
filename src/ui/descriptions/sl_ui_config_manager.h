// sl_ui_config_manager.h
// The descriptions of modules, read once and kept by module name. Whoever writes one presses Ctrl,
// Shift and L and chooses a file: the module that it names is built anew from it.
#pragma once

#include <map>
#include <string>

#include "ui/widget.h"

namespace net {
struct LoadEntry;
}

namespace ui {

struct ModuleDescription {
  using Answer = base::Callback<const std::string& /*module*/, const Value& /*description*/, bool>;

  std::string oriURL, trueURL;  // as asked for, as loaded
  Answer callback;              // of the request that loaded it
  Value data;                   // none while it is loaded
  int number = 0;               // of the load
  bool isOld = false;           // the file may be another one now
};

class SLUIConfigManager : public base::Counted {
 public:
  // The description, or none when it could not be had, which is reported then. `reload`: a file was
  // chosen for it. May come inside the call.
  using Answer = ModuleDescription::Answer;

  SLUIConfigManager(SLUIMaker& maker, SLKeyboardEvent& keys);

  void LoadUIConfig(const std::string& module, const std::string& url, const Answer& answer);
  // Null when there is none.
  const ModuleDescription* GetModuleConfig(Text module) const;
  void ReleaseModuleCfg(Text module);
  // The files may be others now: whoever opens a module has its file read again. What stands keeps
  // its own.
  void Forget();
  void Release() { entries_.clear(); }

 private:
  ModuleDescription* Find(Text module);
  void Take(const std::string& module, int number, const net::LoadEntry& loaded);
  void ChooseFile();

  SLUIMaker& maker_;
  std::map<std::string, ModuleDescription, std::less<>> entries_;
  int loads_ = 0;
};

}  // namespace ui
