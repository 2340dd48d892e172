#include "social/comments/titles.h"

#include <algorithm>
#include <cmath>

#include "base/text/text.h"
#include "platform/draw2d/text/font.h"

namespace social {
namespace {

using base::Value;

constexpr std::uint32_t kInk = 0x141B2D, kCream = 0xFFF3DC;

// Dark letters would drown in an outline of ink.
std::uint32_t OutlineOf(std::uint32_t colour) {
  const int red = colour >> 16 & 255, green = colour >> 8 & 255, blue = colour & 255;
  constexpr int kDark = 64;
  return (3 * red + 6 * green + blue) / 10 < kDark ? kCream : kInk;
}

template <class T>
void Take(T& member, const Value& given) {
  if (const int number = given.toInt(); number != 0) member = number;
}

}  // namespace

TitleLook TitleLook::Of(const Value& record) {
  TitleLook look{.text = record["text"].textOr("")};
  if (record["color"].toBool()) look.colour = base::ColourOf(record["color"]);
  if (record["fontName"].toBool()) look.fontName = record["fontName"].toText();
  Take(look.fontSize, record["fontSize"]);
  Take(look.speedX, record["speedX"]);
  Take(look.positionY, record["positionY"]);
  return look;
}

TitleLook TitleLook::OfPlayer(const Value& record) {
  constexpr int kLongest = 60, kSmallest = 12, kLargest = 60, kFastest = 20;
  TitleLook look = Of(record);
  look.text = base::Utf16(look.text).sub(0, kLongest);
  look.fontSize = std::clamp(look.fontSize, kSmallest, kLargest);
  look.speedX = std::clamp(look.speedX, 1, kFastest);
  look.positionY = 0;
  return look;
}

Titles::Titles(const TitleLook& look, double screenWidth)
    : TextField(1, 1, "", look.fontName, look.fontSize, look.colour, true),
      screenWidth_(screenWidth),
      speedX_(look.speedX) {
  using namespace platform::draw2d;
  touchable = false;
  SetWordWrap(false);
  SetMultiline(false);
  SetAutoSize(AutoSize::BothWays);
  // The pictures of a bitmap font have an outline of their own.
  if (!IsBitmapFont(look.fontName))
    SetEffects({Glow{.colour = OutlineOf(look.colour), .blurX = 4, .blurY = 4, .strength = 500}});
  SetText(look.text);
  SetPosition(screenWidth + 5, look.positionY);
}

bool Titles::CanFollow(const Titles& ahead, double middle) const {
  constexpr double kApart = 120;  // rows without gaps are a wall
  // Letters are as high as their size.
  if (std::abs(ahead.middle() - middle) >= (fontSize() + ahead.fontSize()) / 2) return true;
  const double end = ahead.x() + ahead.width() + kApart;
  const double framesLeft = end / ahead.speedX_;
  return end <= screenWidth_ && speedX_ * framesLeft <= screenWidth_;
}

bool Titles::Move() {
  SetX(x() - speedX_);
  return x() >= -width();
}

}  // namespace social
