/*
 * Builds a field with a drop-down list as a module of the maker and steers its parts by their
 * keys. Init builds and measures the parts and leaves the list closed; afterwards OnTouch turns
 * the key of a clicked part into Toggle, Choose or Delete. Opening, closing and new entries lead
 * to LayOut, which stacks the visible entries and gives their number to FitScroll. Calls into data
 * may end the box, so the life is compared before a further call is made.
 */
#include "ui/widgets/combobox/sl_combobox.h"

#include <algorithm>

#include "base/properties/properties_builder.h"
#include "core/game_manager.h"
#include "core/ground.h"
#include "platform/app/application.h"
#include "platform/draw2d/text/measure.h"
#include "ui/widgets/base/own_name.h"
#include "ui/widgets/combobox/sl_combobox_ui_cfg.h"
#include "ui/widgets/scroll/sl_scroll_area.h"
#include "ui/widgets/texts/sl_textfield.h"

namespace ui {

using platform::draw2d::Quad;

namespace {

using Cfg = SLComboboxUICfg;

constexpr double kDim = 0.6;
constexpr double kCrossMargin = 5;
constexpr int kClosePow = 100;  // of the tap beside an open list

// "deleteBut_2" -> 2.
int IndexIn(std::string_view key) { return int(base::ParseInt(key.substr(key.find('_') + 1))); }

}  // namespace

void SLCombobox::Init(Arguments arguments) {
  if (!InitBase()) return;
  const Value& config = arguments[0];
  const Value& group = config["selectGroup"];
  moduleName_ = OwnName("slCombobox_");
  evtPow_ = arguments[1].toInt();
  InputChangeCall = arguments[2];
  DeleteItemCall = arguments[3];
  maxShowNum_ = Cfg::ShownEntries(config);
  gap_ = group["jiange"].toInt();
  scrolls_ = group["scroll"].toBool();
  windowHeight_ = group["showH"].toInt();

  Value items = Cfg::GetUIConfig(config);
  // The function holds the box weakly, as the input may keep it for longer than the box exists. It
  // reads InputChangeCall at the time of the call, so a function set later is the one that counts.
  const auto changed = [self = base::Weak<SLCombobox>(this)](std::span<const Value> text) {
    return self ? self->InputChangeCall(text) : Value();
  };
  // The description has to end with the input, since it is found here by its place and not by its
  // key.
  Value input = items[items.size() - 1];
  input.Set("inputChangeCall", Value::FunctionOf(changed));
  maker_.MakeSLUIByConfig(moduleName_, items, Ref<Container>(this),
                          Value::Record({{"evtPow", evtPow_}, {"stopEvent", true}}),
                          {this, &SLCombobox::OnTouch});
  maker_.SwapChildren(moduleName_, "selectBack", "inputBack");
  // Measured before any place is hidden, so that FitScroll can divide it by maxShowNum_ to get the
  // height of one entry.
  if (const auto list = ScrollArea()) fullHeight_ = list->itemTrueHeight();
  row_ = RowOf(group["showW"].numberOr(0));
  const auto entry = maker_.GetItemByKey<SLTextfield>(moduleName_, Cfg::EntryKey(0));
  // Read before any entry has been made smaller; each later fitting starts from this format and
  // not from an already reduced size.
  if (entry) format_ = entry->textformat();
  // Toggle turns this to false, so the box starts closed with visibility, touch priority and
  // layout all set by the usual path.
  open_ = true;
  Toggle();
}

// A finger may come down anywhere on an entry's row, but for its cross.
Value SLCombobox::RowOf(double width) const {
  if (width <= 0) return {};
  // The first cross stands for all of them. With a width of 200 and a cross of 30, the row is 200
  // - (30 + 2 * 5) = 160 wide; without crosses it is the full 200.
  const auto cross = maker_.GetItemByKey(moduleName_, Cfg::IconKey(0));
  return Value::Record({{"w", width - (cross ? cross->width() + 2 * kCrossMargin : 0)}});
}

// ---- The field

void SLCombobox::Change(std::string_view key, std::string_view property, const Value& value) {
  maker_.ResetItemShow(moduleName_, Value::Record({{"key", key}, {property, value}}));
}

std::string SLCombobox::text() const { return maker_.GetModuleInputTextVal(moduleName_, "input"); }
void SLCombobox::SetText(const std::string& text) { Change("input", "text", text); }

// ---- Open and closed

void SLCombobox::Toggle() {
  open_ = !open_;
  Dim(open_);
  Change("selectBack", "visible", open_);
  Change("selectGroup", "visible", open_);
  // The call for taps beside the list is registered at the first opening only; after that
  // SetClickCallState switches it with the list.
  if (open_ && !listArea_) {
    listArea_ = maker_.GetItemArea(moduleName_, "selectBack", -1, true);
    maker_.SetContainClickCall(*listArea_, {this, [this](const Value&) { Toggle(); }}, moduleName_,
                               {}, true, kClosePow);
  }
  maker_.SetClickCallState(moduleName_, open_);
  // An open list ranks one above its usual priority: with evtPow_ 5 the module has 6 while open
  // and 5 again when closed.
  maker_.ResetModuleEvtPow(moduleName_, open_ ? evtPow_ + 1 : evtPow_);
  LayOut();
}

// A shade over the whole surface, right below the box.
void SLCombobox::Dim(bool on) {
  if (!on) return Remove(backQuad_);
  const auto size = maker_.game.ground.app.surface.size();
  // The corners of the surface are turned into the box's own space at each opening, so the shade
  // fits wherever the box stands by then.
  const auto from = ToLocal({0, 0}), to = ToLocal({size.width, size.height});
  if (!backQuad_) backQuad_ = base::MakeRef<Quad>(1, 1, 0x000000);
  backQuad_->SetAlpha(kDim);
  backQuad_->SetPosition(from.x, from.y);
  backQuad_->Resize(to.x - from.x, to.y - from.y);
  AddAt(backQuad_, 0);
}

void SLCombobox::OnTouch(const ItemTouch& touch) {
  if (touch.type != SLMouseEvent::TYPE_CLICK) return;
  if (touch.key == "selectArrow") Toggle();
  if (touch.key.starts_with("deleteBut_")) Delete(IndexIn(touch.key));
  if (touch.key.starts_with("forSelect_")) Choose(IndexIn(touch.key));
}

// ---- The entries

void SLCombobox::Choose(int index) {
  if (index < 0 || index >= int(entries_.size())) return;
  // The life is noted and the text copied before anything else runs. If the box has ended by the
  // time Toggle returns, InputChangeCall is left out.
  const int life = this->life();
  const std::string entry = entries_[index].textOr("");
  SetText(entry);
  Toggle();
  if (life == this->life()) InputChangeCall({entry});
}

void SLCombobox::Delete(int index) {
  if (index < 0 || index >= int(entries_.size())) return;
  const int life = this->life();
  const std::string entry = entries_[index].textOr("");
  // Compared before the list changes, and by text: deleting one of two equal entries also counts
  // as deleting the one in the field. The field then takes the entry at index 0, or becomes empty
  // when there is none. InputChangeCall follows a deletion even if the field kept its text.
  const bool shown = text() == entry;
  entries_.Remove(std::to_string(index));
  SetSelectGroup(entries_);
  if (shown) SetText(entries_[0].textOr(""));
  DeleteItemCall({entry});
  if (life == this->life()) InputChangeCall({text()});
}

void SLCombobox::SetSelectGroup(const Value& entries) {
  entries_ = entries;
  // Goes through all places, not all entries: with 3 places and 2 entries the last place gets ""
  // and is hidden, and a fourth entry would not show. The layout waits until the loop is done.
  for (int i = 0; i < maxShowNum_; ++i) SetSelectItem(i, entries[i].textOr(""), false);
  LayOut();
}

void SLCombobox::SetSelectItem(int index, const std::string& text, bool layOut) {
  Value entry = Value::Record({{"key", Cfg::EntryKey(index)}, {"text", text}});
  entry.Set("visible", !text.empty());
  entry.Set("eventArea", row_);
  if (row_.isRecord()) {  // a long one is smaller, and leaves the cross alone
    entry.Set("fontSize", platform::draw2d::FittingHtmlSize(text, format_, row_["w"].toNumber()));
  }
  maker_.ResetItemShow(moduleName_, entry);
  Change(Cfg::IconKey(index), "visible", !text.empty());
  if (layOut) LayOut();
}

// Places without a text take no room.
void SLCombobox::LayOut() {
  Value changes = Value::List();
  // The last visible place, which need not be i - 1: if only 0 and 2 have texts, 2 is placed below
  // 0 and the gap closes.
  int above = -1, count = 0;
  for (int i = 0; i < maxShowNum_; ++i) {
    const auto entry = maker_.GetItemByKey(moduleName_, Cfg::EntryKey(i));
    if (!entry || !entry->visible()) continue;
    changes.Push(Value::Record(
        {{"key", Cfg::EntryKey(i)}, {"y", Cfg::EntryY(above, gap_)}, {"eventArea", row_}}));
    changes.Push(Value::Record({{"key", Cfg::IconKey(i)}, {"y", Cfg::IconY(i)}}));
    above = i;
    ++count;
  }
  maker_.RefreshSLUI(moduleName_, changes);
  FitScroll(count);
}

Ref<SLScrollArea> SLCombobox::ScrollArea() const {
  return maker_.GetModuleScrollItem(moduleName_, "selectGroup").as<SLScrollArea>();
}

// A list that fits into its window does not scroll.
void SLCombobox::FitScroll(int entries) {
  const auto list = ScrollArea();
  if (!scrolls_ || !list) return;
  // With fullHeight_ 300 for 3 places and a window of 250, two entries need 200: the window
  // shrinks to 200 and the list sleeps. Three need 300: the window stays at 250 and the list
  // scrolls while open. maxShowNum_ is at least 1, so the division holds.
  const double height = fullHeight_ / maxShowNum_ * entries;
  list->SetShowHeight(int(std::min(height, windowHeight_)));
  list->setItemSize(0, 0, int(list->width()), int(std::max(height, windowHeight_)) + 5);
  height >= windowHeight_&& open_ ? list->wakeup() : list->sleep();
}

void SLCombobox::Dispose() {
  // The module exists only within a life, so a Dispose without one must not release it. This comes
  // before the base call, which ends running().
  if (running()) {
    maker_.RemoveClickCall(moduleName_);
    maker_.ReleaseSLModuleUI(moduleName_);
  }
  SLUIBase::Dispose();
  backQuad_.reset();
  listArea_.reset();
  entries_ = InputChangeCall = DeleteItemCall = Value();
  open_ = false;
}

const base::PropertyTable& SLCombobox::Properties() {
  static const base::PropertyTable table =
      base::PropertyTable::Of<SLCombobox>("SLCombobox", &SLUIBase::Properties())
          .Text<&SLCombobox::moduleName>("moduleName")
          .Text<&SLCombobox::text, &SLCombobox::SetText>("text")
          .Value<nullptr, &SLCombobox::SetSelectGroup>("SetSelectGroup")
          .Value<nullptr, &SLCombobox::SetInputFormat>("inputFormat")
          .Value<nullptr, &SLCombobox::SetInputUseDevFont>("inputUseDevFont")
          .Value<nullptr, &SLCombobox::SetInputTip>("inputTip")
          .Value<nullptr, &SLCombobox::SetInput>("input");
  return table;
}

}  // namespace ui
