// game_manager.h
// The game as every screen, command and proxy sees it: small services, each with a header of its
// own, and one-line calls that hide which module does the work.
//
//   game.AddMsg(game.configuration.text("base", "net_err"));
//   game.SetState(STATE_MAP);
//
// Who uses `game.settings` includes the header of `LocalSettings`; here the services are only
// declared.
#pragma once

#include <memory>

#include "base/life/scope.h"
#include "base/properties/properties.h"
#include "core/msg_item.h"
#include "core/server/ask.h"
#include "core/server/session.h"
#include "core/slots.h"

namespace device {
class DeviceManager;
}
namespace protocol {
enum class Request : int;
}
namespace platform::draw2d {
class Container;
class Texture;
}  // namespace platform::draw2d

namespace core {

class BackKey;
class BaseTip;
class CallRegistry;
class Configuration;
class ErrorLog;
class Facade;
class GameServer;
class LoadingTip;
class LocalSettings;
class MenuBadges;
class Notice;
class Player;
class PlayerLookup;
class PropPictures;
class ServerClock;
class Statistics;
class Tables;
class VisitedStages;
struct Ground;

// Tables or parts of a record in the order in which they were asked for; a missing one leaves its
// place empty, and there are none at all without a shell. May come inside the call that asks.
using DataCall = base::Callback<const base::Value&, const base::Value&>;  // names, values

// The tint of the busy sign; see `LoadingTip::DEFAULT_COLOR`.
inline constexpr std::uint32_t kTipColour = 0x88413131;

class GameManager : public base::Host {
  struct Services;
  struct Layers {
    explicit Layers(device::DeviceManager& device);
    base::Ref<platform::draw2d::Container> contain, uiCtn, guideCtn, sysCtn;
  };

 public:
  explicit GameManager(Ground& ground);
  ~GameManager() override;

  // Tells the module "shell" to begin. All rooms above must have filled their slots and rows.
  void init();

  // The parts of a module, told by the room that owns it; see module_parts.h.
  class ModuleParts;
  ModuleParts Module(std::string_view name);

  Ground& ground;
  Slots slots;

  // The classic layer: screens of modules lie in `uiCtn`, the tutorial's mask above them in
  // `guideCtn`.
  const Layers layers;

  Session session;
  // Ends with the sign-in, as `opening` does with a screen: what it owns is over, and what it
  // guards falls silent.
  base::Scope signedIn;

 private:
  const std::unique_ptr<Services> services_;  // made with all of the above

 public:
  Configuration& configuration;
  Notice& notice;
  Facade& facade;
  Tables& tables;
  Player& player;
  GameServer& server;
  ErrorLog& errorLog;
  Statistics& statistics;

  ServerClock& clock;
  MenuBadges& badges;
  LocalSettings& settings;
  VisitedStages& visited;
  PlayerLookup& players;
  PropPictures& props;

  LoadingTip& loadingTip;
  BaseTip& baseTip;
  CallRegistry& calls;
  BackKey& backKey;

  // Ends all screens and modules. A room that has put some up calls it before it goes: they use it to
  // their last moment.
  void CloseModules();

  // A player has signed in; or the account is another one now.
  void SetCurUsr(const std::string& uid, const std::string& session, bool newPlayer = false,
                 const std::string& account = "", const std::string& password = "");
  void ChangeAccountInfo(const std::string& account = "", const std::string& password = "");

  // Asks the game server; see ask.h. The number of the request, for `CNet::KillURL`.
  int Ask(protocol::Request request, const base::Value& form,
          base::Callback<const Reply&> answer = {}, Manner manner = {});

  // Messages, the loading screen and the busy sign.
  void AddMsg(Message message);
  void AddMsg(std::string info) { AddMsg(Message{.info = std::move(info)}); }
  void ShowExpound(std::string title, std::string info);
  void ShowPct(Loading loading = {});
  void HidePct(double seconds = 0, PctCall callBack = {}, int tween = 0);
  // Which call shows the loading screen, 0 while there is none: so one hides only what is his own.
  int pctShown() const { return pctShown_; }
  void ShowLoadTip(const std::string& text = "", std::uint32_t colour = kTipColour,
                   bool touchEnabled = false);
  void HideLoadTip();
  // While somebody waits; see core/overlay/loading_tip.h.
  base::Handle<> HoldLoadTip(const std::string& text = "", std::uint32_t colour = kTipColour);

  // For data, which names what it wants: tables by name; parts of a player's record by path, of the
  // own one without `uid`. Rooms read `tables` and `player`.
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
  void CallFun(const base::Value& descriptor);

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
  int pctShown_ = 0, pctCalls_ = 0;
  base::Ref<platform::draw2d::Texture> black_;
};

}  // namespace core
