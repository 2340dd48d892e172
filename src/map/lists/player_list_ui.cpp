/*
 * Shows a ranking as rows of text and finds the player's place in it. refreshUI starts a chain:
 * Ask fetches the list unless Open was given one, LookUpNames fetches the names that are missing,
 * getNickOk builds the rows, and AddOwn puts the player below them if none was his. Both requests
 * are guarded by asked_, which is cleared by each refresh and by release, so that a late answer
 * cannot fill the list of another ranking. A chapter shows the player's rank beside the list, an
 * activity its gift.
 */
#include "map/lists/player_list_ui.h"

#include <fmt/format.h>

#include <algorithm>

#include "base/text/text.h"
#include "core/ground.h"
#include "core/player/player_lookup.h"
#include "map/proxy_map.h"
#include "platform/draw2d/tree/quad.h"

namespace map {

using platform::draw2d::ColourMatrix;

namespace {

constexpr int Score = 1, Uid = 2, Nick = 5, Vip = 6;  // the columns of a ranking
// No more than kMost rows are built, and the first kHeads of them get the player's picture.
constexpr int kMost = 50, kHeads = 3;
constexpr double kRow = 50;
constexpr const char* kRows = "infSp";

}  // namespace

int EstimateRank(int n, double first, double last, double own) {
  constexpr int kBelow = 10, kLowest = 99999;
  // With 50 rows from 1050 down to 50 a rank is worth 20 points; 30 points are one step below the
  // last, which gives 50 + 10 + 1 = 61. If all scores are equal the step is 0 and the result is n
  // + 10.
  const double step = n > 0 ? (first - last) / n : 0;
  const double more = step > 0 ? (last - own) / step : 0;
  return int(std::clamp<double>(n + kBelow + more, 1, kLowest));
}

playerListUI::playerListUI(ui::SLUIMaker& maker, MapData& data)
    : baseMap(maker, "mapList", "res/nomalRes/uicfg/playerList.cfg"), data_(data) {}

void playerListUI::Open(const Selection& ranking, const Value& list) {
  ranking_ = ranking;
  list_ = list;
  // The first opening builds the panel, and uiCallBack then does the refresh.
  if (!initFlag()) return init();
  refreshUI();
  show();
}

void playerListUI::release() {
  if (!initFlag()) return;
  ReleaseRows();
  baseMap::release();
  list_ = selfIndex_ = {};
  asked_.Clear();
}

void playerListUI::onTouch(const ui::ItemTouch& touch) {
  if (touch.type != ui::SLMouseEvent::TYPE_CLICK) return;
  if (touch.key == "close") Tell(CLOSE);
  if (touch.key == "Btn_present") Tell(GETPRESENT);
}

// ---- From the ranking to the names

void playerListUI::refreshUI() {
  // Cleared before anything is asked again, so that only answers for the present ranking can add
  // rows.
  asked_.Clear();
  ReleaseRows();
  Set("inf", {{"text", data_.text(isActivity() ? "FBlistIns" : "listIns")}});
  // Hidden until the rows are known; ShowOwn and refreshGift bring back what applies.
  SetShown({"gift", "Btn_present", "presentText", "own"}, false);
  list_.isList() ? LookUpNames() : Ask();
}

void playerListUI::Ask() {
  data_.server().GetUserList(
      isActivity() ? ranking_.instance : ranking_.group,
      asked_.Guard([this](const core::Reply& reply) { getUseListCallBack(reply.data); }),
      isActivity() ? MapData::FUBEN : MapData::STORY);
}

void playerListUI::getUseListCallBack(const Value& ranking) {
  // The reply names its list after the id it was asked for: the id 3 is found under "rank_list_3".
  // A reply without that list leaves the panel without rows.
  const Value& group = ranking["actid"].isNothing() ? ranking["groupid"] : ranking["actid"];
  list_ = ranking["rank_list_" + group.textOr("")];
  selfIndex_ = ranking["selfIndex"];
  if (list_.isList()) LookUpNames();
}

// The list keeps them for the next time.
void playerListUI::LookUpNames() {
  std::vector<std::string> uids;
  for (const Value& row : list_.items()) {
    if (!row[Nick].toBool()) uids.push_back(row[Uid].toText());
  }
  // With every name known the rows are built at once, from an empty answer.
  if (uids.empty()) return getNickOk({});
  data_.game.players.GetUsrHeadOrNickName(
      uids, asked_.Guard([this](int, const Value& players) { getNickOk(players); }), 0);
}

// ---- The rows

void playerListUI::getNickOk(const Value& players) {
  rows_ = MakeRef<Container>();
  pinkRec_ = MakeRef<platform::draw2d::Quad>(570, kRow - 2, 0xFD9991);
  pinkRec_->SetAlpha(0.5);
  pinkRec_->SetVisible(false);
  // Added first, so that it lies behind the texts of all rows.
  rows_->Add(pinkRec_);
  // AddRow sets this and AddOwn reads it, so it has to be reset before the loop.
  listed_ = false;
  const int rows = std::min(int(list_.size()), kMost);
  for (int i = 0; i < rows; ++i) AddRow(i, list_[i], players);
  AddOwn(rows);
  if (isActivity()) {
    // A zero in the first column means that he is not ranked, and the gift is greyed. refreshGift
    // then decides whether it is seen at all.
    const bool ranked = selfIndex_[0].toInt() != 0;
    const auto filter = ranked ? std::nullopt : std::optional(ColourMatrix::Grey());
    for (const Text key : {"gift", "Btn_present", "presentText"}) {
      if (const auto item = ItemOf(key)) item->SetFilter(filter);
    }
    refreshGift();
  }
  AddItem(rows_, kRows, Value::Record(), "child_scroll");
}

void playerListUI::AddRow(int place, const Value& row, const Value& players) {
  const Value& player = players[row[Uid].toText()];
  Value known = row;
  if (!row[Nick].toBool()) {
    const Value& name = player["nickName"];
    known.Set(Nick, name.toBool() ? name.toText() : data_.text("tempNickName"));
    known.Set(Vip, player["vipLevel"].toInt());
  }
  const double y = kRow * place;
  if (row[Uid].toText() == data_.game.session.uid) {
    listed_ = true;
    known.Set(Nick, data_.player.profile.name());  // he may have changed it
    pinkRec_->SetY(y);
    pinkRec_->SetVisible(true);
    ShowOwn(std::to_string(place + 1), row[Score].toText());
  }
  // The columns are joined by "|||": the first place reads like "1|||Ann|||250".
  AddText(imageIcon::LIST, y,
          fmt::format("{}|||{}|||{}", place + 1, known[Nick].toText(), row[Score].toInt()),
          known[Vip].toInt());
  if (place < kHeads) {
    // AddText has just added this row as the last child; anything added in between would make this
    // the wrong node.
    rows_->at(rows_->count() - 1).as<imageIcon>()->setUserIcon(row[Uid].toText());
  }
}

void playerListUI::AddOwn(int rows) {
  if (listed_) return;
  if (isActivity()) {
    // The server's own line: the first value says whether he is ranked, the second is his rank,
    // the third his score.
    const bool ranked = selfIndex_[0].toInt() != 0;
    return ranked ? AddOwnRow(rows, selfIndex_[1].toText(), selfIndex_[2].toText())
                  : AddOwnRow(rows, "", "");
  }
  const int score = data_.player.progress.story()["s" + ranking_.group].toInt();
  // Without a score, or without rows to measure it against, there is nothing to estimate from.
  // This also keeps the index rows - 1 from becoming negative.
  if (score <= 0 || rows == 0) return AddOwnRow(rows, "", "");
  const double first = list_[0][Score].toNumber(), last = list_[rows - 1][Score].toNumber();
  AddOwnRow(rows, std::to_string(EstimateRank(rows, first, last, score)), std::to_string(score));
}

void playerListUI::AddOwnRow(int rows, const std::string& rank, const std::string& score) {
  // Below 50 rows a ranked player has the gap at 2500 and his own row at 2550; one without a rank
  // stands at 2500 directly.
  double y = kRow * rows;
  const bool ranked = !rank.empty();
  ranked ? ShowOwn(rank, score) : ShowOwn("—", "");
  if (ranked) {
    AddText(imageIcon::LIST, y, " |||" + data_.text("ect") + "||| ", 0);
    y += kRow;
  }
  AddText(ranked ? imageIcon::LIST : imageIcon::LIST0, y,
          (ranked ? rank : data_.text("notOnList")) + "|||" + data_.player.profile.name() + "|||" +
              score,
          data_.player.account.vip());
  pinkRec_->SetY(y);
  pinkRec_->SetVisible(true);
}

// Beside the list of a chapter; an activity has its chest there.
void playerListUI::ShowOwn(const std::string& rank, const std::string& score) {
  if (isActivity()) return;
  SetShown({"own"}, true);
  Set("ownRank", {{"text", rank}});
  Set("ownScore",
      {{"text", score.empty() ? data_.text("notOnList")
                              : base::ReplaceFirst(data_.text("score"), "@score@", score)}});
}

void playerListUI::AddText(imageIcon::Kind kind, double y, const std::string& text, int vipLevel) {
  const auto row = MakeRef<imageIcon>(maker_, kind);
  row->SetY(y);
  row->setNum(text, data_.NameColour(vipLevel), data_.language()["vipNameGlowColor"].toBool());
  rows_->Add(row);
}

void playerListUI::ReleaseRows() {
  if (!rows_) return;
  RemoveItem(kRows);
  rows_->Dispose();
  rows_ = {};
}

void playerListUI::refreshGift() {
  // Map also calls this whenever the progress changes, when the panel may not be built or may show
  // a chapter.
  if (!initFlag() || !isActivity()) return;
  const bool taken = data_.player.progress.data()["acgift"]["a" + ranking_.instance].toInt() == 1;
  SetShown({"gift", "Btn_present", "presentText"}, !taken);
}

}  // namespace map
