// value_picker.h
// The bar that opens above a row of the settings page and changes its value: five levels on a
// track, or two or three dots. The finger that opened it may go on and drag; a tap on the bar
// chooses at once. It closes after a drag, a long press, a swipe up or down, and a tap beside it.
#pragma once

#include "device/screen/click_manager.h"
#include "shell/settings/setting_rows.h"
#include "ui/panel.h"
#include "ui/sl_ui_maker.h"

namespace shell {

class ValuePicker : public base::Host {
 public:
  static constexpr char UI_CONTROL[] = "GameSetControl";
  static constexpr char url[] = "res/cfg/configGameSetControl.cfg";

  explicit ValuePicker(ui::SLUIMaker& maker);

  // A row has another value, which is kept already.
  base::Callback<int /*row*/, int /*value*/> changed;

  void Start();  // follows fingers from now on
  // Above the row, which stands there in game units.
  void ShowControl(int row, const ui::Rect& above);
  void CloseControl();
  void Release();

 private:
  using Node = ui::Ref<ui::Node>;

  const SettingRow& row() const { return SettingRows()[row_]; }
  Node Item(ui::Text key) const { return maker_.GetItemByKey(UI_CONTROL, key); }
  void Change(ui::Text key, std::initializer_list<std::pair<std::string_view, base::Value>> change);
  void OnBuilt();
  void Place();
  void ShowNames();

  // The track.
  double range() const { return track_->width() - knob_->width(); }
  void SetLinePct(double share);
  void MoveLineDot(double x);
  void setLineValue();

  // The dots.
  const base::Value& places() const;
  void Select(int step, bool keep);
  int StepAt(double x) const;

  void OnTouch(const ui::ItemTouch& touch);
  void ClickHandler(const device::Click& click);
  void OnDrag(double way);

  ui::SLUIMaker& maker_;
  ui::Panel panel_;
  int row_ = 0;
  ui::Rect above_;
  bool isShowControl_ = false;
  base::Handle<> back_;  // while it shows, the back key closes it alone
  Node bar_, track_, fill_, knob_, dots_[2];  // missing until it is built
  double openedAt_ = 0;                       // where the knob stood as the finger went down
  int value_ = 0;

  // The finger; game units and ms.
  double downX_ = 0, downY_ = 0, downTime_ = 0;
  bool hasMove_ = false;
};

}  // namespace shell
