// wav.h
// Sounds for tests, made from a formula.
#pragma once

#include <functional>

#include "base/text/bytes.h"

// One channel of 16 bits; `samples` tells the value of each.
inline base::Ref<base::Bytes> Wav(const std::function<double(std::uint32_t frame)>& samples,
                                  double ms, std::uint32_t rate = 8000) {
  const auto frames = static_cast<std::uint32_t>(ms * rate / 1000 + 0.5);
  auto wav = base::MakeRef<base::Bytes>();
  wav->Write("RIFF");
  wav->WriteLeU32(36 + frames * 2);
  wav->Write("WAVEfmt ");
  wav->WriteLeU32(16);
  wav->WriteLeU16(1);
  wav->WriteLeU16(1);
  wav->WriteLeU32(rate);
  wav->WriteLeU32(rate * 2);
  wav->WriteLeU16(2);
  wav->WriteLeU16(16);
  wav->Write("data");
  wav->WriteLeU32(frames * 2);
  for (std::uint32_t i = 0; i < frames; ++i) {
    wav->WriteLeU16(static_cast<std::uint16_t>(static_cast<std::int16_t>(samples(i))));
  }
  return wav;
}
