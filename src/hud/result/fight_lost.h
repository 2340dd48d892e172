// fight_lost.h
// A lost fight: the hero hangs his head, a card says how the next one goes better, and the word drops
// onto the board.
#pragma once

#include "base/numbers/random.h"
#include "hud/result/result_panel.h"

namespace hud {

class FightLost : public ResultPanel {
 public:
  struct Advice {
    std::string text;      // a comma parts its two lines
    Ref<Texture> picture;  // beside them, or none
  };
  // Head and advice may be missing.
  FightLost(Sheet& sheet, const Ref<Texture>& head, const Advice& advice, base::Callback<> done);

  void HideToRelease();  // its texts fade

 private:
  bool Step(int frame) override;
  void Complete() override;
  void AddLeaves();
  void AddWords(const Advice& advice);
  void ShowWord(double scale);

  base::Random random_;
  Ref<Container> board_, words_;
  Ref<Image> word_;
};

}  // namespace hud
