// arrivals.h
// Large pictures that have been decoded and not been shown yet. They go to the graphics card one by
// one, while the player still looks at something else: together they would hold up the first
// picture of a screen.
#pragma once

#include <vector>

#include "base/life/ref.h"

namespace platform::draw2d {

class TextureStore;

class Arrivals {
 public:
  static Arrivals& all();

  void Add(TextureStore& store);
  // With each picture of the window. Only while drawing.
  void BringOne();

 private:
  std::vector<base::Weak<TextureStore>> waiting_;
};

}  // namespace platform::draw2d
