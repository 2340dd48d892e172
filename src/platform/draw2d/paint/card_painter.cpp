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

// One draw call.
struct CardPainter::Run {
  int layer;         // the target
  unsigned texture;  // 0 = the pages
  gpu::State::Blend blend;
  bool smooth, mipmaps;
  int first;  // index
  int count = 0;
  int effects = -1;  // the first of its effects; -1 = it has none
  int effectCount = 0;
};

// A frame buffer that several pictures use in turn.
struct CardPainter::Buffer {
  gpu::FrameBuffer frame;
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
  for (int row = 0; row < 4; ++row) {
    std::copy_n(&colours.numbers[row * 5], 4, &effect[row * 4]);
    effect[16 + row] = colours.numbers[row * 5 + 4] / 255;
  }
  const auto way = [&](int at, double x, double y, double shift, float start, float share) {
    effect[at] = float(x) * share;
    effect[at + 1] = float(y) * share;
    effect[at + 2] = (float(shift) + start) * share;
  };
  way(20, toMask.a, toMask.c, toMask.tx, mask.x, mask.shareOfX);
  way(24, toMask.b, toMask.d, toMask.ty, mask.y, mask.shareOfY);
  effect[23] = float(mask.layer);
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
  glGetIntegerv(GL_VIEWPORT, viewport_.data());
  width_ = viewport_[2];
  height_ = viewport_[3];
  vertices_.clear();
  indices_.clear();
  runs_.clear();
  effects_.clear();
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

// ---- Gathering

void CardPainter::Fill(const Look& look, const Ink& ink, std::span<const Corner> outline) {
  TextureStore& store = ink.store ? *ink.store : *white_;
  const Place* place = ink.halved ? store.Halved(ink.halved, !look.moving) : store.OnCard();
  if (place) FillFrom(look, *place, ink, outline);
}

void CardPainter::FillFrom(const Look& look, const Place& place, const Ink& ink,
                           std::span<const Corner> outline) {
  Run& run = RunFor(look, place, ink.smooth);
  const auto first = static_cast<std::uint32_t>(vertices_.size());
  Vertex common{};
  common.colour = ink.colour;
  common.layer = static_cast<std::uint16_t>(place.layer);
  if (look.colours || look.mask) common.effect = AddEffect(run, look);
  AddOutline(outline, common, place);
  if (ink.softEdges && look.blend != Blend::None) AddSoftEdges(outline, place, first);
  run.count = static_cast<int>(indices_.size()) - run.first;
  layers_[layer_].drawn = true;
}

CardPainter::Run& CardPainter::RunFor(const Look& look, const Place& place, bool smooth) {
  const gpu::State::Blend blend = BlendOf(look.blend);
  const bool effects = look.colours || look.mask;
  if (!runs_.empty()) {
    Run& last = runs_.back();
    const bool full = effects && last.effectCount == kMostEffects;
    // The program with effects is dear: plain pictures stay out of it.
    if (last.layer == layer_ && last.texture == place.texture && last.blend == blend &&
        last.smooth == smooth && (last.effects >= 0) == effects && !full) {
      return last;
    }
  }
  runs_.push_back({.layer = layer_,
                   .texture = place.texture,
                   .blend = blend,
                   .smooth = smooth,
                   .mipmaps = place.mipmaps,
                   .first = static_cast<int>(indices_.size())});
  return runs_.back();
}

std::uint16_t CardPainter::AddEffect(Run& run, const Look& look) {
  const Place& white = *white_->OnCard();
  const Matrix nowhere{0, 0, 0, 0, 0.5, 0.5};  // always the one white pixel
  const ColourMatrix colours = look.colours ? *look.colours : ColourMatrix();
  const Effect effect =
      look.mask ? EffectOf(colours, MaskPlace(*look.mask->store), look.mask->toStore)
                : EffectOf(colours, white, nowhere);
  if (run.effects < 0) run.effects = static_cast<int>(effects_.size());
  const bool same = run.effectCount > 0 &&
                    std::equal(effect.begin(), effect.end(), effects_.end() - kEffectNumbers);
  if (!same) {
    effects_.insert(effects_.end(), effect.begin(), effect.end());
    ++run.effectCount;
  }
  return static_cast<std::uint16_t>(run.effectCount - 1);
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
  const auto first = static_cast<std::uint32_t>(vertices_.size());
  for (const Corner& corner : outline) {
    Vertex vertex = common;
    vertex.x = corner.x;
    vertex.y = corner.y;
    vertex.depth = corner.depth;
    vertex.u = (corner.u + place.x) * place.shareOfX;
    vertex.v = (corner.v + place.y) * place.shareOfY;
    vertices_.push_back(vertex);
  }
  for (std::uint32_t i = 2; i < outline.size(); ++i) {
    indices_.insert(indices_.end(), {first, first + i - 1, first + i});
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
    const Point sum = before + after;
    // Where both edges meet when each is moved by half a pixel; not far out at sharp corners.
    const double reach = 0.5 / std::max(sum.x * sum.x + sum.y * sum.y, 0.1);
    const Point move = sum * reach;
    Vertex& inner = vertices_[first + i];
    Vertex outer = inner;
    outer.x += float(move.x) * outer.depth;
    outer.y += float(move.y) * outer.depth;
    outer.colour = 0;
    const Point place = at(i) - move, texel = plane.TexelAt(place);
    inner.depth = float(plane.DepthAt(place));
    inner.x = float(place.x) * inner.depth;
    inner.y = float(place.y) * inner.depth;
    inner.u = (float(texel.x) + where.x) * where.shareOfX;
    inner.v = (float(texel.y) + where.y) * where.shareOfY;
    vertices_.push_back(outer);
  }
  for (std::uint32_t i = 0; i < count; ++i) {
    const std::uint32_t next = (i + 1) % count;
    const std::uint32_t a = first + i, b = first + next, c = a + count, d = b + count;
    indices_.insert(indices_.end(), {a, c, d, a, d, b});
  }
}

// ---- Layers

Look CardPainter::BeginLayer(const Look& look) {
  const Rect& shown = look.clip->box();
  const double left = std::floor(shown.x), top = std::floor(shown.y);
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
  best->frame.Bind(width, height);
  const auto found = std::find_if(buffers_.begin(), buffers_.end(),
                                  [&](const auto& buffer) { return buffer.get() == best; });
  return static_cast<int>(found - buffers_.begin());
}

void CardPainter::EndLayer() {
  const Layer layer = layers_[layer_];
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
  const auto alpha = static_cast<std::uint32_t>(layer.look.alpha * 255 + 0.5);
  FillFrom(layer.look, place, {nullptr, alpha * 0x01010101u, true, false}, outline);
}

// ---- Drawing

void CardPainter::Finish() {
  DrawRuns();
  glBindFramebuffer(GL_FRAMEBUFFER, frameBuffer_);
  glViewport(viewport_[0], viewport_[1], viewport_[2], viewport_[3]);
}

void CardPainter::BindTarget(int index) {
  Layer& layer = layers_[index];
  if (index == 0) {
    glBindFramebuffer(GL_FRAMEBUFFER, frameBuffer_);
    glViewport(viewport_[0], viewport_[1], viewport_[2], viewport_[3]);
    return;
  }
  gpu::FrameBuffer& frame = buffers_[layer.buffer]->frame;
  frame.Bind(frame.width(), frame.height());
  if (!layer.cleared) gpu::ClearColour(0, 0, 0, 0);
  layer.cleared = true;
}

void CardPainter::DrawRuns() {
  drawCalls_ = static_cast<int>(runs_.size());
  if (runs_.empty()) return;
  mesh_.Fill(vertices_, indices_);
  glActiveTexture(GL_TEXTURE0 + kPagesUnit);
  glBindTexture(GL_TEXTURE_2D_ARRAY, Pages::all().id());
  gpu::Sampling{}.Bind(kPagesUnit);
  int target = -1;
  for (const Run& run : runs_) {
    if (run.layer != target) {
      gpu::State{.blend = run.blend}.Apply();
      BindTarget(run.layer);
    }
    target = run.layer;
    gpu::State{.blend = run.blend, .alpha = target != 0}.Apply();
    CardProgram& program = ProgramFor(run.texture == 0, run.effects >= 0);
    program.Use();
    if (target == 0) {
      program.program.Set(program.target, {2.f / float(width_), -2.f / float(height_), -1, 1});
    } else {
      const Rect& box = layers_[target].box;
      const gpu::FrameBuffer& frame = buffers_[layers_[target].buffer]->frame;
      const float x = 2.f / float(frame.width()), y = 2.f / float(frame.height());
      program.program.Set(program.target, {x, y, -1 - float(box.x) * x, -1 - float(box.y) * y});
    }
    if (run.effects >= 0) {
      program.program.SetVectors(
          program.effects,
          std::span(effects_).subspan(run.effects, run.effectCount * kEffectNumbers));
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
