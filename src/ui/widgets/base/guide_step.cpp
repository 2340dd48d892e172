/*
 * Prepares a tutorial step for the guide mask: looks up an area for each listed key, adds the
 * click callback, then shows it.
 */
#include "ui/widgets/base/guide_step.h"

#include "ui/widgets/base/rect_value.h"

namespace ui {

using base::Value;

void PointAt(core::GameManager& game, Value step,
             const std::function<std::optional<platform::draw2d::Rect>(const std::string&)>& areaOf,
             const base::Callback<const std::string&>& clicked) {
  if (!step["list"].isRecord()) return;
  for (const std::string& key : step["list"].keys()) {
    const auto area = areaOf(key);
    // One missing area ends the call before ShowMask, so the mask is not asked for with a target
    // unplaced.
    if (!area) return;
    Value target = step["list"][key];
    target.Set("rect", ValueOf(*area));
  }
  step.Set("clickCall", Value::FunctionOf([clicked](std::span<const Value> arguments) {
             if (!arguments.empty()) clicked(arguments[0].textOr(""));
             return Value();
           }));
  game.slots.guide.ShowMask(step);
}

}  // namespace ui
