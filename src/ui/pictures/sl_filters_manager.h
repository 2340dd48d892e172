// sl_filters_manager.h
// How things may be coloured, by name.
#pragma once

#include "base/value/value.h"

namespace ui {

class SLFiltersManager {
 public:
  // What the property "filter" of a node takes; none for an unknown one.
  //   {type: "regist", brightness, contrast, hue, saturation, filterName}, {type: "get",
  //   filterName}
  base::Value GetFilterByConfig(const base::Value& /*config*/) { return {}; }
};

}  // namespace ui
