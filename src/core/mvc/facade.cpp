#include "core/mvc/facade.h"

#include <algorithm>

#include "core/names.h"
#include "core/states/state_records.h"

namespace core {
namespace {

std::string KeyOf(std::string_view module, std::string_view name) {
  std::string key(module);
  return key += name;
}

}  // namespace

Facade::Facade(Notice& notice, base::Ref<platform::draw2d::Container> contain, ModuleTable modules)
    : notice_(notice),
      controller_(notice),
      view_(std::move(contain)),
      moduleCfg_(std::move(modules)) {}

ModuleRow* Facade::row(std::string_view module) {
  const auto found = std::find_if(moduleCfg_.begin(), moduleCfg_.end(),
                                  [&](const ModuleRow& row) { return row.name == module; });
  return found == moduleCfg_.end() ? nullptr : &*found;
}

void Facade::registerModule(std::string_view module) {
  const ModuleRow* row = this->row(module);
  if (!row || runMap_.contains(module)) return;
  const auto& making = making_.owners();
  if (std::find(making.begin(), making.end(), module) != making.end()) return;
  if (Make(*row)) runMap_.insert(row->name);
}

template <class T>
base::Ref<T> Facade::New(const ModuleRow& row, const ModuleRow::Make<T>& make) {
  base::Scope scope;
  scope.Own(making_.Take(row.name));
  return make();
}

// What is there already stays: a proxy may speak to its own module while it is being registered.
bool Facade::Make(const ModuleRow& row) {
  for (const auto& part : row.proxy) {
    const std::string key = KeyOf(row.name, part.name);
    if (!model_.hasProxy(key) && !model_.registerProxy(New(row, part.clas), key)) return false;
  }
  for (const auto& part : row.command) {
    const std::string key = KeyOf(row.name, part.name);
    if (!controller_.hasCommand(key) && !controller_.registerCommand(key, New(row, part.clas))) {
      return false;
    }
  }
  if (row.ui && !view_.hasUi(row.name))
    return view_.registerUi(row.name, New(row, row.ui), row.pow);
  return row.ui || !row.command.empty() || !row.proxy.empty();
}

void Facade::Release() {
  for (const ModuleRow& row : moduleCfg_) view_.removeUi(row.name);
  for (const ModuleRow& row : moduleCfg_) {
    for (const auto& part : row.command) controller_.removeCommand(KeyOf(row.name, part.name));
    for (const auto& part : row.proxy) model_.removeProxy(KeyOf(row.name, part.name));
  }
  runMap_.clear();
}

ViewItem* Facade::retrieveUi(std::string_view module) {
  registerModule(module);
  return view_.retrieveUi(module);
}

base::Ref<CProxy> Facade::retrieveProxy(std::string_view module, std::string_view name) {
  registerModule(module);
  return model_.retrieveProxy(KeyOf(module, name));
}

base::Ref<CState> Facade::GetStateItem(int state) {
  const auto found = stateMap_.find(state);
  if (found != stateMap_.end()) return found->second;
  const base::Ref<CState> record = MakeState(state);
  if (record) stateMap_.emplace(state, record);
  return record;
}

void Facade::SetState(int state, const base::Ref<CState>& record) {
  if (state <= 0) return;
  curState_ = state;
  const base::Ref<CState> own = GetStateItem(state);
  if (own && record && own != record) own->setStyle(*record);
  for (const bool show : {false, true}) {
    for (const ModuleRow& row : moduleCfg_) {
      if (row.state <= 0 || bool(row.state & state) != show) continue;
      show ? Show(row) : view_.hideUi(row.name);
      if (curState_ != state) return;  // a screen has led on to another one
    }
  }
  if (std::exchange(preState_, state) != state) TellState();
}

void Facade::Show(const ModuleRow& row) {
  registerModule(row.name);
  view_.showUi(row.name);
}

void Facade::TellState() {
  notice_.dispatchEvent(KeyOf(ModuleConfige::shell, ConstShell::changeState), curState_);
}

void Facade::SetBaseUiState(std::string_view name, bool open) {
  const bool had = hasBase();
  const auto found = std::find(baseUiList_.begin(), baseUiList_.end(), name);
  if (open && found == baseUiList_.end()) baseUiList_.emplace_back(name);
  if (!open && found != baseUiList_.end()) baseUiList_.erase(found);
  if (hasBase() != had) TellState();
}

void Facade::ShowBaseUi(std::string_view module) {
  const ModuleRow* row = this->row(module);
  if (!row || row->state >= 0) return;
  SetBaseUiState(module, true);
  Show(*row);
}

void Facade::HideBaseUi(std::string_view module) {
  const ModuleRow* row = this->row(module);
  if (!row || row->state >= 0) return;
  view_.hideUi(module);
  SetBaseUiState(module, false);
}

int Facade::AddEventListener(std::string_view module, std::string_view name,
                             const Notice::Listener& listener) {
  registerModule(module);
  return notice_.addEventListener(KeyOf(module, name), listener);
}

base::Handle<> Facade::Listen(std::string_view module, std::string_view name,
                              const Notice::Listener& listener) {
  struct Listening : base::Task {
    Listening(Notice& notice, std::string key, Notice::Listener listener)
        : notice(notice), key(std::move(key)), listener(std::move(listener)) {}
    void OnCancel() override { notice.removeEventListener(key, listener); }

    Notice& notice;
    const std::string key;
    const Notice::Listener listener;
  };
  AddEventListener(module, name, listener);
  return base::Ref<base::Task>(base::MakeRef<Listening>(notice_, KeyOf(module, name), listener));
}

int Facade::RemoveEventListener(std::string_view module, std::string_view name,
                                const Notice::Listener& listener) {
  registerModule(module);
  return notice_.removeEventListener(KeyOf(module, name), listener);
}

int Facade::DispatchEvent(std::string_view module, std::string_view name, base::Value body) {
  registerModule(module);
  return notice_.dispatchEvent(KeyOf(module, name), std::move(body));
}

}  // namespace core
