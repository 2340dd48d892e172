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
  static constexpr int kRowHeight = 35;

  Titles(const TitleLook& look, double screenWidth, double row);
  bool Move();  // one frame; false when it has left

 private:
  const int speedX_;
};

}  // namespace social
