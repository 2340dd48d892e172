#include "ui/pictures/sl_bmd_manager.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

namespace ui {

void SLBmdManager::AddSource(Text name, const Ref<Bitmap>& bitmap) {
  sources_.insert_or_assign(std::string(name), bitmap);
}

std::string SLBmdManager::AddSourceByPrefix(Text prefix, const Ref<Bitmap>& bitmap) {
  std::string name = std::string(prefix) + std::to_string(prefixIndex_++);
  AddSource(name, bitmap);
  return name;
}

Ref<Bitmap> SLBmdManager::GetSource(Text name) const {
  const auto found = sources_.find(name);
  return found == sources_.end() ? nullptr : found->second;
}

void SLBmdManager::RemoveSourceByPrefix(Text prefix) {
  std::erase_if(sources_, [&](const auto& source) { return source.first.starts_with(prefix); });
}

void SLBmdManager::RemoveSourceArr(const std::vector<std::string>& names) {
  for (const std::string& name : names) RemoveSource(name);
}

Ref<Bitmap> SLBmdManager::GetColorBmd(std::uint32_t argb) {
  Ref<Bitmap>& bitmap = sources_[fmt::format("color_{:x}", argb)];
  if (!bitmap) bitmap = base::MakeRef<Bitmap>(1, 1, argb);
  return bitmap;
}

Ref<Bitmap> SLBmdManager::GetGradientColor(std::uint32_t argb, int height) {
  height = std::max(height, 1);
  Ref<Bitmap>& bitmap = sources_[fmt::format("color_{:x}_{}", argb, height)];
  if (bitmap) return bitmap;
  bitmap = base::MakeRef<Bitmap>(1, height, argb);
  const int fade = int(std::lround(height * 0.2));
  for (int row = 0; row < fade; ++row) {
    const std::uint32_t alpha = (argb >> 24) * std::uint32_t(row) / std::uint32_t(fade);
    const std::uint32_t colour = (argb & 0xFFFFFF) | alpha << 24;
    bitmap->Set(0, row, colour);
    bitmap->Set(0, height - 1 - row, colour);
  }
  return bitmap;
}

}  // namespace ui
