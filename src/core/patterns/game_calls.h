// game_calls.h
// What screens, commands and proxies call by its short name. Each call is that of `GameManager` or
// `Facade`; only the loading screen starts from other values here.
#pragma once

#include "core/game_manager.h"
#include "core/mvc/facade.h"
#include "core/names.h"
#include "core/player/server_clock.h"
#include "core/server/configuration.h"

namespace net {
enum Type : int;
struct LoadOptions;
}  // namespace net
namespace platform::net {
struct Request;
}

namespace core {

struct ProxyName {
  Text module, name;
};

class GameCalls {
 protected:
  explicit GameCalls(GameManager& game) : game(game) {}

  GameManager& game;

  const base::Value& lanCon() const { return game.configuration.lanCon(); }

  // Modules and screens.
  int curState() const { return game.facade.curState(); }
  bool hasBase() const { return game.facade.hasBase(); }
  template <class Record>
  Record& GetStateItem() {
    return game.facade.GetStateItem<Record>();
  }
  base::Ref<CState> GetStateItem(int state) { return game.facade.GetStateItem(state); }
  void SetState(int state, const base::Ref<CState>& record = {}) {
    game.facade.SetState(state, record);
  }
  void ShowBaseUi(Text module) { game.facade.ShowBaseUi(module); }
  void HideBaseUi(Text module) { game.facade.HideBaseUi(module); }
  template <class Proxy = CProxy>
  base::Ref<Proxy> GetProxy(Text module, Text name) {
    return game.facade.retrieveProxy(module, name).template as<Proxy>();
  }
  // By its own module and name: `static constexpr ProxyName kName{…}`.
  template <class Proxy>
  base::Ref<Proxy> GetProxy() {
    return GetProxy<Proxy>(Proxy::kName.module, Proxy::kName.name);
  }
  // Listens for good, or as long as the scope that owns the handle.
  base::Handle<> AddEventListener(Text module, Text name, const Notice::Listener& listener) {
    return game.facade.Listen(module, name, listener);
  }
  void RemoveEventListener(Text module, Text name, const Notice::Listener& listener) {
    game.facade.RemoveEventListener(module, name, listener);
  }
  void DispatchEvent(Text module, Text name, base::Value body = {}) {
    game.facade.DispatchEvent(module, name, std::move(body));
  }

  // What the player sees above the screen.
  void AddMsg(Message message) { game.AddMsg(std::move(message)); }
  void AddMsg(std::string info) { game.AddMsg(std::move(info)); }
  void ShowPct(Loading loading = {}) { game.ShowPct(std::move(loading)); }
  void HidePct(double seconds = 0, PctCall callBack = {}, int tween = -1) {
    game.HidePct(seconds, std::move(callBack), tween);
  }
  void ShowLoadTip(const std::string& text = "", std::uint32_t colour = kTipColour,
                   bool touchEnabled = false) {
    game.ShowLoadTip(text, colour, touchEnabled);
  }
  void HideLoadTip() { game.HideLoadTip(); }
  base::Handle<> HoldLoadTip(const std::string& text = "", std::uint32_t colour = kTipColour) {
    return game.HoldLoadTip(text, colour);
  }
  void ShowInputTextBox(const InputBox& box) { game.ShowInputTextBox(box); }
  void HideInputTextBox() { game.HideInputTextBox(); }
  void ShowExplain(const std::string& text, int x = 0, int y = 0) { game.ShowExplain(text, x, y); }
  void HideExplain() { game.HideExplain(); }
  void ShowWeb(const std::string& url, int webType = 0) { game.ShowWeb(url, webType); }
  void ShowHelp(int topic) { game.ShowHelp(topic); }
  void ShowCallCbUI(const std::string& name, const base::Value& parameters) {
    game.ShowCallCbUI(name, parameters);
  }
  void PlaySound(const std::string& sound, int loops = 1, double volume = 1, int start = 0,
                 int end = 0, std::function<void(std::string_view, int)> callBack = {}) {
    game.PlaySound(sound, loops, volume, start, end, std::move(callBack));
  }

  // Data, time and the net.
  void GetConData(const std::vector<std::string>& names, DataCall callBack) {
    game.GetConData(names, std::move(callBack));
  }
  void GetUsrData(const std::vector<std::string>& paths, DataCall callBack,
                  const std::string& uid = "") {
    game.GetUsrData(paths, std::move(callBack), uid);
  }
  std::int64_t GetTime() const { return game.clock.GetTime(); }
  void RestartGame() { game.RestartGame(); }
  void AddNewPlayerCount(int id);
  // See net/loads/cnet.h.
  int LoadUrl(platform::net::Request request, net::Type type,
              base::Callback<const base::Value&, const platform::net::Request&> ok,
              base::Callback<const std::string&, const platform::net::Request&> err,
              net::LoadOptions options);
  int KillURL(int id);

  // The tutorial: the screen that its step points at is ready; the step's action was done.
  void InitComplete(const base::Value& step = {}) { game.slots.guide.ShowMask(step); }
  void ClickResult(const std::string& key, bool success) {
    game.slots.guide.ClickResult(key, success);
  }
};

}  // namespace core
