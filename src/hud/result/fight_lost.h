// fight_lost.h
// A lost fight: the hero hangs his head, a card says how the next one goes better, and the word drops
// onto the board.
#pragma once

#include "base/numbers/random.h"
#include "hud/result/result_panel.h"

namespace hud {

class FightLost : public ResultPanel {
 public:
  // `advice`: a comma parts its two lines. Head and advice may be missing.
  FightLost(Sheet& sheet, const Ref<Texture>& head, const std::string& advice,
            base::Callback<> done);

 private:
  bool Step(int frame) override;
  void Complete() override;
  void AddLeaves();
  void AddAdvice(const std::string& advice);
  void ShowWord(double scale);

  base::Random random_;
  Ref<Container> board_;
  Ref<Image> word_;
};

}  // namespace hud
