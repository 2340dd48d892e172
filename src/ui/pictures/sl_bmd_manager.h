// sl_bmd_manager.h
// Bitmaps by name: plain colours, fades, and what screens put here.
#pragma once

namespace ui {

class SLBmdManager {
 public:
  void ReleaseAll() {}
};

}  // namespace ui
