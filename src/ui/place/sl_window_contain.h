// sl_window_contain.h
// The window in which a module stands. Behind it there may be a shade, a colour or a picture over
// the whole stage that comes and goes with it; around its items there may be a frame.
//
// Its settings are those of the module: "backColor" with its alpha, or "backShowClass", for the
// shade, "backW" and "backH" for its size, "backTween" off when it shall not fade; "className",
// "width" and "height" for the frame.
#pragma once

#include <string>

#include "ui/widget.h"

namespace ui {

class SLWindowContain : public Container {
 public:
  explicit SLWindowContain(SLUIMaker& maker) : maker_(maker) {}

  // Once. A window without it has neither shade nor frame.
  void Init(const Value& settings);

  // The shade, directly below the window; at once or within some seconds. Only on a layer.
  void ShowBack(double seconds = -1);
  void HideBack(double seconds = -1);

  void Dispose() override;

 private:
  void Fade(double seconds, bool show);

  SLUIMaker& maker_;
  Ref<Node> back_;
  Ref<Widget> frame_;
  bool backTween_ = true;
  std::string tweenKey_;  // of the shade
};

}  // namespace ui
