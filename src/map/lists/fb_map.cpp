/*
 * Shows the activities of one tab as a scrolling row of cards and tells the listener which card or
 * ranking button was tapped. Open only keeps the key; once the panel is built, uiCallBack passes
 * it to gotoFb, which selects the tab, has refreshFB build the row and scrolls to the card.
 * refreshFB drops the old row, lets Listed filter and sort the table, and adds a card for each
 * number. row_ and fbRecArr_ are filled and emptied together, and a card's index in fbRecArr_
 * decides its place.
 */
#include "map/lists/fb_map.h"

#include <fmt/format.h>

#include <algorithm>

#include "base/properties/properties_builder.h"
#include "base/text/text.h"
#include "common/record_tree.h"
#include "common/time/time_windows.h"
#include "core/ground.h"
#include "platform/app/application.h"

namespace map {

using ui::SLMouseEvent;

namespace {

constexpr const char *kRow = "fbSp", *kScroll = "child_scroll", *kTabs = "MainSelectTab";
constexpr double kStep = 250, kLeft = 42, kTop = 2;

}  // namespace

fbMap::fbMap(ui::SLUIMaker& maker, MapData& data)
    : baseMap(maker, "fbMap", "res/nomalRes/uicfg/fuben.cfg"), data_(data) {}

const base::PropertyTable& fbMap::Properties() {
  static const base::PropertyTable table =
      base::PropertyTable::Of<fbMap>("fbMap").Method<&fbMap::choseFB>("choseFB", base::kData);
  return table;
}

void fbMap::Open(const std::string& key) {
  start_ = key;
  init();
}

void fbMap::release() {
  if (!initFlag()) return;
  releasefbRec();
  baseMap::release();
  // No tab has this number, so the next opening builds its row again; with the old number
  // refreshFB would return at once and leave the panel empty.
  fbType_ = -1;
}

// ---- What it shows

void fbMap::choseFB(const std::string&, const std::string& tab) {
  if (panel_.isBuilt()) refreshFB(Value(tab).toInt());
}

void fbMap::gotoFb(const std::string& key) {
  const Value& record = data_.mapCfg[key];
  const int type = record.isRecord() ? record["type"].toInt() : 0;
  // Should this selection lead to choseFB, the row is built there and the refreshFB below returns
  // early.
  maker_.CallItemFun(panel_.module(), kTabs, "SetSelectTab", {type});
  refreshFB(type);
  // "instance2" scrolls to card 2. A key without a record stays on tab 0, unscrolled.
  if (record.isRecord()) ScrollTo(Value(base::ReplaceFirst(key, "instance", "")).toInt());
}

void fbMap::refreshFB(int type) {
  // The tab that is already shown is not rebuilt, so its cards keep the dimming they got when they
  // were made.
  if (type == fbType_) return;
  releasefbRec();
  fbType_ = type;
  ShowPlays();
  row_ = MakeRef<Container>();
  for (const int instance : Listed()) AddCard(instance);
  AddItem(row_, kRow, Value::Record({{"x", kLeft}, {"y", kTop}, {"event", true}}), kScroll);
}

// Those that all activities of the first tab share.
void fbMap::ShowPlays() {
  std::string text;
  if (fbType_ == 0) {
    text = base::ReplaceFirst(data_.text("fbTimes3"), "@times@",
                              std::to_string(std::max(data_.sharedPlays().left, 0)));
  }
  Set("fbTimeTF", {{"text", text}});
  SetShown({"fbTimeTF", "line"}, !text.empty());
}

// The weightiest first; equal ones as the table has them.
std::vector<int> fbMap::Listed() const {
  std::vector<int> listed;
  const auto recordOf = [&](int i) -> const Value& {
    return data_.mapCfg[fmt::format("instance{}", i)];
  };
  for (int i = 0; i < common::PartsOf(data_.mapCfg, data_.mapCfg["num"]); ++i) {
    const Value& record = recordOf(i);
    // The type is compared as text, so a record without one reads as "" and belongs to no tab.
    const bool shown = record["type"].textOr("") == std::to_string(fbType_) &&
                       common::InTimeArr(data_.now(), record["showTime"]) &&
                       data_.player.Meets(record["showDemand"]);
    if (shown) listed.push_back(i);
  }
  // With weights 1, 5, 5 for the instances 0, 1, 2 the order becomes 1, 2, 0.
  std::ranges::stable_sort(listed, std::greater(),
                           [&](int i) { return recordOf(i)["pow"].toInt(); });
  return listed;
}

void fbMap::AddCard(int instance) {
  constexpr double kDimmed = 0.3;
  const std::string key = fmt::format("instance{}", instance);
  const Value& record = data_.mapCfg[key];
  const auto card = MakeRef<fbContainer>(maker_, instance, record["picName"].textOr(""),
                                         record["info"].textOr(""));
  card->name = key;
  const bool open = common::InTimeArr(data_.now(), record["joinTime"]) &&
                    data_.player.Meets(record["joinDemand"]);
  card->SetAlpha(open ? 1 : kDimmed);
  // The number of cards before this one gives its place, 0, 250, 500 and so on, so this must come
  // before the push_back.
  card->SetX(kStep * double(fbRecArr_.size()));
  if (fbType_ == 1) card->AddRanking();
  row_->Add(card);
  fbRecArr_.push_back(card);
}

// The fourth from the left, unless it stands there anyway.
void fbMap::ScrollTo(int instance) {
  constexpr int kInSight = 4;
  const auto found = std::ranges::find(fbRecArr_, instance, [](const auto& card) { return card->instance; });
  const int place = found == fbRecArr_.end() ? 0 : int(found - fbRecArr_.begin());
  const auto scroll = maker_.GetModuleScrollItem(panel_.module(), kScroll);
  // The places 0 to 3 need no scrolling. Place 4 gives -250 * 1 - 42 = -292; its card lies at 42 +
  // 1000 = 1042 and so ends up at 750, the fourth column. A card that is not listed counts as
  // place 0.
  if (scroll) scroll->SetProperty("itemX", place < kInSight ? 0 : -kStep * (place - kInSight + 1) - kLeft);
}

Rect fbMap::getFbArea(int instance) const {
  for (const auto& card : fbRecArr_) {
    if (card->instance != instance) continue;
    const auto& surface = maker_.game.ground.app.surface;
    // Both corners are converted one by one, so width and height come out in game units, too.
    const Point from = card->ToStage({0, 0}), to = card->ToStage({fbContainer::kWide, fbContainer::kTall});
    const auto top = surface.ToGame({from.x, from.y}), low = surface.ToGame({to.x, to.y});
    return {top.x, top.y, low.x - top.x, low.y - top.y};
  }
  return {};
}

void fbMap::releasefbRec() {
  fbRecArr_.clear();
  if (!row_) return;
  RemoveItem(kRow);
  row_->Dispose();
  row_ = {};
}

// ---- Touches

void fbMap::onTouch(const ui::ItemTouch& touch) {
  const bool click = touch.type == SLMouseEvent::TYPE_CLICK;
  if (click && touch.key == "close") return Tell(CLOSE);
  if (click && touch.key == "help") return Tell(SHOW_HELP);
  if (touch.key != kRow || !row_) return;
  // Touches come in game units. The cards are children of the row, so their tests need the point
  // in the row's own coordinates.
  const auto at = maker_.game.ground.app.surface.ToSurface({touch.x, touch.y});
  const Point local = row_->ToLocal({at.x, at.y});
  if (click) return Choose(local);
  for (const auto& card : fbRecArr_) {
    // Any touch but a press lets go of all buttons, whichever card was pressed; a click has
    // returned above.
    touch.type == SLMouseEvent::TYPE_DOWN ? card->Press(local) : card->Release();
  }
}

void fbMap::Choose(Point at) {
  for (const auto& card : fbRecArr_) {
    const bool ranking = card->onRanking(at);
    // The button is asked first because it lies over the card and hangs out below it. A tap on it
    // tells "fblist@fb-2", one elsewhere on the card "level@fb-2".
    if (!ranking && !card->Holds(at)) continue;
    return Tell(fmt::format("{}@{}-{}", ranking ? SHOW_FBLIST : SHOW_LEVELINF, MapData::kActivity,
                            card->instance));
  }
}

}  // namespace map
