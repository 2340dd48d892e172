#include "shell/start/device_steps.h"

#include "base/events/guarded.h"
#include "core/ground.h"
#include "core/overlay/base_tip.h"
#include "device/device.h"
#include "device/sharing/we_chat_share.h"
#include "device/system/equipment.h"
#include "net/files/file_manager.h"
#include "platform/app/application.h"
#include "protocol/constants.h"
#include "shell/shell.h"
#include "shell/start/pictures.h"
#include "shell/start/start_files.h"

namespace shell {

using base::Value;

namespace {

// The texts are not read yet when this is needed.
constexpr char kFilesMissing[] = "游戏缺少基础资源无法启动......";

platform::app::Size SizeOf(protocol::DesignSize size) {
  return {double(size.width), double(size.height)};
}

}  // namespace

DeviceSteps::DeviceSteps(Shell& shell, common::Steps& steps)
    : GameCalls(shell.game), shell_(shell), steps_(steps), life_(shell.game) {}

void DeviceSteps::InitBase() {
  game.ground.device.equipment.Init(steps_.Ending("initBase"), SizeOf(protocol::sizeBulid),
                                    SizeOf(protocol::sizeMax));
}

void DeviceSteps::LoadSource() {
  platform::storage::Files& files = game.ground.files;
  const auto damaged = std::make_shared<std::vector<std::string>>();
  const auto look = [damaged, shipped = files.application(), downloaded = files.storage()] {
    *damaged = DamagedDownloads(shipped, downloaded);
  };
  game.ground.app.time.workers.Run(look, steps_.Await([this, damaged, &files] {
    for (const std::string& path : *damaged) {
      base::ReportError("start", path + " is damaged: the shipped one takes its place");
      files.PutAside(path);
    }
    ReadFiles();
  }));
}

void DeviceSteps::ReadFiles() {
  const auto take = [this](bool all, const Value& files) {
    if (!all || !isComplete(game.ground.files)) {
      game.baseTip.ShowBaseTip(kFilesMissing);
      return game.ground.device.equipment.ReleaseLogo();
    }
    preLoadCfg_ = files;
    steps_.Finish("loadSource");
  };
  game.ground.fileManager.readFileListLocal(FilesToRead(), steps_.Await(take));
}

void DeviceSteps::InitCfg() {
  TakeConfiguration(game, std::exchange(preLoadCfg_, {}));
  const core::Configuration& cfg = game.configuration;
  shell_.slots.channel.SetPlatFormCfg(cfg.verConData, cfg.platformOperatorsCon, cfg.platFormCon);
  game.ground.device.share.weChatId = cfg.platformOperatorsCon[cfg.source()]["weChatId"].textOr("");
  steps_.Finish("initCfg");
}

void DeviceSteps::Support() {
  std::vector<std::string> refused;
  for (const Value& model : lanCon()["base"]["nonsupportDeviceList"].items()) {
    refused.push_back(model.textOr(""));
  }
  device::Equipment& equipment = game.ground.device.equipment;
  bool supported = true, roomy = true;
  base::Guarded("check of the device", [&] {
    supported = equipment.IsSupport(refused);
    roomy = equipment.IsMemoryOk();
  });
  if (!supported) return Refuse("nonsupport");
  if (!roomy) return Refuse("nonMem");
  steps_.Finish("support");
}

void DeviceSteps::Refuse(core::Text text) {
  game.ground.device.equipment.ReleaseLogo();
  SetState(core::STATE_IDLE);
  AddMsg(game.configuration.text("base", text));
}

void DeviceSteps::InitDevice() {
  device::Device& device = game.ground.device;
  device.layers.Init(steps_.Await([this] {
    life_.Listen();
    shell_.maker.InitSlSource();
    shell_.slots.InitBaseClase();
    steps_.Finish("initDevice");
  }),
                     device.equipment.gameScale());
}

void DeviceSteps::LoadPictures() {
  shell::LoadPictures(shell_.maker, steps_.Ending("loadPictures"));
}

void DeviceSteps::InitSource() {
  shell_.maker.InitBmdFont();
  shell_.progressbar->Init(steps_.Ending("initSource"));
}

}  // namespace shell
