#include "ui/pictures/text_box.h"

#include <algorithm>

namespace ui {

using platform::draw2d::TextField;

namespace {

constexpr double kMargin = 4;  // both sides together
constexpr double kLargest = 2048;

}  // namespace

Ref<TextField> MakeTextBox(const std::string& html, const TextStyle& style) {
  const auto field = base::MakeRef<TextField>(TextField::Classic());
  if (style.format) field->SetDefaultFormat(*style.format);
  bool wide = false, high = false;
  for (const Value& pair : style.properties.items()) {
    const Text name = pair[0].text();
    field->SetProperty(name, pair[1]);
    wide |= name == "width";
    high |= name == "height";
  }
  field->SetHtml(html.empty() ? " " : html);
  if (!wide) field->SetWidth(std::min(field->textWidth() + kMargin, kLargest));
  if (!high) field->SetHeight(std::min(field->textHeight() + kMargin, kLargest));
  field->SetEffects(style.filters);
  return field;
}

}  // namespace ui
