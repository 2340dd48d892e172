// method.h
// Methods change how a material is lit, outlined or coloured. A method is a small counted object
// with numbers in it: any number of materials may share one, and a change of its numbers shows at
// the next picture. Adding and removing them is cheap; hits do it all the time.
//
//   auto flash = MakeRef<ColorMatrix>();
//   flash->numbers.fill(1);   // white
//   material->Add(flash);
#pragma once

#include <array>
#include <cstdint>
#include <string_view>

#include "base/properties/properties.h"

namespace platform::draw2d {
class Texture;
}

namespace platform::draw3d {

using base::Ref;

class Method : public base::Host {
 public:
  // A material holds one of each of the first five kinds; the others stand in a row.
  enum class Kind : std::uint8_t {
    Ambient,
    Diffuse,
    Specular,
    Outline,
    XRay,
    ColorMatrix,
    ColorTransform,
    Fog,
    EnvironmentMap,
    FresnelEnvironmentMap,
  };
  static constexpr std::size_t kSingleKinds = 5;

  explicit Method(Kind kind) : kind(kind) {}
  const Kind kind;
};

// ---- Light. Without these the plain rule of light holds.

// The share of light that comes from everywhere.
class BasicAmbient : public Method {
 public:
  BasicAmbient() : Method(Kind::Ambient) {}
};

// Light in steps, as in a comic.
class CelDiffuse : public Method {
 public:
  CelDiffuse() : Method(Kind::Diffuse) {}
  float levels = 2;
  float smoothness = 0.2f;  // of the edge between two steps, 0 to 1
};

// Highlights that grow towards the rim.
class FresnelSpecular : public Method {
 public:
  FresnelSpecular() : Method(Kind::Specular) {}
  float power = 5;
  float normalReflectance = 0.028f;  // the share that is left when looked at straight
  bool basedOnSurface = true;        // else on the half angle between light and eye
};

// ---- Shapes drawn besides the mesh itself.

// A line of even width round the mesh.
class Outline : public Method {
 public:
  explicit Outline(std::uint32_t color = 0) : Method(Kind::Outline), color(color) {}
  std::uint32_t color;
  float size = 1.2f;      // model units
  bool showInner = true;  // also where one limb passes before another
  const base::PropertyTable& properties() const override;
};

// Where something else hides the mesh, it shows through in this colour.
class XRay : public Method {
 public:
  explicit XRay(std::uint32_t color = 0x0A48F5) : Method(Kind::XRay), color(color) {}
  std::uint32_t color;
  const base::PropertyTable& properties() const override;
};

// ---- Colours, changed after lighting in the order in which the methods were added.
// Offsets run from -255 to 255. Cut-out parts of a picture stay cut out.

class ColorMatrix : public Method {
 public:
  ColorMatrix() : Method(Kind::ColorMatrix) {}
  // Rows for red, green, blue and alpha: four factors and an offset each.
  std::array<float, 20> numbers = {1, 0, 0, 0, 0, 0, 1, 0, 0, 0, 0, 0, 1, 0, 0, 0, 0, 0, 1, 0};
};

class ColorTransform : public Method {
 public:
  ColorTransform() : Method(Kind::ColorTransform) {}
  std::array<float, 4> factors = {1, 1, 1, 1};  // red, green, blue, alpha
  std::array<float, 4> offsets = {};
};

class Fog : public Method {
 public:
  Fog() : Method(Kind::Fog) {}
  float minDistance = 0;  // from the camera: clear up to here
  float maxDistance = 1000;
  std::uint32_t fogColor = 0x808080;
  const base::PropertyTable& properties() const override;
};

// The surroundings, mirrored. One picture serves for all six sides of them, or it is six times as wide
// as high and holds them beside each other: right, left, above, below, ahead and behind.
class EnvironmentMap : public Method {
 public:
  explicit EnvironmentMap(Ref<draw2d::Texture> surroundings, Kind kind = Kind::EnvironmentMap);
  ~EnvironmentMap() override;
  Ref<draw2d::Texture> surroundings;
  Ref<draw2d::Texture> mask;  // its red is the share of each place; none = everywhere
  float alpha = 1;
  const base::PropertyTable& properties() const override;

  base::Value maskValue() const;  // as data passes it on
  void SetMaskValue(const base::Value& texture);
};

// As above, growing towards the rim.
class FresnelEnvironmentMap : public EnvironmentMap {
 public:
  explicit FresnelEnvironmentMap(Ref<draw2d::Texture> surroundings);
  float power = 5;
  float normalReflectance = 0;
};

// The look of fighters and of the hub's heroes.
std::array<Ref<Method>, 4> ToonLook(bool showInner = true);

}  // namespace platform::draw3d
