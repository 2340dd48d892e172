// guide_arrow.h
// The tutorial's arrow: swings beside what is to be tapped, or shows the way of a swipe.
#pragma once

#include "platform/draw2d/paint/symbol_library.h"
#include "platform/draw2d/tree/container.h"

namespace core {

// What a finger is to do; data has these numbers.
enum GuideGesture { kTap = 0, kSwipeDown = 2, kSwipeLeft = 4, kSwipeRight = 6, kSwipeUp = 8 };

class GuideArrow : public base::Counted {
 public:
  static constexpr int LEN = 30;  // how far it swings away from what is to be tapped
  static constexpr int SPD = 10;  // degrees a frame

  explicit GuideArrow(platform::draw2d::SymbolLibrary& library) : library_(library) {}

  // On top of the container, beside `rect`; `stage` is the room that there is.
  void ShowArrow(const platform::draw2d::Rect& rect, platform::draw2d::Container& ctn,
                 platform::draw2d::Point stage, int gesture);
  void HideArrow();

 private:
  enum Side { kAbove, kRight, kBelow, kLeft };
  static Side SideFor(const platform::draw2d::Rect& rect, platform::draw2d::Point stage,
                      int gesture, double length);
  void Swing();

  platform::draw2d::SymbolLibrary& library_;
  base::Ref<platform::draw2d::Node> arrowSp_;  // none: hidden
  bool across_ = false;                        // moves along x
  double from_ = 0, to_ = 0;
  bool swipes_ = false;
  int num_ = 0;  // degrees
};

}  // namespace core
