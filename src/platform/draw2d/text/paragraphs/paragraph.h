// paragraph.h
// Markup with live pictures in its lines: read and laid out once, then only moved.
//
//   <img src="class_face_smile"></img>
//
// is the symbol "face_smile" of the library, in the middle of its line; it has its natural size
// unless the markup names one. What the library doesn't know is left out. Such texts come from
// other players, so both their length and their pictures are limited.
#pragma once

#include <vector>

#include "platform/draw2d/text/text_format.h"
#include "platform/draw2d/tree/container.h"

namespace platform::draw2d {

class SymbolLibrary;

class Paragraph : public Container {
 public:
  static constexpr std::size_t kMostMarkup = 64 * 1024;  // bytes; the rest is dropped
  static constexpr int kMostPictures = 200;

  // Lines that are longer than `width` are wrapped. A "br" at the end adds no line.
  Paragraph(std::string_view markup, const TextFormat& format, double width,
            SymbolLibrary& library);

  double textHeight() const { return height_; }
  std::string shownText() const override;

  // What lies at a point of the own space.
  struct Hit {
    std::string link;   // its target, or ""
    Ref<Node> picture;  // whose name is that of its symbol; or none
  };
  Hit HitAt(Point own) const;

  // Off: the pictures stand still until it is on again. Those that stood by themselves go on so.
  void Animate(bool on);

  // The live pictures, in the order of the text.
  const std::vector<Ref<Node>>& pictures() const { return pictures_; }

 protected:
  Rect Measure() const override { return {0, 0, width_, height_}; }

 private:
  class Letters;

  const double width_;
  double height_ = 0;
  Ref<Letters> letters_;
  std::vector<Ref<Node>> pictures_;
  bool animated_ = true;
  std::vector<Ref<Node>> halted_;  // by `Animate`
};

}  // namespace platform::draw2d
