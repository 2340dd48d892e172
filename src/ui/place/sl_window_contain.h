// sl_window_contain.h
// The window in which a module stands, with a shade behind it and a frame around its items.
#pragma once

#include <string>

#include "platform/draw2d/tree/container.h"

namespace ui {

class SLUIMaker;

class SLWindowContain : public platform::draw2d::Container {
 public:
  explicit SLWindowContain(SLUIMaker& maker) : maker_(maker) {}

  // `settings`: the module's "mainConfig". A window without `Init` has neither shade nor frame.
  void Init(std::string_view module, const base::Value& settings);
  // The shade, at once or within some seconds.
  void ShowBack(double seconds = -1);
  void HideBack(double seconds = -1);

 private:
  SLUIMaker& maker_;
};

}  // namespace ui
