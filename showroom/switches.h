// switches.h
// A list of switches along the left edge of a page: tap one, or press its key.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "platform/draw2d/text/text_field.h"
#include "platform/draw2d/tree/stage.h"

namespace showroom {

class Switches : public base::Counted {
 public:
  explicit Switches(platform::app::Application& app, double left = 16);

  // `state` answers what stands behind the label, such as "on".
  void Add(char key, std::string label, std::function<std::string()> state,
           std::function<void()> use);
  // On and off.
  void Add(char key, std::string label, bool& value, std::function<void()> changed = {});
  void Refresh();

 private:
  struct Row {
    char key;
    std::string label;
    std::function<std::string()> state;
    std::function<void()> use;
    base::Ref<platform::draw2d::TextField> text;
  };
  void Use(std::size_t row);

  const double left_;
  platform::app::Application& app_;
  base::Ref<platform::draw2d::Stage2D> stage_;
  std::vector<Row> rows_;
  base::Scope scope_;
};

}  // namespace showroom
