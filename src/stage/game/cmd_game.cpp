#include "stage/game/cmd_game.h"

#include "core/names.h"
#include "stage/game/proxy_game.h"
#include "stage/order/order.h"

namespace stage {

using base::Value;
using namespace core::ConstGame;

void CmdGame::execute(core::NoticeEvent& event) {
  const Value body = event.body;
  const std::string_view type = body["type"].text();
  const auto fights = GetProxy<ProxyGame>();
  if (type == cmdStartGame) {
    const Value& request = body["request"];
    if (request["local"]["newPlayer"].toBool()) return fights->Start(FirstFight(game));
    if (auto order = OrderOf(request)) fights->Start(*std::move(order));
  }
  if (type == cmdDoGame) fights->Enter();
  if (type == cmdGameOver) fights->GameComplete(body["sendObj"]);
  if (type == cmdCloseGame) fights->Close();
}

}  // namespace stage
