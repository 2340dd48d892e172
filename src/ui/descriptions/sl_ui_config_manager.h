// sl_ui_config_manager.h
// The descriptions of modules, read once and kept by module name.
#pragma once

#include <map>
#include <string>

#include "base/events/callback.h"
#include "base/value/value.h"

namespace core {
struct Ground;
}

namespace ui {

class SLUIConfigManager {
 public:
  // The description, none when it could not be had; `reload`: a developer has chosen another one.
  // May come inside the call.
  using Answer =
      base::Callback<const std::string& /*module*/, const base::Value& /*description*/, bool>;
  struct Entry {
    std::string oriURL, trueURL;  // as asked for, as loaded
    Answer callback;
    base::Value data;
  };

  explicit SLUIConfigManager(core::Ground& ground) : ground_(ground) {}

  void LoadUIConfig(const std::string& module, const std::string& url, const Answer& answer);
  // Null when there is none.
  const Entry* GetModuleConfig(std::string_view module) const;
  void ReleaseModuleCfg(std::string_view module);
  void Release() { entries_.clear(); }

 private:
  core::Ground& ground_;
  std::map<std::string, Entry, std::less<>> entries_;
};

}  // namespace ui
