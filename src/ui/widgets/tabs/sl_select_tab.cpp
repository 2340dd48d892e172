/*
 * Builds a row or column of tabs of which one is selected, and shows the items tied to that one
 * while hiding those of the others. Init makes the tabs, places them, selects one and, if there
 * are more than may show, puts a scroll area over their container. SetSelectTab is the centre: it
 * sets state, depth and tied items, then places the tabs and scrolls to the chosen one, in that
 * order, since each step reads what the one before has set. A touch notes its tab on the way down
 * and selects it on the way up. An index of -1 stands for no tab.
 */
#include "ui/widgets/tabs/sl_select_tab.h"

#include <algorithm>
#include <cmath>

#include "base/properties/properties_builder.h"
#include "ui/pictures/sl_sound_manager.h"
#include "ui/pictures/sl_ui_maker_base_fun.h"
#include "ui/widgets/base/rect_value.h"

namespace ui {

using platform::draw2d::Point;

namespace {

constexpr double kDragged = 10;  // a scrolled bar was dragged so far: no tap

// A look that stands in the keys of its tab.
struct FlatKey {
  // `normal` and `selected` are names in the description of a tab; `key` is the name under which
  // the value goes into the look.
  const char *normal, *key, *selected;
};
constexpr FlatKey kFlatKeys[] = {
    {"normalLabel", "label", "selectLabel"},
    {"normalFormat", "format", "selectFormat"},
    {"normalState", "className", "selectState"},
    {"normalFilter", "filter", "selectFilter"},
    {"normalWidth", "width", "selectWidth"},
    {"normalHeight", "height", "selectHeight"},
    {"normalWidthUnslt", "unWidth", "selectWidthUnslt"},
    {"normalHeightUnslt", "unHeight", "selectHeightUnslt"},
    {"normalAlpha", "alpha", "selectAlpha"},
    {"x", "x", ""},
    {"y", "y", ""},
};

// `part` picks the column to read: with FlatKey::normal, "normalLabel" becomes "label"; with
// FlatKey::selected, "selectLabel" does. A record under `whole` wins outright, and the single keys
// are then not read.
Value LookOf(const Value& tab, const char* whole, const char* FlatKey::*part) {
  if (tab[whole].isRecord()) return tab[whole];
  Value look = Value::Record();
  for (const FlatKey& flat : kFlatKeys) {
    const Value& value = tab[flat.*part];
    // Tests for absence and not for truth, so that a 0 or false that was given is kept.
    if (!value.isNothing()) look.Set(flat.key, value);
  }
  return look;
}

}  // namespace

void SLSelectTab::Init(Arguments arguments) {
  if (!InitBase()) return;
  setButtonClickSound(std::string(SOUND_TYPE_SELECTTAB));
  const Value& config = arguments[0];
  clickCallback = arguments[1];
  across_ = config["tabLayout"].toInt() == 0;
  tabSpace_ = config["tabSpace"].toInt();
  isResetPos = config["resetPos"].boolOr(true);

  mainContain_ = base::MakeRef<Container>();
  Add(mainContain_);
  for (const Value& tab : config["tabConfig"].items()) AddTab(config, tab);
  // With "resetPos" off this placing stays; otherwise SetSelectTab soon places the tabs again with
  // the wider gap.
  Place(tabSpace_);
  SetSelectTab(config["defaultSelect"].toInt());
  const auto most = config["maxShowTabs"].number();
  // A missing or negative "maxShowTabs" sets no limit, and a number of tabs equal to it needs no
  // scrolling. This comes after the selection, so MakeScroll measures the tabs in their final
  // states.
  if (most && *most >= 0 && int(tabs_.size()) > *most) MakeScroll(config);
}

void SLSelectTab::AddTab(const Value& config, const Value& entry) {
  const Value normal = LookOf(entry, "normalCfg", &FlatKey::normal);
  // x and y stay optional: a tab without them is placed after its neighbour by Place.
  Tab tab{maker_.fun.GetItemFromPool<SLSelectTabItemNew>(CLASSPATH_SELECTTABITEM),
          normal["x"].number(), normal["y"].number()};
  tab.item->Init({normal, LookOf(entry, "selectedCfg", &FlatKey::selected), config["changeType"],
                  config["autoSize"], config["wordSpace"], config["sameSize"],
                  config["textSamePos"], entry["useDeviceFont"]});
  const std::string key = entry["key"].textOr("");
  // Without a key the name is the index, as the tab is not in the list yet: the third becomes "2".
  // clickCallback hears this name.
  tab.item->name = key.empty() ? std::to_string(tabs_.size()) : key;
  mainContain_->Add(tab.item);
  tabs_.push_back(std::move(tab));
}

Ref<SLSelectTabItemNew> SLSelectTab::GetSelectItem(int index) const {
  // Null for an index without a tab, which callers use as their range check.
  return has(index) ? tabs_[std::size_t(index)].item : nullptr;
}

// ---- Places

void SLSelectTab::Place(int gap) {
  // The end of the last visible tab plus the gap. Tabs of 80 stand at 0 and 85 with a gap of 5.
  std::optional<double> next;
  for (const Tab& tab : tabs_) {
    SLSelectTabItemNew& item = *tab.item;
    // Hidden tabs take no room; those behind them close up.
    if (!item.visible()) continue;
    const double first = &tab == &tabs_.front() ? 0 : tabSpace_;
    // A place from the description wins, and the tabs after it go on from there. If the very first
    // tab is hidden, the first visible one starts at tabSpace_ instead of 0.
    const double along = (across_ ? tab.x : tab.y).value_or(next.value_or(first));
    const double beside = (across_ ? tab.y : tab.x).value_or(0);
    item.SetPosition(across_ ? along : beside, across_ ? beside : along);
    item.Snap();
    next = along + LengthOf(item) + gap;
  }
}

// Tabs that were placed anew stand two gaps apart.
void SLSelectTab::PlaceAnew() {
  // With isResetPos off nothing moves, and a hidden tab leaves its gap.
  if (isResetPos) Place(2 * tabSpace_);
}

void SLSelectTab::SetTabVisible(int index, bool visible, bool place) {
  if (!has(index)) return;
  tabs_[std::size_t(index)].item->SetVisible(visible);
  if (place) PlaceAnew();
}

void SLSelectTab::SetAllTabVisible(const Value& visible, bool place) {
  for (std::size_t i = 0; i < tabs_.size(); ++i) tabs_[i].item->SetVisible(visible[i].toBool());
  if (place) PlaceAnew();
  // SetSelectTab goes on from 0 to the first visible tab if that one is hidden too.
  if (has(selected_) && !GetSelectItem(selected_)->visible()) SetSelectTab(0);
}

void SLSelectTab::ResetAllTabVisible() {
  for (const Tab& tab : tabs_) tab.item->SetVisible(true);
  PlaceAnew();
}

// ---- The selected tab

void SLSelectTab::SetSelectTab(int index) {
  if (tabs_.empty()) return;
  // An unknown index falls back to the first tab. Being called from code does not reach
  // clickCallback; only a tap does.
  selected_ = has(index) ? index : 0;
  if (!GetSelectItem(selected_)->visible()) {
    const auto shown =
        std::ranges::find_if(tabs_, [](const Tab& tab) { return tab.item->visible(); });
    // If all tabs are hidden, the choice stands as it is.
    if (shown != tabs_.end()) selected_ = int(shown - tabs_.begin());
  }
  // It lies on top, those before it rise towards it, and those behind it fall away.
  for (int i = 0; i < int(tabs_.size()); ++i) {
    const auto item = GetSelectItem(i);
    item->SetTabSelectState(i == selected_);
    // With four tabs and the second selected, the first and second go to the top in turn, then the
    // third and fourth to the bottom, which leaves 3, 2, 0, 1 from back to front.
    mainContain_->SetIndex(item, i <= selected_ ? mainContain_->count() - 1 : 0);
    SetTabShowShow(i, i == selected_);
  }
  // The selected look may have another length, so places are worked out after the states, and
  // scrolling after the places.
  PlaceAnew();
  ScrollToSelected();
}

// ---- More tabs than may show

void SLSelectTab::MakeScroll(const Value& config) {
  double along = config[across_ ? "scrollShowW" : "scrollShowH"].numberOr(0);
  // The window holds the first tabs plus the extra from the description: three of 80 and a
  // "scrollShowW" of 20 make 260. Init calls this only with more tabs than the limit, so the index
  // stays in range.
  for (int i = 0; i < config["maxShowTabs"].toInt(); ++i) along += LengthOf(*GetSelectItem(i));
  const Node& last = *tabs_.back().item;
  const double beside = config[across_ ? "scrollShowH" : "scrollShowW"].numberOr(
      across_ ? last.height() : last.width());

  scroll_ = maker_.fun.GetItemFromPool<SLScrollArea>(CLASSPATH_SCROLLAREA);
  scroll_->Init({across_ ? along : beside, across_ ? beside : along});
  // Before Add, because the scroll area registers with this priority when it comes to the stage.
  scroll_->modulePow = config["evtPow"].toInt();
  scroll_->SetType(across_ ? SLScrollArea::HORIZONTAL : SLScrollArea::VERTICAL);
  scroll_->SetItem(mainContain_);
  Add(scroll_);
  // Measured last, when the tabs have their places, so that the size covers the whole row.
  scroll_->setItemSize(0, 0, int(mainContain_->width()), int(mainContain_->height()));
}

void SLSelectTab::ScrollToSelected() {
  if (!scroll_) return;
  const Node& item = *GetSelectItem(selected_);
  const double from = across_ ? item.x() : item.y(), to = from + LengthOf(item);
  // The content stands below 0 while scrolled; the sign is turned to give the distance scrolled.
  const double offset = -(across_ ? scroll_->itemX() : scroll_->itemY());
  const double window = LengthOf(*scroll_);
  if (from >= offset && to - offset <= window) return;
  // Moves no further than needed. In a window of 260 a tab from 300 to 380 gives -120, its end at
  // the window's end; one from 85 with 120 scrolled away gives -85, its start at the window's
  // start.
  const double shown = from < offset ? -from : window - to;
  across_ ? scroll_->SetItemX(shown) : scroll_->SetItemY(shown);
}

void SLSelectTab::SetEnabled(bool on) {
  // Affects scrolling only; taps on tabs are still taken, and without a scroll area nothing
  // happens.
  if (scroll_) on ? scroll_->wakeup() : scroll_->sleep();
}

// ---- Touches

int SLSelectTab::TabAt(Point own) const {
  // Going through the container's matrix takes the scrolled distance into account.
  const Point at = mainContain_->MatrixTo(this).Inverse() * own;
  for (std::size_t i = 0; i < tabs_.size(); ++i) {
    const Node& item = *tabs_[i].item;
    const double from = across_ ? item.x() : item.y(), touched = across_ ? at.x : at.y;
    // Only the direction of the row is tested, not the side. On an edge shared by two tabs the one
    // with the lower index wins.
    if (item.visible() && touched >= from && touched <= from + LengthOf(item)) return int(i);
  }
  return -1;
}

void SLSelectTab::TouchEventCallback(SLMouseEvent::Type type, double x, double y, bool active) {
  if (!running()) return;
  if (type == SLMouseEvent::TYPE_DOWN) {
    // Kept as it came in, not in own coordinates, to be compared with the equally raw point of the
    // release.
    began_ = {x, y};
    touched_ = TabAt(ToOwn(x, y));
    if (const auto tab = GetSelectItem(touched_)) tab->SetShadowShow(true);
  } else if (type == SLMouseEvent::TYPE_UP) {
    EndTouch({x, y}, active);
  } else {
    SLUIBase::TouchEventCallback(type, x, y, active);
  }
}

void SLSelectTab::EndTouch(Point at, bool active) {
  // Cleared before any return, so a release without a new press finds no tab.
  const int index = std::exchange(touched_, -1);
  const auto tab = GetSelectItem(index);
  if (!tab) return;
  tab->SetShadowShow(false);
  // Without a scroll area no distance counts as a drag. With one, 8 across and 6 down make exactly
  // 10 and are still a tap.
  const bool dragged = scroll_ && std::hypot(at.x - began_.x, at.y - began_.y) > kDragged;
  // A tap on the tab that is already selected is silent, and the finger must come up over the tab
  // where it went down.
  if (!active || dragged || index == selected_ || TabAt(ToOwn(at.x, at.y)) != index) return;
  SetSelectTab(index);
  PlaySound();
  tab->StartBlink();
  // Called last, so the listener finds the new tab already selected.
  clickCallback({name, tab->name});
}

// ---- Items that belong to a tab

bool SLSelectTab::SetItemToTab(int index, const std::string& module, const std::string& key) {
  if (!has(index)) return false;
  // Only noted here; the item is shown or hidden at the next selection. The same item may be noted
  // twice, and RemoveItemOfTab then takes away one of the two.
  tabs_[std::size_t(index)].ties.push_back({module, key});
  return true;
}

bool SLSelectTab::RemoveItemOfTab(int index, const std::string& module, const std::string& key) {
  if (!has(index)) return false;
  auto& ties = tabs_[std::size_t(index)].ties;
  const auto tie = std::ranges::find(ties, Tie{module, key});
  if (tie == ties.end()) return false;
  ties.erase(tie);
  return true;
}

void SLSelectTab::SetTabShowShow(int index, bool show) {
  if (!has(index)) return;
  for (const Tie& tie : tabs_[std::size_t(index)].ties) {
    // Tied items live in other modules and are reached by module name and key, so the tab holds no
    // reference to them.
    maker_.ResetItemShow(tie.module, Value::Record({{"key", tie.key}, {"visible", show}}));
  }
}

void SLSelectTab::HideAllTabItem() {
  // The selection stays, so the next SetSelectTab brings back the items of the selected tab.
  for (int i = 0; i < int(tabs_.size()); ++i) SetTabShowShow(i, false);
}
void SLSelectTab::ShowAllTabItem() {
  for (int i = 0; i < int(tabs_.size()); ++i) SetTabShowShow(i, true);
}

// ---- The rest

void SLSelectTab::SetTabAttriVal(int index, const std::string& property, const Value& value) {
  if (const auto tab = GetSelectItem(index)) tab->SetProperty(property, value);
}

void SLSelectTab::SetTabItemBlinkArea(int index, const Value& area) {
  if (const auto tab = GetSelectItem(index)) tab->blinkArea = RectOf(area);
}

void SLSelectTab::SetTabItemBlinkAreas(const Value& areas) {
  // Anything but a list leaves the areas as they are.
  if (!areas.isList()) return;
  for (int i = 0; i < int(tabs_.size()); ++i) SetTabItemBlinkArea(i, areas[i]);
}

void SLSelectTab::Dispose() {
  // The scroll area and the tabs were taken from the maker's pool, so they are handed back before
  // the references go. Clearing the list also drops the ties.
  GiveBack(scroll_);
  scroll_.reset();
  for (const Tab& tab : tabs_) GiveBack(tab.item);
  tabs_.clear();
  selected_ = touched_ = -1;
  clickCallback = Value();
  SLUIBase::Dispose();
}

const base::PropertyTable& SLSelectTab::Properties() {
  // Setting "defaultSelect" by name selects at once through SetSelectTab, and so does more than
  // change a starting value.
  static const base::PropertyTable table =
      base::PropertyTable::Of<SLSelectTab>("SLSelectTab", &SLUIBase::Properties())
          .Whole<&SLSelectTab::GetSelectTab, &SLSelectTab::SetSelectTab>("defaultSelect")
          .Bool<&SLSelectTab::isResetPos>("isResetPos")
          .Bool<nullptr, &SLSelectTab::SetEnabled>("enabled")
          .Value<nullptr, &SLSelectTab::SetTabItemBlinkAreas>("tabItemBlinkAreas")
          .Method<&SLSelectTab::SetSelectTab>("SetSelectTab")
          .Method<&SLSelectTab::GetSelectTab>("GetSelectTab")
          .Method<&SLSelectTab::GetSelectItem>("GetSelectItem")
          .Method<&SLSelectTab::SetItemToTab>("SetItemToTab")
          .Method<&SLSelectTab::RemoveItemOfTab>("RemoveItemOfTab");
  return table;
}

}  // namespace ui
