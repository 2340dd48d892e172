#include "ui/item_touch.h"

#include <algorithm>
#include <iterator>

namespace ui {

namespace {

constexpr std::string_view kTexts[] = {
    "began",
    "moved",
    "ended",
    "hover",
    "slMouseEventType_click",
    "slMouseEventType_out",
    "slMouseEventType_mouseUP_out",
};

}  // namespace

std::string_view TextOf(SLMouseEvent::Type type) { return kTexts[type]; }

std::optional<SLMouseEvent::Type> TouchTypeOf(std::string_view text) {
  const auto found = std::ranges::find(kTexts, text);
  if (found == std::end(kTexts)) return {};
  return SLMouseEvent::Type(found - std::begin(kTexts));
}

TouchTypes TouchTypes::Of(const base::Value& texts) {
  TouchTypes types({});
  for (const base::Value& text : texts.items()) {
    if (const auto type = TouchTypeOf(text.text())) types.bits_ |= 1 << *type;
  }
  return types;
}

}  // namespace ui
