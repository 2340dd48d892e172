/*
 * Builds the game's services on a given ground and routes calls to them, to the slots that other
 * rooms fill, or as events through the facade to modules such as the shell and the message box.
 * The constructor makes the services, binds the public references to them and hangs callbacks into
 * the ground's loader, packs, share and stopwatch; the destructor closes the modules and takes
 * these callbacks out again. Calls named by data arrive through `CallFun` and reach the game's own
 * methods by its property table. Session and sign-in scope are shared with several services, so
 * `SetCurUsr` changes them in a fixed order.
 */
#include "core/game_manager.h"

#include <stdexcept>

#include "base/events/guarded.h"
#include "base/properties/properties_builder.h"
#include "common/time/stopwatch.h"
#include "core/actions/back_key.h"
#include "core/actions/call_registry.h"
#include "core/ground.h"
#include "core/module_parts.h"
#include "core/names.h"
#include "core/overlay/base_tip.h"
#include "core/player/local_settings.h"
#include "core/player/menu_badges.h"
#include "core/player/player.h"
#include "core/player/player_lookup.h"
#include "core/player/prop_pictures.h"
#include "core/player/server_clock.h"
#include "core/player/visited_stages.h"
#include "core/server/error_log.h"
#include "core/server/statistics.h"
#include "core/tables.h"
#include "device/device.h"
#include "device/sharing/we_chat_share.h"
#include "device/sound/sound_manager.h"
#include "net/packs/res_loader.h"
#include "protocol/constants.h"
#include "protocol/request.h"

namespace core {

using base::Value;
using platform::draw2d::Container;
using platform::draw2d::Texture;

namespace {

// A callback as data carries it.
Value FunctionOf(DataCall callBack) {
  // Fewer than two arguments are ignored without an error, so `callBack` can count on both names
  // and values; the caller gets an empty value back.
  return Value::FunctionOf([callBack = std::move(callBack)](std::span<const Value> arguments) {
    if (arguments.size() >= 2) callBack(arguments[0], arguments[1]);
    return Value();
  });
}

}  // namespace

GameManager::Layers::Layers(device::DeviceManager& device)
    : contain(device.ctn),
      uiCtn(base::MakeRef<Container>()),
      guideCtn(base::MakeRef<Container>()),
      sysCtn(base::MakeRef<Container>()) {
  for (const auto& layer : {uiCtn, guideCtn, sysCtn}) contain->Add(layer);
}

// The header only declares `LoadingTip` and so repeats its colour; this stops the build when the
// two differ.
static_assert(kTipColour == LoadingTip::DEFAULT_COLOR);

// They are made from the first to the last, and end the other way round.
struct GameManager::Services {
  explicit Services(GameManager& game) : Services(game, game.ground) {}
  // Runs in the middle of the game's own construction: `ground`, `slots`, `layers`, `session` and
  // `signedIn` are declared before `services_` and exist, while `game.facade` and the other public
  // references are not bound yet. So the services get each other from this struct, not through
  // `game`.
  Services(GameManager& game, Ground& ground)
      : facade(notice, game.layers.uiCtn),
        player(tables, facade, ground.cookie),
        server(ground.net, ground.device.equipment, game.session, game.signedIn, configuration,
               facade, game.slots, player, ground.random),
        errorLog(ground.net, ground.servers, ground.device.equipment, game.session, configuration,
                 ground.random),
        statistics(server, ground.net, ground.cookie, ground.device.equipment, game.session,
                   configuration, ground.random),
        clock(ground.app.time.clock, facade),
        badges(ground.cookie, facade),
        settings(ground.cookie),
        visited(ground.cookie),
        players(server, ground.net, ground.files, game.session, game.signedIn, player),
        props(ground.net, tables),
        loadingTip(ground.device.layers, ground.library),
        baseTip(game.layers.sysCtn),
        calls(facade),
        backKey(facade, loadingTip, game.session, game.slots) {}

  // Each member must stand below those its constructor is given: `facade` takes `notice`, `server`
  // takes `configuration`, `facade` and `player`, and `statistics` takes `server`.
  Configuration configuration;
  Notice notice;
  Facade facade;
  Tables tables;
  Player player;
  GameServer server;
  ErrorLog errorLog;
  Statistics statistics;

  ServerClock clock;
  MenuBadges badges;
  LocalSettings settings;
  VisitedStages visited;
  PlayerLookup players;
  PropPictures props;

  LoadingTip loadingTip;
  BaseTip baseTip;
  CallRegistry calls;
  BackKey backKey;
};

GameManager::GameManager(Ground& ground)
    : ground(ground),
      layers(ground.device.layers),
      services_(std::make_unique<Services>(*this)),
      configuration(services_->configuration),
      notice(services_->notice),
      facade(services_->facade),
      tables(services_->tables),
      player(services_->player),
      server(services_->server),
      errorLog(services_->errorLog),
      statistics(services_->statistics),
      clock(services_->clock),
      badges(services_->badges),
      settings(services_->settings),
      visited(services_->visited),
      players(services_->players),
      props(services_->props),
      loadingTip(services_->loadingTip),
      baseTip(services_->baseTip),
      calls(services_->calls),
      backKey(services_->backKey) {
  // These callbacks hold `this` inside rooms of the ground, so each one added here needs its
  // counterpart in the destructor.
  net::ResLoader::Slots& loader = ground.resources.slots;
  loader.HoldLoadTip = [this] { return HoldLoadTip(); };
  loader.ShowPct = [this](double percent) { ShowPct({.percent = percent, .seconds = 0}); };
  loader.HidePct = [this](double seconds) { HidePct(seconds); };
  loader.FetchTables = [this](std::vector<std::string> names, base::Callback<const Value&> answer) {
    tables.Fetch(std::move(names), [answer](const std::vector<Value>& found) {
      answer(Value::ListOf({found.begin(), found.end()}));
    });
  };
  if (protocol::localDebug) {
    ground.stopwatch.showBaseTipFun = [this](const std::string& line) {
      baseTip.ShowBaseTip(line);
    };
  }
  ground.packs.PushErrMsg = [this](const std::string& text) { errorLog.PushErrMsg(text); };
  ground.device.share.onNoAppId = [this] { AddMsg(configuration.text("weixin", "noWeixin")); };
}

// The graveyard is drained straight after the release, while the services still stand, so that
// what waits there does not end after them.
void GameManager::CloseModules() {
  facade.Release();
  base::Graveyard::Drain();
}

// The members are still whole in this body, so the modules end before the services do.
// `CloseModules` may have run already, so it must bear a second call. The callbacks go afterwards,
// since the ground must outlive the game and would otherwise call into a dead object.
GameManager::~GameManager() {
  CloseModules();
  ground.resources.slots = {};
  ground.packs.PushErrMsg = {};
  ground.device.share.onNoAppId = {};
  ground.stopwatch.showBaseTipFun = {};
}

void GameManager::init() {
  facade.DispatchEvent(ModuleConfige::shell, ConstShell::cmdAct,
                       Value::Record({{"type", ConstShell::gameStart}, {"startType", 1}}));
}

// An unknown name throws here, where `OpenModule` just returns.
GameManager::ModuleParts GameManager::Module(std::string_view name) {
  ModuleRow* row = facade.row(name);
  if (!row) throw std::logic_error("no module " + std::string(name));
  return {*this, *row};
}

// The order matters: the old sign-in's scope is cleared before the new identity is written,
// `session.uid` is set before `ChangeAccountInfo` reads it, and the event comes last, so that its
// listeners find the session and the cookie filled.
void GameManager::SetCurUsr(const std::string& uid, const std::string& mark, bool newPlayer,
                            const std::string& account, const std::string& password) {
  signedIn.Clear();  // whatever the title has asked for
  session.uid = uid;
  session.session = mark;
  session.newPlayer = newPlayer;
  ChangeAccountInfo(account, password);
  settings.SetNoClickLogin(1);
  facade.DispatchEvent(ModuleConfige::shell, ConstShell::cmdAct,
                       Value::Record({{"type", ConstShell::finishStep}, {"stepName", "login"}}));
}

void GameManager::ChangeAccountInfo(const std::string& account, const std::string& password) {
  session.account = account;
  session.password = password;
  const auto& server = ground.servers.sltServer();
  ground.cookie.setCurUsr(session.uid, server ? server->id() : "", account, password);
}

void GameManager::AddMsg(Message message) {
  facade.DispatchEvent(ModuleConfige::msgbox, ConstMsgBox::cmdMsg,
                       Value::Record({{"type", ConstMsgBox::cmdTypeAddMsg},
                                      {"msgItem", base::MakeRef<MsgItem>(std::move(message))}}));
}

void GameManager::ShowExpound(std::string title, std::string info) {
  AddMsg({.info = std::move(info), .title = std::move(title), .headId = 0});
}

void GameManager::ShowPct(Loading loading) {
  // Each call gets a new number, even a mere step of progress from the loader: show, show, hide,
  // show gives 1, 2, 0, 3. Who kept 1 can tell that the screen now shown is not his.
  pctShown_ = ++pctCalls_;
  slots.ShowPct(std::move(loading));
  facade.SetBaseUiState(BaseUiName::progressbar, true);
}

void GameManager::HidePct(double seconds, PctCall callBack, int tween) {
  pctShown_ = 0;
  slots.HidePct(seconds, std::move(callBack), tween);
  facade.SetBaseUiState(BaseUiName::progressbar, false);
}

void GameManager::ShowLoadTip(const std::string& text, std::uint32_t colour, bool touchEnabled) {
  loadingTip.ShowTip(text, colour, touchEnabled);
}

void GameManager::HideLoadTip() { loadingTip.HideTip(); }

base::Handle<> GameManager::HoldLoadTip(const std::string& text, std::uint32_t colour) {
  return loadingTip.Hold(text, colour);
}

void GameManager::GetConData(const std::vector<std::string>& names, DataCall callBack) {
  AskShell(Value::Record({{"type", ConstShell::cmdDataTypeGetConData}}), names, callBack);
}

void GameManager::GetUsrData(const std::vector<std::string>& paths, DataCall callBack,
                             const std::string& uid) {
  AskShell(Value::Record({{"type", ConstShell::cmdDataTypeGetUsrData},
                          {"uid", uid.empty() ? session.uid : uid}}),
           paths, callBack);
}

void GameManager::AskShell(Value question, const std::vector<std::string>& names,
                           const DataCall& callBack) {
  const Value nameArr = Value::ListOf({names.begin(), names.end()});
  question.Set("nameArr", nameArr);
  question.Set("callBackFun", FunctionOf(callBack));
  const int heard = facade.DispatchEvent(ModuleConfige::shell, ConstShell::cmdData, question);
  // Nobody was listening, so the answer is given here, before this call returns; otherwise the
  // caller would wait for ever. With a listener, calling back is the listener's part.
  if (!heard) callBack(nameArr, Value::List());
}

// Writes the values into the record before the state is set, so that they are in place when the
// facade gets it. Without a record the values are dropped, yet the state is still set.
void GameManager::SetState(int state, const Value& values) {
  const base::Ref<CState> record = facade.GetStateItem(state);
  for (const auto& [key, value] : values.entries()) {
    if (record) record->SetProperty(key, value);
  }
  facade.SetState(state, record);
}

void GameManager::OpenModule(const Value& descriptor) {
  const ModuleRow* row = facade.row(descriptor["moduleName"].text());
  if (!row) return;
  Value values = Value::Record();
  // Later entries win: a row's {tab: 1, page: 2} and a given {tab: 3} make {tab: 3, page: 2}. A
  // fresh record takes them, so the row keeps its defaults.
  for (const Value& given : {row->param, descriptor["param"]}) {
    for (const auto& [key, value] : given.entries()) values.Set(key, value);
  }
  SetState(row->defaultState, values);
}

void GameManager::RestartGame() { slots.channel.DoLogout(); }

void GameManager::ShowWeb(const std::string& url, int webType) {
  facade.DispatchEvent(
      ModuleConfige::web, ConstRunWeb::cmdRunWeb,
      Value::Record({{"url", url}, {"webType", webType}, {"type", ConstRunWeb::cmdTypeShowWeb}}));
}

void GameManager::ShowCallCbUI(const std::string& name, const Value& parameters) {
  // An error while the panel is made is reported under its name instead of reaching the caller.
  base::Guarded("panel " + name, [&] { slots.panels.CallCbCreateUI(name, parameters, {}); });
}

void GameManager::ShowHelp(int topic) {
  ShowCallCbUI("help", Value::Record({{"cbType", static_cast<int>(Request::HELP_PANEL)},
                                      {"param", Value::Record({{"ct", topic}})}}));
}

void GameManager::ShowExplain(const std::string& text, int x, int y) {
  if (!text.empty()) slots.ShowExplain(text, x, y);
}

void GameManager::PlaySound(const std::string& sound, int loops, double volume, int start, int end,
                            std::function<void(std::string_view, int)> callBack) {
  ground.device.sounds.PlaySound(sound, loops, volume, start, end, std::move(callBack));
}

void GameManager::CallFun(const Value& descriptor) { calls.Run(*this, descriptor, true); }

void GameManager::SetActvData(const Value& activities) {
  // Kept first, so that a listener of the event finds the new value in `actvData()`.
  actvData_ = activities;
  facade.DispatchEvent(ModuleConfige::shell, ConstShell::activitiesChange, activities);
}

base::Ref<Texture> GameManager::blackBackTexture() {
  // Made at the first call and then shared, so a change to it would show wherever it is used.
  if (!black_) black_ = Texture::OfColour(0xFF000000);
  return black_;
}

// A method must be entered here with `kData` before a descriptor can call it on the game, and the
// strings are the names that data must use. The table is built once, at first use, and is the same
// for every game object.
const base::PropertyTable& GameManager::properties() const {
  static const base::PropertyTable table =
      base::PropertyTable::Of<GameManager>("GameManager")
          .Method<&GameManager::SetState>("SetState", base::kData)
          .Method<&GameManager::OpenModule>("OpenModule", base::kData)
          .Method<&GameManager::ShowHelp>("ShowHelp", base::kData)
          .Method<&GameManager::ShowExpound>("ShowExpound", base::kData)
          .Method<&GameManager::ShowCallCbUI>("ShowCallCbUI", base::kData)
          .Method<&GameManager::RunWeb>("RunWeb", base::kData)
          .Method<&GameManager::RunWebSystem>("RunWebSystem", base::kData);
  return table;
}

}  // namespace core
