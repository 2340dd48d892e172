#include "content/tool/sheet.h"

#include <fmt/format.h>

#include <algorithm>
#include <set>
#include <stdexcept>

namespace content {
namespace {

constexpr int kMostSide = 2048;
constexpr int kGap = 2;  // keeps neighbours out of a smoothed edge

struct Place {
  int x = 0, y = 0;
};

// The upper edge of what is still free, column by column: each picture goes where it lies highest.
class Skyline {
 public:
  explicit Skyline(int width) : tops_(width, 0) {}

  Place Put(int width, int height) {
    Place best{0, kMostSide * 2};
    for (int x = 0; x + width <= static_cast<int>(tops_.size()); x += 4) {
      const int y = *std::max_element(tops_.begin() + x, tops_.begin() + x + width);
      if (y < best.y) best = {x, y};
    }
    std::fill_n(tops_.begin() + best.x, width, best.y + height);
    return best;
  }
  int height() const { return *std::max_element(tops_.begin(), tops_.end()); }

 private:
  std::vector<int> tops_;
};

std::string Escaped(const std::string& name) {
  if (name.find_first_of("<>&\"") != name.npos) throw std::runtime_error("odd name " + name);
  return name;
}

}  // namespace

Packed Pack(std::vector<Drawn> pictures) {
  std::stable_sort(pictures.begin(), pictures.end(), [](const Drawn& a, const Drawn& b) {
    return a.bitmap->height() > b.bitmap->height();
  });
  std::set<std::string> names;
  for (const Drawn& picture : pictures) {
    if (!names.insert(picture.name).second)
      throw std::runtime_error(picture.name + " stands twice");
  }
  for (int width = 256; width <= kMostSide; width *= 2) {
    if (pictures.front().bitmap->height() > kMostSide) break;
    const auto wide = [&](const Drawn& picture) { return picture.bitmap->width() + kGap > width; };
    if (std::any_of(pictures.begin(), pictures.end(), wide)) continue;
    Skyline skyline(width);
    std::vector<Place> places;
    for (const Drawn& picture : pictures) {
      places.push_back(
          skyline.Put(picture.bitmap->width() + kGap, picture.bitmap->height() + kGap));
    }
    if (skyline.height() > std::min(2 * width, kMostSide)) continue;

    Packed sheet{base::MakeRef<Bitmap>(width, skyline.height()), "<TextureAtlas>"};
    for (std::size_t i = 0; i < pictures.size(); ++i) {
      const Bitmap& bitmap = *pictures[i].bitmap;
      const auto [x, y] = places[i];
      sheet.bitmap->Copy(bitmap, {0, 0, double(bitmap.width()), double(bitmap.height())},
                         {double(x), double(y)});
      const double scale = pictures[i].scale;
      sheet.xml +=
          fmt::format(R"(<SubTexture name="{}" x="{}" y="{}" width="{}" height="{}"{}{}/>)",
                      Escaped(pictures[i].name), x, y, bitmap.width(), bitmap.height(),
                      scale == 1 ? "" : fmt::format(R"( scale="{}")", scale),
                      pictures[i].plate ? R"( plate="true")" : "");
    }
    sheet.xml += "</TextureAtlas>";
    return sheet;
  }
  throw std::runtime_error("the pictures do not fit into one sheet");
}

}  // namespace content
