#include "shell/start/cmd_act.h"

#include <algorithm>

#include "base/events/guarded.h"
#include "base/codec/codec.h"
#include "core/ground.h"
#include "core/names.h"
#include "core/states/state_records.h"
#include "shell/data/proxy_con_data.h"
#include "shell/data/proxy_usr_data.h"

namespace shell {

using base::Value;
using namespace core::ConstShell;

const std::vector<CmdAct::Step> CmdAct::kSteps = {
    {"initBase", &CmdAct::InitBase, false, {}},
    {"loadSource", &CmdAct::LoadSource, false, {}},
    {"initCfg", &CmdAct::InitCfg, false, {"loadSource"}},
    {"support", &CmdAct::Support, false, {"initBase", "initCfg"}},
    {"initDevice", &CmdAct::InitDevice, false, {"initBase", "support"}},
    {"initServer", &CmdAct::InitServer, true, {"initCfg"}},
    {"initSource", &CmdAct::InitSource, false, {"loadSource", "initDevice"}},
    {"login", &CmdAct::Login, true, {"initSource"}},
    {"newPlayer", &CmdAct::NewPlayer, true, {"login"}},
    {"loadConData", &CmdAct::LoadConData, true, {"newPlayer"}},
    {"loadUsrData", &CmdAct::LoadUsrData, true, {"loadConData"}},
    {"preLoadRes", &CmdAct::PreLoadRes, true, {"loadUsrData"}},
    {"enterGame", &CmdAct::EnterGame, true, {"initSource", "preLoadRes"}},
};

CmdAct::CmdAct(core::GameManager& game, ui::SLUIMaker& maker, Shell& shell)
    : BaseCommand(game), maker_(maker), shell_(shell) {
  if (!game.slots.channel.DoLogout.filled()) {
    game.slots.channel.DoLogout = [self = base::Weak(this)] {
      if (const auto start = self.Lock()) start->Relogin();
    };
  }
  if (!game.slots.channel.exit.filled()) {
    game.slots.channel.exit = [self = base::Weak(this)] {
      if (const auto start = self.Lock()) start->AskToLeave();
    };
  }
}

void CmdAct::execute(core::NoticeEvent& event) {
  const std::string_view type = event.body["type"].text();
  if (type == gameStart) GameStart(event.body["startType"].toInt());
  if (type == finishStep) FinishStep(std::string(event.body["stepName"].text()));
  if (type == "relogin") Relogin();
}

void CmdAct::GameStart(int startType) {
  ++start_;
  game.session.isLogin = false;
  game.session.loginType = startType;
  if (startType == kPlayer) game.settings.SetNoClickLogin(0);
  for (const Step& step : kSteps) {
    states_[step.name] = startType == kProgram || step.again ? State::Pending : State::Done;
  }
  game.ground.device.equipment.SetPerformance();
  RunReady();
}

bool CmdAct::isDone(std::string_view name) const {
  const auto state = states_.find(name);
  return state == states_.end() || state->second == State::Done;
}

void CmdAct::FinishStep(std::string_view name) {
  const auto state = states_.find(name);
  if (state == states_.end()) return;
  state->second = State::Done;
  RunReady();
}

void CmdAct::RunReady() {
  for (const Step& step : kSteps) {
    State& state = states_[step.name];
    const bool ready = std::all_of(step.premise.begin(), step.premise.end(),
                                   [this](std::string_view name) { return isDone(name); });
    if (state != State::Pending || !ready) continue;
    state = State::Running;
    if (!base::Guarded("start, " + std::string(step.name), [&] { (this->*step.fun)(); })) {
      Fail(game.configuration.text("base", "net_return_err"));
    }
  }
}

void CmdAct::Fail(const std::string& text) {
  if (!isDone("initSource")) {
    game.baseTip.ShowBaseTip(text);
    return game.ground.device.equipment.ReleaseLogo();
  }
  AddMsg({.info = text,
          .callBackFun = {this, [this](const core::MsgAnswer&) { RestartGame(); }}});
}

// ---- Somebody else signs in

void CmdAct::Relogin() {
  Release();
  GameStart(kPlayer);
}

void CmdAct::Release() {
  DispatchEvent(core::ModuleConfige::msgbox, core::ConstMsgBox::cmdMsg,
                Value::Record({{"type", core::ConstMsgBox::cmdReset}}));
  game.session.isExiting = false;  // the question, if there was one, went without an answer
  maker_.control.ReleaseModule();
  HideLoadTip();
  shell_.progressbar->Close();
  game.facade.SetBaseUiState(core::BaseUiName::progressbar, false);
  game.SetActvData(nullptr);
  SetState(core::STATE_IDLE);
  game.ground.device.sounds.StopBgm();
  GetProxy<ProxyUsrData>(core::ModuleConfige::shell, proxyUsrData)->Reset();
  GetProxy<ProxyConData>(core::ModuleConfige::shell, proxyConData)->Reset();
}

// ---- While the program runs

void CmdAct::OnLife(base::Event& event) {
  device::SoundManager& sounds = game.ground.device.sounds;
  if (event.type == "Keyboard_Back") return game.backKey.Exit(true);
  if (event.type == "deactivate") {
    sounds.activateState = false;
    sounds.StopBgm();
    sounds.StopAllSounds();
    game.nativeType = "deactivate";
  } else if (event.type == "activate") {
    sounds.activateState = true;
    sounds.PlayBgm();
    game.nativeType = "activate";
  }
}

// Two fingers that come together lead back, but never out of the program.
void CmdAct::OnPinch(const device::Click& click) {
  constexpr double kShrink = 10;
  if (click.type == device::ClickManager::EvtBegin) lastDistance_ = 0;
  if (click.type != device::ClickManager::EvtMove || click.distance == 0) return;
  const double shrink = lastDistance_ - click.distance;
  lastDistance_ = click.distance;
  if (shrink >= kShrink) game.backKey.Exit(false);
}

void CmdAct::AskToLeave() {
  game.session.isExiting = true;
  AddMsg({.info = game.configuration.text("base", "exit_game"),
          .btns = {{game.configuration.text("base", "btn_ok"),
                    game.configuration.text("base", "btn_cancle")}},
          .callBackFun = {this, [this](const core::MsgAnswer& answer) {
                            game.session.isExiting = false;
                            if (answer.button == 0) game.ground.device.life.Exit();
                          }}});
}

// The chat knows the player by name and guild.
void CmdAct::OnChange(core::NoticeEvent& event) {
  const auto paths = event.body.items();
  const bool another = std::any_of(paths.begin(), paths.end(), [](const Value& path) {
    return path.text().find("4.nickName") != std::string_view::npos ||
           path.text().find("0.gang.id") != std::string_view::npos;
  });
  const std::string name = another ? base::DecodeBase64(Own("4.nickName").textOr("")) : "";
  if (name.empty()) return;
  shell_.slots.chat.ResetAccount(game.session.uid, name, Own("0.gang.id").textOr("-1"));
}

}  // namespace shell
