// texture_store.h
// The pixels that a texture and its parts share: in memory, on the graphics card, or both. They go
// to the card at the first use, and again in every later graphics context.
#pragma once

#include <functional>

#include "platform/draw2d/texture/pages.h"
#include "platform/draw2d/texture/solid_parts.h"
#include "platform/draw2d/texture/texture.h"

namespace platform::draw2d {

class TextureStore : public base::Counted {
 public:
  TextureStore(int width, int height, TextureOptions options);
  ~TextureStore() override;

  int width() const { return width_; }
  int height() const { return height_; }
  double scale() const { return options_.scale; }
  bool hasData() const;

  void Update(const Ref<Bitmap>& bitmap);
  void Update(const Bitmap& part, int x, int y);
  void SetSource(std::function<Ref<Bitmap>()> source);
  void Release();
  // Reads it back from the card when need be, and keeps it then: who draws without the card once
  // does it again.
  Ref<Bitmap> ToBitmap();
  // Of a part alone, which isn't kept; none when it is smaller than a pixel.
  Ref<Bitmap> ToBitmap(const Rect& part);

  // Where painters find it: a texture of its own, or the shared pages.
  struct Place {
    unsigned texture = 0;  // 0 = the pages
    bool mipmaps = false;
    int layer = 0;
    float x = 0, y = 0;                // of the first pixel
    float shareOfX = 0, shareOfY = 0;  // one pixel as a share of the texture
    std::uint32_t content = 0;         // another number whenever the pixels are others
  };
  // Null when there is nothing to show. Only while drawing.
  const Place* OnCard();
  // For who brings it there before it is shown: there is something to bring; and its place among the
  // others, without its pixels.
  bool waits() const { return changed_; }
  void TakePlace();
  // The same for a picture that is shown much smaller than it is: halved so many times, as far as
  // such copies are there or may be made.
  const Place* Halved(int times, bool make);
  // Of what is on the card.
  const SolidParts& solid() const { return solid_; }
  // Moves it into a texture of its own, for good, and binds that.
  bool Bind(int unit, bool mipmaps);

  // How many pictures have a source: what is left at the end was forgotten.
  static int sources() { return sources_; }
  // On the card, pages included.
  static std::size_t bytes();

 private:
  bool onCard() const { return shown_ && context_ == gpu::context(); }
  Ref<Bitmap> ReadBack(int x, int y, int width, int height) const;
  void BringToCard();
  void Upload(const Bitmap& bitmap);
  bool UploadPacked(const Bitmap& bitmap);
  void UploadPart(const Bitmap& bitmap, const Rect& part);
  void MakeOwnTexture(unsigned format);
  void MoveOut();
  void SetBytes(std::size_t bytes);
  void Leave();
  bool AddHalf();
  void DropHalves();

  int width_, height_;
  TextureOptions options_;
  Ref<Bitmap> bitmap_;
  std::function<Ref<Bitmap>()> source_;
  std::shared_ptr<const PackedPixels> packed_;  // the card has these; it doesn't give them back

  bool alone_ = false;    // stands in a texture of its own
  bool changed_ = false;  // since the last upload
  Rect changedPart_;
  bool shown_ = false;  // the last upload brought something
  int context_ = 0;     // of the last upload
  Place place_;
  SolidParts solid_;
  Pages::Place page_;
  struct Half {
    Pages::Place page;
    Place place;
  };
  std::vector<Half> halves_;  // each half as big as the one before
  gpu::Object texture_{gpu::Object::Kind::Texture};
  std::size_t bytes_ = 0;  // of the texture of its own
  static int sources_;
  static std::uint32_t contents_;  // the last number
};

}  // namespace platform::draw2d
