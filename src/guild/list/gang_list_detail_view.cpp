#include "guild/list/gang_list_detail_view.h"

#include <fmt/format.h>

#include "base/time/dates.h"
#include "common/time/time_windows.h"
#include "core/states/state_records.h"

namespace guild {

GangListDetailView::GangListDetailView(Desk& desk)
    : desk_(desk),
      panel_(desk.maker, *this, "res/cfg/configGangListDetailBox.cfg",
             std::string(ConstGang::gangListDetail)) {
  panel_.onBuilt = {this, &GangListDetailView::OnBuilt};
  panel_.onTouch = {this, &GangListDetailView::OnTouch};
}

void GangListDetailView::init(const std::string& id) {
  id_ = id;
  release();
  if (desk_.all->Find(id)) desk_.OpenAbove(panel_, {this, &GangListDetailView::release});
}

void GangListDetailView::OnBuilt() {
  const GuildRow* guild = desk_.all->Find(id_);
  if (!guild) return release();
  const bool isMember = !desk_.gangId().empty();
  const std::string room = desk_.rules()["totleNum"][guild->level].textOr("?");
  panel_.Set("gangPic", {{"url", guild->url}});
  panel_.Set("gangName", {{"text", guild->name}});
  panel_.Set("gangLevel", {{"text", std::to_string(guild->level + 1) + "级"}});
  panel_.Set("gangNum", {{"text", std::to_string(guild->members) + "/" + room}});
  for (const Text key : {"paimingTZBtn", "paimingTZ", "wantTG"}) {
    panel_.Set(key, {{"visible", isMember}});
  }
  panel_.Set("begjoin", {{"visible", !isMember}});
  const Value& places = panel_.description()["data"][isMember ? "memberPlaces" : "strangerPlaces"];
  for (const Value& place : places.items()) desk_.maker.ResetItemShow(panel_.module(), place);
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
  const auto typed = [this](const std::string& text, bool confirmed) {
    if (!confirmed) return;
    if (text.empty()) return desk_.game.AddMsg(desk_.text("joinGangTxtTip"));
    desk_.server()->AskToJoin(id_, text);
  };
  desk_.game.ShowInputTextBox({.callBack = panel_.opening.Guard(typed),
                               .text = desk_.text("defaultJoinGangTxt"),
                               .maxChars = 20,
                               .prompt = desk_.text("joinPrompt")});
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
  if (count >= desk_.rules()["tgneednum"].toInt()) {
    return desk_.game.AddMsg("本日踢馆次数已达上限");
  }
  const Value& costs = desk_.rules()["tgneed" + std::to_string(count)];
  const int cost = costs.size() ? costs[costs.size() - 1]["num"].toInt() : 0;
  HandOver(Hall, Value::Record({{"a_gang_id", id_}}),
           fmt::format("今日第{}次踢馆,战胜后返还所消耗的钻石。\n", count + 1), cost);
}

void GangListDetailView::FightForRank() {
  const Value& own = desk_.own->data();
  const int count = CountToday(own["pwstime"]["lastTime"], own["pwstime"]["times"]);
  if (count >= desk_.rules()["pwsTimes"][own["all"]["level"].toInt()].toInt()) {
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
           "", desk_.rules()["pwsNeed"][0]["num"].toInt());
}

void GangListDetailView::HandOver(Fight fight, const Value& upload, const std::string& info,
                                  int cost) {
  const Value& rules = desk_.rules();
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
  const auto open = [this, stage](const std::vector<Value>& lists) {
    if (!lists[0].isRecord()) return;  // that it is missing was told
    core::StateMap::HandIn(desk_.game.facade, stage, lists[0].Clone(), desk_.rules()["cancleBack"]);
  };
  desk_.game.tables.Fetch({rules[isHall ? "tgseen" : "pwzseen"].textOr("") + "_res"},
                          panel_.opening.Guard(open));
}

}  // namespace guild
