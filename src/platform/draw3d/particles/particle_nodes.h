// particle_nodes.h
// What moves, turns, sizes and colours the particles of a layer: plain records, one for each thing.
//
// Times are seconds, angles degrees. A particle's life f runs from 0 to 1; without a duration it
// stays 0. A cycle of 0 stands still. Its wave is t / cycle + phase / 360.
#pragma once

#include <variant>
#include <vector>

#include "platform/draw3d/scene/space.h"

namespace platform::draw3d::particles {

// A value for each particle, or one for all.
class Spread {
 public:
  Spread(Vec4 all = Vec4(0)) : values_{all} {}
  explicit Spread(std::vector<Vec4> values) : values_(std::move(values)) {}
  const Vec4& operator[](int particle) const {
    return values_[values_.size() == 1 ? 0 : static_cast<std::size_t>(particle)];
  }
  std::size_t size() const { return values_.size(); }

 private:
  std::vector<Vec4> values_;  // never empty
};

// ---- Where it is: the sum of all these.
struct Position {
  Spread place;
};
struct Velocity {
  Spread velocity;
};
struct Acceleration {
  Spread acceleration;
};
struct BezierCurve {  // from where it stands
  Spread control, end;
};
struct Orbit {
  Spread orbit;  // radius, cycle, phase
  Mat4 plane{1};
  bool usesCycle = false;  // else one turn in its life
};
struct Oscillator {
  Spread way;  // and back; w: the cycle
};

// ---- Its size and turn: all of them together.
struct Scale {
  Spread scale;  // least, most, cycle, phase
  bool usesCycle = false;
};
struct SegmentedScale {
  std::vector<Vec4> points;  // by life, which is w
};
struct RotationalVelocity {
  Spread axis;  // w: the cycle
};
struct RotateToHeading {};  // +x points where it flies; under a billboard within the picture
struct Billboard {
  Vec3 axis{0};  // turns about this one only; 0: faces the camera
};
// Keeps the place, and the turn, that its layer had in the frame of its birth.
struct Follow {
  bool usesPosition = true, usesRotation = false;
};

// ---- Its colour. Factors multiply, offsets (-1 to 1) add.
struct Tint {
  Vec4 factor{1}, offset{0};
};
struct InitialColor {
  Spread factor{Vec4(1)}, offset;
};
struct Color {
  InitialColor start, end;
  bool usesCycle = false;
  float cycle = 1, phase = 0;
};
struct SegmentedColor {
  struct Point {
    float life = 0;
    Tint tint;
  };
  std::vector<Point> points;  // by life
};

// ---- Which part of the picture it shows.
struct SpriteSheet {
  int columns = 1, rows = 1;
  int total = 0;  // pictures; 0: all cells
  Spread cycle{Vec4(1, 0, 0, 0)};  // and phase
  bool usesCycle = false;          // else all of them once in its life
};
struct Scroll {
  Spread cycle{Vec4(1)}, scale{Vec4(1)};
  bool alongV = false;
  bool swings = false;    // there and back
  bool withLife = false;  // once in its life
};
struct Sheet {  // after all others
  Vec4 part{0, 0, 1, 1};  // x, y, width, height of the texture
};

using Node = std::variant<Position, Velocity, Acceleration, BezierCurve, Orbit, Oscillator, Scale,
                          SegmentedScale, RotationalVelocity, RotateToHeading, Billboard, Follow,
                          InitialColor, Color, SegmentedColor, SpriteSheet, Scroll, Sheet>;

}  // namespace platform::draw3d::particles
