#include "content/tool/figures/paint/patch.h"

#include <algorithm>
#include <stdexcept>

namespace content::figures {

namespace {

constexpr int kTextureWidth = 1024;
constexpr int kBorder = 3;  // painted round each patch, so that filtering finds its colour

// Rows from the top, the highest patches first.
int PlacePatches(std::vector<Patch>& patches) {
  std::vector<Patch*> order;
  for (auto& patch : patches) order.push_back(&patch);
  std::stable_sort(order.begin(), order.end(),
                   [](auto a, auto b) { return a->area.height > b->area.height; });
  int x = 0, y = 0, row = 0;
  for (auto* patch : order) {
    const int width = patch->area.width, height = patch->area.height;
    if (width + 2 * kBorder > kTextureWidth)
      throw std::runtime_error("patch '" + patch->name + "' is too wide");
    if (x + width + 2 * kBorder > kTextureWidth) {
      x = 0;
      y += row;
      row = 0;
    }
    patch->area.x = x + kBorder;
    patch->area.y = y + kBorder;
    x += width + 2 * kBorder;
    row = std::max(row, height + 2 * kBorder);
  }
  return y + row;
}

}  // namespace

const Patch& FindPatch(const std::vector<Patch>& patches, const std::string& name) {
  for (const auto& patch : patches)
    if (patch.name == name) return patch;
  throw std::runtime_error("unknown patch '" + name + "'");
}

Canvas PaintTexture(std::vector<Patch>& patches) {
  int height = 64;
  for (const int used = PlacePatches(patches); height < used;) height *= 2;
  Canvas canvas(kTextureWidth, height);
  for (const auto& patch : patches) {
    const auto& area = patch.area;
    const Rect clip{area.x - kBorder, area.y - kBorder, area.width + 2 * kBorder,
                    area.height + 2 * kBorder};
    for (const auto& paint : patch.paints) {
      std::vector<glm::vec2> outline;
      for (const auto point : paint.outline)
        outline.push_back({area.x + area.width * (0.5f + point.x / patch.width),
                           area.y + area.height * (1 - point.y / patch.height)});
      canvas.Polygon(outline, paint.color, clip);
    }
  }
  return canvas;
}

}  // namespace content::figures
