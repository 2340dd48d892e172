// values.h
// The value records of particle effects, drawn for every particle of a layer.
//
//   {"id": "scalarRandom", "data": {"min": 0.2, "max": 0.5}}
//
// What cannot be read throws, with the fault in words.
#pragma once

#include "base/numbers/random.h"
#include "base/value/value.h"
#include "platform/draw3d/particles/particle_nodes.h"

namespace effects {

using platform::draw3d::Mat4;
using platform::draw3d::Vec3;
using platform::draw3d::Vec4;
using platform::draw3d::particles::InitialColor;
using platform::draw3d::particles::Spread;

class Values {
 public:
  // A number, a vector, four numbers.
  enum class Family { Scalar, Vector, Four };

  Values(int count, base::Random& random) : count_(count), random_(random) {}
  int count() const { return count_; }

  Spread Read(Family family, const base::Value& record);
  // Where only one kind can stand, whatever the record calls itself. A missing one counts 0.
  Spread ReadAs(std::string_view id, const base::Value& record);
  // A group of factors or offsets that the record leaves out changes nothing.
  InitialColor ReadColor(const base::Value& record);
  // For each particle: how its shape stands, and which part of the picture it shows.
  std::vector<Mat4> ReadTransforms(const base::Value& record);
  std::vector<Vec4> ReadCells(const base::Value& record);

  // One number, for what has no particles.
  static float NumberOf(const base::Value& record);
  // The least and the greatest that a number can be.
  struct Range {
    double least = 0, greatest = 0;
  };
  static Range RangeOf(const base::Value& record);

 private:
  template <class Draw>
  Spread Each(Draw draw);

  int count_;
  base::Random& random_;
};

}  // namespace effects
