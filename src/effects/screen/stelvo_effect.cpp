/*
 * Keeps a list of pulsing overlays and lays the strongest one over the scene. Adding or releasing
 * an effect runs Choose, which calls Show or Hide on those whose state changes. A picture is
 * loaded only when its effect is first chosen, then cut into tiles and kept for later. World ticks
 * count every effect in the list, shown or not, and move the alpha of the one on screen. A null
 * all_ marks an effect as released, and late results stop there.
 */
#include "effects/screen/stelvo_effect.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "base/events/error.h"
#include "base/text/safe_path.h"
#include "platform/draw2d/tree/image.h"
#include "world/world.h"

namespace effects {

using base::Ref;
using platform::draw2d::Bitmap;
using platform::draw2d::Container;
using platform::draw2d::Image;
using platform::draw2d::Texture;
using world::WorldEvent;

namespace {

// The most tiles across and down; a small bitmap can give fewer.
constexpr int kColumns = 16, kRows = 9;

bool IsClear(const Bitmap& bitmap, const platform::draw2d::Rect& part) {
  for (int y = int(part.y); y < int(part.y + part.height); ++y) {
    for (int x = int(part.x); x < int(part.x + part.width); ++x) {
      // Alpha is the top byte; a single pixel that is not fully clear keeps the tile.
      if (bitmap.Get(x, y) >> 24 != 0) return false;
    }
  }
  return true;
}

// In tiles, without those that show nothing: the clear middle of a frame costs as much as a full
// picture to paint.
Ref<Container> Tiled(const Ref<Bitmap>& bitmap) {
  const auto texture = Texture::Make(bitmap);
  const auto picture = base::MakeRef<Container>();
  picture->touchable = false;
  // Rounded up, so that the grid covers the last pixels. A width of 1000 gives tiles of 63, and
  // the sixteenth, from 945 on, is cut to 55.
  const int width = (bitmap->width() + kColumns - 1) / kColumns;
  const int height = (bitmap->height() + kRows - 1) / kRows;
  for (int y = 0; y < bitmap->height(); y += height) {
    for (int x = 0; x < bitmap->width(); x += width) {
      const platform::draw2d::Rect part{double(x), double(y),
                                        double(std::min(width, bitmap->width() - x)),
                                        double(std::min(height, bitmap->height() - y))};
      if (IsClear(*bitmap, part)) continue;
      const auto tile = base::MakeRef<Image>(texture->Sub(part));
      tile->SetPosition(x, y);
      picture->Add(tile);
    }
  }
  return picture;
}

}  // namespace

// ---- One

StelvoEffect::StelvoEffect(StelvoEffects& all, Settings settings)
    : all_(&all), settings_(std::move(settings)) {}

void StelvoEffect::Show() {
  shows_ = true;
  if (image_) return all_->Lay(image_);
  // Setting shows_ was enough: OnPicture looks at it when the picture arrives.
  if (loading_.active()) return;
  auto bytes = all_->around_.world.files.Read("res/world/effect/" + settings_.picture + ".atf");
  // Releasing right here would erase from effects_ while Choose still walks it. A missing file
  // therefore goes the way of a broken one, released when the decoder answers.
  if (!bytes) bytes = base::MakeRef<base::Bytes>();  // which is no picture
  loading_ = platform::draw2d::DecodePicture(all_->around_.world.time.workers, bytes,
                           [self = base::Weak<StelvoEffect>(this)](const auto& picture) {
                             // The lock also keeps the effect alive while Release takes it out of
                             // the list.
                             const auto effect = self.Lock();
                             if (!effect) return;
                             if (!picture.bitmap) return effect->Release();
                             effect->OnPicture(picture.bitmap);
                           });
}

void StelvoEffect::OnPicture(const Ref<Bitmap>& bitmap) {
  if (!all_) return;
  const auto screen = all_->around_.screen();
  image_ = Tiled(bitmap);
  // Measured by the bitmap and not by the container, which is smaller when clear tiles at its edge
  // were left out.
  image_->SetScaleX(screen.width / bitmap->width());
  image_->SetScaleY(screen.height / bitmap->height());
  image_->SetAlpha(settings_.fromAlpha);
  // Hidden again while it loaded, the picture is only kept for the next Show.
  if (shows_) all_->Lay(image_);
}

void StelvoEffect::Hide() {
  shows_ = false;
  if (image_) image_->RemoveFromParent();
}

void StelvoEffect::ChangeEffect(double fromAlpha, double toAlpha) {
  settings_.fromAlpha = fromAlpha;
  settings_.toAlpha = toAlpha;
  if (!image_) return;
  // The pulse starts over at fromAlpha. The same count measures the lifetime, so a limited effect
  // also gets its full time again.
  count_ = 0;
  image_->SetAlpha(fromAlpha);
}

void StelvoEffect::Tick() {
  // Tested before counting: with a time of 3, three ticks are counted and the fourth releases.
  // Time runs on while the effect is hidden or loading.
  if (settings_.time >= 0 && count_ >= settings_.time) return Release();
  ++count_;
  if (!image_ || !image_->parent()) return;
  // Needs a period above 0, which StelvoEffects::Show ensures. With 30, phase 0 gives fromAlpha
  // and phase 15 gives toAlpha; the sound first comes at count 30, not at the start.
  const int phase = count_ % settings_.period;
  if (phase == 0 && !settings_.sound.empty() && all_->around_.PlaySound) {
    all_->around_.PlaySound(settings_.sound, 1);
  }
  const double pulse = std::sin(std::numbers::pi * phase / settings_.period);
  image_->SetAlpha(settings_.fromAlpha + pulse * (settings_.toAlpha - settings_.fromAlpha));
}

void StelvoEffect::Release() {
  // Makes a second Release do nothing.
  StelvoEffects* const all = std::exchange(all_, nullptr);
  if (!all) return;
  // The list may hold the last reference, and the erase below would then destroy this object in
  // the middle of its own method.
  const Ref<StelvoEffect> keep(this);
  loading_.Cancel();
  Hide();
  if (image_) image_->Dispose();
  image_ = {};
  std::erase(all->effects_, keep);
  all->Choose();
}

// ---- All

StelvoEffects::StelvoEffects(const Surroundings& around) : around_(around) {
  const auto listen = [&](const char* event, auto call) {
    listening_.Own(
        around.world.scene.Listen(event, [call](base::Event&) { call(); }));
  };
  const auto see = [this](bool visible) {
    for (const auto& effect : effects_) {
      if (effect->image_) effect->image_->SetVisible(visible);
    }
  };
  listen(WorldEvent::ENTER_FRAME, [this] { Tick(); });
  listen(WorldEvent::PAUSE, [see] { see(false); });
  listen(WorldEvent::RESTORE, [see] { see(true); });
}

Ref<StelvoEffect> StelvoEffects::Show(StelvoEffect::Settings settings) {
  if (settings.period <= 0) throw base::DataError("参数错误");
  if (!base::SafeName(settings.picture) || !around_.screen) return {};
  const auto effect = base::MakeRef<StelvoEffect>(*this, std::move(settings));
  effects_.push_back(effect);
  // The new effect may stay hidden behind a stronger one; it is returned all the same.
  Choose();
  return effect;
}

void StelvoEffects::Choose() {
  // Gives the first of equals: of the powers 10, 20, 20 the second effect wins. If even the best
  // has no power above 0, none shows.
  const auto best = std::max_element(
      effects_.begin(), effects_.end(),
      [](const auto& a, const auto& b) { return a->settings_.power < b->settings_.power; });
  for (auto each = effects_.begin(); each != effects_.end(); ++each) {
    const bool shows = each == best && (*each)->settings_.power > 0;
    if (shows == (*each)->shows_) continue;
    shows ? (*each)->Show() : (*each)->Hide();
  }
}

void StelvoEffects::Tick() {
  const auto& game = around_.world.scene.currentGame();
  const bool isInScript = game && game->isInScript();
  // A copy, since a Tick that releases its effect erases from effects_.
  for (const Ref<StelvoEffect>& effect : std::vector(effects_)) {
    effect->Tick();
    // Only unseen during a script: the picture stays laid, so its pulse and sound go on.
    if (effect->image_) effect->image_->SetVisible(!isInScript);
  }
}

// The lowest of all, also below the HUD that came after it.
void StelvoEffects::Lay(const Ref<Container>& image) const {
  around_.screen().screens->AddAt(image, 0);
}

// Release erases the front effect itself, which brings the loop to its end.
void StelvoEffects::Clear() {
  while (!effects_.empty()) Ref<StelvoEffect>(effects_.front())->Release();
}

}  // namespace effects
