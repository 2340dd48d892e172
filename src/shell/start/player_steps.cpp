#include "shell/start/player_steps.h"

#include "core/ground.h"
#include "core/overlay/base_tip.h"
#include "core/states/state_records.h"
#include "device/device.h"
#include "device/sound/sound_manager.h"
#include "device/statistics/umeng_manager.h"
#include "net/packs/res_loader.h"
#include "net/server_list.h"
#include "platform/app/application.h"
#include "shell/data/proxy_con_data.h"
#include "shell/data/proxy_usr_data.h"
#include "shell/shell.h"

namespace shell {

using base::Value;
using namespace core::ConstShell;

namespace {

constexpr char kTitleMusic[] = "res/sound/title.mp3";
constexpr double kMusicAfterMs = 2000;
constexpr int kAnyPicture = -1;
constexpr int kOpeningFilm = 1;

}  // namespace

PlayerSteps::PlayerSteps(Shell& shell, common::Steps& steps)
    : GameCalls(shell.game), shell_(shell), steps_(steps), chat_(shell) {}

void PlayerSteps::Fail(core::Text section, core::Text key) {
  AddMsg({.info = game.configuration.text(section, key),
          .callBackFun = {this, [this](const core::MsgAnswer&) { RestartGame(); }}});
}

void PlayerSteps::InitServer() {
  net::ServerList& servers = game.ground.servers;
  servers.refreshList(steps_.Await([this, &servers](bool ok) {
    if (ok && !servers.sltServer()) servers.SetSltServer(servers.GetDefaultServer(), false);
    servers.SltLine([](bool) {});  // who taps the title needn't wait for it
    steps_.Finish("initServer");
  }));
}

void PlayerSteps::Login() {
  if (!std::exchange(isUmeng_, true)) game.ground.device.usage.start();
  SetState(core::STATE_LOGIN);
  game.ground.app.time.timers.After(kMusicAfterMs, steps_.Await([this] {
    if (curState() == core::STATE_LOGIN) game.ground.device.sounds.PlayBgm(kTitleMusic);
  }));
}

void PlayerSteps::NewPlayer() {
  SetState(core::STATE_IDLE);
  game.ground.device.sounds.StopBgm();
  if (!game.session.newPlayer) return steps_.Finish("newPlayer");
  const auto seen = steps_.Await([this] { BeginFirstFight(); });
  game.facade.DispatchEvent(core::ModuleConfige::shell, cmdGuide,
                            Value::Record({{"guideId", kOpeningFilm},
                                           {"callBackFun", Value::FunctionOf([seen](auto) {
                                              seen();
                                              return Value();
                                            })}}));
}

// Which ends this step when it is over.
void PlayerSteps::BeginFirstFight() {
  const auto& begin = shell_.slots.BeginFirstFight;
  begin.filled() ? begin() : steps_.Finish("newPlayer");
}

void PlayerSteps::LoadConData() {
  AddNewPlayerCount(572);
  SetState(core::STATE_IDLE);
  game.ShowPct({.percent = 50,
                .seconds = 8,
                .info = game.configuration.text("shell", "loadConDataTip"),
                .picture = kAnyPicture});
  const auto beat = [this] { GetProxy<ProxyUsrData>()->Heartbeat(true); };
  GetProxy<ProxyConData>()->RefreshCfgLib(steps_.Await(beat));
}

void PlayerSteps::LoadUsrData() {
  AddNewPlayerCount(573);
  game.ShowPct({.percent = 70,
                .seconds = 8,
                .info = game.configuration.text("shell", "loadUsrDataTip"),
                .picture = kAnyPicture});
  GetProxy<ProxyUsrData>()->RefreshUsrData(steps_.Await([this](bool loaded) { OnRecord(loaded); }));
}

void PlayerSteps::OnRecord(bool loaded) {
  if (!loaded) return Fail("shell", "loadUsrDataErr");
  const auto records = GetProxy<ProxyUsrData>();
  records->StartHeartbeat();
  chat_.Start();
  game.session.isLogin = true;
  records->SaveCookie();
  steps_.Finish("loadUsrData");
}

void PlayerSteps::PreLoadRes() {
  AddNewPlayerCount(574);
  game.ground.resources.LoadByResCfgName(
      {"shell_res"},
      steps_.Await([this](const net::ResResult& result) { OnResources(result.code); }),
      net::ResUi::LoadingScreen, 70);
}

void PlayerSteps::OnResources(int code) {
  if (code == net::CODE_MIS_PACKCFG) return Fail("base", "net_return_err");
  game.HidePct(1, {.onHidden = steps_.Ending("preLoadRes")}, -1);
}

void PlayerSteps::EnterGame() {
  AddNewPlayerCount(575);
  HideLoadTip();
  AddEventListener(core::ModuleConfige::shell, buyMoney, {this, &PlayerSteps::OnBuyMoney});
  game.baseTip.HideBaseTip();
  game.slots.StartReminders();
  auto& hub = GetStateItem<core::StateSafeHouse>();
  hub.roleId = "role0";
  hub.defaultLoadArr = Value::List({0});
  SetState(core::STATE_HOUSE);
  game.slots.guide.GuideStart();
}

// Whatever became of the payment, the server may know more by now; and a little later still more.
void PlayerSteps::OnBuyMoney(core::NoticeEvent& event) {
  constexpr int kAgain = 3, kFrames = 100'000;
  base::Frames& frames = game.ground.app.time.frames;
  const auto paid = [this, &frames](const ChannelAnswer& answer) {
    game.Heartbeat();
    for (int i = 0; i < kAgain; ++i) {
      game.signedIn.Own(frames.AfterFrames(i * kFrames, {this, [this] { game.Heartbeat(); }}));
    }
    if (answer.code == ChannelAnswer::kDone) return;
    AddMsg(game.configuration.text("base", "payErr") + std::to_string(answer.code));
  };
  const auto& pay = shell_.slots.channel.Pay;
  pay.filled() ? pay(event.body.toText(), 1, {this, game.signedIn.Guard(paid)}) : paid({});
}

}  // namespace shell
