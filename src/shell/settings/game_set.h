// game_set.h
// The settings page, or the player's card: one screen with two descriptions. What an item does
// hangs on its key, so each description has what it needs.
#pragma once

#include "core/patterns/base_ui.h"
#include "device/screen/click_manager.h"
#include "shell/settings/player_card.h"
#include "shell/settings/value_picker.h"

namespace shell {

class GameSet : public core::BaseUi {
 public:
  static constexpr char UI_MAIN[] = "GameSetMain";
  static constexpr char url[] = "res/cfg/configGameSet.cfg",
                        url1[] = "res/cfg/configGameSetUser.cfg";

  GameSet(core::GameManager& game, ui::SLUIMaker& maker, const Slots& slots);

  void init() override;
  void release() override;

  // Back to where they were opened from.
  static void Leave(core::GameManager& game);

 private:
  void SetUp();
  void OnTouch(const ui::ItemTouch& touch);
  void Change(std::string_view key, std::string_view property, const base::Value& value) {
    page_->Set(key, {{property, value}});
  }

  // Settings.
  void ShowValue(int row, int value);
  void ShowQuality(int tier);
  void OnPress(const device::Click& click);

  // What the house has to say.
  void AskForNews();
  void ShowNews();
  void FitNews();

  ui::SLUIMaker& maker_;
  const base::Ref<ValuePicker> picker_;
  const base::Ref<PlayerCard> card_;
  base::Ref<ui::Panel> page_;  // of the present opening
  int curDevPerfomance_ = 0;   // the tier that was measured for the device
  std::string showTextInfo_;
};

}  // namespace shell
