// describe.h
// Particle effects are written in a few words and become the description that the game reads:
//
//   {"time": 0.3, "layers": [
//     {"picture": "streak", "count": 8, "size": [90, 9], "life": [0.1, 0.2], "blend": "add"}]}
//
// "time" is the whole effect's, in seconds; without it, it lasts until somebody ends it. +x is the
// direction of the blow, y is up. A layer has:
//
//   picture, size, count      a flat picture, in units of the world, and how many there are
//   blend                     "add" for light; else "normal"
//   start, life, loop         seconds; a loop begins anew when its life is over
//   at, move, pull            place, units a second, units a second and second
//   grow                      [from, to] over its life, or points [[life 0…1, factor], …]
//   colour                    points [[life 0…1, "RRGGBB", alpha], …]
//   tilt, spin                degrees about x y z; seconds for one turn in the picture's plane
//   face                      "camera" (the usual), "heading" or "none"
//   sheet                     [columns, rows, seconds]: the picture is a strip of frames
//
// Numbers may be given as [least, most], drawn for each particle. Places and directions are
// [x, y, z], {"shell": [inner, outer]} or {"ring": [inner, outer, height]}, both with "centre".
#pragma once

#include <string>
#include <vector>

#include "base/value/value.h"

namespace content {

// The names of the pictures, each once, in the order of the layers.
std::vector<std::string> PicturesIn(const base::Value& effect);

// `texture`: the file that holds them; with more than one of them it is an atlas. Throws when a
// layer says what cannot be.
base::Value Describe(const base::Value& effect, const std::string& texture);

}  // namespace content
