// text_flow.h
// Paragraphs below each other, for logs that grow. Each is read and laid out once, when it is made,
// so one more costs only itself, and the same ones can be shown again in another selection. The
// flow is scrolled by an area of the classic layer.
//
//   const auto log = MakeRef<TextFlow>(library, 860, TextFormat{.size = 24, .leading = 6});
//   log->Append(log->Make("<a href='event:7'>阿七</a>: <img src='class_face_smile'></img>"));
//   log->tapped = {this, &Log::OnTap};
#pragma once

#include "platform/draw2d/text/paragraphs/paragraph.h"

namespace platform::draw2d {

class TextFlow : public Container {
 public:
  TextFlow(SymbolLibrary& library, double width, TextFormat format);

  Ref<Paragraph> Make(std::string_view markup) const;
  void Append(const Ref<Paragraph>& paragraph);
  void Clear();

  double textHeight() const { return height_; }

  // A finger came and went on the same spot: what lies there. Not after a drag.
  base::Callback<const Paragraph::Hit&> tapped;
  Paragraph::Hit HitAt(Point own) const;

 protected:
  Rect Measure() const override { return {0, 0, width_, height_}; }

 private:
  void OnFrame(base::Event&);
  void OnPress(base::Event& event);
  void OnClick(base::Event& event);

  SymbolLibrary& library_;
  const double width_;
  const TextFormat format_;
  double height_ = 0;
  Point pressed_;  // on the stage
};

}  // namespace platform::draw2d
