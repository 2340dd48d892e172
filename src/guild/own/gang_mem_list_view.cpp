#include "guild/own/gang_mem_list_view.h"

#include <algorithm>

#include "guild/parts/question.h"
#include "ui/widgets/base/touch_place.h"

namespace guild {

using platform::draw2d::Container;
using ui::SLMouseEvent;

namespace {

constexpr const char *kScroll = "gangMemberList_child", *kRows = "gangMemberList_rows";
constexpr int kStripBorder = 6;  // stands out of the rows on the left

}  // namespace

GangMemListView::GangMemListView(Desk& desk)
    : desk_(desk),
      panel_(desk.maker, *this, "res/cfg/configGangMemberList.cfg",
             std::string(ConstGang::gangMemberList)) {
  panel_.onBuilt = {this, &GangMemListView::refresh};
  panel_.onTouch = {this, &GangMemListView::OnTouch};
}

void GangMemListView::refresh() {
  if (!panel_.isBuilt()) return;
  const auto show = [this](const std::vector<Member>& members) { refreshUi(members); };
  desk_.own->getGangMemberData(panel_.opening.Guard(show));
}

void GangMemListView::release() {
  if (list_) desk_.maker.RemoveItemFromModule(panel_.module(), kRows);
  list_.reset();
  rows_.clear();
  strip_.reset();
  members_.clear();
  selected_ = -1;
  panel_.Close();
}

// ---- Rows

void GangMemListView::refreshUi(const std::vector<Member>& members) {
  members_ = members;
  const Value& config = data()["infoConfig"];
  if (!list_) {
    list_ = MakeRef<Container>();
    strip_ = MakeRef<Piece>(desk_.maker, "gangMemberList_bar", data()["selectBarConfig"]);
  }
  while (rows_.size() < members_.size()) {
    rows_.push_back(MakeRef<Piece>(desk_.maker, "gangMemberList_info", config));
  }
  rows_.resize(members_.size());
  for (std::size_t i = 0; i < rows_.size(); ++i) FillRow(*rows_[i], members_[i]);
  selected_ = -1;
  PlaceRows();
}

void GangMemListView::FillRow(Piece& row, const Member& member) {
  const Value& colours = desk_.game.configuration.lanCon()["map"]["vipNameColor"];
  const int rank = member.vip <= 0 ? 0 : member.vip < 5 ? 1 : 2;
  row.Fill([&](Text key, Value entry) {
    if (key == "memberNameTxt") {
      if (entry["byVip"].toBool()) entry.Set("color", colours[rank]);
      entry.Set("text", member.name);
    }
    if (key == "jobText") entry.Set("text", desk_.texts()["gangJobLanCfg"][member.job].textOr(""));
    if (key == "tActiveText") entry.Set("text", std::to_string(member.today));
    if (key == "activeTotalText") entry.Set("text", std::to_string(member.total));
    if (key == "back1") entry.Set("visible", member.uid == desk_.game.session.uid);
    if (key == "jobLeader") entry.Set("visible", member.job == ConstGang::LEADER);
    if (key == "jobElder") entry.Set("visible", member.job == ConstGang::ELDER);
  });
}

void GangMemListView::PlaceRows() {
  const double height = data()["infoConfig"]["spaceH"].toNumber();
  const bool hasStrip = selected_ >= 0;
  while (list_->count() > 0) list_->at(0)->RemoveFromParent();
  for (int i = 0; i < int(rows_.size()); ++i) {
    const auto& row = rows_[std::size_t(i)];
    row->SetY(height * (hasStrip && i > selected_ ? i + 1 : i));
    if (i != selected_) list_->Add(row);
    row->Snap();
  }
  if (hasStrip) {
    strip_->SetY(height * selected_);
    list_->Add(strip_);
    strip_->Snap();
  }
  const auto scroll = desk_.maker.GetModuleScrollItem(panel_.module(), kScroll);
  const double at = scroll ? scroll->GetProperty("itemY").toNumber() : 0;
  desk_.maker.AddItemToModule(
      panel_.module(), list_,
      Value::Record({{"key", kRows}, {"x", kStripBorder}, {"noResetBase", true}, {"event", true}}),
      kScroll);
  if (!scroll) return;
  // The strip is two rows tall and must be seen whole; below the last row there is no gap.
  const double window = data()["infoConfig"]["showH"].toNumber();
  const double strip = hasStrip ? window - height * (selected_ + 2) : 0;
  const double end = std::min(window - height * double(rows_.size() + hasStrip), 0.0);
  scroll->SetProperty("itemY", std::max(std::min(at, strip), end));
}

// ---- What the player may do

const Value& GangMemListView::AuthorityOver(const Member& member) const {
  const std::string own = desk_.own->checkMemberJob();
  if (own == member.job && member.uid != desk_.game.session.uid) return Value::None();
  const bool mayUsurp = desk_.rules()["isOpenCuanwei"].toBool();
  const bool isLeader = own == ConstGang::LEADER;
  if (!mayUsurp && !isLeader && member.job == ConstGang::LEADER) return Value::None();
  return data()["authority"][own + "_" + member.job];
}

void GangMemListView::Select(int row) {
  if (row == selected_ || row >= int(members_.size())) return;
  const Value& authority = row < 0 ? Value::None() : AuthorityOver(members_[std::size_t(row)]);
  if (row >= 0 && !authority.isRecord()) return;
  selected_ = row;
  if (row >= 0) {
    FillRow(*strip_, members_[std::size_t(row)]);
    for (const std::string side : {"left", "right"}) {
      const std::string flag = authority[side + "Flag"].textOr("");
      strip_->Set(side + "Btn", {{"visible", !flag.empty()}});
      strip_->Set(side + "Flag",
                  {{"className", flag.empty() ? "kickOut" : flag}, {"visible", !flag.empty()}});
    }
  }
  PlaceRows();
}

void GangMemListView::OnTouch(const ui::ItemTouch& touch) {
  if (touch.type != SLMouseEvent::TYPE_CLICK) return;
  if (touch.key == "close") return release();
  if (touch.key == kRows) return OnRows(touch);
  // The panel hears of taps on the rows, too; those that are scrolled away lie under its head.
  const bool isOnRows =
      list_ &&
      desk_.maker.GetItemArea(panel_.module(), kScroll, -1, true).Contains({touch.x, touch.y}) &&
      list_->Bounds(list_.get()).Contains(ui::PlaceOn(*list_, desk_.maker, touch.x, touch.y));
  if (touch.key == "panel" && !isOnRows) Select(-1);
}

void GangMemListView::OnRows(const ui::ItemTouch& touch) {
  for (const std::string side : {"right", "left"}) {
    if (selected_ < 0 || !strip_->IsHit(side + "Btn", touch)) continue;
    const Member member = members_[std::size_t(selected_)];
    return Act(AuthorityOver(member)[side + "Flag"].textOr(""), member);
  }
  const auto at = ui::PlaceOn(*list_, desk_.maker, touch.x, touch.y);
  for (int i = 0; i < int(rows_.size()); ++i) {
    const auto& row = rows_[std::size_t(i)];
    if (i != selected_ && row->Bounds(list_.get()).Contains(at)) return Select(i);
  }
}

// Each question carries its own action: whoever answers may have another job by then.
void GangMemListView::Act(const std::string& action, const Member& member) {
  const Ref<ProxyGang> server = desk_.server();
  const auto confirm = [this](Text question, Text cost, base::Callback<> act) {
    Confirm(desk_.game, WithCost(desk_.text(question), desk_.rules()[cost][0], desk_.texts()),
            std::move(act));
  };
  const std::string uid = member.uid;
  if (action == "promotion") server->Appoint(uid, ConstGang::ELDER);
  if (action == "demotion") server->Appoint(uid, ConstGang::MEMBER);
  if (action == "cuanwei") server->Seize();
  if (action == "kickOut") {
    confirm("TmanGangTip", "TmemberNeed", {this, [=] { server->Expel(uid); }});
  }
  if (action == "unionBreak") {
    confirm("dissolveGangTip", "dissolveNeed", {server.get(), &ProxyGang::Dissolve});
  }
  if (action == "unionOut") confirm("exitGangTip", "", {server.get(), &ProxyGang::Leave});
}

}  // namespace guild
