/*
 * Loads a picture, lays it enlarged and faint under the stage's other layers, and moves it a step
 * on each frame of the world. A request leaves the old picture in place until the new one has
 * arrived, and a failed one is only reported. The angle is kept through hiding and release, so the
 * circle continues where it stopped.
 */
#include "hud/overlays/back_map_effect.h"

#include <cmath>

#include "base/events/guarded.h"
#include "core/ground.h"
#include "device/device.h"
#include "device/system/equipment.h"
#include "net/loads/cnet.h"

namespace hud {

namespace {

constexpr double kWide = 1.5, kAlpha = 0.15;  // of the screen
constexpr double kStep = 0.025;               // radians in a tick

}  // namespace

void BackMapEffect::ActionShowImageEffect(const std::string& url) {
  layer_->touchable = false;
  ground_.device.layers.stelvoStage->AddAt(layer_, 0);
  ticks_ = world_.scene.Listen(world::WorldEvent::ENTER_FRAME, {this, &BackMapEffect::OnTick});
  ground_.net.LoadPhoto(url,
                        {this,
                         [this, asked = ++asked_](const Value& picture, const net::Request&) {
                           if (asked == asked_)
                             Show(Texture::Make(picture.hostAs<platform::draw2d::Bitmap>()));
                         }},
                        [url](const std::string& why, const net::Request&) {
                          base::ReportError("light over the fight", url + ": " + why);
                        });
}

void BackMapEffect::Show(const Ref<Texture>& texture) {
  ActionHideImageEffect();
  const auto screen = ground_.device.equipment.realSize();
  image_ = MakeRef<Image>(texture);
  image_->name = "drifting light";
  image_->SetBlend(platform::draw2d::Blend::Screen);
  image_->SetAlpha(kAlpha);
  image_->SetWidth(screen.width * kWide);
  image_->SetHeight(screen.height * kWide);
  layer_->Add(image_);
  Wander();
  // Set after the first placing, so that the picture starts there.
  image_->Snap();
}

// It hangs over each edge by as much as it wanders.
void BackMapEffect::Wander() {
  const auto screen = ground_.device.equipment.realSize();
  // On a screen of 1136 by 640 the picture is 1704 by 960 and reach is 640 * 0.5 / 2 = 160. That
  // is just what hangs over above and below, so no edge comes into view.
  const double reach = std::min(screen.width, screen.height) * (kWide - 1) / 2;
  const double x = std::floor(screen.width / 2) + std::cos(angle_) * reach;
  const double y = std::floor(screen.height / 2) + std::sin(angle_) * reach;
  angle_ += kStep;
  image_->SetPosition(x - image_->width() / 2, y - image_->height() / 2);
}

void BackMapEffect::ActionHideImageEffect() {
  if (image_) image_->Dispose();
  image_ = {};
}

void BackMapEffect::Release() {
  // Makes the number of a picture still under way stale, so it cannot appear after the release.
  ++asked_;
  ticks_.Cancel();
  ActionHideImageEffect();
  layer_->RemoveFromParent();
}

}  // namespace hud
