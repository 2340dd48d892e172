// fight_detail.h
// The score, typed line by line beside the hero's head.
#pragma once

#include "base/text/text.h"
#include "hud/result/result_panel.h"

namespace hud {

class FightDetail : public ResultPanel {
 public:
  // In the lines "@" is a gap, and "n" ends a line of the body. `win`: 0 lost, 1 to 4 the grades S
  // to C, 5 won without one.
  FightDetail(Sheet& sheet, const Ref<Texture>& head, const std::string& title,
              const std::string& body, int win, base::Callback<> done);

  void HideToRelease();  // its texts fade

 private:
  bool Step(int frame) override;
  void Complete() override;
  void OnRelease() override { sheet_.StopSound(typing_); }
  void ShowHead(int step);
  void ShowTitle(int characters);
  void ShowBody(int characters);

  const base::Utf16 title_, body_;
  const int win_;
  const platform::draw2d::Point place_;  // of the head
  Ref<Image> head_;
  Ref<TextField> titleText_, bodyText_;
  std::string typing_;  // the sound's key
};

}  // namespace hud
