// decoder.h
// Reads MP3, WAV and OGG from memory, in the mixer's form. One thread at a time.
#pragma once

#include <memory>

#include "platform/media/pcm.h"

namespace platform::media {

class Decoder {
 public:
  // Null when the bytes are no sound.
  static std::unique_ptr<Decoder> Open(const SoundBytes& bytes);
  virtual ~Decoder() = default;

  virtual std::int64_t frames() const = 0;
  virtual void Seek(std::int64_t frame) = 0;
  // Fewer than `count` frames at the end of the sound.
  virtual std::int64_t Read(std::int16_t* samples, std::int64_t count) = 0;
};

}  // namespace platform::media
