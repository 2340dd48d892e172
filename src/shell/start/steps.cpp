// The steps of the start, in their order.
#include <memory>

#include "base/codec/codec.h"
#include "base/codec/object_codec.h"
#include "core/ground.h"
#include "core/names.h"
#include "core/states/state_records.h"
#include "protocol/constants.h"
#include "shell/data/proxy_con_data.h"
#include "shell/data/proxy_usr_data.h"
#include "shell/start/cmd_act.h"
#include "shell/start/pictures.h"

namespace shell {

using base::Value;
using core::ModuleConfige::shell;
using namespace core::ConstShell;

namespace {

constexpr char kTitleMusic[] = "res/sound/title.mp3";
constexpr double kMusicAfter = 2000;  // ms

// What the game must know before it can show anything, by the field that it fills.
constexpr struct {
  // LoadSource keeps a table under `key`, and InitCfg sets it in the configuration under that same
  // `key`. A new entry therefore needs a property of that name there.
  const char *url, *key;
} PreAddCfg[] = {
    {"res/cfg/version.cfg", "verConData"},
    {"res/cfg/operators.cfg", "platformOperatorsCon"},
    {"res/cfg/platforms.cfg", "platFormCon"},
    {"res/cfg/language.cfg", "lanCon"},
};

platform::app::Size SizeOf(protocol::DesignSize size) {
  return {double(size.width), double(size.height)};
}

}  // namespace

// The step ends when the equipment calls back, which may be after this method has returned.
void CmdAct::InitBase() {
  game.ground.device.equipment.Init({this, [this] { FinishStep("initBase"); }},
                                    SizeOf(protocol::sizeBulid), SizeOf(protocol::sizeMax));
}

// Reads the tables into `sources_` and leaves the configuration alone. InitCfg hands them over
// once the whole set is there.
void CmdAct::LoadSource() {
  sources_ = Value::Record();
  for (const auto& [url, key] : PreAddCfg) {
    const auto bytes = game.ground.files.Read(url);
    const Value table = bytes ? base::DecodeTable(*bytes) : Value();
    // A file that cannot be read and one that decodes to nothing count the same. The return skips
    // FinishStep, so whatever waits for "loadSource" does not begin.
    if (table.isNothing()) {
      game.baseTip.ShowBaseTip("游戏缺少基础资源无法启动......");
      return game.ground.device.equipment.ReleaseLogo();
    }
    sources_.Set(key, table);
  }
  FinishStep("loadSource");
}

void CmdAct::InitCfg() {
  core::Configuration& configuration = game.configuration;
  for (const auto& [url, key] : PreAddCfg) configuration.SetProperty(key, sources_[key]);
  // The tables are dropped after the hand-over, so LoadSource has to fill them again before this
  // step can run another time.
  sources_ = {};
  // Takes its arguments from the properties that the loop above has just set, so it cannot move
  // before it.
  shell_.slots.channel.SetPlatFormCfg(configuration.verConData, configuration.platformOperatorsCon,
                                      configuration.platFormCon);
  game.ground.device.share.weChatId =
      configuration.platformOperatorsCon[configuration.source()]["weChatId"].textOr("");
  FinishStep("initCfg");
}

// A device that is refused stays at this step.
void CmdAct::Support() {
  device::Equipment& equipment = game.ground.device.equipment;
  std::vector<std::string> refused;
  for (const Value& model : lanCon()["base"]["nonsupportDeviceList"].items()) {
    refused.push_back(model.toText());
  }
  // The model is judged before the memory, so a device that fails both is told "nonsupport". The
  // word is also the key of the message in the "base" texts.
  const char* reason = !equipment.IsSupport(refused) ? "nonsupport"
                       : !equipment.IsMemoryOk()     ? "nonMem"
                                                     : nullptr;
  if (!reason) return FinishStep("support");
  game.baseTip.ShowBaseTip(game.configuration.text("base", reason));
  equipment.ReleaseLogo();
}

// Only asks for the layers. The rest of the step waits in OnLayers, which also ends it.
void CmdAct::InitDevice() {
  game.ground.device.layers.Init({this, &CmdAct::OnLayers},
                                 game.ground.device.equipment.gameScale());
}

void CmdAct::OnLayers() {
  device::Device& device = game.ground.device;
  device.life.AddFun({this, &CmdAct::OnLife});
  device.clicks.Init();
  device.clicks.AddHandler({this, &CmdAct::OnPinch});
  maker_.sounds.RegistSoundType(ui::SOUND_TYPE_BUTTON, "res/sound/sound_btn.mp3");
  maker_.sounds.RegistSoundType(ui::SOUND_TYPE_SELECTTAB, "res/sound/sound_btn.mp3");
  maker_.sounds.RegistSoundType(ui::SOUND_TYPE_MAX, "res/sound/sound_popbox.mp3");
  maker_.sounds.RegistSoundType(ui::SOUND_TYPE_MIN, "res/sound/sound_popbox.mp3");
  maker_.InitSlSource();
  shell_.slots.InitBaseClase();
  FinishStep("initDevice");
}

void CmdAct::InitServer() {
  net::ServerList& servers = game.ground.servers;
  // `start` holds the start in which the list was asked for. An answer that comes during a later
  // one may still choose a server, but must not end the step of that later start. A list that was
  // not found ends the step too, with no server chosen here.
  servers.refreshList({this, [this, &servers, start = start_](bool found) {
                         if (found && !servers.sltServer()) {
                           // Only fills a gap: a server that is already selected stays.
                           servers.SetSltServer(servers.GetDefaultServer(), false);
                         }
                         if (start == start_) FinishStep("initServer");
                       }});
}

void CmdAct::InitSource() {
  LoadPictures(maker_, {this, [this] {
                          // The progress bar is set up after the pictures have called back, and
                          // its own callback ends the step.
                          shell_.progressbar->Init({this, [this] { FinishStep("initSource"); }});
                        }});
}

void CmdAct::Login() {
  // The flag goes up with the first login, so a second pass through this step does not start the
  // usage count again.
  if (!std::exchange(isUmeng_, true)) game.ground.device.usage.start();
  SetState(core::STATE_LOGIN);
  // The step is not ended here. The music waits two seconds and then looks at the state again: a
  // player who has left the login screen after one second does not hear it.
  scope_.Own(game.ground.app.time.timers.After(
      kMusicAfter, {this, [this] {
                      if (curState() != core::STATE_LOGIN) return;
                      game.ground.device.sounds.PlayBgm(kTitleMusic);
                    }}));
}

// The first thing that a new player sees is a fight; the game module ends this step with it.
void CmdAct::NewPlayer() {
  SetState(core::STATE_IDLE);
  // Ends the title music that Login may have started.
  game.ground.device.sounds.StopBgm();
  // Who is not new has no fight to wait for, so the step is over at once.
  if (!game.session.newPlayer) return FinishStep("newPlayer");
  const auto name = game.ground.files.Read("res/map/gamelevelicon/gamelevelicon1.atf");
  const Value local = Value::Record(
      {{"gameId", "gamelevel1-1"},
       {"roleId", "role0"},
       {"newPlayer", true},
       {"sltGroup", 0},
       {"sltInstance", 0},
       {"level", "第1关"},
       {"constLife", 0},
       {"msg", "异维时空奇点接口测试……\n尝试连接 1-1……\n成功对接……"},
       {"gameType", 0},
       {"everIn", 0},
       {"type", 1},
       {"hideRetreat", 1},
       {"nameTexture", name ? platform::draw2d::Texture::Decode(name) : nullptr}});
  // The result tells how many listeners heard the notice. With none there is no game module to end
  // the step, and the start would hang, so it is ended here.
  const int heard = game.facade.DispatchEvent(
      core::ModuleConfige::game, core::ConstGame::cmdGame,
      Value::Record({{"type", core::ConstGame::cmdStartGame},
                     {"request", Value::Record({{"upload", Value::Record()}, {"local", local}})}}));
  if (!heard) FinishStep("newPlayer");
}

void CmdAct::LoadConData() {
  AddNewPlayerCount(572);
  SetState(core::STATE_IDLE);
  ShowPct(50, 8, game.configuration.text("shell", "loadConDataTip"));
  GetProxy<ProxyConData>(shell, proxyConData)->RefreshCfgLib();
  GetProxy<ProxyUsrData>(shell, proxyUsrData)->Heartbeat(true);
}

void CmdAct::LoadUsrData() {
  AddNewPlayerCount(573);
  ShowPct(70, 8, game.configuration.text("shell", "loadUsrDataTip"));
  // The step goes on in OnUsrData when the answer is there.
  GetProxy<ProxyUsrData>(shell, proxyUsrData)->RefreshUsrData({this, &CmdAct::OnUsrData});
}

// Without user data the start fails here: no heartbeat, no chat, no sign-in mark, and the step is
// not finished.
void CmdAct::OnUsrData(bool found) {
  if (!found) return Fail(game.configuration.text("shell", "loadUsrDataErr"));
  const auto records = GetProxy<ProxyUsrData>(shell, proxyUsrData);
  records->StartHeartbeat();
  // Reads the nickname and the gang through Own, so it has to come after the data has arrived.
  EnterChat();
  game.session.isLogin = true;
  AddEventListener(shell, cmdDataTypeChange, {this, &CmdAct::OnChange});
  records->SaveCookie();
  FinishStep("loadUsrData");
}

// Fetches one value of the user data by its path. It relies on GetUsrData calling back before it
// returns, since `part` is a local that the callback fills.
Value CmdAct::Own(const char* path) {
  Value part;
  GetUsrData({path}, [&part](const Value&, const Value& values) { part = values[0]; });
  return part;
}

void CmdAct::EnterChat() {
  // The slot is filled by the chat module when it is built. Without one there is nobody to sign
  // in.
  if (!shell_.slots.chat.Start.filled()) return;
  // The nickname is stored as Base64. An empty one is replaced below by the uid. A player without
  // a gang goes in as "-1", which the chat turns into an empty guild.
  const std::string name = base::DecodeBase64(Own("4.nickName").textOr(""));
  const auto& server = game.ground.servers.sltServer();
  shell_.slots.chat.Start(
      Value::Record({{"uid", game.session.uid},
                     {"name", name.empty() ? game.session.uid : name},
                     {"groupID", Own("0.gang.id").textOr("-1")},
                     {"configURL", server ? server->socketURL : ""},
                     {"vipLevel", 1},
                     {"session", 0}}));
  // The filter words are asked for separately and reach the chat whenever they arrive.
  GetConData({"keywordNew"}, {this, [this](const Value&, const Value& tables) {
                                shell_.slots.chat.SetFilterKeys(tables[0]["data"]);
                              }});
}

void CmdAct::PreLoadRes() {
  AddNewPlayerCount(574);
  constexpr double kLoaded = 70;  // per cent so far
  // Loading and hiding the percentage both take time, so the start is compared twice: once when
  // the files answer and once when the display is gone. Only a missing pack configuration fails;
  // other result codes go on.
  const auto answer = [this, start = start_](const net::ResResult& result) {
    if (start != start_) return;
    if (result.code == net::CODE_MIS_PACKCFG) {
      return Fail(game.configuration.text("base", "net_return_err"));
    }
    HidePct(1, {.onHidden = {this, [this, start] {
                               if (start == start_) FinishStep("preLoadRes");
                             }}});
  };
  game.ground.resources.LoadByResCfgName({"shell_res"}, {this, answer}, net::ResUi::LoadingScreen,
                                         kLoaded);
}

void CmdAct::EnterGame() {
  AddNewPlayerCount(575);
  HideLoadTip();
  game.baseTip.HideBaseTip();
  // The house record is filled before the state changes, so that whoever answers the change finds
  // the role and the list in place.
  auto& house = GetStateItem<core::StateSafeHouse>();
  house.roleId = "role0";
  house.defaultLoadArr = Value::List({0});
  SetState(core::STATE_HOUSE);
}

}  // namespace shell
