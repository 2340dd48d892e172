/*
 * Keeps a picture as RGBA bytes behind a shared pointer, so that clones cost no pixels until a
 * write. Fill, Copy and CopyChannel round and clip their rectangles first, then ask WritePixels
 * for the target; that call separates shared pixels and drops the packed forms, so changes to
 * pixels must go through it. Both constructors check the size before they allocate. Scaled works
 * on floats in two passes, across and then down.
 */
#include "platform/draw2d/texture/bitmap.h"

#include <algorithm>
#include <cmath>
#include <string>

#include "base/events/error.h"
#include "base/numbers/rounding.h"

namespace platform::draw2d {
namespace {

// Whole pixels of a rectangle.
struct Box {
  // Rounds the edges and not the size, so rectangles that share an edge still meet without gap or
  // overlap. With x = 0.4 and width 1.4 the box goes from 0 to 2.
  explicit Box(const Rect& rect)
      : left(base::RoundInt(rect.x)),
        top(base::RoundInt(rect.y)),
        right(base::RoundInt(rect.right())),
        bottom(base::RoundInt(rect.bottom())) {}
  bool empty() const { return left >= right || top >= bottom; }

  // The part inside of a picture.
  Box& Cut(int width, int height) {
    // For a rectangle outside of the picture this leaves left beyond right, or top beyond bottom,
    // which empty() reports; callers test that before they use the box.
    left = std::max(left, 0);
    top = std::max(top, 0);
    right = std::min(right, width);
    bottom = std::min(bottom, height);
    return *this;
  }
  int left, top, right, bottom;
};

void Check(int width, int height) {
  if (Bitmap::Fits(width, height)) return;
  throw base::DataError("a picture of " + std::to_string(width) + " x " + std::to_string(height));
}

// The shares that source pixels have in each pixel of a scaled row.
struct Shares {
  // The shares belong to consecutive source pixels, beginning with `first`.
  struct Target {
    int first;
    std::vector<float> shares;
  };
  std::vector<Target> targets;

  // A tent over the source pixels: the share falls evenly from the centre to zero at `reach`.
  // Enlarging keeps a reach of 1 and so blends neighbours; shrinking widens it so that no source
  // pixel is skipped. From 4 to 2 the step is 2, and target 0 has its centre at 1: pixels 0 to 3
  // weigh 0.75, 0.75, 0.25 and 0, which become about 0.43, 0.43, 0.14 and 0.
  Shares(int from, int to) {
    const double step = double(from) / to, reach = std::max(1.0, step);
    for (int i = 0; i < to; ++i) {
      const double center = (i + 0.5) * step;
      const int first = std::max(0, base::FloorInt(center - reach));
      const int last = std::min(from - 1, base::CeilInt(center + reach));
      Target target{first, {}};
      float sum = 0;
      for (int at = first; at <= last; ++at) {
        const double share = std::max(0.0, 1 - std::abs(at + 0.5 - center) / reach);
        target.shares.push_back(static_cast<float>(share));
        sum += target.shares.back();
      }
      // At the borders part of the tent is cut off, so without this the edges would fade. The sum
      // is not zero: the source pixel around the centre is at most half a pixel away and weighs at
      // least 0.5.
      for (float& share : target.shares) share /= sum;
      targets.push_back(std::move(target));
    }
  }
};

using Pixel = std::array<float, 4>;

}  // namespace

// The sides are tested first, so the product is at most 8192 x 8192 = 67,108,864 and cannot
// overflow. That is still more than kMaxPixels, so the second limit matters too.
bool Bitmap::Fits(std::int64_t width, std::int64_t height) {
  return width > 0 && height > 0 && width <= kMaxSide && height <= kMaxSide &&
         width * height <= kMaxPixels;
}

Bitmap::Bitmap(int width, int height, std::uint32_t argb, Alpha alpha)
    : width_(width), height_(height), alpha_(alpha) {
  Check(width, height);
  // The vector starts as zeros, which is already transparent black. Fill is needed for another
  // colour, or for an opaque bitmap, whose alpha must become 255.
  pixels_ = std::make_shared<std::vector<std::uint8_t>>(std::size_t{4} * width * height);
  if (argb != 0 || opaque()) Fill(argb);
}

Bitmap::Bitmap(int width, int height, std::vector<std::uint8_t> rgba)
    : width_(width), height_(height) {
  Check(width, height);
  if (rgba.size() != std::size_t{4} * width * height) throw base::DataError("pixels are missing");
  pixels_ = std::make_shared<std::vector<std::uint8_t>>(std::move(rgba));
}

std::uint32_t Bitmap::Get(int x, int y) const {
  // A released bitmap is 0 x 0 and ends here, before its missing pixels are touched.
  if (x < 0 || y < 0 || x >= width_ || y >= height_) return 0;
  const std::uint8_t* pixel = pixels() + 4 * (std::size_t(y) * width_ + x);
  return std::uint32_t{pixel[3]} << 24 | pixel[0] << 16 | pixel[1] << 8 | pixel[2];
}

void Bitmap::Set(int x, int y, std::uint32_t argb) { Fill({double(x), double(y), 1, 1}, argb); }

void Bitmap::Fill(const Rect& area, std::uint32_t argb) {
  const Box box = Box(area).Cut(width_, height_);
  // Returning before WritePixels keeps shared pixels shared and the packed forms valid when
  // nothing changes.
  if (box.empty()) return;
  // Keeps the rule that an opaque bitmap has alpha 255 throughout, whatever the caller passes.
  if (opaque()) argb |= 0xFF000000;
  // From 0xAARRGGBB to the order in memory: 0x80FF0000 becomes 255, 0, 0, 128.
  const std::array<std::uint8_t, 4> colour = {std::uint8_t(argb >> 16), std::uint8_t(argb >> 8),
                                              std::uint8_t(argb), std::uint8_t(argb >> 24)};
  std::uint8_t* target = WritePixels();
  for (int y = box.top; y < box.bottom; ++y) {
    std::uint8_t* row = target + 4 * (std::size_t(y) * width_);
    for (int x = box.left; x < box.right; ++x) std::copy_n(colour.data(), 4, row + 4 * x);
  }
}

void Bitmap::Copy(const Bitmap& source, const Rect& area, Point to) {
  // This second owner makes WritePixels copy the vector when source and target are one bitmap, so
  // overlapping areas read the old pixels.
  const auto from = source.pixels_;  // stays as it is when both are one bitmap
  const int dx = base::RoundInt(to.x - area.x), dy = base::RoundInt(to.y - area.y);
  Box box = Box(area).Cut(source.width_, source.height_);
  // The box stays in source coordinates and is cut to where the target has pixels. With dx = -3,
  // source column 3 is the first that lands inside, at column 0.
  box.left = std::max(box.left, -dx);
  box.top = std::max(box.top, -dy);
  box.right = std::min(box.right, width_ - dx);
  box.bottom = std::min(box.bottom, height_ - dy);
  if (box.empty()) return;
  std::uint8_t* target = WritePixels();
  for (int y = box.top; y < box.bottom; ++y) {
    const std::uint8_t* row = from->data() + 4 * (std::size_t(y) * source.width_ + box.left);
    std::uint8_t* into = target + 4 * (std::size_t(y + dy) * width_ + box.left + dx);
    std::copy_n(row, 4 * (box.right - box.left), into);
    // Bytes were copied with the source's alpha, which an opaque target may not take over.
    if (!opaque() || source.opaque()) continue;
    for (int x = 0; x < box.right - box.left; ++x) into[4 * x + 3] = 255;
  }
}

void Bitmap::CopyChannel(const Bitmap& source, const Rect& area, Point to, Channel from,
                         Channel into) {
  if (into == Channel::Alpha && opaque()) return;
  const int dx = base::RoundInt(to.x - area.x), dy = base::RoundInt(to.y - area.y);
  // The clone holds on to the old pixels, so copying between channels of one bitmap does not read
  // what it has just written.
  const Ref<Bitmap> read = source.Clone();
  const Box box = Box(area).Cut(source.width_, source.height_);
  std::uint8_t* target = box.empty() ? nullptr : WritePixels();
  for (int y = std::max(box.top, -dy); y < std::min(box.bottom, height_ - dy); ++y) {
    for (int x = std::max(box.left, -dx); x < std::min(box.right, width_ - dx); ++x) {
      // Channel values serve as byte offsets, so their order must stay red, green, blue, alpha.
      target[4 * (std::size_t(y + dy) * width_ + x + dx) + int(into)] =
          read->pixels()[4 * (std::size_t(y) * source.width_ + x) + int(from)];
    }
  }
}

Ref<Bitmap> Bitmap::Clone() const {
  // 1 x 1 is the smallest size that the constructor accepts; its pixel is replaced at once. The
  // packed forms are not handed on.
  auto copy = MakeRef<Bitmap>(1, 1);
  copy->width_ = width_;
  copy->height_ = height_;
  copy->alpha_ = alpha_;
  copy->pixels_ = pixels_;
  return copy;
}

Ref<Bitmap> Bitmap::Scaled(int width, int height) const {
  auto scaled = MakeRef<Bitmap>(width, height, 0, alpha_);
  // A released bitmap gives a blank picture; the shares below need a source size above zero.
  if (!pixels_) return scaled;
  const Shares across(width_, width), down(height_, height);
  // Rows first, each once, with colours multiplied by alpha.
  std::vector<Pixel> rows(std::size_t(width) * height_);
  for (int y = 0; y < height_; ++y) {
    const std::uint8_t* row = pixels() + 4 * (std::size_t(y) * width_);
    for (int x = 0; x < width; ++x) {
      Pixel sum = {};
      const std::uint8_t* pixel = row + 4 * across.targets[x].first;
      for (const float share : across.targets[x].shares) {
        // Weighting by alpha keeps the colour of invisible pixels out. Opaque red and fully
        // transparent green, half each, give alpha 127.5 and pure red, not brown.
        const float alpha = share * pixel[3];
        for (int i = 0; i < 3; ++i) sum[i] += alpha * pixel[i];
        sum[3] += alpha;
        pixel += 4;
      }
      rows[std::size_t(y) * width + x] = sum;
    }
  }
  std::uint8_t* target = scaled->WritePixels();
  for (int y = 0; y < height; ++y) {
    for (int x = 0; x < width; ++x, target += 4) {
      Pixel sum = {};
      int from = down.targets[y].first;
      for (const float share : down.targets[y].shares) {
        const Pixel& pixel = rows[std::size_t(from++) * width + x];
        for (int i = 0; i < 4; ++i) sum[i] += share * pixel[i];
      }
      // Nothing visible here: the pixel stays as the constructor made it, and the division by zero
      // is avoided.
      if (sum[3] <= 0) continue;
      for (int i = 0; i < 3; ++i) target[i] = std::uint8_t(sum[i] / sum[3] + 0.5f);
      target[3] = std::uint8_t(sum[3] + 0.5f);
    }
  }
  return scaled;
}

void Bitmap::Release() {
  // Clones keep the pixels alive for themselves. With a size of 0, later reads and fills fall
  // outside and do nothing.
  pixels_.reset();
  width_ = height_ = 0;
}

std::uint8_t* Bitmap::WritePixels() {
  // The packed forms describe the old pixels, so SetPacked has to come after the last write.
  packed_.clear();
  if (!pixels_) return nullptr;
  // Others still look at this vector, so the writer gets its own. A pointer from before a Clone
  // must not be written through afterwards, or the clone would change as well.
  if (pixels_.use_count() > 1) pixels_ = std::make_shared<std::vector<std::uint8_t>>(*pixels_);
  return pixels_->data();
}

}  // namespace platform::draw2d
