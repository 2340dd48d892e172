// grow.h
// A hero who still sleeps: how far he is on his way, what the next step wants, and the button that
// takes it. The left third of the screen stays free, where his lantern stands and opens in the end.
#pragma once

#include "core/patterns/base_ui.h"
#include "core/player/heroes.h"
#include "core/tables.h"
#include "device/screen/click_manager.h"
#include "heroes/grow/pieces.h"
#include "ui/panel.h"

namespace heroes {

class Grow : public core::BaseUi {
 public:
  Grow(core::GameManager& game, ui::SLUIMaker& maker);

  void init() override;
  void refresh() override;
  void release() override;

 private:
  void Open();
  bool isOnShow();  // the hub shows him, and nobody else
  void OnBuilt();
  void Leave() { SetState(core::STATE_HOUSE); }

  // What it shows.
  const Value& type() const { return game.tables.hero(roleId_); }
  Value needs() const { return type()[percent_ >= 100 ? "unlockProp" : "growProp"]; }
  void ShowPercent(double percent);
  void Count();
  void ShowWish(const core::Hero& hero);
  void ShowNeeds();
  void PointForGuide();

  // What the player does.
  void OnTouch(const ui::ItemTouch& touch);
  void OnFinger(const device::Click& click);
  void Act(const std::string& key);

  ui::SLUIMaker& maker_;
  ui::Panel panel_;
  bool stands_ = false;
  std::string roleId_;  // in the table of heroes

  double percent_ = 0, shown_ = 0;
  bool isFirst_ = true, enough_ = false;
  base::Handle<> counts_;  // up to the percentage

  std::vector<Ref<imageIcon>> cells_;
  Ref<PropInfo> info_;
};

}  // namespace heroes
