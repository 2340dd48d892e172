// texture.h
// A picture on the graphics card, counted: the last handle frees it. A texture works without a
// graphics context; it is brought to the card when it is first drawn.
//
//   auto head = Texture::Make(bitmap);
//   auto eye = head->Sub({20, 30, 16, 16});
//
// Small pictures share pages behind their handles, so that a whole screen is drawn in a few calls.
// The first use by the 3D room moves a picture into a texture of its own.
#pragma once

#include <functional>
#include <optional>

#include "platform/draw2d/texture/picture.h"

namespace platform::draw2d {

namespace gpu {
struct Sampling;
}
class TextureStore;

struct TextureOptions {
  bool mipmaps = false;  // for pictures that are shown much smaller than they are
  double scale = 1;      // pixels per unit of `width` and `height`
  bool keep = false;     // the bitmap stays in memory: for pictures that change in parts
  std::string file;      // named by the error when it is no picture; "": there is none
};

// The place of a trimmed picture in its former, whole size.
struct TextureFrame {
  double x = 0, y = 0;  // of the picture in the frame
  double width = 0, height = 0;
};

class Texture : public base::Host {
 public:
  static Ref<Texture> Make(const Ref<Bitmap>& bitmap, TextureOptions options = {});
  // 1 x 1, to be stretched.
  static Ref<Texture> OfColour(std::uint32_t argb);
  // From the bytes of a picture file; none when they are no picture.
  static Ref<Texture> Decode(const Ref<base::Bytes>& bytes, TextureOptions options = {});
  // The same in the background: the handle and its size are good at once, it shows nothing until
  // the answer, which is an error text or "".
  static Ref<Texture> Load(base::Workers& workers, const Ref<base::Bytes>& bytes,
                           std::function<void(const std::string& error)> answer = {},
                           TextureOptions options = {});

  // Part of this picture, in its units; what reaches outside is cut off. It keeps the pixels alive.
  // A part with a `scale` was painted larger than it is shown: so many of these units are one of
  // its own, in which the frame counts too.
  Ref<Texture> Sub(const Rect& region, std::optional<TextureFrame> frame = {},
                   double scale = 1) const;

  // Units of the frame, where there is one.
  double width() const;
  double height() const;
  // Where the pixels stand in the frame; without a frame the whole.
  Rect area() const;
  // There are pixels to show.
  bool hasData() const;

  // Other pixels behind all handles, whatever their size: video, camera, a restored picture.
  void Update(const Ref<Bitmap>& bitmap);
  // Replaces a part, from the pixel at (x, y) on; only with the option `keep`.
  void Update(const Bitmap& part, int x, int y);
  void Clear();  // to transparent
  // Every handle to the pixels shows nothing from now on; of a part, only this handle. May be
  // called twice.
  void Release();

  // Where pixels come from after the graphics context was lost. Without a source the picture is
  // kept in memory where contexts can be lost, and else stays empty.
  void SetSource(std::function<Ref<Bitmap>()> source);
  // How many pictures have one: what is left at the end was forgotten.
  static int sources();
  // What all pictures together take on the graphics card.
  static std::size_t bytesOnCard();

  // The pixels of this texture, for drawing without the graphics card; none when there are none.
  Ref<Bitmap> ToBitmap() const;

  // For the 3D room. Binds the whole picture as a texture of its own, colours multiplied by alpha;
  // false when there is nothing to show. Only while drawing.
  bool Bind(int unit, const gpu::Sampling& sampling) const;
  // This texture's part of the whole, 0 to 1: top left, top right, bottom right, bottom left.
  std::array<Point, 4> Region() const;

  // For painters: the pixels behind this texture and its part of them.
  TextureStore* store() const { return released_ ? nullptr : store_.get(); }
  Rect pixels() const;

 private:
  template <class T, class... Args>
  friend Ref<T> base::MakeRef(Args&&...);
  explicit Texture(Ref<TextureStore> store);

  Ref<TextureStore> store_;   // shared with all parts
  double scale_;              // pixels per unit
  std::optional<Rect> part_;  // none: the whole, whatever its size
  std::optional<TextureFrame> frame_;
  bool released_ = false;
};

}  // namespace platform::draw2d
