// sl_bmd_manager.h
// Bitmaps by name: plain colours, colours that fade at both ends, and what screens keep here.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "ui/widget.h"

namespace ui {

class SLBmdManager {
 public:
  // In place of an earlier one.
  void AddSource(Text name, const Ref<Bitmap>& bitmap);
  // Under the prefix and a number, which it gives.
  std::string AddSourceByPrefix(Text prefix, const Ref<Bitmap>& bitmap);
  Ref<Bitmap> GetSource(Text name) const;  // null: none
  void RemoveSource(Text name) { sources_.erase(std::string(name)); }
  void RemoveSourceByPrefix(Text prefix);
  void RemoveSourceArr(const std::vector<std::string>& names);
  void ReleaseAll() { sources_.clear(); }

  // 1 x 1, to be stretched.
  Ref<Bitmap> GetColorBmd(std::uint32_t argb);
  // One pixel wide; the upper and the lower fifth fade out.
  Ref<Bitmap> GetGradientColor(std::uint32_t argb = 0, int height = 0);

 private:
  std::map<std::string, Ref<Bitmap>, std::less<>> sources_;
  int prefixIndex_ = 0;  // for all prefixes
};

}  // namespace ui
