// facade.h
// The centre of the framework: makes modules when they are first needed, and changes the screen.
//
//   facade.SetState(STATE_MAP);
//   facade.DispatchEvent(ModuleConfige::map, ConstMap::cmdMap, body);
#pragma once

#include <set>

#include "base/life/holds.h"
#include "base/life/scope.h"
#include "core/mvc/controller.h"
#include "core/mvc/model.h"
#include "core/mvc/module_table.h"
#include "core/mvc/view.h"
#include "core/states/cstate.h"

namespace core {

class Facade {
 public:
  Facade(Notice& notice, base::Ref<platform::draw2d::Container> contain,
         ModuleTable modules = ModuleConfige::MODULE_MAP());

  // Null when no module has this name.
  ModuleRow* row(std::string_view module);

  // Makes the module's proxies, commands and screen, once. Everything below that names a module
  // does it by itself, but for closing.
  void registerModule(std::string_view module);
  // The end of all modules: closes their screens and lets go of everything that was made.
  void Release();
  // Null when there is none.
  ViewItem* retrieveUi(std::string_view module);
  base::Ref<CProxy> retrieveProxy(std::string_view module, std::string_view name);

  // The one record of a state: how its screen is to open. Null for a state without one.
  base::Ref<CState> GetStateItem(int state);
  template <class Record>
  Record& GetStateItem() {
    return dynamic_cast<Record&>(*GetStateItem(Record::kState));
  }

  // Closes the screens that the state does not show, then shows or refreshes its own, and tells
  // "shell" + "changeState" when it is another state. 0 and below change nothing. A record that is
  // not the state's own is copied into it.
  void SetState(int state, const base::Ref<CState>& record = {});
  int curState() const { return curState_; }

  // What lies above every screen: the loading screen, dialogs, panels. Others wait while there is
  // any; "shell" + "changeState" tells of the first and the last.
  void SetBaseUiState(std::string_view name, bool open = false);
  bool hasBase() const { return !baseUiList_.empty(); }
  const std::vector<std::string>& curBaseUiList() const { return baseUiList_; }
  // For modules whose screen lies above every state.
  void ShowBaseUi(std::string_view module);
  void HideBaseUi(std::string_view module);

  // Notices between modules; the answers are those of `Notice`.
  int AddEventListener(std::string_view module, std::string_view name,
                       const Notice::Listener& listener);
  // As above, and cancelling the handle ends it.
  base::Handle<> Listen(std::string_view module, std::string_view name,
                        const Notice::Listener& listener);
  int RemoveEventListener(std::string_view module, std::string_view name,
                          const Notice::Listener& listener);
  int DispatchEvent(std::string_view module, std::string_view name, base::Value body = {});

 private:
  bool Make(const ModuleRow& row);
  template <class T>
  base::Ref<T> New(const ModuleRow& row, const ModuleRow::Make<T>& make);
  void Show(const ModuleRow& row);
  void TellState();

  Notice& notice_;
  Model model_;
  Controller controller_;
  View view_;
  ModuleTable moduleCfg_;
  std::set<std::string, std::less<>> runMap_;  // modules that are made
  base::Holds making_;  // those of which a part is being made: it may listen to its own module
  std::map<int, base::Ref<CState>> stateMap_;
  int curState_ = 0;
  int preState_ = -1;                    // told last
  std::vector<std::string> baseUiList_;  // in order of opening
};

}  // namespace core
