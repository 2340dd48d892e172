#include "shell/start/cmd_act.h"

#include <algorithm>

#include "common/time/stopwatch.h"
#include "core/ground.h"
#include "core/overlay/base_tip.h"
#include "core/player/local_settings.h"
#include "device/device.h"
#include "device/media/media.h"
#include "device/sound/sound_manager.h"
#include "device/system/equipment.h"
#include "net/packs/res_loader.h"
#include "shell/data/proxy_con_data.h"
#include "shell/data/proxy_usr_data.h"
#include "shell/shell.h"
#include "ui/descriptions/sl_ui_config_manager.h"
#include "ui/panels/sl_control_module.h"
#include "ui/pictures/sl_load_manager.h"
#include "ui/pictures/sl_texture_atlas.h"

namespace shell {

using base::Value;

CmdAct::CmdAct(core::GameManager& game, Shell& shell)
    : BaseCommand(game), shell_(shell), device_(shell, steps_), player_(shell, steps_) {}

std::vector<common::Steps::Step> CmdAct::StepsOf(int startType) {
  const auto device = [this](void (DeviceSteps::*step)()) {
    return [this, step] { (device_.*step)(); };
  };
  const auto player = [this](void (PlayerSteps::*step)()) {
    return [this, step] { (player_.*step)(); };
  };
  const struct {
    std::string_view name;
    std::vector<std::string_view> after;
    std::vector<int> starts;  // to which it belongs
    std::function<void()> begin;
  } rows[] = {
      {"initBase", {}, {1, 3}, device(&DeviceSteps::InitBase)},
      {"loadSource", {}, {1, 3}, device(&DeviceSteps::LoadSource)},
      {"initCfg", {"loadSource"}, {1}, device(&DeviceSteps::InitCfg)},
      {"support", {"initBase", "initCfg"}, {1}, device(&DeviceSteps::Support)},
      {"initDevice", {"initBase", "support"}, {1}, device(&DeviceSteps::InitDevice)},
      {"initServer", {"initCfg"}, {1, 2}, player(&PlayerSteps::InitServer)},
      {"loadPictures", {"loadSource"}, {1, 3}, device(&DeviceSteps::LoadPictures)},
      {"initSource", {"loadPictures", "initDevice"}, {1, 3}, device(&DeviceSteps::InitSource)},
      {"login", {"initSource"}, {1, 2}, player(&PlayerSteps::Login)},
      {"newPlayer", {"login"}, {1, 2}, player(&PlayerSteps::NewPlayer)},
      {"loadConData", {"newPlayer"}, {1, 2}, player(&PlayerSteps::LoadConData)},
      {"loadUsrData", {"loadConData"}, {1, 2}, player(&PlayerSteps::LoadUsrData)},
      {"preLoadRes", {"loadUsrData"}, {1, 2}, player(&PlayerSteps::PreLoadRes)},
      {"enterGame",
       {"initSource", "loadConData", "loadUsrData", "preLoadRes"},
       {1, 2, 3},
       player(&PlayerSteps::EnterGame)},
  };
  common::Stopwatch& watch = game.ground.stopwatch;
  std::vector<common::Steps::Step> steps;
  for (const auto& row : rows) {
    if (std::ranges::find(row.starts, startType) == row.starts.end()) continue;
    const auto begin = [&watch, name = std::string(row.name), begin = row.begin] {
      watch.ShowCostTime(name);
      begin();
    };
    const auto ended = [&watch, name = std::string(row.name)] { watch.ShowCostTime(name, true); };
    steps.push_back({row.name, row.after, begin, ended});
  }
  return steps;
}

void CmdAct::execute(core::NoticeEvent& event) {
  const Value body = event.body;
  const std::string_view type = body["type"].text();
  if (type == core::ConstShell::gameStart) GameStart(body["startType"].toInt());
  if (type == core::ConstShell::finishStep) steps_.Finish(body["stepName"].text());
  if (type == "relogin") Relogin();
}

void CmdAct::GameStart(int startType) {
  game.session = {.loginType = startType};
  if (startType == 2) game.settings.SetNoClickLogin(0);
  game.ground.device.equipment.SetPerformance();
  steps_.Begin(StepsOf(startType));
}

void CmdAct::Relogin() {
  using namespace core;
  DispatchEvent(ModuleConfige::msgbox, ConstMsgBox::cmdMsg,
                Value::Record({{"type", ConstMsgBox::cmdReset}}));
  game.slots.guide.GuideRelease();
  shell_.setUserName->closeMe();
  shell_.maker.control.ReleaseUI();  // those that still load, too
  HideLoadTip();
  HideInputTextBox();
  game.ground.media->camera.dispose();
  game.facade.SetBaseUiState(BaseUiName::camera, false);
  shell_.progressbar->Close();
  HidePct();  // and whoever showed it shows it no more
  game.SetActvData(nullptr);
  game.SetState(STATE_IDLE);
  game.ground.device.sounds.StopBgm();
  game.signedIn.Clear();
  ForgetFiles();
  GetProxy<ProxyUsrData>()->Reset();
  GameStart(2);
}

// The next sign-in may bring other lists, and other files of the same names.
void CmdAct::ForgetFiles() {
  game.ground.resources.release();
  game.ground.net.Forget();
  shell_.maker.descriptions.Forget();
  shell_.maker.pictures.dispose();
  shell_.maker.atlas.Forget();
}

// What belongs to the device cannot be tried again: the player reads of it in the corner.
void CmdAct::OnError() {
  const std::string text = game.configuration.text("shell", "startErr");
  game.ground.device.equipment.ReleaseLogo();
  if (!steps_.isDone("initSource")) {
    return game.baseTip.ShowBaseTip(text.empty() ? "游戏缺少基础资源无法启动......" : text);
  }
  HideLoadTip();
  AddMsg({.info = text, .callBackFun = {this, [this](const core::MsgAnswer&) { RestartGame(); }}});
}

}  // namespace shell
