#include "social/comments/titles_effect.h"

#include <algorithm>
#include <cmath>

#include "core/ground.h"
#include "device/device.h"
#include "device/system/equipment.h"
#include "platform/draw2d/text/measure.h"
#include "platform/draw2d/text/text_field.h"
#include "platform/draw2d/tree/quad.h"
#include "world/world.h"
#include "world/world_event.h"

namespace social {

using base::MakeRef;
using namespace platform::draw2d;

TitlesEffect::TitlesEffect(std::string_view text, double screenWidth, double screenHeight) {
  constexpr const char* kFont = "Microsoft YaHei";
  constexpr double kSize = 30, kMargin = 12;
  constexpr double kAutoFight = 120;                        // its button, from the lower edge
  constexpr double kStick = 230, kButtons = 260, kWay = 60;  // from the sides; the shortest slide
  constexpr std::uint32_t kWhite = 0xFFFFFF;
  const auto size = platform::draw2d::Measure(text, {.font = kFont, .size = kSize, .bold = false});
  const double width = size.width + 2 * kMargin, height = size.height;
  touchable = false;
  const auto blackSp = MakeRef<Quad>(width, height, 0x000000);
  blackSp->SetAlpha(0.6);
  Add(blackSp);
  const auto title = MakeRef<TextField>(width, height, text, kFont, kSize, kWhite);
  title->SetWordWrap(false);
  Add(title);
  center_ = std::floor(std::trunc(screenWidth - width) / 2);
  start_ = std::max(center_ + kWay, screenWidth - kButtons - width);
  last_ = std::min(center_ - kWay, kStick);
  SetPosition(start_, screenHeight - kAutoFight - height);
  SetAlpha(0);
  Snap();
}

// It starts fast and eases to a stop.
double TitlesEffect::Way(double whole) { return std::ceil(std::sin(++playRate_ / 15.0) * whole); }

bool TitlesEffect::Move() {
  constexpr int kRests = 90;
  if (isSentOut_) {
    constexpr double kHurry = 16, kFade = 1.0 / 12;
    SetX(x() - kHurry);
    SetAlpha(alpha() - kFade);
    return alpha() > 0;
  }
  if (x() > center_) {
    SetX(std::max(start_ - Way(start_ - center_), center_));
    SetAlpha(1 - (x() - center_) / (start_ - center_));
    return true;
  }
  if (x() == center_) {
    playRate_ = 0;
    if (++stopPlayRate_ == kRests) SetX(center_ - 1);
    return true;
  }
  SetX(center_ - Way(center_ - last_));
  SetAlpha(1 - (center_ - x()) / (center_ - last_));
  return x() > last_;
}

Captions::Captions(core::Ground& ground, world::World& world) : ground_(ground) {
  scope_.Own(world.scene.Listen(world::WorldEvent::ENTER_FRAME,
                                {this, [this](base::Event&) { OnTick(); }}));
}

void Captions::CreateTextEffect(const base::Ref<Container>& container, std::string_view text) {
  for (const auto& earlier : titlesEffectArr_) earlier->SendOut();
  if (text.empty()) return;
  const auto size = ground_.device.equipment.gameSize();
  const auto caption = MakeRef<TitlesEffect>(text, size.width, size.height);
  container->Add(caption);
  titlesEffectArr_.push_back(caption);
}

void Captions::OnTick() {
  std::erase_if(titlesEffectArr_, [](const base::Ref<TitlesEffect>& caption) {
    if (caption->Move()) return false;
    caption->Dispose();
    return true;
  });
}

void Captions::ReleaseTextEffect() {
  for (const auto& caption : titlesEffectArr_) caption->Dispose();
  titlesEffectArr_.clear();
}

}  // namespace social
