#include "ui/descriptions/sl_ui_config_manager.h"

#include <fmt/format.h>

#include "base/codec/json.h"
#include "base/events/guarded.h"
#include "core/game_manager.h"
#include "core/ground.h"
#include "net/files/file_manager.h"
#include "ui/pictures/sl_file_manager.h"
#include "ui/sl_ui_maker.h"
#include "ui/touches/sl_keyboard_event.h"

namespace ui {
namespace {

// None for what is no description, which is reported.
Value Read(const std::string& place, const Ref<base::Bytes>& file) {
  base::JsonError error;
  const Value data = base::ParseJsonStrict(file->view(), error);
  if (data.isRecord()) return data;
  base::ReportError("description", fmt::format("{}:{}:{}: {}", place, error.line, error.column,
                                               error.text.empty() ? "no record" : error.text));
  return {};
}

}  // namespace

SLUIConfigManager::SLUIConfigManager(SLUIMaker& maker, SLKeyboardEvent& keys) : maker_(maker) {
  keys.AddKeyboardEvent(true,
                        {this,
                         [this](const platform::app::KeyEvent& key) {
                           if (key.ctrl && key.shift) ChooseFile();
                         }},
                        {'L', 'l'});
}

ModuleDescription* SLUIConfigManager::Find(Text module) {
  const auto found = entries_.find(module);
  return found == entries_.end() ? nullptr : &found->second;
}

const ModuleDescription* SLUIConfigManager::GetModuleConfig(Text module) const {
  return const_cast<SLUIConfigManager*>(this)->Find(module);
}

void SLUIConfigManager::ReleaseModuleCfg(Text module) {
  const auto found = entries_.find(module);
  if (found != entries_.end()) entries_.erase(found);
}

void SLUIConfigManager::Forget() {
  for (auto& [module, entry] : entries_) entry.isOld = true;
}

void SLUIConfigManager::LoadUIConfig(const std::string& module, const std::string& url,
                                     const Answer& answer) {
  if (const ModuleDescription* known = Find(module);
      known && known->data.isRecord() && known->oriURL == url && !known->isOld) {
    return answer(module, Value(known->data), false);
  }
  net::LoadEntry load = maker_.files.BytesLoad(url);
  load.resName = module;
  const int number = ++loads_;
  entries_[module] = {url, load.loadInfo.toText(), answer, {}, number};
  const auto take = [=, this](std::vector<net::LoadEntry>& loaded) {
    Take(module, number, loaded.front());
  };
  maker_.game.ground.loads.LoadBatchList({load}, {this, take});
}

void SLUIConfigManager::Take(const std::string& module, int number, const net::LoadEntry& loaded) {
  ModuleDescription* entry = Find(module);
  if (!entry || entry->number != number) return;
  const std::string place = entry->oriURL;
  if (loaded.error) base::ReportError("description", place + ": " + loaded.errorInfo);
  const Value data = loaded.error ? Value() : Read(place, loaded.data.bytes());
  const Answer answer = entry->callback;
  entry->data = data;
  base::Guarded("module " + module, [&] { answer(module, data, false); });

  entry = Find(module);
  const bool keep = data.isRecord() && !data["notSaveCache"].toBool();
  if (entry && entry->number == number && !keep) ReleaseModuleCfg(module);
}

void SLUIConfigManager::ChooseFile() {
  const auto take = [this](const std::string& path, const Ref<base::Bytes>& file) {
    const Value data = Read(path, file);
    const std::string module = data["moduleName"].textOr("");
    ModuleDescription* entry = Find(module);
    if (!entry) return;
    entry->data = data;
    const Answer answer = entry->callback;
    answer(module, data, true);
  };
  const auto missed = [](const std::string& path) { base::ReportError("description", path); };
  maker_.game.ground.fileManager.BrowseForOpenFile({this, take}, missed);
}

}  // namespace ui
