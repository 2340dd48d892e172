// canvas.h
// Texts and nodes drawn into pictures in memory. A picture of the library comes from
// `SymbolLibrary` (`ground.library.Make("CBmd_logo")`), one of an atlas from `Atlas`.
//
//   auto label = createStrCacheBmd("<font color='#FFCC00'>12</font> left");
#pragma once

#include <optional>
#include <string>

#include "platform/draw2d/text/text_effect.h"
#include "platform/draw2d/text/text_format.h"
#include "platform/draw2d/texture/texture.h"
#include "platform/draw2d/tree/node.h"

namespace core {

using platform::draw2d::Bitmap;
using platform::draw2d::Node;
using platform::draw2d::Point;
using platform::draw2d::Rect;
using platform::draw2d::Texture;

// All pictures of an atlas by their names in its sheet, and the whole under "totalTexture".
base::Value createTextureList(const base::Ref<Texture>& atlas, std::string_view sheet);

// Sets a property that lies some steps below an object: [key, …, value]. Gives the list that sets
// it back. Throws when a step is missing.
base::Value setAttributeValue(const base::Value& target, const base::Value& attribute);

struct CanvasText {
  base::Value attributes = {};  // a list of the lists above, for the text field
  std::optional<platform::draw2d::TextFormat> format = {};  // a text with <font> keeps its own
  platform::draw2d::TextEffects filters = {};
};
// A transparent picture, 8 pixels wider and higher than the text.
base::Ref<Bitmap> createStrCacheBmd(const std::string& html, const CanvasText& style = {});

// What can be drawn: a node, whatever its own place, or a picture.
class Drawable {
 public:
  Drawable(const Node& node) : node_(&node) {}
  Drawable(const Bitmap& bitmap) : bitmap_(&bitmap) {}

 private:
  friend class Canvas;
  const Node* node_ = nullptr;
  const Bitmap* bitmap_ = nullptr;
};

struct DrawStyle {
  std::optional<platform::draw2d::ColourMatrix> colours = {};
  platform::draw2d::Blend blend = platform::draw2d::Blend::Normal;
  bool snapshot = false;  // keep what was there
};
// Where something was drawn; drawing `before` at its corner undoes it.
struct Drawn {
  Rect area;
  base::Ref<Bitmap> before;
};

// Draws into a picture, which is kept while the canvas stands.
class Canvas {
 public:
  explicit Canvas(base::Ref<Bitmap> bitmap) : bitmap_(std::move(bitmap)) {}

  struct Placement {
    double x = 0, y = 0, scaleX = 1, scaleY = 1;
    double rotation = 0;  // radians; the turned picture still begins at (x, y)
  };
  Drawn DrawToCanvas(const Drawable& source, const Placement& place, const DrawStyle& style = {});
  // Only the part of the source that lies in `clip`.
  Drawn DrawToCanvasByClipRect(const Drawable& source, Point at, const Rect& clip,
                               const DrawStyle& style = {});

  // A box without width or height does not align or cut the text that way.
  struct Box {
    Point at;
    std::optional<double> width = {}, height = {};
    platform::draw2d::HAlign across = platform::draw2d::HAlign::Left;
    platform::draw2d::VAlign down = platform::draw2d::VAlign::Top;
  };
  Drawn DrawStrToCanvas(const std::string& html, const Box& box, const CanvasText& text = {},
                        const DrawStyle& style = {});

  // Only the largest circle in the middle stays, opaque.
  void BmdRectToCircle();

 private:
  Drawn Draw(const Drawable& source, const platform::draw2d::Matrix& matrix, const Rect& area,
             bool cut, const DrawStyle& style);

  base::Ref<Bitmap> bitmap_;
};

}  // namespace core
