#include "stage/game/cmd_game.h"

#include "core/ground.h"
#include "core/names.h"
#include "core/states/state_records.h"
#include "device/device.h"
#include "device/sound/sound_manager.h"
#include "platform/app/application.h"
#include "platform/draw2d/texture/texture.h"
#include "stage/game/proxy_game.h"

namespace stage {

using base::Value;
using namespace core::ConstGame;
using core::StateGame, core::StateMap;

void CmdGame::execute(core::NoticeEvent& event) {
  const Value body = event.body;
  const std::string_view type = body["type"].text();
  if (type == cmdStartGame) Start(body["request"]);
  if (type == cmdDoGame) Enter();
  if (type == cmdGameOver) {
    GetProxy<ProxyGame>(core::ModuleConfige::game, proxyGame)->GameComplete(body["sendObj"]);
  }
  if (type == cmdCloseGame) Close();
}

void CmdGame::Start(const Value& request) {
  const Value &upload = request["upload"], &local = request["local"];
  if (!upload.isRecord() || !local.isRecord()) return;
  auto& state = GetStateItem<StateGame>();
  state.upload = upload;
  state.local = local;
  state.closeOpen = request["closeOpen"];
  LoadName(upload, local);
  if (local["upLoad"].toBool()) return Enter();
  const auto proxy = GetProxy<ProxyGame>(core::ModuleConfige::game, proxyGame);
  if (local["newPlayer"].toBool()) {
    proxy->SaveFirstGameState(false);
    return Enter();
  }
  proxy->GameRequest(upload, local);
}

// The chapter's name, which flies across the stage.
void CmdGame::LoadName(const Value& upload, const Value& local) {
  if (!upload.has("gameType") || upload["upload"].toInt() != 0 || local.has("nameTexture")) return;
  const auto bytes =
      game.ground.files.Read("res/map/gamelevelicon/gamelevelicon" +
                             std::to_string(upload["gr_id"].toInt() + 1) + ".atf");
  if (!bytes) return;
  Value(local).Set("nameTexture",
                   platform::draw2d::Texture::Load(game.ground.app.time.workers, bytes));
}

void CmdGame::Enter() {
  game.ground.device.sounds.StopBgm(true);
  SetState(core::STATE_GAME);
}

void CmdGame::Close() {
  Leave();
  game.slots.guide.GuideStart();  // a step may have waited for this
}

void CmdGame::Leave() {
  auto& state = GetStateItem<StateGame>();
  const Value local = state.local, closeOpen = state.closeOpen;
  state.clearStyle();
  if (local["newPlayer"].toBool()) {
    GetProxy<ProxyGame>(core::ModuleConfige::game, proxyGame)->SaveFirstGameState(true);
    return DispatchEvent(
        core::ModuleConfige::shell, core::ConstShell::cmdAct,
        Value::Record({{"type", core::ConstShell::finishStep}, {"stepName", "newPlayer"}}));
  }
  const int gameType = local["gameType"].toInt();
  if (closeOpen.toBool()) {
    SetState(core::STATE_HOUSE);
    game.CallFun(closeOpen);
  } else if (local.isRecord() && (gameType == 0 || gameType == 1)) {
    if (gameType == 1) GetStateItem<StateMap>().type = 1;
    SetState(core::STATE_MAP);
  } else {
    SetState(core::STATE_HOUSE);
  }
}

}  // namespace stage
