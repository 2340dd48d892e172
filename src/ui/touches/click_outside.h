// click_outside.h
// Who closes when the player taps elsewhere: drop-down lists, pop-ups, panels. A tap counts when it
// begins and ends outside the area. Of several only those of the highest `pow` are asked.
#pragma once

#include <string>
#include <string_view>

#include "platform/draw2d/geometry.h"
#include "ui/item_touch.h"
#include "ui/touches/roll.h"

namespace ui {

class ClickOutside {
 public:
  using Call = base::Callback<const base::Value&>;

  // `area` in game units; `param` goes to the call. A known key is changed in place and keeps its
  // parameter when there is no new one. Gives the key.
  std::string SetContainClickCall(const platform::draw2d::Rect& area, const Call& call,
                                  std::string key, const base::Value& param, bool stopEvent,
                                  int pow);
  void RemoveClickCall(std::string_view key);
  void SetClickCallState(std::string_view key, bool on);
  bool GetClickCallState(std::string_view key) const;

  void OnBegan(double x, double y) const;
  // True: somebody took this tap, and no module hears of its end.
  bool OnEnded(double x, double y) const;

 private:
  struct Entry : base::Counted {
    std::string key;
    platform::draw2d::Rect area;
    Call call;
    base::Value param;
    bool stopEvent = true;
    int pow = 0;
    bool on = true;
    bool touchBegan = false;  // outside

    bool Holds(double x, double y) const;
  };
  Entry* Find(std::string_view key) const;
  int highestPow() const;

  Roll<base::Ref<Entry>> entries_;
  int made_ = 0;
};

}  // namespace ui
