#include "platform/media/sound.h"

#include "base/time/time.h"
#include "platform/media/decoder.h"
#include "platform/net/http.h"

namespace platform::media {
namespace {

constexpr std::int64_t kShort = Sound::kShort;

struct Decoded {
  std::int64_t frames = 0;
  std::shared_ptr<Pcm> pcm;
};

Decoded DecodeShort(const SoundBytes& bytes) {
  Decoded result;
  const auto decoder = Decoder::Open(bytes);
  if (!decoder) return result;
  result.frames = decoder->frames();
  if (result.frames > kShort) return result;
  result.pcm = std::make_shared<Pcm>();
  result.pcm->samples.resize(static_cast<std::size_t>(2 * result.frames));
  result.frames = decoder->Read(result.pcm->samples.data(), result.frames);
  result.pcm->samples.resize(static_cast<std::size_t>(2 * result.frames));
  return result;
}

}  // namespace

Sound::Sound(base::Time& time, std::shared_ptr<DecodedSounds> decoded, Known known)
    : time_(time), decoded_(std::move(decoded)), known_(std::move(known)) {}

void Sound::Load(net::Http& http, std::string address) {
  scope_.Own(http.Fetch({.address = std::move(address)},
                        {this, [this](const net::Response& response) { Take(response.bytes); }}));
}

void Sound::Take(const base::Ref<base::Bytes>& bytes) {
  bytes_ =
      std::make_shared<const std::vector<std::uint8_t>>(bytes->span().begin(), bytes->span().end());
  Decode();
}

// Also decodes a short sound anew that had to make room for others.
void Sound::Decode() {
  if (decoding_.active()) return;
  const auto result = std::make_shared<Decoded>();
  const base::Weak<Sound> self(this);
  decoding_ =
      scope_.Own(time_.workers.Run([result, bytes = bytes_] { *result = DecodeShort(bytes); },
                                   [result, self] {
                                     if (!self) return;
                                     Sound& sound = *self;
                                     sound.frames_ = result->frames;
                                     sound.state_ =
                                         result->frames > 0 ? State::Ready : State::Failed;
                                     sound.pcm_ = result->pcm;
                                     if (sound.pcm_) sound.decoded_->Keep(sound);
                                     std::exchange(sound.known_, {})();
                                   }));
}

}  // namespace platform::media
