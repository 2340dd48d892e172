// packed_texture.h
// Writes a texture as it is packed for graphics cards.
//
//   PackedTexture(3, 2, 2, {{dxt, "", ""}});   // 4 x 4 pixels, of which only one packing is there
#pragma once

#include <string>
#include <vector>

// Sides are powers of two. `levels`: each size of each face, with its packings. Version 0 is the old
// form without one.
inline std::string PackedTexture(int format, int logWidth, int logHeight,
                                 const std::vector<std::vector<std::string>>& levels,
                                 int version = 3, int sizes = 1) {
  const auto number = [](std::size_t value, int bytes) {
    std::string text;
    for (int i = bytes - 1; i >= 0; --i) text += char(value >> (8 * i) & 0xFF);
    return text;
  };
  std::string body;
  for (const int value : {format, logWidth, logHeight, sizes}) body += char(value);
  for (const auto& packings : levels) {
    for (const std::string& packed : packings) {
      body += number(packed.size(), version > 0 ? 4 : 3) + packed;
    }
  }
  if (version == 0) return "ATF" + number(body.size(), 3) + body;
  return "ATF" + number(0, 3) + "\xFF" + char(version) + number(body.size(), 4) + body;
}
