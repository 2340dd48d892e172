// grow.h
// A hero who still sleeps: how far he is on his way, what the next step wants, and the button that
// takes it. The left third of the screen stays free, where his lantern stands and opens in the end.
#pragma once

#include "core/patterns/base_ui.h"
#include "device/screen/click_manager.h"
#include "heroes/grow/pieces.h"

namespace heroes {

class Grow : public core::BaseUi {
 public:
  Grow(core::GameManager& game, ui::SLUIMaker& maker);

  void init() override;
  void refresh() override;
  void release() override;

  const base::PropertyTable& properties() const override;

 private:
  bool isOnShow();  // the hub shows him, and nobody else
  void OnBuilt();
  void OnTables(const Value& names, const Value& values);
  void OnRecord(const Value& names, const Value& values);
  void OnChange(core::NoticeEvent& event);
  void TweenCallBackFun();
  void Leave();
  void Send(Text type, std::initializer_list<std::pair<std::string_view, Value>> body = {});
  void Set(std::string_view key, std::initializer_list<std::pair<std::string_view, Value>> changes);

  // What it shows.
  const Value& type() const { return roleCon_[roleId_]; }
  Value needs() const { return type()[percent_ >= 100 ? "unlockProp" : "growProp"]; }
  void ShowPercent(double percent);
  void Count();
  void ShowNeeds();
  void PointForGuide();

  // What the player does.
  void OnTouch(const ui::ItemTouch& touch);
  void OnFinger(const device::Click& click);
  void Act(const std::string& key);

  ui::SLUIMaker& maker_;
  bool isOpen_ = false, hasData_ = false, stands_ = false;
  std::string roleId_, heroKey_;  // in "roleCon"; in the player's record, "": he is not there
  Value roleCon_, propsCon_;
  Value roles_, items_;  // "1" and "2" of the player's record

  double percent_ = 0, shown_ = 0;
  bool isFirst_ = true, enough_ = false;
  base::Handle<> counts_, refreshing_;  // up to the percentage; at the next frame

  std::vector<Ref<imageIcon>> cells_;
  Ref<PropInfo> info_;
};

}  // namespace heroes
