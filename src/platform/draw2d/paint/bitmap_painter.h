// bitmap_painter.h
// Draws into a part of a bitmap, pixel by pixel. Colours are real numbers, multiplied by alpha, so
// that what is not drawn on stays exactly as it was.
#pragma once

#include <vector>

#include "platform/draw2d/paint/painter.h"
#include "platform/draw2d/texture/bitmap.h"

namespace platform::draw2d {

// Red, green, blue and alpha from 0 to 1, calculated together.
using Colour4 = float __attribute__((vector_size(16)));

class BitmapPainter : public Painter {
 public:
  // Whole pixels of the target. The result is written when the painter goes.
  BitmapPainter(Bitmap& target, const Rect& area);
  ~BitmapPainter() override;

  Look BeginLayer(const Look& look) override;
  void EndLayer() override;

 protected:
  void Fill(const Look& look, const Ink& ink, std::span<const Corner> outline) override;

 private:
  struct Canvas {
    int x = 0, y = 0, width = 0, height = 0;
    std::vector<Colour4> pixels;
    Look look;  // of a layer
    Colour4& at(int column, int row) {
      return pixels[std::size_t(row - y) * std::size_t(width) + std::size_t(column - x)];
    }
  };

  Bitmap& target_;
  std::vector<Canvas> canvases_;  // the layers that are open, the innermost last
};

}  // namespace platform::draw2d
