#include "stage/game/game.h"

#include "base/codec/codec.h"
#include "base/events/guarded.h"
#include "common/rules/hero_formulas.h"
#include "core/ground.h"
#include "core/names.h"
#include "core/player/player.h"
#include "core/server/ask.h"
#include "core/server/game_server.h"
#include "core/states/state_records.h"
#include "device/device.h"
#include "device/sound/sound_manager.h"
#include "device/system/native_application_manager.h"
#include "protocol/constants.h"
#include "protocol/request.h"
#include "stage/game/proxy_game.h"
#include "stage/order/order.h"

namespace stage {

using base::Value;
using namespace core::ConstGame;
using core::Request, core::StateGame;
using protocol::Goods;

namespace {

// How good a grade looks, in per cent: S, A, B, C.
constexpr struct {
  int low, high;
} pctArr[] = {{90, 100}, {80, 90}, {60, 80}, {40, 60}};

}  // namespace

Game::Game(core::GameManager& game, MainWorldFun& fights) : BaseUi(game), fights_(fights) {
  fights.desk.ask = [this](int type, const Value& data, base::Callback<bool> answer) {
    CallCbFun(type, data, std::move(answer));
  };
}

void Game::init() {
  order_ = GetProxy<ProxyGame>()->order();
  if (!order_.brief.isFirstFight) {
    if (const auto missing = Fill(order_, game)) return EnterGameErr(*missing);
    hero_ = HeroKey(game.player);
    levelUp_ = Value::Record();
    NoteStats(false);
  }
  fights_.EnterGameLevel(order_,
                         opening.Guard([this](const std::string& result) { OnGameLevel(result); }));
}

void Game::release() {
  fights_.ExitGameLevel();
  game.ground.device.sounds.pauseState = false;
  order_ = {};
  levelUp_ = localResult_ = {};
}

void Game::EnterGameErr(const std::string& text) {
  AddMsg(text);
  CloseGame();
}

// ---- How it went

void Game::OnGameLevel(const std::string& result) {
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
  if (!order_.brief.isFirstFight) return SendResult();
  SaveFirstFight(protocol::kFirstFightWon,
                 [this](bool ok) { GiveBackData(ok ? FirstResult() : Value()); });
}

// After the result, or in the middle of the fight.
void Game::Leave() {
  if (!order_.brief.isFirstFight || localResult_.isRecord()) return CloseGame();
  SaveFirstFight(protocol::kFirstFightLeft, [this](bool) { CloseGame(); });
}

// The server grants the reward with it, so what is shown has arrived.
void Game::SaveFirstFight(std::string_view end, std::function<void(bool)> answer) {
  game.Ask(Request::SAVE_RECORD_VALUE,
           Value::Record({{"vi", 0}, {"vk", "guideRemember." + std::string(end)}, {"vv", 1}}),
           opening.Guard([answer](const core::Reply& reply) { answer(reply.done()); }),
           {.lost = "", .speaks = core::Manner::Successes});
}

void Game::SendResult() {
  constexpr std::pair<const char*, const char*> kCopied[] = {
      {"ctime", "time"},           {"combo", "maxComboHit"},    {"hitTimes", "hitedTimes"},
      {"deathTimes", "dieTime"},   {"fzSkill", "skillTimes"},   {"yhSkill", "yuanZhuTimes"},
      {"wsSkill", "wuShuangTimes"}, {"masterLife", "masterLife"}, {"masterMaxLife", "masterMaxLife"},
      {"score", "score"}};
  Value sent = Value::Record();
  for (const auto& [key, value] : order_.upload.entries()) sent.Set(key, value);
  sent.Set("isWin", localResult_["win"].toInt() != 0 ? 1 : 0);
  for (const auto& [key, from] : kCopied) sent.Set(key, localResult_[from]);
  const Value& census = localResult_["monsterCensusObj"];
  for (const auto& [key, from] : {std::pair{"monsterCensus", "monster"}, std::pair{"prop", "prop"}}) {
    sent.Set(key, census[from].isRecord() ? census[from] : Value::Record());
  }
  if (localResult_["returnData"].toBool()) sent.Set("returnData", localResult_["returnData"]);
  // The server gave the first half with the ticket.
  sent.Set("now_s_rand_md5", base::Md5(game.player.progress.ticket()["now_s_rand"].toText() +
                                       localResult_["time"].toText()));
  GetProxy<ProxyGame>()->GameComplete(
      sent, opening.Guard([this](const Value& reward) { GiveBackData(reward); }));
}

// ---- The reward

void Game::GiveBackData(const Value& given) {
  Value result = given;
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
  result.Set("level", order_.level);
  result.Set("timeOut", localResult_["timeOut"].toInt());
  if (!result["expre"].toBool()) result.Set("expre", 0);
  result.Set("totalScore", result["nowScoce"].toNumber());
  constexpr std::pair<const char*, const char*> kScores[] = {
      {"score", "guanScore"},  {"ctime", "timeScore"},       {"combo", "comScore"},
      {"hitTimes", "hitScore"}, {"deathTimes", "deathScore"}, {"yhSkill", "yhScore"}};
  for (const auto& [key, from] : kScores) result.Set(key, result["calcPMKScore"][from].toNumber());
  if (levelUp_.isRecord()) {
    NoteStats(true);
    if (levelUp_["curLevel"].toInt() != levelUp_["nextLevel"].toInt()) {
      result.Set("levelUp", levelUp_);
    }
  }
  fights_.GiveBackData(result);
}

// Picture -> number.
Value Game::Prizes(const Value& result) const {
  Value prizes = Value::Record();
  const auto add = [&](core::Text picture, const Value& number) {
    if (number.toInt64() != 0) prizes.Set(picture, number.toInt64());
  };
  for (const Value& gain : result["gens"].items()) {
    for (const Goods kind : {Goods::Experience, Goods::Souls}) {
      const protocol::GoodsRow& goods = *protocol::GoodsOf(kind);
      const Value& number = gain[goods.key];
      if (!number.isNothing()) prizes.Set(goods.picture, number.toInt64());
    }
  }
  for (const protocol::GoodsRow& goods : protocol::kGoods) {
    if (goods.isOwned) add(goods.picture, result[goods.key]);
  }
  add("Rewards_gong", result["gangcont"]);
  add("Rewards_EXP", result["gangexp"]);
  const Value &props = result["props"], &known = game.tables["propsCon"];
  for (const auto& [key, prop] : props.entries()) {
    if (!known.has(key)) continue;
    const std::string picture = known[key]["picID"].toText();
    const Value& named = props["prop" + picture];
    prizes.Set(picture, (named.isRecord() ? named : prop)["num"].toInt());
  }
  return prizes;
}

// The hero's stats by level, before the fight and after it.
void Game::NoteStats(bool after) {
  const Value& hero = game.player.record()[protocol::record::kHeroes]["roles"][hero_];
  common::NoteStats(levelUp_, hero, game.tables.HeroById(hero["id"].toInt()), after);
}

void Game::ActGuide(bool graded) {
  const Value guide = GetStateItem<StateGame>().guideCfg;
  base::Guarded("tutorial after a fight", [&] { guide["ClickResult"]({Value(), graded}); });
}

// ---- Out

void Game::CloseGame() {
  game.ground.device.sounds.pauseState = false;
  fights_.ExitGameLevel(opening.Guard([this] { GetProxy<ProxyGame>()->Close(); }));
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
    if (order_.level.empty()) return;
    info.Set("level", order_.level);
    request = Request::SEND_BULLET_COMMENT;
  }
  const auto tell = [answer, request, info,
                     asker = base::Weak(fights_.currentGame().get())](bool done) {
    answer(done);
    const auto stage = asker.Lock();
    if (!stage) return;
    const Value value = Value::Record({{"result", done ? 1 : 0}, {"info", info}});
    stage->Dispatch(world::WorldEvent::PHP_CALLBACK,
                    Value::Record({{"type", int(request)}, {"value", value}}));
  };
  game.server.CallCB(
      request, info,
      {this, [this, tell](const Value& reply,
                          const net::Request&) { tell(game.server.CarryOut(reply)); }},
      {this, [tell](const std::string&, const net::Request&) { tell(false); }});
}

}  // namespace stage
