#include "content/tool/plate.h"

#include <algorithm>
#include <cstdlib>
#include <numeric>

#include "platform/draw2d/paint/draw_into.h"
#include "platform/draw2d/text/text_field.h"

namespace content {
namespace {

using namespace platform::draw2d;

constexpr std::uint32_t kInk = 0xFF141B2D;
constexpr std::uint32_t kColours[] = {0xFF3E6AB8, 0xFF1C9A92, 0xFFC93A4B, 0xFF4C9C33, 0xFF8F4B2B};
constexpr int kBorder = 3;
constexpr int kSmallest = 12;  // a name with a lower number only counts its pictures

}  // namespace

PictureSize SizeByName(const std::string& name) {
  if (name.ends_with("_all")) return {48, 48};
  const auto digits = name.find_last_not_of("0123456789") + 1;
  const int number = std::atoi(name.c_str() + digits);
  return number >= kSmallest ? PictureSize{number, number} : PictureSize{64, 64};
}

base::Ref<Bitmap> DrawPlate(const Plate& plate) {
  const auto& [name, size] = plate;
  const auto bitmap = base::MakeRef<Bitmap>(size.width, size.height, kInk);
  const auto sum = std::accumulate(name.begin(), name.end(), 0u);
  bitmap->Fill({kBorder, kBorder, size.width - 2.0 * kBorder, size.height - 2.0 * kBorder},
               kColours[sum % std::size(kColours)]);
  const double letters = std::clamp(size.height / 5, 8, 24);
  const auto field =
      base::MakeRef<TextField>(size.width, size.height, name, "", letters, 0xFFFFFF, true);
  DrawInto(*bitmap, *field);
  return bitmap;
}

}  // namespace content
