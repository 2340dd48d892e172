// quad.h
// A rectangle of one colour. It takes touches also when its alpha is 0.
#pragma once

#include "platform/draw2d/tree/tile.h"

namespace platform::draw2d {

class Quad : public Tile {
 public:
  Quad(double width, double height, std::uint32_t rgb = 0xFFFFFF)
      : Tile(width, height), colour_(rgb) {}

  std::uint32_t colour() const { return colour_; }
  void SetColour(std::uint32_t rgb) { colour_ = rgb; }
  void Resize(double width, double height) { SetBox(width, height); }  // in the own space

 protected:
  void Paint(Painter& painter, const Look& look) const override;

 private:
  std::uint32_t colour_;
};

}  // namespace platform::draw2d
