#include "control/widgets/digit_txt.h"

#include <fmt/format.h>

#include <algorithm>

#include "platform/draw2d/text/text_field.h"

namespace control {

using platform::draw2d::TextField;

namespace {

base::Ref<TextField> Line(const std::string& font, double size, std::uint32_t colour) {
  const auto line = base::MakeRef<TextField>(50, 50, "", font, size, colour);
  line->SetAutoSize(TextField::AutoSize::BothWays);
  return line;
}

}  // namespace

DigitTxt::DigitTxt(const std::string& fontName, double fontSize, std::uint32_t colour,
                   const DigitTxtStyle& style)
    : style(style), digit_(std::numeric_limits<double>::quiet_NaN()) {
  whole_ = Line(fontName, fontSize, colour);
  Add(whole_);
  if (style.pointScale != 1) {
    fraction_ = Line(fontName, fontSize, colour);
    fraction_->SetScale(style.pointScale);
    Add(fraction_);
  }
  SetDigit(0);
}

std::string_view DigitTxt::getIntegerPart(std::string_view text) {
  return text.substr(0, text.find('.'));
}

std::string_view DigitTxt::getDecimalPart(std::string_view text) {
  return text.substr(std::min(text.find('.'), text.size()));
}

void DigitTxt::SetDigit(double value) {
  if (value == digit_) return;
  digit_ = value;
  char letters[64];
  const auto end =
      fmt::format_to_n(letters, sizeof letters, "{}{:.{}f}{}{}", style.showSymbol ? "+" : "", value,
                       style.pointAlign, style.baiFen ? "%" : "", style.showMultiple ? "x" : "");
  const std::string_view text(letters, std::min(end.size, sizeof letters));
  if (!fraction_) return whole_->SetText(text);
  constexpr double kGap = 3, kRaised = 2;
  whole_->SetText(getIntegerPart(text));
  fraction_->SetText(getDecimalPart(text));
  fraction_->SetPosition(whole_->width() + kGap,
                         (whole_->height() - fraction_->height()) / 2 - kRaised);
}

}  // namespace control
