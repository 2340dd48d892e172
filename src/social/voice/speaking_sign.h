// speaking_sign.h
// What the player sees while he holds the voice button: that he is heard, and how to give up.
#pragma once

#include "social/parts/pictures.h"

namespace social {

class SpeakingSign : public Container {
 public:
  enum Look { kNone = -1, kSpeaking, kCancel, kTooShort };

  explicit SpeakingSign(ui::SLUIMaker& maker);

  void Show(Look look, int countdown = 0);  // 0: none is shown
  // The one that says "too short" goes by itself.
  void HideUnlessTooShort() {
    if (look_ != kTooShort) Show(kNone);
  }

 private:
  static void SetLine(const Ref<TextField>& line, const std::string& text, double y);

  ui::SLUIMaker& maker_;
  Ref<Node> icons_[3];
  Ref<Node> bar_;
  const Ref<TextField> tip_, countdown_;
  Look look_ = kNone;
  base::TimerHandle hides_;
  base::Scope scope_;
};

}  // namespace social
