// coin_chime.h
// The row of tones that coins ring: one further for each coin, from the first one again after a
// pause or at the end of the row.
#pragma once

namespace world {

class CoinChime {
 public:
  // `pause` ms without a coin begin anew; `count` tones, 0: it never ends.
  int Next(double now, double pause, int count) {
    if (now - lastTime_ > pause) combitNum_ = 0;
    lastTime_ = now;
    const int tone = combitNum_++;
    if (count > 0 && combitNum_ >= count) combitNum_ = 0;
    return tone;
  }

 private:
  double lastTime_ = 0;
  int combitNum_ = 0;
};

}  // namespace world
