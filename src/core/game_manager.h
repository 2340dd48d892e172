// game_manager.h
// The game as every screen, command and proxy sees it: small services, each with a header of its
// own, and one-line calls that hide which module does the work.
//
//   game.AddMsg(game.configuration.text("base", "net_err"));
//   game.SetState(STATE_MAP);
//
// What a hero is worth and what a player lacks are plain functions, which come with this header:
// `common::CalculateRoleProperty` and its neighbours.
#pragma once

#include "core/actions/back_key.h"
#include "core/actions/call_registry.h"
#include "core/msg_item.h"
#include "core/mvc/facade.h"
#include "core/overlay/base_tip.h"
#include "core/overlay/loading_tip.h"
#include "core/player/local_settings.h"
#include "core/player/menu_badges.h"
#include "core/player/player_lookup.h"
#include "core/player/prop_pictures.h"
#include "core/player/server_clock.h"
#include "core/player/visited_stages.h"
#include "core/server/configuration.h"
#include "core/server/error_log.h"
#include "core/server/game_server.h"
#include "core/server/session.h"
#include "core/server/statistics.h"
#include "core/slots.h"

namespace core {

struct Ground;

// Tables or parts of a record in the order in which they were asked for; a missing one leaves its
// place empty, and there are none at all without a shell. May come inside the call that asks.
using DataCall = base::Callback<const base::Value&, const base::Value&>;  // names, values

class GameManager : public base::Host {
  struct Layers {
    explicit Layers(device::DeviceManager& device);
    base::Ref<platform::draw2d::Container> contain, uiCtn, guideCtn, sysCtn;
  };

 public:
  explicit GameManager(Ground& ground);
  ~GameManager() override;

  // Tells the module "shell" to begin. All rooms above must have filled their slots and rows.
  void init();

  // The parts of a module, told by the room that owns it. Each class is made with the game and what
  // else it asks for, which must outlive the game's modules.
  //
  //   game.Module(ModuleConfige::map)
  //       .Ui<Map>(maker).Command<CmdMap>(ConstMap::cmdMap).Proxy<ProxyMap>(ConstMap::proxyMap);
  class ModuleParts;
  ModuleParts Module(std::string_view name);

  Ground& ground;
  Slots slots;

  // The classic layer: screens of modules lie in `uiCtn`, the tutorial's mask above them in
  // `guideCtn`.
  const Layers layers;

  Session session;
  Configuration configuration;
  Notice notice;
  Facade facade;
  GameServer server;
  ErrorLog errorLog;
  Statistics statistics;

  ServerClock clock;
  MenuBadges badges;
  LocalSettings settings;
  VisitedStages visited;
  PlayerLookup players;
  PropPictures props;

  LoadingTip loadingTip;
  BaseTip baseTip;
  CallRegistry calls;
  BackKey backKey;

  // A player has signed in; or the account is another one now.
  void SetCurUsr(const std::string& uid, const std::string& session, bool newPlayer = false,
                 const std::string& account = "", const std::string& password = "");
  void ChangeAccountInfo(const std::string& account = "", const std::string& password = "");

  // Messages, the loading screen and the busy sign.
  void AddMsg(Message message);
  void AddMsg(std::string info) { AddMsg(Message{.info = std::move(info)}); }
  void ShowExpound(std::string title, std::string info);
  void ShowPct(double percent = 99, double seconds = 10, const std::string& info = "",
               int picture = 1, PctCall callBack = {}, bool hide = false, int tween = -1,
               const std::string& added = " ");
  void HidePct(double seconds = 0, PctCall callBack = {}, int tween = 0);
  void ShowLoadTip(const std::string& text = "", std::uint32_t colour = LoadingTip::DEFAULT_COLOR,
                   bool touchEnabled = false);
  void HideLoadTip();

  // Configuration tables by name; parts of a player's record by path, of the own one without `uid`.
  void GetConData(const std::vector<std::string>& names, DataCall callBack);
  void GetUsrData(const std::vector<std::string>& paths, DataCall callBack,
                  const std::string& uid = "");

  // Screens. `values` are written into the state's record by name.
  void SetState(int state, const base::Value& values = {});
  // {moduleName, param}: a module's first screen; `param` as the values above.
  void OpenModule(const base::Value& descriptor);
  void RestartGame();  // signs out and starts again
  void Heartbeat() { slots.Heartbeat(); }

  // Pages of the web: 0 in the system's browser, 1 inside the game.
  void ShowWeb(const std::string& url, int webType = 0);
  void RunWebSystem(const std::string& url) { ShowWeb(url, 0); }
  void RunWeb(const std::string& url) { ShowWeb(url, 1); }
  // Panels that the server describes: {cbType, param}.
  void ShowCallCbUI(const std::string& name, const base::Value& parameters);
  void ShowHelp(int topic);

  void ShowInputTextBox(const InputBox& box) { slots.ShowInputTextBox(box); }
  void HideInputTextBox() { slots.HideInputTextBox(); }
  void ShowExplain(const std::string& text, int x, int y);
  void HideExplain() { slots.HideExplain(); }
  // Plays from `start` to `end` in ms (0: the whole); `callBack` is that of the sound room.
  void PlaySound(const std::string& sound, int loops = 1, double volume = 1, int start = 0,
                 int end = 0, std::function<void(std::string_view, int)> callBack = {});

  // Runs a call that data names; see call_registry.h. "this" is the game, "shellGetUi" a screen.
  void CallFun(const base::Value& descriptor) { calls.Run(*this, descriptor, true); }

  // What is kept from the heartbeat and the device's life.
  const base::Value& actvData() const { return actvData_; }
  void SetActvData(const base::Value& activities);  // tells "shell" + "activitiesChange"
  std::string nativeType;                           // "activate" or "deactivate"

  // One black pixel, to be stretched.
  base::Ref<platform::draw2d::Texture> blackBackTexture();

  const base::PropertyTable& properties() const override;

 private:
  void AskShell(base::Value question, const std::vector<std::string>& names,
                const DataCall& callBack);

  base::Value actvData_;
  base::Ref<platform::draw2d::Texture> black_;
};

class GameManager::ModuleParts {
 public:
  ModuleParts(GameManager& game, ModuleRow& row) : game_(game), row_(row) {}

  template <class T, class... More>
  ModuleParts& Ui(More&... more) {
    row_.ui = Maker<T>(more...);
    return *this;
  }
  template <class T, class... More>
  ModuleParts& Command(std::string_view name, More&... more) {
    row_.command.push_back({std::string(name), Maker<T>(more...)});
    return *this;
  }
  template <class T, class... More>
  ModuleParts& Proxy(std::string_view name, More&... more) {
    row_.proxy.push_back({std::string(name), Maker<T>(more...)});
    return *this;
  }

 private:
  template <class T, class... More>
  auto Maker(More&... more) {
    return [&game = game_, &... more = more] { return base::MakeRef<T>(game, more...); };
  }
  GameManager& game_;
  ModuleRow& row_;
};

}  // namespace core
