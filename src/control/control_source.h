// control_source.h
// Keys and game pads speak one language: four directions, four buttons, a jump and two keys more,
// each pressed or let go. Every hand has a source of its own; what it holds is let go with it.
#pragma once

#include <functional>
#include <string_view>

#include "base/life/ref.h"

namespace control {

class ControlSource : public base::Counted {
 public:
  // Told with each change; `value` 0: let go.
  using Change = std::function<void(std::string_view label, double value)>;
  explicit ControlSource(Change change) : change_(std::move(change)) {}

  virtual void Start() = 0;
  virtual void Stop() = 0;

 protected:
  const Change change_;
};

}  // namespace control
