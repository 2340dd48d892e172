// bitmap.h
// A picture in memory: pixels that the program reads and writes. Copies share their pixels until
// one of them is written.
//
//   auto shade = MakeRef<Bitmap>(1, 1, 0x80000000);   // half black
#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "base/properties/properties.h"
#include "platform/draw2d/geometry.h"
#include "platform/draw2d/texture/blocks.h"

namespace platform::draw2d {

using base::MakeRef;
using base::Ref;
using base::Weak;

class Bitmap : public base::Host {
 public:
  static constexpr int kMaxSide = 8192;
  static constexpr std::int64_t kMaxPixels = 64'000'000;
  static bool Fits(std::int64_t width, std::int64_t height);  // sizes from outside are any number
  enum class Alpha { Kept, Opaque };  // an opaque bitmap has no transparent pixels, ever

  // Throws DataError for a size out of bounds.
  Bitmap(int width, int height, std::uint32_t argb = 0, Alpha alpha = Alpha::Kept);
  // Takes pixels as they are: rows from the top, red, green, blue, alpha, not multiplied.
  Bitmap(int width, int height, std::vector<std::uint8_t> rgba);

  int width() const { return width_; }
  int height() const { return height_; }
  bool opaque() const { return alpha_ == Alpha::Opaque; }

  // Pixels are 0xAARRGGBB. Outside of the picture they read 0 and are not written.
  std::uint32_t Get(int x, int y) const;
  void Set(int x, int y, std::uint32_t argb);
  void Fill(std::uint32_t argb) { Fill({0, 0, double(width_), double(height_)}, argb); }
  void Fill(const Rect& area, std::uint32_t argb);

  // Replaces pixels by those of another bitmap or of itself. What lies outside of the source leaves
  // the target as it is.
  void Copy(const Bitmap& source, const Rect& area, Point to);
  enum class Channel { Red, Green, Blue, Alpha };
  void CopyChannel(const Bitmap& source, const Rect& area, Point to, Channel from, Channel into);

  // Clones have their pixels in common until one of them is changed.
  Ref<Bitmap> Clone() const;
  bool isShared() const { return pixels_.use_count() > 1; }
  // Smooth, also when it shrinks by much.
  Ref<Bitmap> Scaled(int width, int height) const;
  // Gives the memory back; the bitmap is 0 x 0 from then on.
  void Release();

  // The pixels themselves, for work on all of them.
  const std::uint8_t* pixels() const { return pixels_ ? pixels_->data() : nullptr; }
  std::uint8_t* WritePixels();

  // The same as its file has it for graphics cards, the best form first; none once it was changed.
  using Packed = std::vector<std::shared_ptr<const PackedPixels>>;
  const Packed& packed() const { return packed_; }
  void SetPacked(Packed packed) { packed_ = std::move(packed); }

 private:
  int width_ = 0, height_ = 0;
  Alpha alpha_ = Alpha::Kept;
  std::shared_ptr<std::vector<std::uint8_t>> pixels_;
  Packed packed_;
};

}  // namespace platform::draw2d
