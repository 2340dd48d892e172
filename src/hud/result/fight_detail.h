// fight_detail.h
// The score, typed line by line beside the hero's head.
#pragma once

#include <optional>

#include "base/text/text.h"
#include "hud/result/result_panel.h"

namespace hud {

class FightDetail : public ResultPanel {
 public:
  static constexpr char kToNumber = '\t';
  // In the lines this parts name and number. `win`: 0 lost, 1 to 4 the grades S to C, 5 won without
  // one. `hold`: frames until what follows, if it comes by itself.
  FightDetail(Sheet& sheet, const Ref<Texture>& head, const std::string& title,
              const std::string& body, int win, std::optional<int> hold, base::Callback<> done);

  void HideToRelease();  // its texts fade

 private:
  // Names, and the numbers beside them.
  struct Lines {
    Ref<TextField> names, numbers;
    void Show(const std::string& typed) const;
  };
  Lines AddLines(double x, double y, double size);
  bool Step(int frame) override;
  void Complete() override;
  int hold() const override { return hold_; }
  void OnRelease() override { sheet_.StopSound(typing_); }
  void ShowHead(int step);
  void ShowTitle(int characters);
  void ShowBody(int characters);

  const base::Utf16 title_, body_;
  const int win_, hold_;
  const platform::draw2d::Point place_;  // of the head
  Ref<Image> head_;
  Lines total_, parts_;
  std::string typing_;  // the sound's key
};

}  // namespace hud
