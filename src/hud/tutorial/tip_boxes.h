// tip_boxes.h
// The fight's controls as they lie in two hands, one at a time: its button is pressed, or its stick
// pushed, by the thumb above it.
#pragma once

#include <array>
#include <vector>

#include "hud/sheet.h"
#include "platform/app/picture/surface.h"

namespace hud {

class TipBoxes : public Container {
 public:
  TipBoxes(const platform::draw2d::Atlas& atlas, platform::app::Size screen);

  // "joystickTip", "attackTip", "attackKOTip", "attackKOBufferTip", "wuShuangBufferTip" or
  // "wuShuangTip", in place of an open one.
  void StartPopUpBox(std::string_view name);
  void ClosePopUpBox();
  void Tick();

 private:
  enum Part : std::uint8_t { Joystick, Attack, AttackKO, WuShuang, LeftThumb, RightThumb, kParts };
  struct Row;
  static const Row kBoxes[];
  struct Animated {
    std::vector<Ref<Texture>> frames;
    Ref<Image> image;
    int frame = 0;  // ticks; goes on from box to box
    bool moves = false;
  };
  void PlaceHands(const Row& box);
  platform::draw2d::Point PlaceOf(Part part) const;
  void ShowStill(Part part, std::size_t frame);
  void Show(Animated& part, std::size_t frame, platform::draw2d::Point place);

  static constexpr int kPictures = 6;
  Ref<Image> backLeftHandImage_, backRightHandImage_;
  std::array<Ref<Image>, kPictures> pictures_;
  std::array<Animated, kParts> parts_;
};

}  // namespace hud
