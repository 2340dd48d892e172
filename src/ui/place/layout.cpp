#include "ui/place/layout.h"

#include "base/numbers/expression.h"
#include "base/text/text.h"
#include "ui/sl_ui_maker.h"

namespace ui {

using base::Value;
using platform::draw2d::Node;

double Layout::GetTruePosition(std::string_view module, const Value& expression, const Node*,
                               Axis axis, bool noReset) {
  std::string text = base::ReplaceAll(expression.textOr(""), "%", "");
  text = base::ReplaceAll(text, "stageW", std::to_string(maker_.stagew()));
  text = base::ReplaceAll(text, "stageH", std::to_string(maker_.stageh()));
  if (text.empty()) return 0;
  double value = base::Evaluate(text).value_or(0);
  if (const ModuleRecord* record = maker_.modules.Find(module); record && !noReset) {
    if (axis == Axis::X) value += record->baseX;
    if (axis == Axis::Y) value += record->baseY;
  }
  return value;
}

double Layout::GetParentScale(const Value& expression, Axis, const platform::draw2d::Container*) {
  return expression.numberOr(1);
}

void Layout::GetEventArea(ClickArea& area, const Value& description, Node& item, std::string_view) {
  const Value& own = description["eventArea"];
  area.x = own["x"].numberOr(item.x());
  area.y = own["y"].numberOr(item.y());
  area.w = own["w"].numberOr(item.width());
  area.h = own["h"].numberOr(item.height());
  area.evtPow = description["evtPow"].intOr(area.evtPow);
  area.stopEvent |= description["stopEvent"].toBool();
}

}  // namespace ui
