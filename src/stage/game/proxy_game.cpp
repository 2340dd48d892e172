#include "stage/game/proxy_game.h"

#include <algorithm>

#include "base/codec/json.h"
#include "base/value/value_path.h"
#include "core/debug/trace_debug.h"
#include "core/ground.h"
#include "core/names.h"
#include "core/scripts.h"
#include "core/states/state_records.h"
#include "core/tables.h"
#include "device/device.h"
#include "device/sound/sound_manager.h"
#include "net/packs/res_loader.h"
#include "platform/app/application.h"
#include "protocol/request.h"
#include "stage/order/order.h"

namespace stage {

using base::Value;
using core::Manner, core::Reply, core::Request;
using protocol::GameType;

// ---- In

void ProxyGame::Start(world::FightOrder order) {
  if (exchange_.active()) return;
  const bool isFirst = order.brief.isFirstFight;
  order_ = std::move(order);
  if (isFirst) ReportFirstFight(false);
  if (isFirst || order_.isReady) return Enter();
  world::Banner& banner = order_.brief.banner;
  const Value& upload = order_.upload;
  if (upload.has("gameType") && upload["upload"].toInt() == 0 && !banner.name) {
    banner.name = ChapterName(game, upload["gr_id"].toInt());
  }
  exchange_ = game.signedIn.Begin();
  if (order_.level.empty()) return AskTicket();
  const auto answer = [this](const Reply& reply) {
    order_.brief.comments = reply.data;
    AskTicket();
  };
  game.Ask(Request::GET_BULLET_COMMENTS, Value::Record({{"level", order_.level}, {"num", 20}}),
           {this, answer},
           {.busy = game.configuration.text("game", "storyGameStart"),
            .lost = "",
            .speaks = Manner::Nothing});
}

void ProxyGame::ReportFirstFight(bool ended) {
  AskQuietly(Request::STATISTIC, Value::Record({{"tjid", ended ? 1 : 0}}), {});
}

// Some are paid. Who missed the answer asks under the same number, and pays once.
void ProxyGame::AskTicket() {
  const std::string fight = base::WriteJson(order_.upload).value_or("");
  if (fight != ticket_.fight) ticket_ = {fight, double(game.ground.app.time.clock.epochMs())};
  Value form = order_.upload.Clone();
  form.Set("k", ticket_.number);
  game.Ask(Request::FIGHT_TICKET, form, {this, &ProxyGame::OnTicket},
           {.busy = game.configuration.text("game", "storyGameStart"), .wantsOk = true});
}

void ProxyGame::OnTicket(const Reply& reply) {
  exchange_.Cancel();
  if (reply.whole.isRecord()) ticket_ = {};
  if (!reply.done()) return Close();
  const Value& data = reply.data;
  if (data.isRecord()) {
    algorithmCfg_ = data;
    order_.brief.changes = data["combineObject"];
  }
  const Value& asked = data["returnData"];
  if (asked["start"].isContainer() || asked["end"].isContainer()) order_.brief.asked = asked;
  const Value& monsters = data["combineObject"]["monsters"];
  monsters.isContainer() ? PrepareMonsters(monsters) : Enter();
}

// Monsters that a stage brings along may have files of their own, in a list each. One without a
// list is taken as it lies here.
void ProxyGame::PrepareMonsters(const Value& monsters) {
  std::vector<std::string> names;
  for (const Value& monster : monsters.items()) {
    const std::string url = monster["url"].textOr("");
    if (!url.empty()) names.push_back(url.substr(url.rfind('/') + 1) + "_res");
  }
  if (names.empty()) return Enter();
  exchange_ = game.signedIn.Own(HoldLoadTip());
  const auto load = [this, names](const std::vector<Value>& lists) {
    exchange_.Cancel();
    Value files = Value::Record();
    for (std::size_t i = 0; i < lists.size(); ++i) {
      if (lists[i].isRecord()) {
        base::path::Merge(files, lists[i].Clone());
      } else {
        game.ground.trace.Print("no list of files " + names[i]);
      }
    }
    FetchFiles(files);
  };
  game.tables.FetchIfThere(names, game.signedIn.Guard(load));
}

void ProxyGame::FetchFiles(const Value& files) {
  exchange_ = game.signedIn.Begin();
  const auto done = [this](const net::ResResult& result) {
    exchange_.Cancel();
    constexpr int kReady[] = {net::CODE_SUCCESS, net::CODE_MIS_CFG, net::CODE_MIS_PACKCFG};
    if (std::ranges::count(kReady, result.code) > 0) return Enter();
    AddMsg({.info = "加载文件出错啦！",
            .callBackFun = game.signedIn.Guard([this](const core::MsgAnswer&) { Close(); })});
  };
  game.ground.resources.LoadByResCfg(files, {this, game.signedIn.Guard(done)},
                                     net::ResUi::LoadingScreen);
}

void ProxyGame::Enter() {
  game.ground.device.sounds.StopBgm(true);
  SetState(core::STATE_GAME);
}

// Data may have filled the screen's state, and opened it by itself.
const world::FightOrder& ProxyGame::order() {
  auto& state = GetStateItem<core::StateGame>();
  auto told = OrderOf(Value::Record(
      {{"upload", state.upload}, {"local", state.local}, {"closeOpen", state.closeOpen}}));
  state.clearStyle();
  if (told) order_ = *std::move(told);
  return order_;
}

// ---- The result

void ProxyGame::GameComplete(const Value& result, base::Callback<const Value&> reward) {
  if (exchange_.active()) return;
  exchange_ = game.signedIn.Begin();
  gameResult_ = result;
  reward_ = std::move(reward);
  if (algorithmCfg_.isRecord()) {
    gameResult_.Set("algorithm",
                    game.ground.scripts.Encrypt(result["now_s_rand_md5"].toText(), algorithmCfg_));
  }
  game.Ask(Request::FIGHT_RESULT, gameResult_, {this, &ProxyGame::OnResult},
           {.busy = game.configuration.text("game", "storyGameComplete"),
            .clear = true,
            .lost = "",
            .wantsOk = true});
}

void ProxyGame::OnResult(const Reply& reply) {
  exchange_.Cancel();
  if (reply.kind == Reply::Silent) return AskAgain();
  if (!reply.done()) return GiveReward({});
  const Value& more = reply.whole["returndataNew"];
  if (!more.isRecord()) return GiveReward(reply.data);
  // Where all is in the second, the first is "[]" or left out.
  const Value result = reply.data.isRecord() ? reply.data : Value::Record();
  base::path::Merge(result, more);
  GiveReward(result);
}

void ProxyGame::AskAgain() {
  const core::Configuration& texts = game.configuration;
  AddMsg({.info = texts.text("game", "storyGameCompleteErr"),
          .btns = {{texts.text("base", "btn_ok"), texts.text("base", "btn_cancle")}},
          .callBackFun = {this, [this](const core::MsgAnswer& answer) {
                            answer.button == 0 ? GameComplete(gameResult_, reward_)
                                               : GiveReward({});
                          }}});
}

void ProxyGame::GiveReward(const Value& result) {
  DispatchEvent(core::ModuleConfige::game, core::ConstGame::evtTypeGameOver,
                Value::Record({{"type", result.isRecord() ? 1 : 0}, {"result", result}}));
  std::exchange(reward_, {})(result);
}

// ---- Out

void ProxyGame::Close() {
  LeadBack(std::exchange(order_, {}));
  game.slots.guide.GuideStart();  // a step may have waited for this
}

void ProxyGame::LeadBack(const world::FightOrder& order) {
  if (order.brief.isFirstFight) {
    ReportFirstFight(true);
    return DispatchEvent(
        core::ModuleConfige::shell, core::ConstShell::cmdAct,
        Value::Record({{"type", core::ConstShell::finishStep}, {"stepName", "newPlayer"}}));
  }
  if (order.closeOpen.toBool()) {
    SetState(core::STATE_HOUSE);
    return game.CallFun(order.closeOpen);
  }
  if (order.type == GameType::Activity) GetStateItem<core::StateMap>().type = 1;
  const bool isOfMap = order.type == GameType::Story || order.type == GameType::Activity;
  SetState(isOfMap ? core::STATE_MAP : core::STATE_HOUSE);
}

}  // namespace stage
