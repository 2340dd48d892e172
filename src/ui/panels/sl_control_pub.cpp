#include "ui/panels/sl_control_pub.h"

#include "core/game_manager.h"
#include "core/server/game_server.h"

namespace ui {
namespace {

constexpr double kBarSeconds = 0.5;  // until the loading bar has reached a new percentage

// `answered` hears the outcome in any case, also when there is nothing to send.
void CallServer(core::GameManager& game, int request, const Value& info, const Value& answered) {
  using Reply = net::Request;
  const auto ok = [&game, answered](const Value& reply, const Reply&) {
    answered({game.server.CarryOut(reply)});
  };
  const auto err = [answered](const std::string&, const Reply&) { answered({false}); };
  const int sent = game.server.CallCB(core::Request(request), info, {&game, ok}, {&game, err});
  if (sent <= 0) answered({false});
}

}  // namespace

void SLControlPub::RegistFunction(Text name, Function function) {
  functions_.insert_or_assign(std::string(name), std::move(function));
}

Value SLControlPub::CallFunction(Text name, Arguments arguments) const {
  const auto found = functions_.find(name);
  if (found == functions_.end()) return {};
  const Function function = found->second;  // may be replaced meanwhile
  return function(arguments);
}

void SLControlPub::Connect(core::GameManager& game) {
  const auto add = [this](Text name, auto function) {
    RegistFunction(name, [function](Arguments given) {
      function(given);
      return Value();
    });
  };
  add("ShowLoadingTip", [&](Arguments given) {
    game.ShowLoadTip(given[0].textOr(""),
                     given[1].isNothing() ? core::kTipColour : given[1].toUInt32());
  });
  add("HideLoadingTip", [&](Arguments) { game.HideLoadTip(); });
  add("ShowPct", [&](Arguments given) {
    game.ShowPct({.percent = double(given[0].toInt()),
                  .seconds = kBarSeconds,
                  .added = given[1].textOr(" ")});
  });
  add("HidePct", [&](Arguments given) { game.HidePct(given[0].toNumber(), {}, given[2].toInt()); });
  add("ShowMsg", [&](Arguments given) {
    game.AddMsg({.info = given[0].textOr(""), .title = given[1].textOr("")});
  });
  add("ShowExpound",
      [&](Arguments given) { game.ShowExpound(given[0].textOr(""), given[1].textOr("")); });
  add("OpenModule", [&](Arguments given) { game.OpenModule(given[0]); });
  add("RunWeb", [&](Arguments given) { game.RunWeb(given[0].textOr("")); });
  add("RunWebSystem", [&](Arguments given) { game.RunWebSystem(given[0].textOr("")); });
  add("CallCB", [&](Arguments given) { CallServer(game, given[0].toInt(), given[1], given[2]); });
  add("DispatchEvent", [&](Arguments given) {
    game.facade.DispatchEvent(given[0].text(), given[1].text(), given[2]);
  });
  add("SetBaseUiState",
      [&](Arguments given) { game.facade.SetBaseUiState(given[0].text(), given[1].toBool()); });
}

}  // namespace ui
