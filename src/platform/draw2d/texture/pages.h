// pages.h
// One array of big textures that all small pictures share, so that a whole screen is drawn without
// a change of texture. Places outlive the graphics context, their content does not.
#pragma once

#include <cstdint>
#include <functional>
#include <vector>

#include "platform/draw2d/gpu/context.h"

namespace platform::draw2d {

class Pages {
 public:
  // Room for eight pictures of 256 pixels side by side, each with its border.
  static constexpr int kSide = 2064;
  static constexpr int kBorder = 1;  // repeats the edge, so that neighbours do not shine through

  struct Place {
    int layer = -1;  // none
    int x = 0, y = 0, width = 0, height = 0;
  };

  static Pages& all();

  static bool fits(int width, int height) {
    return width + 2 * kBorder <= kSide && height + 2 * kBorder <= kSide;
  }
  // Whether a picture may go there that could also do with a texture of its own: the pages grow for
  // small ones alone.
  bool hasRoom(int width, int height) const;
  Place Take(int width, int height);
  void Give(const Place& place);

  // `row` gives one row of the picture, counted from the top, with colours multiplied by alpha. The
  // border is made of them.
  using Row = std::function<void(int row, std::uint8_t* into)>;
  void Write(const Place& place, const Row& row);
  // A part without border, from (x, y) in the picture on.
  void WritePart(const Place& place, int x, int y, int width, int height,
                 const std::uint8_t* pixels);

  // Copies a picture at half its size, on the card.
  void Halve(const Place& from, const Place& half);
  // Does so once for nothing: a renderer on the processor builds a program for it. True when it was
  // the first time.
  bool Rehearse();

  // As a texture array; brings it to the present context.
  unsigned id();
  // True when it had to grow for the places that were taken: dear, and best done beforehand.
  bool MakeRoom();
  int layers() const { return static_cast<int>(layers_.size()); }

 private:
  // A layer is cut into shelves from top to bottom, a shelf into spans from left to right.
  struct Span {
    int x, width;
    bool used;
  };
  struct Shelf {
    int y, height;
    std::vector<Span> spans;
    bool empty() const { return spans.size() == 1 && !spans[0].used; }
  };
  using Layer = std::vector<Shelf>;

  struct Choice {
    int layer = -1;
    std::size_t shelf = 0;
    int waste = 0;
  };
  Choice Choose(int width, int height) const;
  void Grow(int layers);

  std::vector<Layer> layers_;
  int layersThere_ = 0;  // of the texture
  int rehearsed_ = 0;    // in this context
  gpu::Object texture_{gpu::Object::Kind::Texture};
};

}  // namespace platform::draw2d
