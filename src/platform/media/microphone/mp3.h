// mp3.h
#pragma once

#include <span>

#include "base/text/bytes.h"

namespace platform::media {

// One channel of 44,100 samples a second as MP3 of 64 kbit/s; null when it cannot be written.
// Takes its time: for workers.
base::Ref<base::Bytes> EncodeMp3(std::span<const std::int16_t> samples);

}  // namespace platform::media
