/*
 * Turns a laid-out text into textured rectangles and underlines, and paints them in batches. Paint
 * first has GridFor choose the pixels per unit, then asks Fresh whether the stored pieces still
 * fit, and calls Build if not. Build stacks one layer for each halo and one for the letters, and
 * runs through the glyphs once per layer. The glyph pages are shared and can drop their content,
 * so each batch remembers the version of its page.
 */
#include "platform/draw2d/text/text_picture.h"

#include <numbers>

#include "base/numbers/rounding.h"
#include "platform/draw2d/text/font/glyph_pages.h"

namespace platform::draw2d {
namespace {

constexpr double kBiggest = 256;  // pixels; greater glyphs are stretched
constexpr int kShifts = 4;        // places of a narrow glyph between two pixels
constexpr double kUnderlineDepth = 0.12, kUnderlineWidth = 0.06;  // of the size

// While a text grows or shrinks, its glyphs are painted for a few scales only.
double Step(double scale) { return std::exp2(std::round(std::log2(scale) * 4) / 4); }

double Sixteenth(double pixels) { return std::round(pixels * 16) / 16; }

std::uint32_t WithAlpha(std::uint32_t rgb, double alpha) {
  const int share = base::RoundInt(std::clamp(alpha, 0.0, 1.0) * 255);
  return (rgb & 0xFFFFFF) | static_cast<std::uint32_t>(share) << 24;
}

}  // namespace

void TextPicture::Paint(Painter& painter, const Look& look, const Shown& text) {
  const Grid grid = GridFor(look, text.layout);
  // Written as a negation so that a scale that is not a number ends here as well as zero.
  if (!(grid.x > 0 && grid.y > 0)) return;
  // Building may empty a page that the text itself uses; then it is built once more.
  for (int tries = 0; tries < 2 && !Fresh(grid, look.matrix); ++tries) {
    // Both must be set before Build, since FindLayers and AddGlyph read them to turn units into
    // pixels.
    grid_ = grid;
    matrix_ = look.matrix;
    Build(text);
  }
  // Kept at each painting, rebuilt or not: GridFor compares the next scale with it to see whether
  // a moving text is being scaled.
  matrix_ = look.matrix;
  drawn_ = true;

  // White glyphs have their changed colour already, others are changed while they are drawn.
  Look changed = look;
  // FindLayers puts the letters last, so back() is their layer. The change that applies later
  // stands on the left, here that of the look.
  ColourMatrix colours = layers_.back().change;
  if (look.colours) colours = *look.colours * colours;
  changed.colours = &colours;
  const std::span<const Piece> pieces = pieces_;
  std::size_t begin = 0;
  for (const Batch& batch : batches_) {
    painter.Draw(batch.changes ? changed : look, GlyphPages::Get().texture(batch.page),
                 pieces.subspan(begin, batch.end - begin), batch.colour);
    begin = batch.end;
  }
  for (const Underline& line : underlines_) painter.Fill(look, line.area, line.colour);
}

TextPicture::Grid TextPicture::GridFor(const Look& look, const TextLayout& layout) const {
  const Matrix& matrix = look.matrix;
  Grid grid{.x = matrix.scaleX(), .y = matrix.scaleY()};
  if (!(grid.x > 0 && grid.y > 0)) return {};
  // The largest style decides for the whole text, because all its glyphs share one grid.
  double size = 0;
  for (const TextLayout::Style& style : layout.styles()) size = std::max(size, style.size);
  const double excess = size * std::max(grid.x, grid.y) / kBiggest;
  // Snapping needs an upright, unmirrored matrix, as AddGlyph divides by a and d to get back to
  // units. Glyphs over the limit are stretched and so cannot have their true size.
  grid.sharp = !look.moving && matrix.upright() && matrix.a > 0 && matrix.d > 0 && excess <= 1;
  // A moving text gets the stepped scale only once it has been drawn and its scale differs from
  // the last one; if it merely glides, it keeps the exact scale. Step rounds to quarter powers of
  // two: 1.1 becomes about 1.19.
  const bool scaling =
      look.moving && drawn_ && (grid.x != matrix_.scaleX() || grid.y != matrix_.scaleY());
  if (scaling) grid = {.x = Step(grid.x), .y = Step(grid.y)};
  // Size 300 at scale 1 has an excess of 1.17, so the grid falls to 0.853 and the glyphs are
  // painted 256 pixels large. The matrix stretches them by the rest.
  if (excess > 1) grid.x /= excess, grid.y /= excess;
  return grid;
}

bool TextPicture::Fresh(const Grid& grid, const Matrix& matrix) const {
  // Sharp pieces were snapped for one exact matrix, so even a shift makes them stale. Others only
  // depend on the grid.
  if (!valid_ || grid != grid_ || (grid.sharp && matrix != matrix_)) return false;
  bool fresh = true;
  for (const Batch& batch : batches_) {
    // No early exit: Use is called for every batch, even after one page has turned out to be
    // stale.
    fresh &= GlyphPages::Get().Use(batch.page, batch.version);
  }
  return fresh;
}

void TextPicture::Build(const Shown& text) {
  pieces_.clear();
  batches_.clear();
  underlines_.clear();
  FindLayers(text.effects);
  for (const Layer& layer : layers_) AddLayer(layer, text);
  valid_ = true;
}

// From the bottom to the top: the last effect lies beneath all others, the letters come last.
void TextPicture::FindLayers(const TextEffects& effects) {
  layers_.clear();
  halos_ = 0;
  changes_ = false;
  if (effects.empty()) {
    layers_.emplace_back();
    return;
  }
  std::vector<Halo> halos;
  const auto add = [&](const auto& effect, Point away) {
    halos.push_back({.x = Sixteenth(away.x * grid_.x),
                     .y = Sixteenth(away.y * grid_.y),
                     .blurX = Sixteenth(effect.blurX * grid_.x),
                     .blurY = Sixteenth(effect.blurY * grid_.y),
                     .strength = effect.strength,
                     .alpha = effect.alpha,
                     .times = std::clamp(effect.quality, 1, 15)});
    // Numbered after the push, so halos count from 1 and 0 stays free for the letters. Each layer
    // carries its number, which is why the order can be reversed below.
    layers_.push_back({.halo = static_cast<std::uint8_t>(halos.size()),
                       .colour = WithAlpha(effect.colour, effect.alpha)});
  };
  Layer letters;
  for (const TextEffect& effect : effects) {
    if (const auto* glow = std::get_if<Glow>(&effect)) add(*glow, {});
    if (const auto* shadow = std::get_if<DropShadow>(&effect)) {
      const double angle = shadow->angle * std::numbers::pi / 180;
      // The angle is in degrees: 45 with a distance of 4 moves the shadow by about 2.83 units
      // along both axes.
      add(*shadow, Point{std::cos(angle), std::sin(angle)} * shadow->distance);
    }
    if (const auto* change = std::get_if<ColourMatrix>(&effect)) {
      // At this point layers_ holds only the halos of earlier effects. A colour change therefore
      // reaches those and the letters, but no halo that is added after it.
      for (Layer& layer : layers_) layer.colour = (*change)(layer.colour);
      letters.change = *change * letters.change;
      changes_ = true;
    }
  }
  halos_ = GlyphPages::Get().HalosOf(halos);
  std::reverse(layers_.begin(), layers_.end());
  layers_.push_back(letters);
}

void TextPicture::AddLayer(const Layer& layer, const Shown& text) {
  const auto& styles = text.layout.styles();
  for (std::size_t i = text.firstLine; i < text.endLine; ++i) {
    const TextLayout::Line& line = text.layout.lines()[i];
    Point pen = text.origin + Point{line.x, line.baseline};
    // Glyphs that begin at or beyond the width of the line are left out, and their underline with
    // them.
    const double end = pen.x + line.width;
    std::size_t style = 0;
    for (std::uint32_t at = line.firstGlyph; at < line.endGlyph && pen.x < end; ++at) {
      while (at >= styles[style].endGlyph) ++style;
      const Glyph& glyph = text.layout.glyphs()[at];
      // Without a glyph nothing is painted, yet the pen still advances and the underline runs on.
      if (glyph.id != kNoGlyph) AddGlyph(layer, styles[style], glyph, pen);
      if (styles[style].underline && layer.halo == 0) {
        AddUnderline(styles[style], pen, glyph.advance, layer.change(Opaque(styles[style].colour)));
      }
      pen.x += glyph.advance;
    }
  }
}

void TextPicture::AddGlyph(const Layer& layer, const TextLayout::Style& style, const Glyph& glyph,
                           Point pen) {
  const bool colourful = glyph.face->colourful();
  Point place = pen + Point{glyph.x, glyph.y};
  int shift = 0;
  if (grid_.sharp) {
    // Wide characters and pictures stand on whole pixels, narrow letters also between them: so
    // words keep their rhythm.
    const int shifts = colourful || glyph.advance >= style.size ? 1 : kShifts;
    const Point exact = matrix_ * place;
    // With four shifts, 10.3 becomes 41 quarters: column 10, shift 1. Rounding down keeps the
    // shift within 0 to 3 left of zero too: -0.3 gives column -1, shift 3.
    const int across = base::RoundInt(exact.x * shifts);
    const double column = std::floor(double(across) / shifts), row = base::RoundInt(exact.y);
    shift = across - static_cast<int>(column) * shifts;
    // Back into units, so that the matrix puts the piece on exactly this pixel when it is drawn.
    place = {(column - matrix_.tx) / matrix_.a, (row - matrix_.ty) / matrix_.d};
  }

  GlyphPages& pages = GlyphPages::Get();
  // The key must name everything that alters the painted glyph. Sizes are in 64ths of a pixel:
  // size 12 at scale 1.5 is 18 pixels, or 1152.
  const GlyphPages::Place& found = pages.Find({.face = glyph.face,
                                               .glyph = glyph.id,
                                               .width = base::RoundInt(style.size * grid_.x * 64),
                                               .height = base::RoundInt(style.size * grid_.y * 64),
                                               .halos = layer.halo ? halos_ : std::uint16_t(0),
                                               .halo = layer.halo,
                                               .shift = static_cast<std::uint8_t>(shift),
                                               .italic = style.italic});
  if (found.page < 0) return;
  const double border = grid_.sharp ? 0 : 1;  // of transparent pixels: edges stay soft
  const double x = grid_.sharp ? matrix_.a : grid_.x, y = grid_.sharp ? matrix_.d : grid_.y;
  const double width = found.width + 2 * border, height = found.height + 2 * border;
  // Glyphs with colours of their own cannot take the change through a single colour, so their
  // batch is flagged and Paint applies the matrix. For plain letters the changed colour is worked
  // out here.
  const bool changes = changes_ && colourful && !layer.halo;
  const std::uint32_t own = Opaque(style.colour);
  AddPiece({.page = found.page,
            .version = pages.version(found.page),
            .colour = layer.halo ? layer.colour
                      : changes  ? own
                                 : layer.change(own),
            .changes = changes},
           {{place.x + (found.left - border) / x, place.y + (found.top - border) / y, width / x,
             height / y},
            {found.x - border, found.y - border, width, height}});
}

void TextPicture::AddPiece(const Batch& batch, const Piece& piece) {
  pieces_.push_back(piece);
  const Batch* last = batches_.empty() ? nullptr : &batches_.back();
  // Only neighbours are joined, never reordered, because later pieces lie on top of earlier ones.
  const bool joins = last && last->page == batch.page && last->version == batch.version &&
                     last->colour == batch.colour && last->changes == batch.changes;
  if (!joins) batches_.push_back(batch);
  batches_.back().end = pieces_.size();
}

void TextPicture::AddUnderline(const TextLayout::Style& style, Point pen, double length,
                               std::uint32_t colour) {
  const double pixel = 1 / grid_.y;
  const auto whole = [&](double units) { return std::round(units * grid_.y) * pixel; };
  double top = pen.y + style.size * kUnderlineDepth;
  if (grid_.sharp) {
    // The baseline is rounded to a pixel row first and the depth added in whole pixels, so the
    // line keeps the same distance from the letters wherever the text stands.
    const double row = std::round(matrix_.d * pen.y + matrix_.ty) * pixel - matrix_.ty * pixel;
    top = row + whole(style.size * kUnderlineDepth);
  }
  // At least one pixel thick: size 5 at scale 1 would give 0.3, which rounds to nothing.
  const Rect area{pen.x, top, length, std::max(pixel, whole(style.size * kUnderlineWidth))};
  Underline* last = underlines_.empty() ? nullptr : &underlines_.back();
  // Underlines come glyph by glyph; those that touch grow into one rectangle, with a little
  // tolerance for sums of advances.
  const bool joins = last && last->colour == colour && last->area.y == area.y &&
                     std::abs(last->area.right() - area.x) < 0.01;
  if (joins) {
    last->area.width = area.right() - last->area.x;
  } else {
    underlines_.push_back({area, colour});
  }
}

}  // namespace platform::draw2d
