// bmd_font.h
// The font of pictures that texts of the user interface take when they name none.
#pragma once

#include "base/events/callback.h"
#include "base/life/scope.h"

namespace ui {

class SLUIMaker;

inline constexpr const char* BmFontName_Tahoma = "bmfont_Tahoma";

class BmdFont {
 public:
  explicit BmdFont(SLUIMaker& maker) : maker_(maker) {}

  // Loads it once; `done` is called when it is there, and at once when it has been asked for
  // before.
  void Init(const base::Callback<>& done);
  void Release();

 private:
  SLUIMaker& maker_;
  bool asked_ = false;
};

}  // namespace ui
