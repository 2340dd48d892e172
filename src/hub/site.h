// site.h
// What the parts of the hub have in common: where they stand, and what they are made of.
#pragma once

#include "core/ground.h"
#include "hub/data/house_data.h"
#include "hub/data/stage_size.h"
#include "platform/draw2d/motion/tween.h"
#include "platform/draw2d/text/text_field.h"
#include "platform/draw2d/tree/image.h"
#include "ui/sl_ui_maker.h"

namespace hub {

using base::MakeRef;
using base::Ref;
using platform::draw2d::Container;
using platform::draw2d::HAlign;
using platform::draw2d::Image;
using platform::draw2d::Node;
using platform::draw2d::Point;
using platform::draw2d::Rect;
using platform::draw2d::TextField;
using platform::draw2d::Texture;

struct Site {
  ui::SLUIMaker& maker;
  HouseData& data;
  const StageSize stage;

  core::Ground& ground() const;
  // Behind the 3D view, and before it.
  Container& back() const;
  Container& top() const;

  Ref<Texture> picture(std::string_view name) const;
  Ref<Image> NewImage(std::string_view name, double x = 0, double y = 0) const;
  // Stretched so that its corners keep their shape.
  Ref<Container> NewBack(const char* name, double width, double height) const;

  // Evenly, on the clock of the hub.
  base::Handle<> Move(const Ref<Node>& node, double seconds,
                      std::initializer_list<platform::draw2d::Tween::End> ends,
                      base::Callback<> done = {}) const;
  base::TimerHandle After(double ms, base::Callback<> call) const;
  std::string text(std::string_view key) const;
};

// A line of text, from the left, in the middle of its height.
Ref<TextField> NewLine(double width, double height, double size, const char* font,
                       std::uint32_t colour = 0xFFFFFF);

}  // namespace hub
