// room.h
// A small room around the instruments: eight echoes that feed each other and get duller with every
// turn.
#pragma once

#include <array>

#include "content/tool/sounds/play/diffuser.h"
#include "content/tool/sounds/play/signal.h"

namespace content::sounds {

class Room {
 public:
  // `seconds` until the sound has faded by 60 dB.
  explicit Room(float seconds) {
    for (size_t i = 0; i < kLines; ++i) {
      lines_[i].resize(kLengths[i]);
      losses_[i] = std::pow(10.0f, -3 * static_cast<float>(kLengths[i]) / (seconds * kSampleRate));
    }
  }

  void Process(float leftIn, float rightIn, float& left, float& right) {
    for (auto& diffuser : leftDiffusers_) leftIn = diffuser.Process(leftIn);
    for (auto& diffuser : rightDiffusers_) rightIn = diffuser.Process(rightIn);

    std::array<float, kLines> out;
    float sum = 0;
    for (size_t i = 0; i < kLines; ++i) {
      const float raw = lines_[i][at_[i]];
      dull_[i] += kDamping * (raw - dull_[i]);
      out[i] = dull_[i] * losses_[i];
      sum += out[i];
    }
    left = right = 0;
    for (size_t i = 0; i < kLines; ++i) {
      lines_[i][at_[i]] = out[i] - sum * 2 / kLines + (i % 2 ? rightIn : leftIn);
      at_[i] = (at_[i] + 1) % lines_[i].size();
      (i % 2 ? right : left) += (i % 4 < 2 ? out[i] : -out[i]) * 0.5f;
    }
  }

 private:
  static constexpr size_t kLines = 8;
  static constexpr std::array<size_t, kLines> kLengths = {571,  709,  863,  1019,
                                                          1187, 1361, 1523, 1753};
  static constexpr float kDamping = 0.55f;  // share of the high notes that survives a turn

  std::array<Diffuser, 3> leftDiffusers_ = {Diffuser(113), Diffuser(197), Diffuser(337)};
  std::array<Diffuser, 3> rightDiffusers_ = {Diffuser(127), Diffuser(223), Diffuser(311)};
  std::array<Signal, kLines> lines_;
  std::array<size_t, kLines> at_{};
  std::array<float, kLines> losses_{}, dull_{};
};

}  // namespace content::sounds
