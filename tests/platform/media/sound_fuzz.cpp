// seeds: sounds/built/p*.mp3
// Whatever comes as a sound is decoded to an end, or is none.
#include "platform/media/decoder.h"
#include "tests/support/fuzz.h"
#include "tests/support/media/wav.h"

static void Listen(std::string_view text) {
  using namespace platform::media;
  // Reading stops after 20 * kFrameRate frames, so that a small input which unpacks to hours
  // cannot hold up the run.
  constexpr std::int64_t kBlock = 4096, kMost = 20 * kFrameRate;
  const auto sound =
      Decoder::Open(std::make_shared<const std::vector<std::uint8_t>>(text.begin(), text.end()));
  if (!sound) return;
  Require(sound->frames() > 0);
  // A frame takes two samples, so 4096 frames need 8192.
  std::vector<std::int16_t> samples(2 * kBlock);
  std::int64_t heard = 0, got = 0;
  while (heard < kMost && (got = sound->Read(samples.data(), kBlock)) > 0) {
    Require(got <= kBlock);
    heard += got;
  }
  sound->Seek(sound->frames() / 2);
  sound->Read(samples.data(), kBlock);
}

FUZZ(input) {
  static const auto sample = Wav([](std::uint32_t frame) { return frame * 100 % 20'000; }, 20);
  Listen(input);
  // The input laid over a whole sound can get past the checks where plain noise fails at once.
  Listen(Patched(std::string(sample->view()), input));
}
