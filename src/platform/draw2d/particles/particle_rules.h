// particle_rules.h
// How the particles of a small effect are born, fly and fade, as a description says:
//
//   <particles most="40" duration="-1" blend="normal">
//     <life value="2.4" vary="0.6"/>  <place x="180" y="10"/>
//     <throw angle="80" vary="25" speed="70" speedVary="20" x="12" y="40" out="0" round="0"/>
//     <size value="26" end="22" vary="6"/>  <turn value="0" end="200" vary="180"/>
//     <colour value="0xFFFFFFFF" end="0x00FFFFFF" vary="0"/>
//   </particles>
//
// Units of the layer, seconds, degrees clockwise from +x. Each "vary" is up to so much more or less.
// `most` of them are born in the time of one life. In place of `throw`,
// <ring radius="120" end="0" vary="10" turn="180"/> leads them round the emitter.
#pragma once

#include <cstdint>
#include <optional>
#include <string_view>

#include "platform/draw2d/paint/painter.h"

namespace platform::draw2d {

struct ParticleRules {
  static constexpr int kMost = 1000;

  // Throws base::DataError for what is no such description.
  static ParticleRules Read(std::string_view xml);

  struct Range {
    double value = 0, end = 0, vary = 0;  // at birth, at the end of life
  };
  struct Throw {
    double angle = 0, angleVary = 0, speed = 0, speedVary = 0;
    Point pull;                 // of a fixed direction
    double out = 0, round = 0;  // away from the emitter, round it
  };
  struct Ring {
    Range radius;
    double turn = 0;  // degrees a second
  };

  int most = 1;
  double duration = -1;  // of the birth of new ones; below 0: without end
  Blend blend = Blend::Normal;
  double life = 1, lifeVary = 0;
  Point spread;  // of the place of birth round the emitter
  Throw thrown;
  std::optional<Ring> ring;
  Range size{.value = 16, .end = 16}, turn;
  std::uint32_t colour = kWhite, colourEnd = kWhite;  // 0xAARRGGBB
  double colourVary = 0;                              // of each channel, up to 255
};

}  // namespace platform::draw2d
