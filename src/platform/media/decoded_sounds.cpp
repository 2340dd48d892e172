#include "platform/media/decoded_sounds.h"

#include "platform/media/sound.h"

namespace platform::media {

void DecodedSounds::Keep(Sound& sound) {
  std::erase_if(recent_, [&](const auto& known) { return !known || known.get() == &sound; });
  recent_.emplace_front(&sound);
  std::size_t bytes = 0;
  for (std::size_t i = 0; i < recent_.size(); ++i) {
    bytes += recent_[i]->decodedBytes();
    if (bytes <= kMostBytes) continue;
    for (std::size_t old = i; old < recent_.size(); ++old) recent_[old]->Forget();
    recent_.resize(i);
  }
}

}  // namespace platform::media
