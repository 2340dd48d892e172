#include "ui/place/layout.h"

#include <cmath>
#include <cstdlib>

#include "base/events/guarded.h"
#include "ui/modules/modules.h"
#include "ui/sl_ui_maker.h"

namespace ui {
namespace {

using Reference = Formula::Reference;

constexpr std::size_t kMostFormulas = 4096;

// Whole units, halved downwards.
double Middle(double room, double size) { return int(room - size) >> 1; }

// As large as the player sees it: some widgets tell their size without their own scale.
Point SeenSize(Node& item) {
  const double x = item.scaleX(), y = item.scaleY();
  if (x == 1 && y == 1) return {item.width(), item.height()};
  item.SetScale(1);
  const Point size{item.width() * std::abs(x), item.height() * std::abs(y)};
  item.SetScaleX(x);
  item.SetScaleY(y);
  return size;
}

}  // namespace

double Layout::GetTruePosition(Text module, const Value& expression, const Node* placed, Axis axis,
                               bool noReset) {
  if (module.empty() || expression.isNothing() || expression.same("")) return 0;
  double value = expression.toNumber();
  if (!std::isfinite(value)) {
    const std::string text = expression.toText();
    const Formula& formula = FormulaOf(text);
    const auto result = Evaluate(formula, module, placed, axis);
    if (!result) base::ReportError("layout", "cannot be worked out: " + text);
    value = result.value_or(0);
    noReset |= formula.fixed;
  }
  const ModuleRecord* record = noReset ? nullptr : maker_.modules.Find(module);
  return record ? AddBase(*record, value, axis) : value;
}

double Layout::AddBase(const ModuleRecord& module, double value, Axis axis) const {
  if (axis == Axis::X) value += std::trunc(module.baseX);
  if (axis == Axis::Y) value += std::trunc(module.baseY);
  if (!module.resetBasePos) return value;
  return value * (axis == Axis::X ? module.resetPosWidth : module.resetPosHeight);
}

const Formula& Layout::FormulaOf(Text text) {
  const std::string key(text);
  if (const auto known = formulas_.find(key); known != formulas_.end()) return known->second;
  if (formulas_.size() >= kMostFormulas) formulas_.clear();
  return formulas_.emplace(key, Formula(text)).first->second;
}

std::optional<double> Layout::Evaluate(const Formula& formula, Text module, const Node* placed,
                                       Axis axis) const {
  std::vector<double> values;
  for (const Reference& reference : formula.references) {
    const auto value = ValueOf(reference, module, placed, axis);
    if (!value) return reference.kind == Reference::Container ? std::optional(0.0) : std::nullopt;
    values.push_back(*value);
  }
  const auto result = formula.expression.Evaluate(values);
  return result && std::isfinite(*result) ? result : std::nullopt;
}

std::optional<double> Layout::ValueOf(const Reference& reference, Text module, const Node* placed,
                                      Axis axis) const {
  switch (reference.kind) {
    case Reference::StageWidth:
      return maker_.stagew();
    case Reference::StageHeight:
      return maker_.stageh();
    case Reference::StageCenterX:
      return placed ? std::optional(Middle(maker_.stagew(), placed->width())) : std::nullopt;
    case Reference::StageCenterY:
      return placed ? std::optional(Middle(maker_.stageh(), placed->height())) : std::nullopt;
    case Reference::Container: {
      const Ref<Container> container = maker_.GetModuleParent(reference.module);
      return container ? container->GetProperty(reference.property).number() : std::nullopt;
    }
    case Reference::Item:
      break;
  }
  const Modules::Place place = maker_.modules.FindItem(
      reference.module.empty() ? module : Text(reference.module), reference.key);
  if (!place) return 0;  // it may come later
  const Node& outer = *place->outer();
  const Node& item = *place->found();
  if (reference.property == "center" && placed) {
    return axis == Axis::X ? outer.x() + (item.width() - placed->width()) / 2
                           : outer.y() + (item.height() - placed->height()) / 2;
  }
  const bool position = reference.property == "x" || reference.property == "y";
  return (position ? outer : item).GetProperty(reference.property).number();
}

double Layout::GetParentScale(const Value& expression, Axis axis, const Container* container) {
  if (expression.isNothing() || expression.same("")) return 1;
  if (expression.text().find("stage") != Text::npos) {
    return GetTruePosition("stage", expression, nullptr, Axis::None, true);
  }
  const double value = expression.toNumber();
  if (!(value < 0)) return std::isnan(value) ? 1 : value;
  const double room = (axis == Axis::X ? maker_.stagew() : maker_.stageh()) + 2 * std::trunc(value);
  const double size = !container ? 0 : axis == Axis::X ? container->width() : container->height();
  return size > 0 ? room / size : 1;
}

void Layout::GetEventArea(ClickArea& area, const Value& description, Node& item, Text module) {
  const double rotation = item.rotation();
  if (rotation != 0) item.SetRotation(0);  // the area itself is turned
  const Value& own = description["eventArea"];
  const auto place = [&](Text key, double present, Axis axis) {
    const Value& expression = own.has(key) ? own[key] : description[key];
    if (expression.isNone()) return present;
    return GetTruePosition(module, expression, &item, axis, description["noResetBase"].toBool());
  };
  const auto size = [&](Text key, double present) {
    return own.has(key) ? GetTruePosition(module, own[key], &item, Axis::None, true) : present;
  };
  area.x = place("x", item.x(), Axis::X) - item.pivotX() * item.scaleX();
  area.y = place("y", item.y(), Axis::Y) - item.pivotY() * item.scaleY();
  const Point seen = SeenSize(item);
  area.w = size("w", seen.x);
  area.h = size("h", seen.y);
  area.described = own.isRecord();
  if (own.has("rotation")) area.rotation = own["rotation"].toNumber();
  if (!description["evtPow"].isNothing()) area.evtPow = description["evtPow"].toInt();
  area.stopEvent |= description["stopEvent"].toBool();
  if (rotation != 0) item.SetRotation(rotation);
}

}  // namespace ui
