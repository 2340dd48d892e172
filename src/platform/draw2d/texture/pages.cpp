/*
 * Places many small pictures on the layers of one texture array. A layer is divided into shelves,
 * a shelf into spans; Take and Give change this bookkeeping alone, without touching the graphics
 * card. The texture catches up in MakeRoom, which runs whenever id() is asked for, so Write,
 * WritePart and Halve find their layer there. Those need a current context. A picture has a border
 * that repeats its edge, and a Place tells the position inside of that border.
 */
#include "platform/draw2d/texture/pages.h"

#include <GLES3/gl3.h>

#include <algorithm>

#include "platform/draw2d/gpu/frame_buffer.h"
#include "platform/draw2d/gpu/read_from.h"

namespace platform::draw2d {
namespace {

// What the screens of a long evening take together. They are made at once: a renderer on the
// processor clears each of them, which takes it 9 ms, and all of them anew when there are more.
constexpr int kUsualLayers = 8;
constexpr int kStep = 8;  // heights of shelves, so that pictures of nearly one height share them

// Rounds up to the next step: 21 becomes 24, 24 stays.
int ShelfHeight(int height) { return std::min(Pages::kSide, (height + kStep - 1) / kStep * kStep); }

}  // namespace

Pages& Pages::all() {
  // Never deleted, so its texture is not torn down while the program exits.
  static auto* pages = new Pages;
  return *pages;
}

// A used shelf of about the right height, else an empty one, else whatever is high enough.
Pages::Choice Pages::Choose(int width, int height) const {
  Choice best;
  for (int layer = 0; layer < layers(); ++layer) {
    for (std::size_t i = 0; i < layers_[layer].size(); ++i) {
      const Shelf& shelf = layers_[layer][i];
      if (shelf.height < height) continue;
      const bool room = std::any_of(shelf.spans.begin(), shelf.spans.end(), [&](const Span& span) {
        return !span.used && span.width >= width;
      });
      if (!room) continue;
      // Ranks the candidates in three groups. Well-fitting used shelves count their spare height,
      // which is below kSide; empty ones begin at kSide, earlier layers first; much too high ones
      // begin at 2 * kSide. For a height of 20, a used shelf of 24 wastes 4, while one of 48
      // wastes 28, more than 18, and comes last.
      int waste = shelf.height - height;
      if (shelf.empty()) {
        waste = kSide + layer;  // is cut to size
      } else if (waste > height / 2 + kStep) {
        waste += 2 * kSide;
      }
      // Among equals the first one found stays.
      if (best.layer < 0 || waste < best.waste) best = {layer, i, waste};
    }
  }
  return best;
}

bool Pages::hasRoom(int width, int height) const {
  // Below the usual number of layers Take may add one, so there is no need to search.
  return fits(width, height) &&
         (layers() < kUsualLayers || Choose(width + 2 * kBorder, height + 2 * kBorder).layer >= 0);
}

Pages::Place Pages::Take(int width, int height) {
  const int wide = width + 2 * kBorder, high = height + 2 * kBorder;
  Choice choice = Choose(wide, high);
  // A new layer is one empty shelf with one free span over the full width. The size with its
  // border must not exceed kSide, for the search below counts on finding a span.
  if (choice.layer < 0) {
    layers_.push_back({{0, kSide, {{0, kSide, false}}}});
    choice = {layers() - 1, 0, 0};
  }
  Layer& layer = layers_[choice.layer];
  if (layer[choice.shelf].empty()) {
    // A copy, because the insertion below moves the shelves.
    const Shelf old = layer[choice.shelf];
    const int own = std::min(old.height, ShelfHeight(high));
    layer[choice.shelf].height = own;
    // The rest becomes an empty shelf of its own: one of 100 at y = 0, cut to 24, leaves 76 at y =
    // 24.
    if (own < old.height) {
      layer.insert(layer.begin() + choice.shelf + 1,
                   {old.y + own, old.height - own, {{0, kSide, false}}});
    }
  }
  // Taken after the insertion, which may have moved the shelves in memory.
  Shelf& shelf = layer[choice.shelf];
  const auto span = std::find_if(shelf.spans.begin(), shelf.spans.end(),
                                 [&](const Span& one) { return !one.used && one.width >= wide; });
  // Computed before the span is overwritten with its used part.
  const Span rest{span->x + wide, span->width - wide, false};
  *span = {span->x, wide, true};
  // Must be built before the insertion, which makes `span` invalid.
  const Place place{choice.layer, span->x + kBorder, shelf.y + kBorder, width, height};
  if (rest.width > 0) shelf.spans.insert(span + 1, rest);
  return place;
}

void Pages::Give(const Place& place) {
  // A Place without a layer was never taken, so there is nothing to give back.
  if (place.layer < 0) return;
  Layer& layer = layers_[place.layer];
  // Shelf and span are found by their position alone, so the Place must be as Take returned it and
  // still be taken.
  const auto shelf = std::find_if(layer.begin(), layer.end(),
                                  [&](const Shelf& one) { return one.y == place.y - kBorder; });
  auto& spans = shelf->spans;
  auto span = std::find_if(spans.begin(), spans.end(),
                           [&](const Span& one) { return one.x == place.x - kBorder; });
  span->used = false;
  // Free neighbours are joined at once, so two free spans never lie side by side and wide pictures
  // find room again. The right one goes first, as erasing it leaves `span` valid.
  if (span + 1 != spans.end() && !(span + 1)->used) {
    span->width += (span + 1)->width;
    spans.erase(span + 1);
  }
  if (span != spans.begin() && !(span - 1)->used) {
    (span - 1)->width += span->width;
    spans.erase(span);
  }
  // A shelf that has become empty joins its empty neighbours in the same way: 24 between empty
  // ones of 8 and 60 becomes 92, which can be cut anew.
  if (!shelf->empty()) return;
  auto here = shelf;
  if (here + 1 != layer.end() && (here + 1)->empty()) {
    here->height += (here + 1)->height;
    layer.erase(here + 1);
  }
  if (here != layer.begin() && (here - 1)->empty()) {
    (here - 1)->height += here->height;
    layer.erase(here);
  }
}

unsigned Pages::id() {
  // May replace the texture, so an id from before a Take should not be kept.
  MakeRoom();
  return texture_.id();
}

bool Pages::MakeRoom() {
  // Without a living texture there is nothing to carry over, and Grow then copies no layer.
  if (!texture_.alive()) layersThere_ = 0;
  if (layersThere_ >= std::max(layers(), 1)) return false;
  // One layer is made alone; the second brings the usual number at once. 1 gives 1, 2 gives 8, 9
  // gives 9.
  Grow(layers() > 1 ? std::max(layers(), kUsualLayers) : 1);
  return true;
}

void Pages::Grow(int layers) {
  gpu::Object old(gpu::Object::Kind::Texture);
  // `old` now holds the former texture, from which the layers are copied below.
  old.Swap(texture_);
  texture_.Make();
  glActiveTexture(GL_TEXTURE0 + gpu::kScratchUnit);
  glBindTexture(GL_TEXTURE_2D_ARRAY, texture_.id());
  // Storage made this way has a fixed size, which is why growing needs a new texture.
  glTexStorage3D(GL_TEXTURE_2D_ARRAY, 1, GL_RGBA8, kSide, kSide, layers);
  for (int layer = 0; layer < layersThere_; ++layer) {
    const gpu::ReadFrom reading(old.id(), layer);
    // Copies from the framebuffer that is bound for reading, so `reading` has to live during this
    // call.
    glCopyTexSubImage3D(GL_TEXTURE_2D_ARRAY, 0, 0, 0, layer, 0, 0, kSide, kSide);
  }
  layersThere_ = layers;
}

// In strips that stay in the processor's cache.
void Pages::Write(const Place& place, const Row& row) {
  constexpr int kStrip = 32;
  const int width = place.width + 2 * kBorder, height = place.height + 2 * kBorder;
  // Includes the border, so that WritePart can start at its corner.
  const Place whole{place.layer, place.x - kBorder, place.y - kBorder, width, height};
  std::vector<std::uint8_t> strip(std::size_t{4} * width * std::min(height, kStrip));
  for (int y = 0; y < height; y += kStrip) {
    const int rows = std::min(kStrip, height - y);
    for (int i = 0; i < rows; ++i) {
      std::uint8_t* into = strip.data() + std::size_t{4} * i * width;
      // Rows above and below the picture ask for its first or last row again, which fills the
      // border there.
      row(std::clamp(y + i - kBorder, 0, place.height - 1), into + 4 * kBorder);
      std::copy_n(into + 4 * kBorder, 4, into);
      // `width` counts both borders, so width - 2 is the last pixel of the picture. These two
      // copies rely on a border of one pixel.
      std::copy_n(into + 4 * (width - 2), 4, into + 4 * (width - 1));
    }
    WritePart(whole, 0, y, width, rows, strip.data());
  }
}

void Pages::WritePart(const Place& place, int x, int y, int width, int height,
                      const std::uint8_t* pixels) {
  // Asked for before the binding, since id() may make a new texture and bind it.
  const unsigned texture = id();
  glActiveTexture(GL_TEXTURE0 + gpu::kScratchUnit);
  glBindTexture(GL_TEXTURE_2D_ARRAY, texture);
  glTexSubImage3D(GL_TEXTURE_2D_ARRAY, 0, place.x + x, place.y + y, place.layer, width, height, 1,
                  GL_RGBA, GL_UNSIGNED_BYTE, pixels);
}

bool Pages::Rehearse() {
  // Stores the current context and compares it with the one before, so the rest runs again when
  // the context has changed.
  if (std::exchange(rehearsed_, gpu::context()) == gpu::context()) return false;
  // A real Halve on two small places; both are given back, so no picture occupies them afterwards.
  const Place whole = Take(16, 16), half = Take(8, 8);
  Halve(whole, half);
  Give(half);
  Give(whole);
  return true;
}

void Pages::Halve(const Place& from, const Place& half) {
  static auto* scratch = new gpu::FrameBuffer;
  GLint target = 0;
  std::array<GLint, 4> view;
  // Remembered here and restored at the end, because the caller may be in the middle of drawing to
  // another target.
  glGetIntegerv(GL_DRAW_FRAMEBUFFER_BINDING, &target);
  glGetIntegerv(GL_VIEWPORT, view.data());
  // Must precede the reading below, as it may replace the texture.
  const unsigned pages = id();
  scratch->Bind(half.width + 2 * kBorder, half.height + 2 * kBorder);
  // The scissor test would cut the blits.
  glDisable(GL_SCISSOR_TEST);
  {
    const gpu::ReadFrom reading(pages, from.layer);
    // The picture and the border around it, which repeats its edge.
    struct Range {
      int from, to, start, end;
    };
    // Three stretches along one axis: the first pixel for the border, the picture, the last pixel
    // for the other border. With at = 10, length 16, small 8 and a border of 1, 10..11 goes to
    // 0..1, 10..26 to 1..9 and 25..26 to 9..10.
    const auto ranges = [](int at, int length, int small) {
      return std::array<Range, 3>{{{at, at + 1, 0, kBorder},
                                   {at, at + length, kBorder, kBorder + small},
                                   {at + length - 1, at + length, kBorder + small, small + 2}}};
    };
    for (const Range& y : ranges(from.y, from.height, half.height)) {
      for (const Range& x : ranges(from.x, from.width, half.width)) {
        // At exactly half the size, the linear filter takes the mean of 2 x 2 pixels.
        glBlitFramebuffer(x.from, y.from, x.to, y.to, x.start, y.start, x.end, y.end,
                          GL_COLOR_BUFFER_BIT, GL_LINEAR);
      }
    }
  }
  {
    // The result goes through the scratch buffer, so the pages are not read and written in one
    // step, even if both places are on one layer.
    const gpu::ReadFrom reading(scratch->colourTexture());
    glActiveTexture(GL_TEXTURE0 + gpu::kScratchUnit);
    glBindTexture(GL_TEXTURE_2D_ARRAY, pages);
    glCopyTexSubImage3D(GL_TEXTURE_2D_ARRAY, 0, half.x - kBorder, half.y - kBorder, half.layer, 0,
                        0, scratch->width(), scratch->height());
  }
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, GLuint(target));
  glViewport(view[0], view[1], view[2], view[3]);
}

}  // namespace platform::draw2d
