#include "stage/game/game.h"

#include "base/codec/codec.h"
#include "base/events/guarded.h"
#include "core/ground.h"
#include "core/names.h"
#include "core/server/game_server.h"
#include "core/states/state_records.h"
#include "device/device.h"
#include "device/sound/sound_manager.h"
#include "device/system/native_application_manager.h"
#include "protocol/constants.h"
#include "protocol/request.h"

namespace stage {

using base::Value;
using namespace core::ConstGame;
using core::Request, core::StateGame;

namespace {

// How good a grade looks, in per cent: S, A, B, C.
constexpr struct {
  int low, high;
} pctArr[] = {{90, 100}, {80, 90}, {60, 80}, {40, 60}};

// What a new player sees after the first fight, which he cannot lose.
Value FirstResult() {
  const auto& [gold, experience, souls] = protocol::kFirstReward;
  return Value::Record(
      {{"gameMoney", gold},
       {"gens", Value::Record({{"role0", Value::Record(
                                             {{"exp", experience}, {"id", 0}, {"soul", souls}})}})},
       {"nowRate", 1},
       {"expre", "score-ctime*0.01+combo*50-hitTimes*100-deathTimes*1000-yhSkill*50"},
       {"nowScoce", 9960},
       {"calcPMKScore", Value::Record({{"guanScore", 4780},
                                       {"timeScore", 1000},
                                       {"comScore", 200},
                                       {"hitScore", 980},
                                       {"deathScore", 2000},
                                       {"yhScore", 1000}})}});
}

}  // namespace

Game::Game(core::GameManager& game, MainWorldFun& fights) : BaseUi(game), fights_(fights) {
  fights.desk.ask = [this](int type, const Value& data, base::Callback<bool> answer) {
    CallCbFun(type, data, std::move(answer));
  };
}

void Game::init() {
  running_ = true;
  ++entered_;
  gathered_ = 0;
  const auto& state = GetStateItem<StateGame>();
  upload_ = state.upload;
  local_ = state.local;
  AddEventListener(core::ModuleConfige::game, evtTypeGameOver, {this, &Game::GameOverHandler});
  if (isFirstFight()) return EnterGame(FirstFighter(game.configuration));
  ShowLoadTip();
  const auto gather = [this](Value FightSources::*part) {
    return core::DataCall{this, [this, part, entered = entered_](const Value& names,
                                                                 const Value& values) {
                            if (entered == entered_ && running_) Gather(part, names, values);
                          }};
  };
  GetUsrData(FightSources::kRecord, gather(&FightSources::record));
  GetConData(FightSources::kTables, gather(&FightSources::tables));
}

void Game::release() {
  running_ = false;
  HideLoadTip();
  RemoveEventListener(core::ModuleConfige::game, evtTypeGameOver, {this, &Game::GameOverHandler});
  fights_.ExitGameLevel();
  game.ground.device.sounds.pauseState = false;
  upload_ = local_ = levelUp_ = localResult_ = {};
  sources_ = {};
}

// ---- In

void Game::Gather(Value FightSources::*part, const Value& names, const Value& values) {
  for (std::size_t i = 0; i < names.size(); ++i) {
    const std::string name = names[i].toText();
    if (!values[i].toBool() && !FightSources::CanMiss(name)) {
      return EnterGameErr(game.configuration.text("game", "missData") + name);
    }
    (sources_.*part).Set(name, values[i]);
  }
  if (++gathered_ == 2) CreateMaster();
}

void Game::CreateMaster() {
  HideLoadTip();
  if (const char* missing = sources_.Missing()) {
    return EnterGameErr(game.configuration.text("game", missing));
  }
  levelUp_ = Value::Record();
  NoteStats(levelUp_, sources_, false);
  EnterGame(FighterOf(sources_, game.session.uid, local_));
}

void Game::EnterGame(const Value& fighter) {
  fights_.EnterGameLevel(fighter, local_["gameId"].toText(),
                         StageDataOf(sources_, game, fighter, upload_, local_),
                         {this, &Game::OnGameLevel});
}

void Game::EnterGameErr(const std::string& text) {
  HideLoadTip();
  AddMsg(text);
  CloseGame();
}

// ---- How it went

void Game::OnGameLevel(const std::string& result) {
  if (!running_) return;
  constexpr std::pair<const char*, const char*> kRefused[] = {
      {MainWorldFun::VERSIONLOW, "verTip1"},
      {MainWorldFun::VERSIONUP, "verTip0"},
      {MainWorldFun::UNREADABLE, "loadCfgFailed"}};
  for (const auto& [refused, text] : kRefused) {
    if (result == refused) return EnterGameErr(game.configuration.text("map", text));
  }
  if (result == MainWorldFun::QUIT) return Leave();
  if (result == MainWorldFun::FORCEQUIT) return ForceQuit();
  if (result != MainWorldFun::WIN && result != MainWorldFun::FALED) return;
  localResult_ = fights_.GetFightResult();
  if (!localResult_.isRecord()) return CloseGame();
  if (!isFirstFight()) return SendResult();
  SaveFirstFight(protocol::kFirstFightWon,
                 [this](bool ok) { GiveBackData(ok ? FirstResult() : Value()); });
}

// After the result, or in the middle of the fight.
void Game::Leave() {
  if (!isFirstFight() || localResult_.isRecord()) return CloseGame();
  SaveFirstFight(protocol::kFirstFightLeft, [this](bool) { CloseGame(); });
}

// The server grants the reward with it, so what is shown has arrived.
void Game::SaveFirstFight(std::string_view end, std::function<void(bool)> answer) {
  game.server.CallCB(
      Request::SAVE_RECORD_VALUE,
      Value::Record({{"vi", 0}, {"vk", "guideRemember." + std::string(end)}, {"vv", 1}}),
      {this, [this, answer](const Value& reply, const net::Request&) {
         answer(game.server.CarryOut(reply));
       }},
      {this, [answer](const std::string&, const net::Request&) { answer(false); }}, false);
}

void Game::SendResult() {
  constexpr std::pair<const char*, const char*> kCopied[] = {
      {"ctime", "time"},           {"combo", "maxComboHit"},    {"hitTimes", "hitedTimes"},
      {"deathTimes", "dieTime"},   {"fzSkill", "skillTimes"},   {"yhSkill", "yuanZhuTimes"},
      {"wsSkill", "wuShuangTimes"}, {"masterLife", "masterLife"}, {"masterMaxLife", "masterMaxLife"},
      {"score", "score"}};
  Value sent = Value::Record();
  for (const auto& [key, value] : upload_.entries()) sent.Set(key, value);
  sent.Set("isWin", localResult_["win"].toInt() != 0 ? 1 : 0);
  for (const auto& [key, from] : kCopied) sent.Set(key, localResult_[from]);
  const Value& census = localResult_["monsterCensusObj"];
  for (const auto& [key, from] : {std::pair{"monsterCensus", "monster"}, std::pair{"prop", "prop"}}) {
    sent.Set(key, census[from].isRecord() ? census[from] : Value::Record());
  }
  if (localResult_["returnData"].toBool()) sent.Set("returnData", localResult_["returnData"]);
  // The server gave the first half with the ticket.
  sent.Set("now_s_rand_md5",
           base::Md5(sources_.war()["now_s_rand"].toText() + localResult_["time"].toText()));
  DispatchEvent(core::ModuleConfige::game, cmdGame,
                Value::Record({{"type", cmdGameOver}, {"sendObj", sent}}));
}

// ---- The reward

void Game::GiveBackData(const Value& given) {
  Value result = given;
  if (!running_) return;
  if (!result.isRecord()) {
    ActGuide(false);
    return CloseGame();
  }
  result.Set("prop", Prizes(result));
  const int grade = std::min(result["nowRate"].toInt(), 4);
  if (grade > 0) {
    const auto& [low, high] = pctArr[grade - 1];
    result.Set("percent", low + int(game.ground.random.next() * (high - low)));
    GetStateItem<core::StateMap>().win = 1;
  }
  ActGuide(grade > 0);
  constexpr int kWithoutGrade = 5;
  result.Set("win", grade != 0 && result["noRate"].toBool() ? kWithoutGrade : grade);
  result.Set("pauseQuit", localResult_["pauseQuit"]);
  result.Set("headPic", localResult_["headPic"]);
  result.Set("timeOut", localResult_["timeOut"].toInt());
  if (!result["expre"].toBool()) result.Set("expre", 0);
  result.Set("totalScore", result["nowScoce"].toNumber());
  constexpr std::pair<const char*, const char*> kScores[] = {
      {"score", "guanScore"},  {"ctime", "timeScore"},       {"combo", "comScore"},
      {"hitTimes", "hitScore"}, {"deathTimes", "deathScore"}, {"yhSkill", "yhScore"}};
  for (const auto& [key, from] : kScores) result.Set(key, result["calcPMKScore"][from].toNumber());
  if (levelUp_.isRecord()) {
    NoteStats(levelUp_, sources_, true);
    if (levelUp_["curLevel"].toInt() != levelUp_["nextLevel"].toInt()) {
      result.Set("levelUp", levelUp_);
    }
  }
  fights_.GiveBackData(result);
}

// Picture -> number.
Value Game::Prizes(const Value& result) const {
  Value prizes = Value::Record();
  for (const Value& gain : result["gens"].items()) {
    if (!gain["exp"].isNothing()) prizes.Set("EXP", gain["exp"].toInt());
    if (!gain["soul"].isNothing()) prizes.Set("icon_ZH", gain["soul"].toInt());
  }
  constexpr std::pair<const char*, const char*> kKinds[] = {{"gameMoney", "jinbi"},
                                                            {"userMoney", "zunshi"},
                                                            {"tl", "xin2"},
                                                            {"gangcont", "Rewards_gong"},
                                                            {"gangexp", "Rewards_EXP"}};
  for (const auto& [key, picture] : kKinds) {
    if (result[key].toInt() != 0) prizes.Set(picture, result[key].toInt());
  }
  const Value &props = result["props"], &known = sources_.tables["propsCon"];
  for (const auto& [key, prop] : props.entries()) {
    if (!known.has(key)) continue;
    const std::string picture = known[key]["picID"].toText();
    const Value& named = props["prop" + picture];
    prizes.Set(picture, (named.isRecord() ? named : prop)["num"].toInt());
  }
  return prizes;
}

void Game::ActGuide(bool graded) {
  const Value guide = GetStateItem<StateGame>().guideCfg;
  base::Guarded("tutorial after a fight", [&] { guide["ClickResult"]({Value(), graded}); });
}

// ---- Out

void Game::CloseGame() {
  game.ground.device.sounds.pauseState = false;
  fights_.ExitGameLevel({this, [this] {
                           if (!running_) return;
                           DispatchEvent(core::ModuleConfige::game, cmdGame,
                                         Value::Record({{"type", cmdCloseGame}}));
                         }});
}

void Game::ForceQuit() {
  AddMsg({.info = game.configuration.text("game", "quit"),
          .callBackFun = {this, [this](const core::MsgAnswer&) { game.ground.device.life.Exit(); }}});
}

// Revival, assist, a comment: what the stage asks of the server while it runs.
void Game::CallCbFun(int type, const Value& data, base::Callback<bool> answer) {
  constexpr int kComment = 2;
  Value info = data.isRecord() ? data : Value::Record();
  info.Set("actType", type);
  Request request = Request(lanCon()["game"]["cbType"].toInt());
  if (type == kComment) {
    if (!local_["gameId"].toBool()) return;
    info.Set("level", local_["gameId"]);
    request = Request::SEND_BULLET_COMMENT;
  }
  game.server.CallCB(
      request, info,
      {this, [this, answer](const Value& reply, const net::Request&) {
         answer(game.server.CarryOut(reply));
       }},
      {this, [answer](const std::string&, const net::Request&) { answer(false); }});
}

}  // namespace stage
