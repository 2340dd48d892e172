// atlas.h
// Many small pictures in one texture, found by name. The sprite sheet is an XML text whose elements
// carry name, x, y, width, height and, for trimmed pictures, frameX, frameY, frameWidth and
// frameHeight. A picture with a `scale` was painted so many times larger than it is shown. Other
// names are not looked at.
#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "platform/draw2d/texture/texture.h"

namespace platform::draw2d {

class Atlas : public base::Counted {
 public:
  // A sheet that is not well formed holds no pictures.
  Atlas(Ref<Texture> texture, std::string_view sheet);

  // The same texture each time; none when the name is unknown. All screens share it: drop it, and
  // never call its `Release()`.
  Ref<Texture> Get(std::string_view name) const;
  // Names that start so, sorted.
  std::vector<std::string> List(std::string_view prefix = "") const;
  int count() const { return static_cast<int>(entries_.size()); }

  const Ref<Texture>& texture() const { return texture_; }

 private:
  Ref<Texture> texture_;
  std::map<std::string, Ref<Texture>, std::less<>> entries_;
};

}  // namespace platform::draw2d
