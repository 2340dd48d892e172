// auto_fight.h
// Hands the hero to the AI, and back with the next press anywhere. Meanwhile a line of good advice
// comes and goes at the lower edge.
#pragma once

#include "control/widgets/button.h"
#include "hud/sheet.h"
#include "world/objects/master.h"

namespace hud {

class AutoFight : public base::Counted {
 public:
  struct Options {
    bool hasText = false;    // the button's name stands below it until it is first used
    bool canListen = true;   // off: the button only shows
    std::function<Ref<world::Master>()> hero;
    // Whether a press belongs to the fight: one on an offer or in a cut-scene does not.
    std::function<bool()> ownsPress;
  };
  AutoFight(ui::SLUIMaker& maker, const control::TouchGround& ground, Options options);

  void Switch(bool on);
  bool isOn() const { return isdo_; }
  void SetShown(bool shown);
  void Rest(bool rests);  // out of sight: something else stands there to be read
  void Tick();

 private:
  void ShowNext();

  platform::app::Pointers& pointers_;
  const Options options_;
  const Ref<control::Button> autoAttackButton_;
  const Ref<Container> texts_;
  Ref<TextField> showTipTextField_, mesTextField_;  // the button's name; the advice
  bool isdo_ = false, isShown_ = true, rests_ = false;
  Value autoFightDisObj_;
  int autoFightDisIndex_ = 0, frameRate_ = 0;
  base::Handle<> presses_;
};

}  // namespace hud
