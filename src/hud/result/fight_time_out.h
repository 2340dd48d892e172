// fight_time_out.h
// What a fight shows whose time has run out: a clock and its words, and a message of the stage.
#pragma once

#include "base/text/text.h"
#include "hud/result/result_panel.h"

namespace hud {

// The clock slides in, the words drop beside it, and both fade. It takes no taps.
class FightTimeOut : public ResultPanel {
 public:
  FightTimeOut(Sheet& sheet, base::Callback<> done);
  void stopFunFrame() override {}

 private:
  bool Step(int frame) override;
  void Complete() override {}
  int hold() const override { return 0; }

  Ref<Image> clock_, word_;
  double rest_;  // where the clock stops, or just beyond
  int slid_ = 0;  // frames until then
  platform::draw2d::Point place_;  // of the words' lower left corner
};

// Types a message in the middle of the screen.
class FightTip : public ResultPanel {
 public:
  FightTip(Sheet& sheet, const std::string& message, base::Callback<> done);

 private:
  bool Step(int frame) override;
  void Complete() override { text_->SetText(message_.sub(0)); }

  const base::Utf16 message_;
  Ref<TextField> text_;
};

}  // namespace hud
