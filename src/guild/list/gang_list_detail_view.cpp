#include "guild/list/gang_list_detail_view.h"

#include <fmt/format.h>

#include "base/time/dates.h"
#include "common/time/time_windows.h"

namespace guild {

GangListDetailView::GangListDetailView(Desk& desk)
    : Panel(desk, ConstGang::gangListDetail, "res/cfg/configGangListDetailBox.cfg") {}

void GangListDetailView::init(const std::string& id) {
  id_ = id;
  release();
  if (desk_.all->Find(id)) Open();
}

void GangListDetailView::OnBuilt() {
  const GuildRow* guild = desk_.all->Find(id_);
  if (!guild) return release();
  const bool isMember = !desk_.gangId().empty();
  Set("gangPic", {{"url", guild->url}});
  SetText("gangName", guild->name);
  SetText("gangLevel", std::to_string(guild->level + 1) + "级");
  SetText("gangNum", std::to_string(guild->members) + "/" +
                         desk_.gangCfgObj["totleNum"][guild->level].textOr("?"));
  for (const Text key : {"paimingTZBtn", "paimingTZ", "wantTG"}) SetShown(key, isMember);
  SetShown("begjoin", !isMember);
  for (const Value& place : data()[isMember ? "memberPlaces" : "strangerPlaces"].items()) {
    desk_.maker.ResetItemShow(module_, place);
  }
}

void GangListDetailView::OnTouch(const ui::ItemTouch& touch) {
  if (touch.type != ui::SLMouseEvent::TYPE_CLICK) return;
  if (touch.key == "close") return release();
  if (touch.key == "joinBtn") return desk_.gangId().empty() ? Apply() : ChallengeHall();
  if (touch.key != "paimingTZBtn") return;
  if (desk_.own->checkMemberJob() != ConstGang::LEADER) {
    return desk_.game.AddMsg("只有帮主才能发起排名战");
  }
  FightForRank();
}

// ---- Asking to be let in

void GangListDetailView::Apply() {
  desk_.game.ShowInputTextBox({.callBack = {this, &GangListDetailView::inputJoinText},
                               .text = desk_.text("defaultJoinGangTxt"),
                               .maxChars = 20,
                               .prompt = desk_.text("joinPrompt")});
}

void GangListDetailView::inputJoinText(const std::string& text, bool confirmed) {
  if (!confirmed || !isOpen()) return;
  if (text.empty()) return desk_.game.AddMsg(desk_.text("joinGangTxtTip"));
  desk_.Send(ConstGang::cmdTypeRequestGang, {{"gang_id", id_}, {"joinText", text}});
}

// ---- Fights

int GangListDetailView::CountToday(const Value& date, const Value& times) const {
  static const Value kDay = Value::List({Value::Record({{"type", 0}, {"st", 0}, {"et", 86399}})});
  return std::max(common::GetTimes(base::ParseServerTime(date.textOr("")), times.toInt(),
                                   double(desk_.game.clock.GetTime()), kDay),
                  0);
}

void GangListDetailView::ChallengeHall() {
  const int count = CountToday(desk_.gang()["tgt"], desk_.gang()["tgn"]);
  if (count >= desk_.gangCfgObj["tgneednum"].toInt()) {
    return desk_.game.AddMsg("本日踢馆次数已达上限");
  }
  const Value& costs = desk_.gangCfgObj["tgneed" + std::to_string(count)];
  const int cost = costs.size() ? costs[costs.size() - 1]["num"].toInt() : 0;
  HandOver(Hall, Value::Record({{"a_gang_id", id_}}),
           fmt::format("今日第{}次踢馆,战胜后返还所消耗的钻石。\n", count + 1), cost);
}

void GangListDetailView::FightForRank() {
  const Value& own = desk_.own->data();
  const int count = CountToday(own["pwstime"]["lastTime"], own["pwstime"]["times"]);
  if (count >= desk_.gangCfgObj["pwsTimes"][own["all"]["level"].toInt()].toInt()) {
    return desk_.game.AddMsg(desk_.text("rankTimesTip", "大王您今日排位赛次数已用尽！"));
  }
  const int rank = desk_.all->myGangRank(desk_.gangId()), other = desk_.all->myGangRank(id_);
  if (rank < other) {
    return desk_.game.AddMsg(desk_.text("rankBelowTip", "不能欺负排名比大王您低的对手啊"));
  }
  if (rank > other + 1) {
    return desk_.game.AddMsg(desk_.text("rankAboveTip", "报告大王，不能越级挑战啊~"));
  }
  constexpr int kRankingFight = 4;
  HandOver(Ranking,
           Value::Record({{"ht", kRankingFight},
                          {"a_uid", id_},
                          {"a_index", other},
                          {"s_uid", desk_.gangId()},
                          {"s_index", rank}}),
           "", desk_.gangCfgObj["pwsNeed"][0]["num"].toInt());
}

void GangListDetailView::HandOver(Fight fight, const Value& upload, const std::string& info,
                                  int cost) {
  const Value& rules = desk_.gangCfgObj;
  const bool isHall = fight == Hall;
  Value stage = rules[isHall ? "tginstance" : "pwsinstance"].Clone();  // all share the table
  if (!stage.isRecord()) return desk_.game.AddMsg(desk_.text("noNickNameTip"));
  const bool hasTexts = rules.has("tginstancejoinStr") && rules.has("pwsinstancejoinStr");
  const std::string text =
      hasTexts ? rules[isHall ? "tginstancejoinStr" : "pwsinstancejoinStr"].textOr("") : "";
  Value sent = stage["upload"].isRecord() ? stage["upload"] : Value::Record();  // to the server
  for (const auto& [key, value] : upload.entries()) sent.Set(key, value);
  stage.Set("upload", sent);
  stage.Set("joinStr", info + text);
  stage.Set("caseShowCWin", true);
  stage.Set("cost", Value::List({Value::List({Value::Record({{"type", 1}, {"num", cost}})})}));
  const auto open = [this, stage](const Value&, const Value& lists) {
    if (!isOpen() || !lists[0].isRecord()) return;  // that it is missing was told
    desk_.game.facade.DispatchEvent(
        core::ModuleConfige::map, core::ConstMap::cmdMap,
        Value::Record({{"type", core::ConstMap::showGameCfg},
                       {"instanceCfg", stage},
                       {"resListCfg", lists[0].Clone()},
                       {"closeOpen", desk_.gangCfgObj["cancleBack"]}}));
  };
  desk_.game.GetConData({rules[isHall ? "tgseen" : "pwzseen"].textOr("") + "_res"}, {this, open});
}

}  // namespace guild
