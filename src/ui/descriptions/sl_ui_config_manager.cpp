#include "ui/descriptions/sl_ui_config_manager.h"

#include "base/codec/json.h"
#include "core/ground.h"

namespace ui {

void SLUIConfigManager::LoadUIConfig(const std::string& module, const std::string& url,
                                     const Answer& answer) {
  const Entry* known = GetModuleConfig(module);
  if (!known || known->oriURL != url || known->data.isNothing()) {
    const auto bytes = ground_.files.Read(url);
    entries_[module] = {url, url, answer, bytes ? base::ParseJson(bytes->view()) : base::Value()};
  }
  const base::Value description = entries_[module].data;
  answer(module, description, false);
}

const SLUIConfigManager::Entry* SLUIConfigManager::GetModuleConfig(std::string_view module) const {
  const auto found = entries_.find(module);
  return found == entries_.end() ? nullptr : &found->second;
}

void SLUIConfigManager::ReleaseModuleCfg(std::string_view module) {
  const auto found = entries_.find(module);
  if (found != entries_.end()) entries_.erase(found);
}

}  // namespace ui
