// base_tip.h
// Plain lines in the corner of the screen, for what must be read before any screen can be built:
// how long the start takes, and why it failed.
#pragma once

#include <string>

#include "platform/draw2d/text/text_field.h"
#include "platform/draw2d/tree/container.h"

namespace core {

class BaseTip {
 public:
  explicit BaseTip(base::Ref<platform::draw2d::Container> sysCtn) : sysCtn_(std::move(sysCtn)) {}

  // Adds a line.
  void ShowBaseTip(const std::string& text);
  void HideBaseTip();

 private:
  base::Ref<platform::draw2d::Container> sysCtn_;
  base::Ref<platform::draw2d::Container> box_;
  base::Ref<platform::draw2d::TextField> field_;
};

}  // namespace core
