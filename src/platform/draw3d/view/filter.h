// filter.h
// Post filters: what the finished picture of a view goes through before it is laid over the stages
// below it. A view holds a list, applied in order:
//
//   view->filters = {MakeRef<HueSaturationFilter>(0.0f)};   // the scene turns grey
//
// Their numbers may change at any time, by name too; what is out of range counts as its limit, so
// animated ones may overshoot. Places run from 0 to 1 from the top left corner.
#pragma once

#include "base/properties/properties.h"

namespace platform::draw3d {

class Filter : public base::Host {
 public:
  enum class Kind : std::uint8_t { Bloom, HueSaturation, RadialBlur, GodRays, ColorMatrix, TiltShift };

  explicit Filter(Kind kind) : kind(kind) {}
  const Kind kind;
};

// What is bright shines over its edges.
class BloomFilter : public Filter {
 public:
  BloomFilter() : Filter(Kind::Bloom) {}
  float blurX = 12, blurY = 12;  // pixels of a picture of 720 lines
  float threshold = 0.7f;        // what is darker does not shine
  float exposure = 1;
  float quality = 2;  // passes, 1 to 4
  const base::PropertyTable& properties() const override;
};

class HueSaturationFilter : public Filter {
 public:
  explicit HueSaturationFilter(float saturation = 1)
      : Filter(Kind::HueSaturation), saturation(saturation) {}
  float saturation;  // 0: grey
  float r = 1, g = 1, b = 1;
  const base::PropertyTable& properties() const override;
};

// Everything rushes away from a point, or towards it.
class RadialBlurFilter : public Filter {
 public:
  RadialBlurFilter() : Filter(Kind::RadialBlur) {}
  float intensity = 1, glowGamma = 1;
  float blurStart = 1, blurWidth = -0.2f;  // shares of the distance from the point
  float cx = 0.5f, cy = 0.5f;
  const base::PropertyTable& properties() const override;
};

// Light falls in shafts from a point.
class GodRaysFilter : public Filter {
 public:
  GodRaysFilter() : Filter(Kind::GodRays) {}
  float numSteps = 24;  // at most 60
  float x = 0.5f, y = 0.2f;
  float decay = 0.94f, exposure = 0.6f, weight = 1, density = 0.7f;
  const base::PropertyTable& properties() const override;
};

class ColorMatrixFilter : public Filter {
 public:
  ColorMatrixFilter() : Filter(Kind::ColorMatrix) {}
  float saturation = 1, contrast = 1, brightness = 0;
  float hue = 0;  // degrees
  const base::PropertyTable& properties() const override;
};

// Sharp along one line, and softer the further from it.
class TiltShiftFilter : public Filter {
 public:
  TiltShiftFilter() : Filter(Kind::TiltShift) {}
  float amount = 1, center = 0.5f;
  const base::PropertyTable& properties() const override;
};

}  // namespace platform::draw3d
