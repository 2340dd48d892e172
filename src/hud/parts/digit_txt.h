// digit_txt.h
// A number in the lettering of the fight. It is laid out again only when it changes.
#pragma once

#include "hud/sheet.h"

namespace hud {

class DigitTxt : public Container {
 public:
  struct Look {
    const char* font = "";
    double size = 45;
    int decimals = 0;
    double pointScale = 1;  // of the decimals, point included
    const char *before = "", *after = "";
  };
  explicit DigitTxt(const Look& look);

  void SetDigit(double value);

 private:
  const Look look_;
  Ref<TextField> whole_, fraction_;  // the second only when it is smaller
  double value_;
};

}  // namespace hud
