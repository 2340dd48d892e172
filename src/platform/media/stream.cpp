#include "platform/media/stream.h"

#include <cstring>

namespace platform::media {

bool Stream::Fill() {
  constexpr std::int64_t kBlock = 4096;
  bool filled = false;
  if (!decoder_ && !(decoder_ = Decoder::Open(bytes_))) return false;
  while (!head_.ended()) {
    {
      const std::lock_guard hold(lock_);
      if (kAhead - count_ < kBlock) return filled;
    }
    const std::int64_t wanted = std::min(kBlock, head_.run());
    block_.assign(static_cast<std::size_t>(2 * wanted), 0);
    if (decoderAt_ != head_.at) decoder_->Seek(head_.at);
    decoder_->Read(block_.data(), wanted);  // a file that ends early goes on in silence
    decoderAt_ = head_.at + wanted;
    head_.Move(wanted);
    filled = true;

    const std::lock_guard hold(lock_);
    for (std::int64_t i = 0; i < wanted; ++i) {
      const std::int64_t place = (first_ + count_ + i) % kAhead;
      ring_[2 * place] = block_[2 * i];
      ring_[2 * place + 1] = block_[2 * i + 1];
    }
    count_ += wanted;
  }
  return filled;
}

std::int64_t Stream::Read(std::int16_t* samples, std::int64_t count) {
  const std::lock_guard hold(lock_);
  count = std::min(count, count_);
  for (std::int64_t i = 0; i < count; ++i) {
    const std::int64_t place = (first_ + i) % kAhead;
    samples[2 * i] = ring_[2 * place];
    samples[2 * i + 1] = ring_[2 * place + 1];
  }
  first_ = (first_ + count) % kAhead;
  count_ -= count;
  return count;
}

}  // namespace platform::media
