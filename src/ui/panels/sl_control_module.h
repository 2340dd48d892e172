// sl_control_module.h
// Panels that data opens: from a file, from the server's web space, or by an answer of the game
// server. They need no screen of their own: what happens on them stands in their descriptions.
//
//   maker.control.CreateUI("sale", "act/sale.php?[UID]");
//   maker.control.CallCbCreateUI("help", Value::Record({{"cbType", 2345}, {"param", …}}));
//
// Beside its items and settings, such a description may have:
//
//   err                       shown as a message instead of the panel
//   sourcePack, sourceConfig  packs and atlases that are loaded before it is built
//   loadForCreate             the address of the description that is opened in its place
//   refreshConfig             actions after each build
//   doAction, selectAction    by item key: actions after a click; a list of them for each tab
//   aScriptConfig             scripts; without `childConfig` there is nothing to see
#pragma once

#include <string>
#include <vector>

#include "core/slots.h"
#include "ui/panels/panel_packs.h"
#include "ui/panels/panel_values.h"

namespace ui {

class ModuleRecord;

class SLControlModule : public base::Host {
 public:
  static constexpr Text LOADING_TIP = "加载中，请稍候...";
  static constexpr Text LOADING_SRCTIP = "资源加载中，请稍候...";
  static constexpr Text LOADERROR_CONFIG = "加载配置文件失败！";
  static constexpr Text LOADERROR_SOURCE = "资源加载失败，请稍后再试！";

  SLControlModule(SLUIMaker& maker, SLKeyboardEvent& keys);
  core::Slots::Panels slots();  // what the game asks of it

  // ---- Opening. One that is open is changed. `failFun` is called when there is no description or
  // it cannot be built, `createdCall` with `callParam` each time it was built.
  using Created = base::Callback<const Value&>;
  void CreateUI(const std::string& module, const std::string& url,
                const base::Callback<>& failFun = {}, const Created& createdCall = {},
                const Value& callParam = {});
  // By a request to the game server: {cbType: its number, param}. The reply's act "crateUI" brings
  // the description.
  void CallCbCreateUI(const std::string& module, Value request,
                      const base::Callback<>& failFun = {}, const Created& createdCall = {},
                      const Value& callParam = {});
  // With a description at hand; none: the one that the panel had last.
  void LoadConfigCall(const std::string& module, const Value& description);

  // ---- Running panels, which lie above every screen.
  bool IsModuleRun() const { return !nowRunModules_.empty(); }
  bool IsModuleRun(Text module) const;
  // What data and scripts may read and change as they like, passwords included: panels that data
  // opened, and modules whose own description brings scripts.
  bool isOpenToData(ModuleRecord& module) const;
  void RemoveRunModule(Text module);
  void ReleaseModule(const Value& keep = {});  // all but those of the list
  void ReleaseLastModule();
  // All of them, and what is known of any panel.
  void ReleaseUI();
  void dispose() { ReleaseUI(); }

  // ---- Actions: lists of {type, …}; the types stand in panel_actions.cpp.
  // On behalf of a module; timers have none.
  void DoAction(const std::string& module, const Value& actions);
  // Changes that a server sends:
  //   {type: "refreshUI", moduleName, refresh: [change, …]}, {type: "msg", info, title}
  void RefreshAction(const Value& changes);
  // A game call for a module. When it fails, the module is shown again as it was described.
  void CallCB(const std::string& module, const Value& cbType, const Value& param);
  // The outcome of a game call that somebody else marked as a panel's.
  void CallCBResult(bool success);

  const PanelValues values;

  void ShowTip(Text text) const;
  void HideTip();

  const base::PropertyTable& properties() const override;

 private:
  // What is known of a panel, also of one that is closed.
  struct Panel {
    Value description;
    base::Callback<> failFun;
    Created createdCall;
    Value callParam;
  };
  // The way on which a panel is opened. It holds the way that led there, so that descriptions which
  // lead back to themselves are found.
  struct Way : base::Counted {
    std::string url;
    base::Ref<Way> from;
    bool again = false;  // after a failed request of "refreshConfig", which is not run once more
  };
  class Leading;

  void Handle(const std::string& module, const Value& description, const base::Ref<Way>& way);
  void LoadAtlases(const std::string& module, const base::Ref<Way>& way);
  void CreateUIFun(const std::string& module, const base::Ref<Way>& way);
  void Build(const std::string& module, Value description);
  void Fail(const std::string& module) const;
  void ShowError(Text text) const;
  void EndRequest();
  void ModuleTouchCall(const ItemTouch& touch);
  // Named as a callback: a script may have done so, for which no screen is open.
  void RefreshPanels(const Value& changes);

  SLUIMaker& maker_;
  base::Scope awaited_;  // atlases of panels that are still to come
  Ref<PanelPacks> packs_;
  std::map<std::string, Panel, std::less<>> panels_;
  std::vector<std::string> nowRunModules_;  // in the order in which they were opened
  base::Ref<Way> leading_;                  // whose description opens others right now
  bool loads_ = false;                      // the busy sign stands for files, not for a request
};

}  // namespace ui
