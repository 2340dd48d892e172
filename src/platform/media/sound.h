// sound.h
// One sound file. Sounds up to ten seconds are decoded once and shared by all plays; longer ones
// are decoded while they play. `Mixer` makes them.
#pragma once

#include <memory>
#include <string>

#include "base/events/callback.h"
#include "base/life/scope.h"
#include "base/text/bytes.h"
#include "platform/media/decoded_sounds.h"
#include "platform/media/pcm.h"

namespace base {
struct Time;
}
namespace platform::net {
class Http;
}

namespace platform::media {

class Sound : public base::Counted {
 public:
  static constexpr std::int64_t kShort = 10 * kFrameRate;  // frames of a sound that stays decoded

  enum class State { Loading, Ready, Failed };
  // Comes once, after the starting call, when the sound is ready or has failed.
  using Known = base::Callback<>;

  State state() const { return state_; }
  double lengthMs() const { return MsOf(frames_); }  // 0 until known
  SoundBytes file() const { return bytes_; }

 private:
  friend class Mixer;  // makes and plays them
  friend class DecodedSounds;

  Sound(base::Time& time, std::shared_ptr<DecodedSounds> decoded, Known known);
  void Load(net::Http& http, std::string address);
  void Take(const base::Ref<base::Bytes>& bytes);
  void Decode();
  std::size_t decodedBytes() const { return pcm_ ? pcm_->samples.size() * 2 : 0; }
  void Forget() { pcm_.reset(); }

  base::Time& time_;
  std::shared_ptr<DecodedSounds> decoded_;
  Known known_;
  State state_ = State::Loading;
  std::int64_t frames_ = 0;
  SoundBytes bytes_;
  std::shared_ptr<const Pcm> pcm_;  // of a short sound, while it stays decoded
  base::Scope scope_;
  base::Handle<> decoding_;
};

}  // namespace platform::media
