// layout.h
// Where things stand: a number, or a text such as "%(stageW-640)/2" or "@title.x@ + 6" that refers
// to the stage, to other items or to other modules.
#pragma once

#include <string_view>

#include "base/value/value.h"
#include "ui/module_record.h"

namespace ui {

class Layout {
 public:
  enum class Axis { None, X, Y };

  explicit Layout(SLUIMaker& maker) : maker_(maker) {}

  // In units of the module's container. `placed` is what the text may speak of as itself, or null.
  // Positions get the module's base offset and scaling unless `noReset`.
  double GetTruePosition(std::string_view module, const base::Value& expression,
                         const platform::draw2d::Node* placed, Axis axis = Axis::None,
                         bool noReset = false);
  // What "scaleX" (axis X) or "scaleY" says of a module's container.
  double GetParentScale(const base::Value& expression, Axis axis,
                        const platform::draw2d::Container* container);
  // Fills the click area of an item from its description.
  void GetEventArea(ClickArea& area, const base::Value& description, platform::draw2d::Node& item,
                    std::string_view module);

 private:
  SLUIMaker& maker_;
};

}  // namespace ui
