// fight_prize.h
// What was won, one cell after the other.
#pragma once

#include <vector>

#include "hud/result/result_panel.h"

namespace hud {

class FightPrize : public ResultPanel {
 public:
  // `prizes`: amounts by the names of their pictures. One whose picture cannot be had is left out.
  FightPrize(Sheet& sheet, const Value& prizes, base::Callback<> done);

 private:
  struct Cell {
    Ref<Image> frame, picture;
    Ref<TextField> amount;
    double width, height;  // of the picture
  };
  bool Step(int frame) override;
  void Complete() override;
  void AddCell(const Ref<Texture>& picture, double width, double height, const Value& amount);
  void ShowCell(std::size_t index, int zoom);
  void Answered();
  void Arrange();

  std::vector<Cell> cells_;  // as their pictures came
  int awaited_ = 0, columns_ = 1;
  double scale_ = 1;  // of all cells
};

}  // namespace hud
