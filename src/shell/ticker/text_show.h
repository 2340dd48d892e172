// text_show.h
// The strip on which a ticker's lines show: the new one rises from below and pushes the old one out
// at the top.
#pragma once

#include <string>

#include "platform/draw2d/text/text_field.h"
#include "platform/draw2d/tree/container.h"
#include "platform/draw2d/tree/quad.h"
#include "shell/slots.h"

namespace shell {

class TextShow : public platform::draw2d::Container {
 public:
  static constexpr int kWidth = 650, TextBackHeight = 40;
  enum Align { kByLine, kCentre, kLeft };

  explicit TextShow(const Slots& slots) : slots_(slots) {}

  // `width`: of lines that bring none of their own; 0: 650.
  void InitText(int width = 0);
  void ReleaseText();

  // Markup. An empty text changes nothing. `left`: where the line begins, unless `SetAlign` says so
  // for all.
  void SetText(const std::string& text, bool left = false, int width = 0);
  void SetAlign(Align align) { alignVaule_ = align; }
  // The hint in place of the line, or the line again.
  void SetShowTime(bool on);
  void TextMoving();  // each frame

  // What can be read now.
  std::string text() const;

 private:
  using TextField = platform::draw2d::TextField;
  template <class T>
  using Ref = base::Ref<T>;

  // Where it is longer than its room it ends with "…".
  struct Line : TextField {
    Line();
    double room = 0;
    void SetHtml(std::string_view markup) override;
  };

  void AddHint();
  void LayOut(int width, bool left);
  std::string WithFaceInWords(const std::string& text) const;

  const Slots& slots_;
  int width_ = kWidth;
  Align alignVaule_ = kByLine;

  // All missing until `InitText`.
  Ref<Container> textCon_;  // clipped to the strip
  Ref<platform::draw2d::Quad> back_;
  Ref<Line> textField_[2];
  Ref<TextField> hint_;
  int textIndex_ = 0;  // of the line that shows
  bool textMoving_ = false;
  double clipHeight_ = 0;  // 0: nothing has shown yet
};

}  // namespace shell
