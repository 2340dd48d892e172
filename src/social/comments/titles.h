// titles.h
// One comment on its way across a fight. It enters at the right edge of the screen and is gone when
// its last letter has passed the left one.
#pragma once

#include "platform/draw2d/text/text_field.h"

namespace social {

// How a comment looks and runs; what data leaves out, or gives as 0, keeps its default.
struct TitleLook {
  static TitleLook Of(const base::Value& record);
  // The same within the bounds that strangers have to keep.
  static TitleLook OfPlayer(const base::Value& record);

  std::string text;
  std::uint32_t colour = 0xFFFFFF;
  std::string fontName = "Verdana";
  int fontSize = 33;
  int speedX = 3;     // units a frame
  int positionY = 0;  // 0: the next free row
};

class Titles : public platform::draw2d::TextField {
 public:
  Titles(const TitleLook& look, double screenWidth);
  bool Move();  // one frame; false when it has left

  double middle() const { return y() + height() / 2; }
  void SetMiddle(double place) { SetY(int(place - height() / 2)); }
  // It may enter at that height behind `ahead`: this one has come in whole, and will not be caught
  // up.
  bool CanFollow(const Titles& ahead, double middle) const;

 private:
  const double screenWidth_;
  const int speedX_;
};

}  // namespace social
