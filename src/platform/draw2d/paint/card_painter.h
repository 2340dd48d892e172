// card_painter.h
// Draws on the graphics card. A picture is gathered first and then drawn in a few calls: all that
// follows one another and shares a texture (mostly the pages) and a way of blending is one of them.
#pragma once

#include <memory>
#include <vector>

#include "platform/draw2d/gpu/mesh.h"
#include "platform/draw2d/paint/painter.h"
#include "platform/draw2d/texture/texture_store.h"

namespace platform::draw2d {

class CardPainter : public Painter {
 public:
  CardPainter();
  ~CardPainter() override;

  // What lies below a picture that covers the whole target is left out.
  bool skipsCovered = false;

  // Draws into what is bound, with its viewport. The look is that of the whole target; it holds
  // until the next `Begin`.
  Look Begin();
  // What was gathered differs from the picture before.
  bool changed() const;
  // Nothing shows through it; known only to who skips.
  bool covers() const { return covers_; }
  void Finish();

  // Of the present target, in pixels.
  int width() const { return width_; }
  int height() const { return height_; }
  // Of the last picture.
  int drawCalls() const { return drawCalls_; }

  Look BeginLayer(const Look& look) override;
  void EndLayer() override;

 protected:
  void Fill(const Look& look, const Ink& ink, std::span<const Corner> outline) override;

 private:
  using Place = TextureStore::Place;
  struct Vertex;
  struct Run;
  struct Picture;
  struct Layer;
  struct Buffer;

  bool Covers(const Look& look, const Ink& ink, std::span<const Corner> outline) const;
  void FillFrom(const Look& look, const Place& place, const Ink& ink,
                std::span<const Corner> outline);
  void Note(const Place& place);
  Run& RunFor(const Look& look, const Place& place, bool smooth);
  std::uint16_t AddEffect(Run& run, const Look& look);
  Place MaskPlace(TextureStore& store);
  void AddOutline(std::span<const Corner> outline, const Vertex& common, const Place& place);
  void AddSoftEdges(std::span<const Corner> outline, const Place& where, std::uint32_t first);
  void DrawRuns();
  void BindTarget(int layer);
  int OpenBuffer(int width, int height);

  int width_ = 0, height_ = 0, drawCalls_ = 0;
  int frameBuffer_ = 0;
  ClipArea clip_{Rect{}};
  Ref<TextureStore> white_;
  std::vector<std::pair<Weak<TextureStore>, Ref<TextureStore>>> masks_;  // copies in the pages

  std::unique_ptr<Picture> picture_, last_;
  bool covers_ = false;
  std::vector<Layer> layers_;  // of this picture; the first is the picture itself
  int layer_ = 0;              // the present one
  std::vector<std::unique_ptr<Buffer>> buffers_;
  gpu::Mesh mesh_;
};

}  // namespace platform::draw2d
