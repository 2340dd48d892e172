/*
 * Builds colour matrices from small steps and applies them to packed colours. A setting such as
 * contrast or hue makes a matrix of its own and multiplies it onto the left of the one it is
 * called on, so it acts on that one's result. Nothing is rounded or clamped along the way: values
 * may leave 0..255 between the steps, and only the call with a colour brings them back into bytes.
 */
#include "platform/draw2d/colour.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace platform::draw2d {
namespace {

// The weights add up to 1, so a grey has its own value as luminance. The hue and saturation steps
// rely on this to keep the luminance.
constexpr std::array<double, 3> kLuminance = {0.3086, 0.6094, 0.082};
constexpr double kMiddle = 128;

using Rgb = std::array<double, 3>;

double LuminanceOf(const Rgb& c) {
  return kLuminance[0] * c[0] + kLuminance[1] * c[1] + kLuminance[2] * c[2];
}

// Turns a colour about the grey axis and gives it its luminance back.
Rgb TurnHue(const Rgb& c, double radians) {
  // The distance from the mean is at right angles to the grey axis, so it can be turned in that
  // plane alone. The mean is not added back; the luminance step below supplies the grey part.
  const double mean = (c[0] + c[1] + c[2]) / 3;
  const Rgb e = {c[0] - mean, c[1] - mean, c[2] - mean};
  const double cosine = std::cos(radians), sine = std::sin(radians) / std::numbers::sqrt3;
  Rgb turned = {e[0] * cosine + (e[2] - e[1]) * sine, e[1] * cosine + (e[0] - e[2]) * sine,
                e[2] * cosine + (e[1] - e[0]) * sine};
  // Adding the same amount to all three channels raises the luminance by just that amount. Red 255
  // after half a turn: (-170, 85, 85), missing about 72.4, result about (-98, 157, 157).
  const double missing = LuminanceOf(c) - LuminanceOf(turned);
  for (double& channel : turned) channel += missing;
  return turned;
}

// A matrix that treats the three colours by `change`, which is linear.
template <class Change>
ColourMatrix Linear(Change change) {
  ColourMatrix result;
  for (int column = 0; column < 3; ++column) {
    // A linear change is known from what it does to pure red, green and blue: their results are
    // the columns. Alpha and the offsets keep the values of the unchanged matrix.
    Rgb unit = {};
    unit[column] = 1;
    const Rgb changed = change(unit);
    for (int row = 0; row < 3; ++row) {
      result.numbers[row * 5 + column] = static_cast<float>(changed[row]);
    }
  }
  return result;
}

}  // namespace

ColourMatrix ColourMatrix::Grey() { return ColourMatrix().Saturation(-1); }

ColourMatrix ColourMatrix::Transform(const std::array<float, 4>& factors,
                                     const std::array<float, 4>& offsets) {
  ColourMatrix result;
  for (int row = 0; row < 4; ++row) {
    result.numbers[row * 5 + row] = factors[row];
    result.numbers[row * 5 + 4] = offsets[row];
  }
  return result;
}

ColourMatrix ColourMatrix::Adjust(double brightness, double contrast, double hue,
                                  double saturation) {
  return ColourMatrix().Brightness(brightness).Contrast(contrast).Hue(hue).Saturation(saturation);
}

ColourMatrix ColourMatrix::Brightness(double amount) const {
  const auto offset = static_cast<float>(amount * 255);
  return Transform({1, 1, 1, 1}, {offset, offset, offset, 0}) * *this;
}

ColourMatrix ColourMatrix::Contrast(double amount) const {
  const auto factor = static_cast<float>(1 + amount);
  // The offset holds 128 in place: with 0.5 the factor is 1.5 and the offset -64, so 128 stays 128
  // and 200 becomes 236.
  const auto offset = static_cast<float>(-kMiddle * amount);
  return Transform({factor, factor, factor, 1}, {offset, offset, offset, 0}) * *this;
}

ColourMatrix ColourMatrix::Hue(double amount) const {
  return Linear([&](const Rgb& c) { return TurnHue(c, amount * std::numbers::pi); }) * *this;
}

ColourMatrix ColourMatrix::Saturation(double amount) const {
  const auto mix = [&](const Rgb& c) {
    // At -1 only the luminance is left in the three channels, at 0 the colour is unchanged, and
    // above 0 it moves further away from grey.
    const double grey = LuminanceOf(c) * -amount;
    return Rgb{c[0] * (1 + amount) + grey, c[1] * (1 + amount) + grey, c[2] * (1 + amount) + grey};
  };
  return Linear(mix) * *this;
}

ColourMatrix ColourMatrix::operator*(const ColourMatrix& first) const {
  ColourMatrix result;
  for (int row = 0; row < 4; ++row) {
    const float* own = &numbers[row * 5];
    for (int column = 0; column < 5; ++column) {
      // Both matrices have an unwritten last row 0 0 0 0 1, so this matrix's own offset enters the
      // last column only, on top of the first one's offsets times the factors.
      float sum = column == 4 ? own[4] : 0;
      for (int i = 0; i < 4; ++i) sum += own[i] * first.numbers[i * 5 + column];
      result.numbers[row * 5 + column] = sum;
    }
  }
  return result;
}

std::uint32_t ColourMatrix::operator()(std::uint32_t argb) const {
  const std::array<float, 4> in = {float(argb >> 16 & 0xFF), float(argb >> 8 & 0xFF),
                                   float(argb & 0xFF), float(argb >> 24)};
  std::array<std::uint32_t, 4> out;
  for (int row = 0; row < 4; ++row) {
    const float* own = &numbers[row * 5];
    const float sum = own[0] * in[0] + own[1] * in[1] + own[2] * in[2] + own[3] * in[3] + own[4];
    // Half is added because the cast cuts off: 235.6 becomes 236. The clamp must come before the
    // cast, since a negative float has no defined unsigned value, and more than 255 would spill
    // into the neighbouring channel.
    out[row] = static_cast<std::uint32_t>(std::clamp(sum + 0.5f, 0.f, 255.f));
  }
  return out[3] << 24 | out[0] << 16 | out[1] << 8 | out[2];
}

}  // namespace platform::draw2d
