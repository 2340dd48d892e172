// sl_scale_grid_config.h
// Which middle part of a picture is stretched when it is shown larger: its corners keep their
// shape.
#pragma once

#include <map>
#include <optional>
#include <string>

#include "platform/draw2d/geometry.h"

namespace ui {

class SLScaleGridConfig {
 public:
  // The first rectangle of a name counts.
  void RegistScaleGrid(std::string_view className, const platform::draw2d::Rect& grid) {
    grids_.emplace(className, grid);
  }
  std::optional<platform::draw2d::Rect> GetScaleGrid(std::string_view className) const {
    const auto found = grids_.find(className);
    return found == grids_.end() ? std::nullopt : std::optional(found->second);
  }

 private:
  std::map<std::string, platform::draw2d::Rect, std::less<>> grids_;
};

}  // namespace ui
