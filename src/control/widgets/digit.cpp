#include "control/widgets/digit.h"

#include <algorithm>
#include <cmath>

#include "world/world.h"

namespace control {

using base::MakeRef;
using common::Glyph;

namespace {

using Glyphs = std::vector<int>;

std::size_t PointOf(const Glyphs& glyphs) {
  return std::find(glyphs.begin(), glyphs.end(), Glyph::kPoint) - glyphs.begin();
}

// Zeros, until both have as many digits before and after their points.
void Align(Glyphs& one, Glyphs& other) {
  const std::size_t whole = std::max(PointOf(one), PointOf(other));
  for (Glyphs* glyphs : {&one, &other}) {
    glyphs->insert(glyphs->begin(), whole - PointOf(*glyphs), 0);
  }
  const std::size_t length = std::max(one.size(), other.size());
  for (Glyphs* glyphs : {&one, &other}) {
    if (glyphs->size() < length && PointOf(*glyphs) == glyphs->size()) {
      glyphs->push_back(Glyph::kPoint);
    }
    glyphs->resize(length, 0);
  }
}

}  // namespace

Digit::Digit(world::World& world, Textures textures, const common::DigitStyle& style,
             double pointScale)
    : textureVec(std::move(textures)), style(style), pointScale_(pointScale) {
  shown_ = aim_ = common::SplitDigit(0, style);
  Draw();
  scope_.Own(
      world.scene.Listen(world::WorldEvent::ENTER_FRAME, {this, [this](base::Event&) { Roll(); }}));
}

void Digit::SetDigit(double value, bool roll) {
  if (std::isnan(value)) value = 0;
  if (value == target_ && (roll || !rolls_)) return;
  target_ = value;
  aim_ = common::SplitDigit(value, style);
  rolls_ = roll;
  if (roll) return Align(shown_, aim_);
  shown_ = aim_;
  Draw();
}

void Digit::Roll() {
  constexpr int kTicks = 3;
  if (++tick_ % kTicks != 0 || !rolls_) return;
  const auto digit = std::mismatch(shown_.begin(), shown_.end(), aim_.begin()).first;
  if (digit == shown_.end()) {
    rolls_ = false;
    return;
  }
  *digit = (*digit + 1) % 10;
  const bool isSpare = static_cast<int>(PointOf(aim_)) > std::max(style.leastDigits, 1);
  if (*digit == 0 && digit == shown_.begin() && aim_.front() == 0 && isSpare) {
    shown_.erase(shown_.begin());
    aim_.erase(aim_.begin());
  }
  Draw();
}

void Digit::Draw() {
  double x = 0, scale = 1;
  for (std::size_t i = 0; i < shown_.size(); ++i) {
    if (i == images_.size()) images_.push_back(MakeRef<platform::draw2d::Image>());
    platform::draw2d::Image& image = *images_[i];
    const auto glyph = static_cast<std::size_t>(shown_[i]);
    image.SetTexture(glyph < textureVec.size() ? textureVec[glyph] : nullptr);
    image.SetScale(1);
    image.FitToTexture();
    if (shown_[i] == Glyph::kPoint && i > 0) scale = pointScale_;
    const double width = image.width();
    image.SetScale(scale);
    image.SetPosition(x, i > 0 ? images_[0]->height() - image.height() : 0);
    x += width;
    if (!image.parent()) Add(images_[i]);
  }
  for (std::size_t i = shown_.size(); i < images_.size(); ++i) Remove(images_[i]);
}

}  // namespace control
