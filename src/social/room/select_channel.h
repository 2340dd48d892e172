// select_channel.h
// The bubble above the channel's button: on which other channel the player may speak.
#pragma once

#include "social/parts/popup.h"

namespace social {

class SelectChannel : public Popup {
 public:
  // A channel that can be chosen, with the picture that then stands on the button.
  struct Choice {
    int channel;
    const char *label, *picture;
  };
  static const Choice* ChoiceOf(int channel);  // null for those that cannot be chosen

  // All but `channel`; the tip of its arrow stands at `anchor`.
  SelectChannel(ui::SLUIMaker& maker, int channel, platform::draw2d::Point anchor,
                base::Callback<int> chosen);
};

}  // namespace social
