#include "hud/parts/digit_txt.h"

#include <fmt/format.h>

#include <limits>

namespace hud {

DigitTxt::DigitTxt(const Look& look)
    : look_(look), value_(std::numeric_limits<double>::quiet_NaN()) {
  touchable = false;
  const auto line = [&](double size) {
    const auto field = Line(0, 0, size, "", look.font);
    field->SetAutoSize(TextField::AutoSize::BothWays);
    Add(field);
    return field;
  };
  whole_ = line(look.size);
  if (look.pointScale != 1) fraction_ = line(look.size * look.pointScale);
  SetDigit(0);
}

void DigitTxt::SetDigit(double value) {
  if (value == value_) return;
  value_ = value;
  char text[64];
  const auto end = fmt::format_to_n(text, sizeof text, "{}{:.{}f}{}", look_.before, value,
                                    look_.decimals, look_.after);
  const std::string_view shown(text, std::min(end.size, sizeof text));
  if (!fraction_) return whole_->SetText(shown);
  const std::size_t point = std::min(shown.find('.'), shown.size());
  whole_->SetText(shown.substr(0, point));
  fraction_->SetText(shown.substr(point));
  constexpr double kBaseline = 0.8;  // of a line's height
  fraction_->SetPosition(whole_->width(), kBaseline * (whole_->height() - fraction_->height()));
  fraction_->Snap();
}

}  // namespace hud
