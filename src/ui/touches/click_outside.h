// click_outside.h
// Who closes when the player taps elsewhere: drop-down lists, pop-ups, panels. A tap counts when it
// begins and ends outside the area. Of several only those of the highest `pow` are asked.
#pragma once

#include <string>

#include "ui/touches/roll.h"
#include "ui/widget.h"

namespace ui {

class ClickOutside {
 public:
  using Call = base::Callback<const Value&>;

  // `area` in game units; `param` goes to the call. A known key is changed in place and keeps its
  // parameter when there is no new one. Gives the key.
  std::string SetContainClickCall(const Rect& area, const Call& call, std::string key,
                                  const Value& param, bool stopEvent, int pow);
  void RemoveClickCall(Text key);
  void SetClickCallState(Text key, bool on);
  bool GetClickCallState(Text key) const;

  void OnBegan(double x, double y) const;
  // True: somebody took this tap, and no module hears of its end.
  bool OnEnded(double x, double y) const;

 private:
  struct Entry : base::Counted {
    std::string key;
    Rect area;
    Call call;
    Value param;
    bool stopEvent = true;
    int pow = 0;
    bool on = true;
    bool touchBegan = false;  // outside

    bool Holds(double x, double y) const;
  };
  Entry* Find(Text key) const;
  int highestPow() const;

  Roll<Ref<Entry>> entries_;
  int made_ = 0;
};

}  // namespace ui
