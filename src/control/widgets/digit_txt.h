// digit_txt.h
// A number as text, with the marks that its owner wants: a plus, a percent sign, an "x". What
// follows the point may be smaller. Its size is that of the text, which is laid out again only when
// the number is another.
#pragma once

#include <string>

#include "platform/draw2d/tree/container.h"

namespace platform::draw2d {
class TextField;
}

namespace control {

struct DigitTxtStyle {
  int pointAlign = 0;  // decimals
  bool showSymbol = false, baiFen = false, showMultiple = false;
  double pointScale = 1;
};

class DigitTxt : public platform::draw2d::Container {
 public:
  DigitTxt(const std::string& fontName, double fontSize, std::uint32_t colour = 0xFFFFFF,
           const DigitTxtStyle& style = {});

  void SetDigit(double value);
  double digit() const { return digit_; }

  static std::string_view getIntegerPart(std::string_view text);
  static std::string_view getDecimalPart(std::string_view text);  // with its point

 protected:
  DigitTxtStyle style;  // takes effect with the next number

 private:
  double digit_ = 0;
  base::Ref<platform::draw2d::TextField> whole_, fraction_;
};

}  // namespace control
