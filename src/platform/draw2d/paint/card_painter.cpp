/*
 * Turns fills into vertices, indices and runs, and sends them to the card in one go when the
 * picture is finished. Begin reads the bound target and starts an empty picture, Fill and the two
 * layer methods add to it, and Finish draws the runs in the order they were gathered. A layer
 * gathers into the same lists, but its runs go to a frame buffer of its own; EndLayer then adds
 * one more run that draws this buffer into the layer around it. Drawing waits until Finish, so the
 * buffers named by runs must not be reused before it.
 */
#include "platform/draw2d/paint/card_painter.h"

#include <GLES3/gl3.h>

#include <algorithm>
#include <cmath>
#include <cstddef>

#include "platform/draw2d/gpu/frame_buffer.h"
#include "platform/draw2d/gpu/sampling.h"
#include "platform/draw2d/gpu/state.h"
#include "platform/draw2d/paint/card_programs.h"
#include "platform/draw2d/paint/slope.h"

namespace platform::draw2d {

// The constructor describes this layout to the mesh by offsets, so a change of fields has to be
// made there and in the vertex program too. x and y are already multiplied by depth.
struct CardPainter::Vertex {
  bool operator==(const Vertex&) const = default;

  float x, y, depth, u, v;
  std::uint32_t colour;
  std::uint16_t layer, effect;
};

// One draw call.
struct CardPainter::Run {
  bool operator==(const Run&) const = default;

  int layer;         // the target
  unsigned texture;  // 0 = the pages
  gpu::State::Blend blend;
  bool smooth, mipmaps;
  int first;  // index
  int count = 0;
  int effects = -1;  // the first of its effects; -1 = it has none
  int effectCount = 0;
};

// All that is gathered, and which pixels it shows.
struct CardPainter::Picture {
  bool operator==(const Picture&) const = default;
  void Clear() {
    vertices.clear();
    indices.clear();
    runs.clear();
    effects.clear();
    contents.clear();
  }

  std::array<int, 4> viewport{};
  std::vector<Vertex> vertices;
  std::vector<std::uint32_t> indices;
  std::vector<Run> runs;
  std::vector<float> effects;
  std::vector<std::uint32_t> contents;  // of its textures, in the order of their use
};

// A frame buffer that several pictures use in turn.
struct CardPainter::Buffer {
  gpu::FrameBuffer frame;
  // Set until the next Begin, even after the layer has ended, because its pixels are drawn and
  // read only in Finish.
  bool used = false;
};

struct CardPainter::Layer {
  Rect box;            // whole pixels of the picture
  Look look = {};      // of the whole
  int outer = 0;       // the layer around it
  int buffer = -1;     // none: the picture itself, or nothing of it shows
  bool drawn = false;  // something is in it
  bool cleared = false;
};

namespace {

using Effect = std::array<float, kEffectNumbers>;

// As the programs read it: four rows of factors, the offsets, and the way from a pixel of the
// target to the mask.
Effect EffectOf(const ColourMatrix& colours, const TextureStore::Place& mask,
                const Matrix& toMask) {
  Effect effect;
  // ColourMatrix keeps four rows of five numbers, the fifth being the offset. Offsets are divided
  // by 255 since the program works from 0 to 1: 51 becomes 0.2.
  for (int row = 0; row < 4; ++row) {
    std::copy_n(&colours.numbers[row * 5], 4, &effect[row * 4]);
    effect[16 + row] = colours.numbers[row * 5 + 4] / 255;
  }
  // Moves the result to the mask's place in its page and turns texels into shares of the page.
  // With factor 1, no shift, a start of 64 and a share of 1/1024, pixel 32 reads (32 + 64) / 1024
  // = 0.09375.
  const auto way = [&](int at, double x, double y, double shift, float start, float share) {
    effect[at] = float(x) * share;
    effect[at + 1] = float(y) * share;
    effect[at + 2] = (float(shift) + start) * share;
  };
  way(20, toMask.a, toMask.c, toMask.tx, mask.x, mask.shareOfX);
  way(24, toMask.b, toMask.d, toMask.ty, mask.y, mask.shareOfY);
  effect[23] = float(mask.layer);
  // Not read by the program, but set so that equal effects compare equal in AddEffect and in
  // changed.
  effect[27] = 0;
  return effect;
}

constexpr int kBufferStep = 64;  // sizes are rounded up, so that buffers are used again

gpu::State::Blend BlendOf(Blend blend) {
  switch (blend) {
    case Blend::None:
      return gpu::State::Blend::None;
    case Blend::Screen:
      return gpu::State::Blend::Screen;
    case Blend::Add:
      return gpu::State::Blend::Add;
    case Blend::Erase:
      return gpu::State::Blend::Erase;
    default:
      return gpu::State::Blend::Alpha;
  }
}

}  // namespace

CardPainter::CardPainter()
    : white_(MakeRef<TextureStore>(1, 1, TextureOptions{.keep = true})),
      picture_(std::make_unique<Picture>()),
      last_(std::make_unique<Picture>()),
      mesh_({{.place = 0, .numbers = 3},
             {.place = 1, .numbers = 2, .offset = offsetof(Vertex, u)},
             {.place = 2,
              .numbers = 4,
              .type = gpu::Attribute::Type::Byte,
              .share = true,
              .offset = offsetof(Vertex, colour)},
             {.place = 3,
              .numbers = 2,
              .type = gpu::Attribute::Type::Short,
              .offset = offsetof(Vertex, layer)}},
            sizeof(Vertex), gpu::Mesh::Filled::Often) {
  white_->Update(MakeRef<Bitmap>(1, 1, kWhite));
}

CardPainter::~CardPainter() = default;

Look CardPainter::Begin() {
  glGetIntegerv(GL_DRAW_FRAMEBUFFER_BINDING, &frameBuffer_);
  std::swap(picture_, last_);
  picture_->Clear();
  glGetIntegerv(GL_VIEWPORT, picture_->viewport.data());
  width_ = picture_->viewport[2];
  height_ = picture_->viewport[3];
  covers_ = false;
  layers_.clear();
  const Rect target{0, 0, double(width_), double(height_)};
  layers_.push_back({target});
  layer_ = 0;
  for (const auto& buffer : buffers_) buffer->used = false;
  clip_ = ClipArea(target);
  Look look;
  look.clip = &clip_;
  return look;
}

// Compares corners, runs, effects, contents and viewport, so it is of use between the end of
// gathering and the next Begin. The frame buffer drawn into is not compared.
bool CardPainter::changed() const { return *picture_ != *last_; }

// ---- Gathering

// Whether it fills the whole target and nothing shines through.
bool CardPainter::Covers(const Look& look, const Ink& ink, std::span<const Corner> outline) const {
  const bool plain = layer_ == 0 && !look.colours && !look.mask && ink.colour >> 24 == 255 &&
                     (look.blend == Blend::Normal || look.blend == Blend::None);
  if (!plain || ink.softEdges || outline.size() != 4) return false;  // with soft edges it may lean
  constexpr float kFills = 0.4f;  // a pixel is filled when its center is
  // Corners 0 and 2 lie opposite each other. At a width of 100 the left edge must be below 0.4 and
  // the right above 99.6, so the centers at 0.5 and 99.5 are inside. An outline that starts at
  // another corner fails here and is drawn on top as usual.
  const Corner &first = outline[0], &last = outline[2];
  const bool whole = first.x < kFills && first.y < kFills && last.x > float(width_) - kFills &&
                     last.y > float(height_) - kFills;
  if (!whole || !ink.store) return whole;
  // When it is stretched, what stands beside it in its sheet is mixed into its edge.
  constexpr double kUnseen = 1.0 / 255;
  // How far beyond the shown texels the card reads at the edge. 50 texels on 100 pixels put the
  // first sample 0.25 from the edge, so about 0.5 - 0.25 - 1/255 = 0.246 is added; unstretched it
  // is 0. With halved at 2, four texels are added.
  const auto beside = [&](double texels, int pixels) {
    return ink.halved ? 1 << ink.halved : std::max(0.0, 0.5 - texels / pixels / 2 - kUnseen);
  };
  const double width = std::abs(last.u - first.u), height = std::abs(last.v - first.v);
  const double x = beside(width, width_), y = beside(height, height_);
  return ink.store->solid().Hold({std::min(first.u, last.u) - x, std::min(first.v, last.v) - y,
                                  width + 2 * x, height + 2 * y});
}

void CardPainter::Fill(const Look& look, const Ink& ink, std::span<const Corner> outline) {
  TextureStore& store = ink.store ? *ink.store : *white_;
  const Place* place = ink.halved ? store.Halved(ink.halved, !look.moving) : store.OnCard();
  if (!place) return;
  // Covers demands layer 0, so no open layer loses its runs here. This has to come before
  // FillFrom, or the covering picture would be dropped as well.
  if (skipsCovered && Covers(look, ink, outline)) {
    picture_->Clear();
    covers_ = true;
  }
  FillFrom(look, *place, ink, outline);
}

void CardPainter::FillFrom(const Look& look, const Place& place, const Ink& ink,
                           std::span<const Corner> outline) {
  Note(place);
  // The run notes the present end of the indices as its first, so it is sought before corners are
  // added. The reference holds because nothing below adds another run.
  Run& run = RunFor(look, place, ink.smooth);
  const auto first = static_cast<std::uint32_t>(picture_->vertices.size());
  Vertex common{};
  common.colour = ink.colour;
  common.layer = static_cast<std::uint16_t>(place.layer);
  if (look.colours || look.mask) common.effect = AddEffect(run, look);
  AddOutline(outline, common, place);
  // Blend None does not mix with what lies below, so a fading edge would leave a see-through rim;
  // the outline stays hard.
  if (ink.softEdges && look.blend != Blend::None) AddSoftEdges(outline, place, first);
  run.count = static_cast<int>(picture_->indices.size()) - run.first;
  layers_[layer_].drawn = true;
}

CardPainter::Run& CardPainter::RunFor(const Look& look, const Place& place, bool smooth) {
  const gpu::State::Blend blend = BlendOf(look.blend);
  const bool effects = look.colours || look.mask;
  if (!picture_->runs.empty()) {
    Run& last = picture_->runs.back();
    // A full run takes no more effects, not even one equal to its last. Only the last run is ever
    // extended, which keeps the order of drawing.
    const bool full = effects && last.effectCount == kMostEffects;
    // The program with effects is dear: plain pictures stay out of it.
    if (last.layer == layer_ && last.texture == place.texture && last.blend == blend &&
        last.smooth == smooth && (last.effects >= 0) == effects && !full) {
      return last;
    }
  }
  picture_->runs.push_back({.layer = layer_,
                            .texture = place.texture,
                            .blend = blend,
                            .smooth = smooth,
                            .mipmaps = place.mipmaps,
                            .first = static_cast<int>(picture_->indices.size())});
  return picture_->runs.back();
}

std::uint16_t CardPainter::AddEffect(Run& run, const Look& look) {
  const Matrix nowhere{0, 0, 0, 0, 0.5, 0.5};  // always the one white pixel
  const Place mask = look.mask ? MaskPlace(*look.mask->store) : *white_->OnCard();
  Note(mask);
  const Effect effect = EffectOf(look.colours ? *look.colours : ColourMatrix(), mask,
                                 look.mask ? look.mask->toStore : nowhere);
  if (run.effects < 0) run.effects = static_cast<int>(picture_->effects.size());
  // Only the last effect of this run is compared. One of an earlier run cannot be shared, since
  // numbers count from the start of the run: its third effect is 2.
  const bool same = run.effectCount > 0 && std::equal(effect.begin(), effect.end(),
                                                      picture_->effects.end() - kEffectNumbers);
  if (!same) {
    picture_->effects.insert(picture_->effects.end(), effect.begin(), effect.end());
    ++run.effectCount;
  }
  return static_cast<std::uint16_t>(run.effectCount - 1);
}

void CardPainter::Note(const Place& place) {
  auto& contents = picture_->contents;
  // Only neighbours are merged: A, A, B, A is noted as A, B, A.
  if (contents.empty() || contents.back() != place.content) contents.push_back(place.content);
}

// Masks are read from the pages; one that stands alone has a copy there.
CardPainter::Place CardPainter::MaskPlace(TextureStore& store) {
  const Place* own = store.OnCard();
  if (!own || own->texture == 0) return own ? *own : *white_->OnCard();
  std::erase_if(masks_, [](const auto& entry) { return !entry.first; });
  for (const auto& [original, copy] : masks_) {
    if (original.get() != &store) continue;
    const Place* place = copy->OnCard();
    return place ? *place : *white_->OnCard();
  }
  Ref<Bitmap> bitmap = store.ToBitmap();
  auto copy = MakeRef<TextureStore>(store.width(), store.height(), TextureOptions{});
  copy->Update(bitmap);
  masks_.emplace_back(&store, copy);
  const Place* place = copy->OnCard();
  return place ? *place : *white_->OnCard();
}

void CardPainter::AddOutline(std::span<const Corner> outline, const Vertex& common,
                             const Place& place) {
  const auto first = static_cast<std::uint32_t>(picture_->vertices.size());
  for (const Corner& corner : outline) {
    Vertex vertex = common;
    vertex.x = corner.x;
    vertex.y = corner.y;
    vertex.depth = corner.depth;
    vertex.u = (corner.u + place.x) * place.shareOfX;
    vertex.v = (corner.v + place.y) * place.shareOfY;
    picture_->vertices.push_back(vertex);
  }
  // A fan around the first corner, right for convex outlines: four corners give 0 1 2 and 0 2 3,
  // and fewer than three give nothing.
  for (std::uint32_t i = 2; i < outline.size(); ++i) {
    picture_->indices.insert(picture_->indices.end(), {first, first + i - 1, first + i});
  }
}

// Draws the outline in by half a pixel and lets it fade out over one.
void CardPainter::AddSoftEdges(std::span<const Corner> outline, const Place& where,
                               std::uint32_t first) {
  const TexturePlane plane(outline);
  if (plane.area == 0) return;
  const auto count = static_cast<std::uint32_t>(outline.size());
  const auto at = [&](std::uint32_t i) {
    const Corner& corner = outline[i % count];
    return Point{corner.x / corner.depth, corner.y / corner.depth};
  };
  // Twice the area, with a sign that tells which way round the corners go. With it, outward points
  // away from the inside for both directions.
  double turning = 0;
  for (std::uint32_t i = 0; i < count; ++i) {
    turning += at(i).x * at(i + 1).y - at(i + 1).x * at(i).y;
  }
  const double side = turning < 0 ? -0.5 : 0.5;
  const auto outward = [&](std::uint32_t from, std::uint32_t to) {
    const Point way = at(to) - at(from);
    const double length = std::max(std::hypot(way.x, way.y), 1e-6);
    return Point{way.y / length, -way.x / length} * side;
  };
  for (std::uint32_t i = 0; i < count; ++i) {
    const Point before = outward(i + count - 1, i), after = outward(i, i + 1);
    // At a right angle the two halves add up to, say, (-0.5, -0.5), whose square is 0.5; reach is
    // then 1 and both edges move by half a pixel. The limit of 0.1 keeps the move below 1.6
    // pixels.
    const Point sum = before + after;
    // Where both edges meet when each is moved by half a pixel; not far out at sharp corners.
    const double reach = 0.5 / std::max(sum.x * sum.x + sum.y * sum.y, 0.1);
    const Point move = sum * reach;
    // The outer corner is copied before the inner one moves, so it keeps the texel and depth of
    // the true corner. It is added last, since push_back may move the vertices and leave inner
    // dangling.
    Vertex& inner = picture_->vertices[first + i];
    Vertex outer = inner;
    outer.x += float(move.x) * outer.depth;
    outer.y += float(move.y) * outer.depth;
    outer.colour = 0;
    // Drawn in, the corner shows another point of the picture, so texel and depth are worked out
    // anew; otherwise the picture would shrink along with its edge.
    const Point place = at(i) - move, texel = plane.TexelAt(place);
    inner.depth = float(plane.DepthAt(place));
    inner.x = float(place.x) * inner.depth;
    inner.y = float(place.y) * inner.depth;
    inner.u = (float(texel.x) + where.x) * where.shareOfX;
    inner.v = (float(texel.y) + where.y) * where.shareOfY;
    picture_->vertices.push_back(outer);
  }
  for (std::uint32_t i = 0; i < count; ++i) {
    const std::uint32_t next = (i + 1) % count;
    // The outer corners follow the inner ones directly, so AddSoftEdges has to come right after
    // AddOutline. With four corners the last edge joins 3 and 0 to 7 and 4.
    const std::uint32_t a = first + i, b = first + next, c = a + count, d = b + count;
    picture_->indices.insert(picture_->indices.end(), {a, c, d, a, d, b});
  }
}

// ---- Layers

Look CardPainter::BeginLayer(const Look& look) {
  const Rect& shown = look.clip->box();
  const double left = std::floor(shown.x), top = std::floor(shown.y);
  // Rounded outwards to whole pixels: a clip from 10.3 to 20.6 gives a box from 10 to 21.
  const Rect box{left, top, std::ceil(shown.right()) - left, std::ceil(shown.bottom()) - top};
  layers_.push_back({.box = box, .look = look, .outer = layer_});
  layer_ = static_cast<int>(layers_.size()) - 1;
  if (!box.empty()) layers_.back().buffer = OpenBuffer(int(box.width), int(box.height));
  return look.Inside();
}

int CardPainter::OpenBuffer(int width, int height) {
  const auto round = [](int size) { return (size + kBufferStep - 1) / kBufferStep * kBufferStep; };
  width = round(width);
  height = round(height);
  Buffer* best = nullptr;  // of the right size, else any
  for (const auto& buffer : buffers_) {
    if (buffer->used) continue;
    best = buffer.get();
    if (best->frame.width() == width && best->frame.height() == height) break;
  }
  if (!best) best = buffers_.emplace_back(std::make_unique<Buffer>()).get();
  best->used = true;
  // Sized now because EndLayer needs the rounded size for its shares. This also changes what is
  // bound, which Finish puts right.
  best->frame.Bind(width, height);
  const auto found = std::find_if(buffers_.begin(), buffers_.end(),
                                  [&](const auto& buffer) { return buffer.get() == best; });
  return static_cast<int>(found - buffers_.begin());
}

void CardPainter::EndLayer() {
  const Layer layer = layers_[layer_];
  // Set back first, so that the run added below belongs to the layer around.
  layer_ = layer.outer;
  if (!layer.drawn) return;
  const gpu::FrameBuffer& frame = buffers_[layer.buffer]->frame;
  const Place place{.texture = frame.colourTexture(),
                    .shareOfX = 1.f / float(frame.width()),
                    .shareOfY = 1.f / float(frame.height())};
  const Rect& box = layer.box;
  const auto x = float(box.x), y = float(box.y);
  const auto width = float(box.width), height = float(box.height);
  const std::array<Corner, 4> outline = {{{x, y, 1, 0, 0},
                                          {x + width, y, 1, width, 0},
                                          {x + width, y + height, 1, width, height},
                                          {x, y + height, 1, 0, height}}};
  // Colours are multiplied by alpha, so all four bytes are scaled alike: 0.5 gives 128, or
  // 0x80808080.
  const auto alpha = static_cast<std::uint32_t>(layer.look.alpha * 255 + 0.5);
  FillFrom(layer.look, place, {nullptr, alpha * 0x01010101u, true, false}, outline);
}

// ---- Drawing

void CardPainter::Finish() {
  DrawRuns();
  const auto& view = picture_->viewport;
  // Also needed without any runs, as OpenBuffer may have bound another frame buffer.
  glBindFramebuffer(GL_FRAMEBUFFER, frameBuffer_);
  glViewport(view[0], view[1], view[2], view[3]);
}

void CardPainter::BindTarget(int index) {
  Layer& layer = layers_[index];
  if (index == 0) {
    const auto& view = picture_->viewport;
    glBindFramebuffer(GL_FRAMEBUFFER, frameBuffer_);
    glViewport(view[0], view[1], view[2], view[3]);
    return;
  }
  gpu::FrameBuffer& frame = buffers_[layer.buffer]->frame;
  frame.Bind(frame.width(), frame.height());
  // Cleared on the first visit only: after an inner layer the runs of this one go on over what it
  // already holds.
  if (!layer.cleared) gpu::ClearColour(0, 0, 0, 0);
  layer.cleared = true;
}

void CardPainter::DrawRuns() {
  drawCalls_ = static_cast<int>(picture_->runs.size());
  if (picture_->runs.empty()) return;
  mesh_.Fill(picture_->vertices, picture_->indices);
  glActiveTexture(GL_TEXTURE0 + kPagesUnit);
  glBindTexture(GL_TEXTURE_2D_ARRAY, Pages::all().id());
  gpu::Sampling{}.Bind(kPagesUnit);
  int target = -1;
  // An inner layer's runs stand before the run that shows it, so its buffer is filled by the time
  // it is read.
  for (const Run& run : picture_->runs) {
    if (run.layer != target) {
      gpu::State{.blend = run.blend}.Apply();
      BindTarget(run.layer);
    }
    target = run.layer;
    gpu::State{.blend = run.blend, .alpha = target != 0}.Apply();
    CardProgram& program = ProgramFor(run.texture == 0, run.effects >= 0);
    program.Use();
    if (target == 0) {
      // Pixel 0 goes to -1 and pixel 200 of 200 to 1; y is turned over, as rows count down from
      // the top.
      program.program.Set(program.target, {2.f / float(width_), -2.f / float(height_), -1, 1});
    } else {
      const Rect& box = layers_[target].box;
      const gpu::FrameBuffer& frame = buffers_[layers_[target].buffer]->frame;
      const float x = 2.f / float(frame.width()), y = 2.f / float(frame.height());
      // The box begins at the corner of the buffer, hence the shift. y is not turned over here:
      // row 0 then lies at v = 0, as the outline in EndLayer expects.
      program.program.Set(program.target, {x, y, -1 - float(box.x) * x, -1 - float(box.y) * y});
    }
    if (run.effects >= 0) {
      program.program.SetVectors(
          program.effects,
          std::span(picture_->effects).subspan(run.effects, run.effectCount * kEffectNumbers));
    }
    glActiveTexture(GL_TEXTURE0 + kPictureUnit);
    if (run.texture == 0) {
      glBindTexture(GL_TEXTURE_2D_ARRAY, Pages::all().id());
    } else {
      glBindTexture(GL_TEXTURE_2D, run.texture);
    }
    gpu::Sampling{.smooth = run.smooth, .mipmaps = run.mipmaps && run.smooth}.Bind(kPictureUnit);
    mesh_.Draw(run.first, run.count);
  }
}

}  // namespace platform::draw2d
