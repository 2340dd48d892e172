/*
 * Shows one setting at a time on a bar and passes the chosen value to the row's own setter, then
 * to `changed`. ShowControl builds the panel when it is missing and otherwise just places it anew;
 * Place reads the value and lays out a track with a knob, or dots. Fingers come in two ways:
 * OnTouch takes a press on the bar itself, ClickHandler follows the finger over the whole screen.
 * A dragged slider is stored when the finger lifts, dots at each step.
 */
#include "shell/settings/value_picker.h"

#include <algorithm>
#include <cmath>

#include "core/actions/back_key.h"
#include "core/game_manager.h"
#include "core/ground.h"
#include "device/device.h"
#include "ui/widgets/base/touch_place.h"

namespace shell {

using base::Value;
using device::ClickManager;

namespace {

constexpr int kLevels = 4;  // above the lowest one
constexpr int kMostNames = 5;
constexpr double kFaster = 1.5;  // the knob than the finger
constexpr double kDragged = 10, kSwiped = 20;
constexpr double kStepWay = 35, kSwitchWay = 25;  // of a finger, for one step
constexpr double kLongPressMs = 1000;

}  // namespace

ValuePicker::ValuePicker(ui::SLUIMaker& maker)
    : maker_(maker), panel_(maker, *this, url, UI_CONTROL) {
  panel_.onBuilt = {this, &ValuePicker::OnBuilt};
  panel_.onTouch = {this, &ValuePicker::OnTouch};
}

void ValuePicker::Start() {
  ClickManager& clicks = maker_.game.ground.device.clicks;
  clicks.Init();
  clicks.AddHandler({this, &ValuePicker::ClickHandler});
}

void ValuePicker::Release() {
  CloseControl();
  maker_.game.ground.device.clicks.DltHandler({this, &ValuePicker::ClickHandler});
  panel_.Close();
  // An empty bar_ is what makes ShowControl build the panel again, so the nodes must be dropped
  // together with it.
  for (Node* node : {&bar_, &track_, &fill_, &knob_, &dots_[0], &dots_[1]}) *node = {};
}

// ---- Showing

void ValuePicker::ShowControl(int row, const ui::Rect& above) {
  // Both are kept before the panel opens, because Place reads them and on the first showing is
  // called from OnBuilt.
  row_ = row;
  above_ = above;
  bar_ ? Place() : panel_.Open();
}

void ValuePicker::OnBuilt() {
  bar_ = Item("line");
  track_ = Item("line_bk_black");
  fill_ = Item("line_bk_blue");
  knob_ = Item("dot_blue");
  for (int i = 0; i < 2; ++i) dots_[i] = Item("dot_black" + std::to_string(i));
  Place();
}

void ValuePicker::Change(ui::Text key,
                         std::initializer_list<std::pair<std::string_view, Value>> change) {
  Value record = Value::Record(change);
  record.Set("key", key);
  record.Set("noResetBase", true);
  maker_.ResetItemShow(UI_CONTROL, record);
}

void ValuePicker::Place() {
  maker_.ShowSLModuleUI(UI_CONTROL);
  isShowControl_ = true;
  // Another row may be shown while the bar is still open, without CloseControl in between; the
  // earlier hold on the back key has to go first.
  back_.Cancel();
  back_ = maker_.game.backKey.Over({this, [this](base::Event& key) {
                                      key.Stop();
                                      CloseControl();
                                    }});
  hasMove_ = false;
  const double width = track_->width(), height = bar_->height();
  // Centred over the row and resting on its upper edge: a track 200 wide over a row 300 wide at x
  // 100 starts at 100 + 50 = 150.
  const double x = above_.x + std::floor((above_.width - width) / 2), y = above_.y - height;
  Change("line", {{"x", x}, {"y", y}});
  // A new one: the finger that is down now may lie beside the old place.
  maker_.RemoveClickCall(UI_CONTROL);
  maker_.SetContainClickCall({x, y, width, height},
                             {this, [this](const Value&) { CloseControl(); }}, UI_CONTROL);
  Change("alphaBubble",
         {{"visible", row_ == kButtonAlphaRow}, {"x", x - 0.5 * width}, {"y", y - 0.8 * height}});

  const SettingRow::Kind kind = row().kind;
  for (const Node& part : {track_, fill_}) part->SetVisible(kind == SettingRow::kSlider);
  // The knob marks the chosen place, so there is one dot fewer than values: two for three steps,
  // one for a switch, none on a track.
  dots_[0]->SetVisible(kind != SettingRow::kSlider);
  dots_[1]->SetVisible(kind == SettingRow::kSteps);
  ShowNames();
  value_ = row().Get(maker_.game);
  if (kind == SettingRow::kSlider) {
    SetLinePct(double(value_) / kLevels);
  } else {
    // For three steps the value just read is also set again and told through `changed` at opening;
    // a switch is merely drawn.
    Select(value_, kind == SettingRow::kSteps);
  }
  bar_->Snap();
}

// Each in the middle of its part of the bar.
void ValuePicker::ShowNames() {
  const auto names = row().names;
  const double part = track_->width() / double(names.size());
  // Runs over all five items, so that names left from a row with more values are hidden. With five
  // names on a track of 200 each part is 40, and a name 30 wide in the second part stands at 40 +
  // 5 = 45.
  for (int i = 0; i < kMostNames; ++i) {
    const std::string key = "stepText" + std::to_string(i);
    if (i >= int(names.size())) {
      Change(key, {{"visible", false}});
      continue;
    }
    Change(key, {{"visible", true}, {"className", names[i]}, {"resetSize", true}});
    const Node name = Item(key);
    if (name) name->SetX(part * i + (part - name->width()) / 2);
  }
}

void ValuePicker::CloseControl() {
  back_.Cancel();
  maker_.SetClickCallState(UI_CONTROL, false);
  isShowControl_ = false;
  maker_.HideSLModuleUI(UI_CONTROL);
}

// ---- The track

void ValuePicker::SetLinePct(double share) {
  // Drags are measured from here: OnDrag adds the finger's way to this place, not to the knob's
  // latest one.
  openedAt_ = range() * std::clamp(share, 0.0, 1.0);
  MoveLineDot(openedAt_);
}

void ValuePicker::MoveLineDot(double x) {
  x = std::clamp(x, 0.0, range());
  knob_->SetX(x);
  fill_->SetClip(ui::Rect{0, 0, x + std::floor(knob_->width() / 2), track_->height()});
  // With a range of 200, x 70 gives 1.4 + 0.5, so level 1, and x 75 gives level 2. This changes
  // value_ alone; setLineValue stores it.
  value_ = int(x / range() * kLevels + 0.5);  // halfway counts as the higher level
}

void ValuePicker::setLineValue() {
  if (row().kind != SettingRow::kSlider) return;
  row().Set(maker_.game, value_);
  changed(row_, value_);
}

// ---- The dots

const Value& ValuePicker::places() const {
  return panel_.description()["dotPos"][row().kind == SettingRow::kSteps ? "dot3" : "dot2"];
}

void ValuePicker::Select(int step, bool keep) {
  const Value& at = places();
  const int count = int(row().names.size());
  value_ = std::clamp(step, 0, count - 1);
  knob_->SetX(at[value_].numberOr(0));
  // `dot` counts just the places that are not chosen: with value 1 of three, the dots go to places
  // 0 and 2.
  for (int i = 0, dot = 0; i < count; ++i) {
    if (i != value_) dots_[dot++]->SetX(at[i].numberOr(0));
  }
  if (!keep) return;
  row().Set(maker_.game, value_);
  changed(row_, value_);
}

int ValuePicker::StepAt(double x) const {
  const auto at = places().items();
  const auto nearer = [x](const Value& one, const Value& other) {
    return std::abs(one.numberOr(0) - x) < std::abs(other.numberOr(0) - x);
  };
  // Halfway between two places the lower step wins, as min_element returns the first of equals.
  return int(std::min_element(at.begin(), at.end(), nearer) - at.begin());
}

// ---- Fingers

// On the bar: what lies under the finger.
void ValuePicker::OnTouch(const ui::ItemTouch& touch) {
  if (touch.type != ui::SLMouseEvent::TYPE_DOWN || !isShowControl_) return;
  // The knob's x is its left edge, so half its width is taken off to bring its middle under the
  // finger.
  const double x = ui::PlaceOn(*bar_, maker_, touch.x, touch.y).x - knob_->width() / 2;
  if (row().kind != SettingRow::kSlider) return Select(StepAt(x), true);
  // The first call finds the level, the second puts the knob exactly on it: with a range of 200, x
  // 70 becomes level 1 and the knob goes to 50.
  MoveLineDot(x);
  SetLinePct(double(value_) / kLevels);
  setLineValue();
}

// Anywhere on the screen.
void ValuePicker::ClickHandler(const device::Click& click) {
  const double now = maker_.game.ground.app.time.clock.now();
  if (click.type == ClickManager::EvtBegin) {
    // Noted even while the bar is closed, since the finger that opens it may go on to drag it.
    downTime_ = now;
    downX_ = click.x;
    downY_ = click.y;
    hasMove_ = false;
  }
  if (!isShowControl_) return;
  if (click.type == ClickManager::EvtMove) {
    const double way = click.x - downX_;
    // Once the finger has gone more than 10 sideways it stays a drag, and moving up or down no
    // longer closes the bar.
    hasMove_ |= std::abs(way) > kDragged;
    if (!hasMove_ && std::abs(click.y - downY_) > kSwiped) return CloseControl();
    OnDrag(way);
  } else if (click.type == ClickManager::EvtEnd) {
    if (hasMove_) setLineValue();
    // A short tap leaves the bar open.
    if (hasMove_ || now - downTime_ > kLongPressMs) CloseControl();
  }
}

void ValuePicker::OnDrag(double way) {
  if (row().kind == SettingRow::kSlider) return MoveLineDot(openedAt_ + way * kFaster);
  if (std::abs(way) <= (row().kind == SettingRow::kSteps ? kStepWay : kSwitchWay)) return;
  // The next step is measured from here. On three steps a finger must go more than 35 again for
  // another one, and a single jump of 100 still moves one step.
  downX_ += way;
  Select(value_ + (way > 0 ? 1 : -1), true);
}

}  // namespace shell
