#include "stage/game/proxy_game.h"

#include "base/value/value_path.h"
#include "common/encoding.h"
#include "core/ground.h"
#include "core/names.h"
#include "core/states/state_records.h"
#include "net/packs/res_loader.h"
#include "protocol/request.h"

namespace stage {

using base::Value;
using namespace core::ConstGame;
using core::Request;

void ProxyGame::Tell(std::string_view order) {
  DispatchEvent(core::ModuleConfige::game, cmdGame, Value::Record({{"type", order}}));
}

void ProxyGame::SaveFirstGameState(bool ended) {
  Call(Request::STATISTIC, Value::Record({{"tjid", ended ? 1 : 0}}), [](const Value&) {});
}

// ---- The ticket

// False while one of this sign-in runs. What an earlier one still waits for is not heard any more.
bool ProxyGame::BeginExchange() {
  const std::string& now = game.session.session;
  return std::exchange(exchange_, now) != now;
}

void ProxyGame::GameRequest(const Value& upload, const Value& local) {
  if (!BeginExchange()) return;
  upload_ = upload;
  danmu_ = {};
  if (!local["gameId"].toBool()) return AskTicket();
  const auto answer = [this](const Value& reply) {
    danmu_ = reply["returndata"];
    AskTicket();
  };
  Call(Request::GET_BULLET_COMMENTS, Value::Record({{"level", local["gameId"]}, {"num", 20}}),
       {this, answer},
       {.tip = game.configuration.text("game", "storyGameStart"),
        .failed = {this, &ProxyGame::AskTicket}});
}

void ProxyGame::AskTicket() {
  if (game.server.late()) return;
  const auto failed = [this] {
    if (game.server.late()) return;
    exchange_.reset();
    AddMsg(game.configuration.text("base", "net_err"));
    Tell(cmdCloseGame);
  };
  Call(Request::FIGHT_TICKET, upload_, {this, &ProxyGame::OnTicket},
       {.tip = game.configuration.text("game", "storyGameStart"),
        .failed = {this, failed}});
}

void ProxyGame::OnTicket(const Value& reply) {
  if (game.server.late()) return;
  exchange_.reset();
  if (!reply.isRecord()) {
    AddMsg(game.configuration.text("base", "net_return_err"));
    return Tell(cmdCloseGame);
  }
  ReturnAct(reply["act"]);
  ReturnUpdata(reply["update"]);
  auto& state = GetStateItem<core::StateGame>();
  if (isSignedOut()) return state.clearStyle();
  if (reply["msg"].text() != "ok") {
    const std::string error = reply["error"].textOr("");
    if (!error.empty()) AddMsg(error);
    return Tell(cmdCloseGame);
  }
  const Value& data = reply["returndata"];
  if (data.isRecord()) algorithmCfg_ = data;
  Value local = state.local;
  if (data.isRecord()) local.Set("combineObject", data["combineObject"]);
  const Value& asks = data["returnData"];
  if (asks["start"].isList() || asks["end"].isList()) local.Set("returnData", asks);
  if (danmu_.isRecord()) local.Set("danmu", danmu_);
  const Value& monsters = data["combineObject"]["monsters"];
  monsters.isContainer() ? PrepareMonsters(monsters) : Tell(cmdDoGame);
}

// Monsters that a stage brings along have files of their own.
void ProxyGame::PrepareMonsters(const Value& monsters) {
  std::vector<std::string> groups;
  for (const Value& monster : monsters.items()) {
    const std::string url = monster["url"].textOr("");
    if (!url.empty()) groups.push_back(url.substr(url.rfind('/') + 1) + "_res");
  }
  if (groups.empty()) return Tell(cmdDoGame);
  const auto done = [this](const net::ResResult& result) {
    // Without a list of its files a monster is taken as it lies here.
    const bool ready = result.code == net::CODE_SUCCESS || result.code == net::CODE_MIS_CFG;
    Tell(ready ? cmdDoGame : cmdCloseGame);
  };
  game.ground.resources.LoadByResCfgName(groups, {this, done},
                                                    net::ResUi::LoadingScreen);
}

// ---- The result

void ProxyGame::GameComplete(const Value& result) {
  if (!BeginExchange()) return;
  gameResult_ = result;
  if (algorithmCfg_.isRecord()) {
    gameResult_.Set("algorithm", common::Encrypt(result["now_s_rand_md5"].toText(),
                                                 algorithmCfg_["algorithmName"].textOr(""),
                                                 algorithmCfg_["algorithm"].textOr(""),
                                                 algorithmCfg_["algorithmParam"]));
  }
  Call(Request::FIGHT_RESULT, gameResult_, {this, &ProxyGame::OnResult},
       {.tip = game.configuration.text("game", "storyGameComplete"),
        .tipColour = 0,
        .failed = {this, &ProxyGame::OnResultLost}});
}

void ProxyGame::OnResult(const Value& reply) {
  if (game.server.late()) return;
  exchange_.reset();
  if (!reply.isRecord()) {
    AddMsg(game.configuration.text("base", "net_return_err"));
    return SetGameResult({});
  }
  ReturnUpdata(reply["update"]);
  ReturnAct(reply["act"]);
  if (isSignedOut()) return GetStateItem<core::StateGame>().clearStyle();
  if (reply["msg"].text() != "ok") {
    const std::string error = reply["error"].textOr("");
    if (!error.empty()) AddMsg(error);
    return SetGameResult({});
  }
  const Value& result = reply["returndata"];
  if (reply["returndataNew"].isRecord()) base::path::Merge(result, reply["returndataNew"]);
  SetGameResult(result);
}

void ProxyGame::OnResultLost() {
  if (game.server.late()) return;
  exchange_.reset();
  const core::Configuration& texts = game.configuration;
  AddMsg({.info = texts.text("game", "storyGameCompleteErr"),
          .btns = {{texts.text("base", "btn_ok"), texts.text("base", "btn_cancle")}},
          .callBackFun = {this, [this](const core::MsgAnswer& answer) {
                            answer.button == 0 ? GameComplete(gameResult_) : SetGameResult({});
                          }}});
}

void ProxyGame::SetGameResult(const Value& result) {
  DispatchEvent(core::ModuleConfige::game, evtTypeGameOver,
                Value::Record({{"type", result.isRecord() ? 1 : 0}, {"result", result}}));
}

}  // namespace stage
