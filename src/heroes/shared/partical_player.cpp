/*
 * Plays one particle effect at a time in a layer above the screens. Each start disposes of the
 * former effect, and only a weak reference to the new one is kept, so MoveTo and Stop do nothing
 * once it is gone.
 */
#include "heroes/shared/partical_player.h"

#include "base/events/guarded.h"
#include "core/game_manager.h"
#include "core/ground.h"
#include "device/device.h"
#include "device/screen/device_manager.h"
#include "ui/pictures/sl_texture_atlas.h"

namespace heroes {

using platform::draw2d::ParticleRules, platform::draw2d::ParticleSystem, platform::draw2d::Point;

void ParticalPlayer::Read() {
  const auto written = maker_.game.ground.files.Read(description_);
  if (!written) return;
  // When the reading fails, rules_ stays empty and the next playPartical tries again.
  base::Guarded(description_, [&] { rules_ = ParticleRules::Read(written->view()); });
}

void ParticalPlayer::playPartical(Point at) {
  Stop();
  if (!rules_) Read();
  const auto picture = maker_.atlas.GetTexture(picture_);
  if (!rules_ || !picture) return;
  const auto effect = base::MakeRef<ParticleSystem>(
      *rules_, picture, maker_.game.ground.random.Branch("screen particles"));
  effect->emitter = at;
  // The listener captures a plain pointer, because a Ref stored within the effect itself would
  // keep it alive in a circle.
  effect->Listen(platform::draw2d::event::kEnd,
                 {effect.get(), [gone = effect.get()](base::Event&) { gone->Dispose(); }});
  maker_.game.ground.device.layers.stelvoParticleContain->Add(effect);
  effect->Start();
  playing_ = effect.get();
}

void ParticalPlayer::MoveTo(Point at) {
  if (const auto effect = playing_.Lock()) effect->emitter = at;
}

void ParticalPlayer::Stop() {
  if (const auto effect = playing_.Lock()) effect->Dispose();
  playing_ = nullptr;
}

}  // namespace heroes
