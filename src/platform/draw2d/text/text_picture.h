// text_picture.h
// Draws a laid-out text and keeps what it found out, so that an unchanged text costs one pass over
// the rectangles of its glyphs. A text that rests stands on whole pixels, its glyphs painted at
// their true size; one that moves glides.
#pragma once

#include <vector>

#include "platform/draw2d/paint/painter.h"
#include "platform/draw2d/text/layout/text_layout.h"
#include "platform/draw2d/text/text_effect.h"

namespace platform::draw2d {

class TextPicture {
 public:
  // The text, its place or its effects have changed.
  void Forget() { valid_ = false; }

  // Some lines of a text whose top left corner stands at `origin`.
  struct Shown {
    const TextLayout& layout;
    std::size_t firstLine, endLine;
    Point origin;
    const TextEffects& effects;
  };
  void Paint(Painter& painter, const Look& look, const Shown& text);

 private:
  // How units become pixels.
  struct Grid {
    bool sharp = false;   // on whole pixels, and only good for one matrix
    double x = 0, y = 0;  // pixels that are painted for a unit
    bool operator==(const Grid&) const = default;
  };
  // One of the pictures that lie on each other: a halo, or the letters themselves.
  struct Layer {
    std::uint8_t halo = 0;     // 0: the letters
    std::uint32_t colour = 0;  // of a halo
    ColourMatrix change{};     // by the effects that come after it
  };
  // Neighbours on one of the glyph pages and in one colour.
  struct Batch {
    int page = 0, version = 0;
    std::uint32_t colour = 0;
    bool changes = false;  // the glyphs' own colours are to be changed by the effects
    std::size_t end = 0;   // in pieces_
  };
  struct Underline {
    Rect area;
    std::uint32_t colour;
  };

  Grid GridFor(const Look& look, const TextLayout& layout) const;
  bool Fresh(const Grid& grid, const Matrix& matrix) const;
  void Build(const Shown& text);
  void FindLayers(const TextEffects& effects);
  void AddLayer(const Layer& layer, const Shown& text);
  void AddGlyph(const Layer& layer, const TextLayout::Style& style, const Glyph& glyph, Point pen);
  void AddPiece(const Batch& batch, const Piece& piece);
  void AddUnderline(const TextLayout::Style& style, Point pen, double length, std::uint32_t colour);

  bool valid_ = false, drawn_ = false;
  Grid grid_;
  Matrix matrix_;         // that it was last drawn with
  bool changes_ = false;  // an effect gives the letters other colours
  std::vector<Layer> layers_;
  std::uint16_t halos_ = 0;  // their number on the glyph pages
  std::vector<Piece> pieces_;
  std::vector<Batch> batches_;
  std::vector<Underline> underlines_;
};

}  // namespace platform::draw2d
