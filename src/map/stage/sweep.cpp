#include "map/stage/sweep.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "base/text/text.h"
#include "base/time/dates.h"
#include "common/rules/hero_formulas.h"
#include "core/ground.h"
#include "map/proxy_map.h"
#include "platform/app/application.h"
#include "protocol/constants.h"
#include "protocol/goods.h"

namespace map {

using platform::draw2d::ColourMatrix;
using protocol::Goods;

namespace {

// What stands on the button, unless a pause is counted down there.
const std::initializer_list<Text> kCaption = {"sweepText", "sweepHeart", "sweepCText"};
const std::initializer_list<Text> kPause = {"sweepCD", "cdText", "sweepTip"};

}  // namespace

// ---- The controls

void Sweep::Show(const Selection& stage, bool locked) {
  stage_ = stage;
  locked_ = locked;
  cooling_ = false;
  panel_.SetShown({"Btn_sweep"}, !locked);
  panel_.SetShown(kCaption, !locked);
  panel_.SetShown(kPause, false);
  SetGray(data_.player.progress.grade(stage.place()) <= 0);
}

void Sweep::Hide() {
  stage_ = {};
  panel_.SetShown({"Btn_sweep"}, false);
  panel_.SetShown(kCaption, false);
  panel_.SetShown(kPause, false);
}

void Sweep::SetGray(bool gray) {
  panel_.Set("Btn_sweep", {{"event", !gray}});
  const auto paint = [&](Text key) {
    const auto item = panel_.ItemOf(key);
    if (item) item->SetFilter(gray ? std::optional(ColourMatrix::Grey()) : std::nullopt);
  };
  paint("Btn_sweep");
  std::ranges::for_each(kCaption, paint);
}

// ---- The pause

int Sweep::SecondsLeft() const {
  const core::Player& player = data_.player;
  const double start = base::ParseServerTime(player.progress.story()["sdt"].textOr(""));
  const double pause = data_.game.tables.ByVip("sdcool", player.account.vip()).toNumber() * 1000;
  const double now = std::max(data_.now() + protocol::TIME_DELAY, start);
  return int(std::ceil((start + pause - now) / 1000)) + 1;
}

void Sweep::refreshSweepCD() {
  sweepCDKey_.Cancel();
  if (stage_.group.empty() || !data_.player.progress.story()["sdt"].toBool()) return;
  refreshS_ = SecondsLeft();
  refreshSCD(refreshS_);
  sweepCDKey_ = data_.game.ground.app.time.timers.Every(1000, {this, &Sweep::Tick}, {.first = 0});
}

void Sweep::Tick() {
  if (refreshS_ >= 0) --refreshS_;
  if (refreshS_ < 0) sweepCDKey_.Cancel();
  refreshSCD(refreshS_);
}

void Sweep::refreshSCD(int seconds) {
  const bool cools = seconds > 0;
  if (cools) {
    panel_.Set("cdText", {{"text", fmt::format("{:02}:{:02}", seconds / 60, seconds % 60)}});
  }
  if (cools == cooling_ || locked_) return;
  cooling_ = cools;
  SetGray(cools || data_.player.progress.grade(stage_.place()) <= 0);
  panel_.SetShown(kCaption, !cools);
  panel_.SetShown(kPause, cools);
}

void Sweep::Release() {
  asked_.Clear();
  sweepCDKey_.Cancel();
  if (const auto result = std::exchange(result_, {})) result->Release();
}

// ---- The sweep

bool Sweep::MayGo() const {
  constexpr const char* kGrades[] = {"", "S", "A", "B", "C"};
  const auto nameOf = [&](const Value& grade) { return kGrades[std::clamp(grade.toInt(), 0, 4)]; };
  const core::Tables& tables = data_.game.tables;
  const int grade = data_.player.progress.grade(stage_.place()), vip = data_.player.account.vip();
  const Value& allowed = tables.ByVip("sdtag", vip);
  if (grade > 0 && grade <= allowed.toInt()) return true;
  std::string text = "关卡胜利后才可扫荡";
  if (grade > 0) {
    text = base::ReplaceFirst(data_.text("sweepMsg"), "@grade0@", nameOf(allowed));
    text = base::ReplaceFirst(text, "@viplevel@", std::to_string(vip + 1));
    text = base::ReplaceFirst(text, "@grade1@", nameOf(tables.ByVip("sdtag", vip + 1)));
  }
  data_.game.AddMsg(text);
  return false;
}

void Sweep::Go(const std::string& hero) {
  if (!MayGo()) return;
  hero_ = hero;
  levelUp_ = Value::Record();
  NoteHero(false);
  data_.server().GoSweep(hero, stage_.group, stage_.instance,
                         asked_.Guard([this](const core::Reply& reply) { sweepCallBack(reply); }));
}

// What he is worth by his level.
void Sweep::NoteHero(bool after) {
  const core::Hero hero = data_.player.heroes.OfType(hero_);
  const Value& heroes = data_.player.record()[protocol::record::kHeroes]["roles"];
  common::NoteStats(levelUp_, heroes[hero.key], data_.game.tables.hero(hero_), after);
}

void Sweep::sweepCallBack(const core::Reply& reply) {
  refreshSweepCD();
  Value result = reply.whole["returndataNew"];
  if (!reply.done() || !result.isRecord()) return;
  NoteHero(true);
  result.Set("prop", PrizesOf(result));
  if (levelUp_["curLevel"].toInt() != levelUp_["nextLevel"].toInt()) {
    result.Set("levelUp", levelUp_);
  }
  result.Set("headPic",
             "res/nomalRes/atlas/" + data_.game.tables.hero(hero_)["id"].toText() + ".png");
  result.Set("msg", data_.text("sweepResultTip"));
  constexpr int kPrizesOnly = 1;
  result_ = MakeRef<hud::FightResult>(panel_.maker(), result, world::Ending{.kind = kPrizesOnly},
                                      base::Callback<>{this, [this] { result_ = {}; }});
}

// Picture -> number.
Value Sweep::PrizesOf(const Value& reply) const {
  Value prizes = Value::Record();
  const auto add = [&](const Value& gains, const protocol::GoodsRow& goods) {
    const std::int64_t number = gains[goods.key].toInt64();
    if (number != 0) prizes.Set(goods.picture, number);
  };
  for (const Value& gain : reply["gens"].items()) {
    add(gain, *protocol::GoodsOf(Goods::Experience));
    add(gain, *protocol::GoodsOf(Goods::Souls));
  }
  for (const protocol::GoodsRow& goods : protocol::kGoods) {
    if (goods.isOwned) add(reply, goods);
  }
  for (const auto& [key, prop] : reply["props"].entries()) {
    const Value& item = data_.game.tables.item(key);
    if (item.isRecord()) prizes.Set(item["picID"].toText(), prop["num"].toInt());
  }
  return prizes;
}

}  // namespace map
