// painter.h
// The canvas to which nodes draw themselves. One painter draws on the graphics card, the other into
// bitmaps, so a node needs only one drawing function:
//
//   void Star::Paint(Painter& painter, const Look& look) const {
//     painter.Draw(look, *texture_, {0, 0, 40, 40});
//   }
#pragma once

#include <span>

#include "platform/draw2d/colour.h"
#include "platform/draw2d/paint/clip_area.h"

namespace platform::draw2d {

class Texture;
class TextureStore;

enum class Blend : std::uint8_t {
  Normal,
  None,    // replaces what is beneath
  Screen,  // brightens
  Add,     // brightens more: light upon light
  Erase,   // takes away what is beneath; only inside a container that is drawn as a layer
};

// A picture whose alpha multiplies what is drawn.
struct Mask {
  TextureStore* store = nullptr;
  Matrix toStore;  // from pixels of the target to pixels of the store
};

// How a node is drawn: what all nodes above it and it itself add up to.
struct Look {
  Matrix matrix;  // from the node's space to pixels of the target
  double alpha = 1;
  Blend blend = Blend::Normal;
  const ClipArea* clip = nullptr;         // never null while a node is drawn
  const ColourMatrix* colours = nullptr;  // null: as they are
  const Mask* mask = nullptr;

  // The moment to show between the last two frames: 0 = the former, 1 = the newest.
  double between = 1;
  // Something on the way to this node is in motion. What rests is put on whole pixels, so that
  // texts and pictures are sharp; what moves is not, so that it glides.
  bool moving = false;

  // That of the nodes inside a layer: the rest happens to their common picture.
  Look Inside() const {
    return {.matrix = matrix, .clip = clip, .between = between, .moving = moving};
  }
};

// A rectangle of a texture and where it goes.
struct Piece {
  Rect area;    // in the node's space
  Rect source;  // in pixels of the texture
};

class Painter {
 public:
  virtual ~Painter() = default;

  // A whole texture on a rectangle of the node's space. Colours are 0xAARRGGBB and multiply.
  void Draw(const Look& look, const Texture& texture, const Rect& area,
            std::uint32_t colour = kWhite, bool smooth = true);
  // The same on four free corners, as if the picture leaned into the depth.
  void Draw(const Look& look, const Texture& texture, const Corners& corners,
            std::uint32_t colour = kWhite, bool smooth = true);
  // Many parts of one texture: the glyphs of a text.
  void Draw(const Look& look, const Texture& texture, std::span<const Piece> pieces,
            std::uint32_t colour = kWhite);
  // One colour.
  void Fill(const Look& look, const Rect& area, std::uint32_t colour);
  void Fill(const Look& look, const Corners& corners, std::uint32_t colour);

  // What is drawn in between, as far as the clip of `look` reaches, becomes one picture, which then
  // is drawn with `look`. The nodes inside are drawn with the look that comes back.
  virtual Look BeginLayer(const Look& look) = 0;
  virtual void EndLayer() = 0;

 protected:
  // A corner of what is to be filled. Its place in pixels of the target is multiplied by the depth,
  // which is 1 for everything that does not lean; `u` and `v` are pixels of the store.
  struct Corner {
    float x, y, depth, u, v;
    static Corner Between(const Corner& a, const Corner& b, float share);
  };
  struct Ink {
    TextureStore* store;   // null: one colour
    std::uint32_t colour;  // red, green, blue, alpha from the lowest byte on; multiplied by alpha
    bool smooth;
    bool softEdges;  // the edges are not upright: they would show steps
    int halved = 0;  // so many times the picture may be halved before it is read
  };
  // Fills a convex outline, already clipped.
  virtual void Fill(const Look& look, const Ink& ink, std::span<const Corner> outline) = 0;

 private:
  void FillUpright(const Look& look, Ink ink, const Rect& area, const Rect& source);
  void FillCorners(const Look& look, Ink ink, const Corners& corners, const Rect& source);
};

}  // namespace platform::draw2d
