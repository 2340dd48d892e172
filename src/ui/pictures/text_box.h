// text_box.h
// A text in a box that is as large as itself: what the items "text" show, and what is drawn into
// pictures.
#pragma once

#include <optional>
#include <string>

#include "platform/draw2d/text/text_field.h"
#include "ui/widget.h"

namespace ui {

struct TextStyle {
  std::optional<platform::draw2d::TextFormat> format = {};
  // [property, value] pairs for the field, such as ["wordWrap", true]; a "width" or a "height"
  // stays.
  Value properties = {};
  platform::draw2d::TextEffects filters = {};
};

// An empty text is a blank; at most 2048 units each way.
Ref<platform::draw2d::TextField> MakeTextBox(const std::string& html, const TextStyle& style = {});

}  // namespace ui
