// plate.h
// Stands in for a picture that nobody has drawn yet: a coloured plate with the picture's name on
// it, so that a screen works before its art does.
#pragma once

#include <string>

#include "base/life/ref.h"
#include "platform/draw2d/texture/picture.h"

namespace content {

struct Plate {
  std::string name;
  platform::draw2d::PictureSize size;
};

// What a name says of its picture's size: "btn_120" is 120 pixels wide and high, and names that end
// in "_all" are stretched in nine parts of 16.
platform::draw2d::PictureSize SizeByName(const std::string& name);

base::Ref<platform::draw2d::Bitmap> DrawPlate(const Plate& plate);

}  // namespace content
