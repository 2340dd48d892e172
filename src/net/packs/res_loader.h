// res_loader.h
// Resource groups: a feature names the groups of files that it needs ("shell_res") and goes on when
// they are on the device. What is missing is downloaded behind the loading screen or in the
// download panel. One request is served after another.
//
//   resources.LoadByResCfgName({"house_m1_res"}, {this, &Hub::OnModel});
#pragma once

#include <deque>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "net/packs/web_res_loader.h"

namespace net {

// How a request ended: a PackCode, or that the player closed the panel.
constexpr int CODE_CLOSE = 6;
struct ResResult {
  int code = CODE_SUCCESS;
  std::vector<std::string> misCfg = {};  // groups without a table, with CODE_MIS_CFG
};

enum class ResUi { Panel, LoadingScreen };

class ResLoader : public base::Counted {
 public:
  using CallBack = base::Callback<const ResResult&>;

  // What upper rooms do for the loader; an empty slot is skipped.
  struct Slots {
    std::function<base::Handle<>()> HoldLoadTip;  // the busy sign, until the handle is cancelled
    // Configuration tables by name, in their order; a missing one leaves its place empty.
    std::function<void(std::vector<std::string> names, base::Callback<const base::Value&> answer)>
        FetchTables;
    // The loading screen at so many per cent, and its end at 100 within some seconds.
    std::function<void(double percent)> ShowPct;
    std::function<void(double seconds)> HidePct;
    // The download panel, open as the base screen "loadRes", for these files. What the player does
    // there comes back through `OnPanel`. While there is none, the loading screen stands in.
    std::function<void(const std::vector<std::string>& resList)> ShowPanel;
    std::function<void()> HidePanel;
    std::function<void()> ReleasePanel;
  };

  explicit ResLoader(WebResLoader& files);
  ~ResLoader() override;

  Slots slots;

  // By the names of the groups, or with a group's table at hand. `startPro` is the percentage at
  // which the loading screen stands.
  void LoadByResCfgName(std::vector<std::string> names, CallBack callBack,
                        ResUi uiType = ResUi::Panel, double startPro = 0);
  void LoadByResCfg(base::Value cfg, CallBack callBack, ResUi uiType = ResUi::Panel,
                    double startPro = 0);
  // Drops all requests silently, the tables and the panel.
  void release();

  // "close", "Sure" or "error@" and a code; anything else is ignored, and all that the panel tells
  // while it is open for somebody else.
  void OnPanel(const std::string& message);

 private:
  struct ResLoadItem;
  using Item = base::Ref<ResLoadItem>;

  void ShowBusy();
  void Ask(Item item);
  void Serve();
  void GetTables();
  void OnTables(const base::Value& tables);
  void GetGroups();
  void OnGroups(const base::Value& tables);
  void LoadFiles();
  void LoadBehindScreen(const std::vector<std::string>& resList);
  void OnBytes(std::int64_t received, std::int64_t total);
  void OnError(const PackError& error);
  void OnLoaded();
  void Answer(const ResResult& result);
  // A callback that is heard only while the current request is being served.
  template <class Method>
  auto ForThis(Method method);

  WebResLoader& files_;
  std::deque<Item> askList_;
  Item curAskItem_;
  Item panelItem_;  // for which the panel was opened, until the player closes it
  base::Value packAllCfg_, resAllCfg_;
  base::Handle<> busy_;
};

}  // namespace net
