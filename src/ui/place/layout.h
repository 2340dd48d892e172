// layout.h
// Where things stand: a number, or a text that refers to the stage, to other items or to other
// modules; see formula.h.
#pragma once

#include <optional>
#include <string>
#include <unordered_map>

#include "ui/module_record.h"
#include "ui/place/formula.h"

namespace ui {

class Layout {
 public:
  enum class Axis { None, X, Y };

  explicit Layout(SLUIMaker& maker) : maker_(maker) {}

  // In units of the module's container. `placed` is what is to stand there, or null. Positions get
  // the module's base offset and its scaling, sizes the scaling alone; nothing does with `noReset`.
  // What cannot be worked out is 0 and reported.
  double GetTruePosition(Text module, const Value& expression, const Node* placed,
                         Axis axis = Axis::None, bool noReset = false);
  // What "scaleX" (axis X) or "scaleY" says of a module's container: a factor or, below 0, the
  // margin that is to stay on each side of the stage.
  double GetParentScale(const Value& expression, Axis axis, const Container* container);
  // Fills the click area of an item from its description.
  void GetEventArea(ClickArea& area, const Value& description, Node& item, Text module);

 private:
  const Formula& FormulaOf(Text text);
  std::optional<double> Evaluate(const Formula& formula, Text module, const Node* placed,
                                 Axis axis) const;
  std::optional<double> ValueOf(const Formula::Reference& reference, Text module,
                                const Node* placed, Axis axis) const;
  double AddBase(const ModuleRecord& module, double value, Axis axis) const;

  SLUIMaker& maker_;
  std::unordered_map<std::string, Formula> formulas_;  // by their texts
};

}  // namespace ui
