// sl_control_pub.h
// What panels ask of the game, by name: signs, messages, other screens, calls to the server. A name
// that nobody has filled does nothing.
//
//   maker.host.CallFunction("ShowMsg", {"背包满了", ""});
#pragma once

#include <functional>
#include <map>
#include <string>

#include "ui/widget.h"

namespace core {
class GameManager;
}

namespace ui {

class SLControlPub {
 public:
  using Function = std::function<Value(Arguments)>;

  // In place of an earlier one.
  void RegistFunction(Text name, Function function);
  // Errors of the function reach the caller.
  Value CallFunction(Text name, Arguments arguments = {}) const;

  // Fills in all that the game itself does:
  //
  //   ShowLoadingTip    text, colour                 HideLoadingTip
  //   ShowPct           per cent, text               HidePct         seconds, none, tween
  //   ShowMsg           text, title                  ShowExpound     title, text
  //   OpenModule        {moduleName, param}          SetBaseUiState  name, open
  //   RunWeb            address                      RunWebSystem    address
  //   CallCB            number, record, function     DispatchEvent   module, name, body
  //
  // The function of "CallCB" hears once whether the call succeeded, after the reply was carried
  // out. "CloseWebUI", which follows each failure, is left to whoever wants to hear of it.
  void Connect(core::GameManager& game);

 private:
  std::map<std::string, Function, std::less<>> functions_;
};

}  // namespace ui
