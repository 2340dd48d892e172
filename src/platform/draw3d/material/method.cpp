/*
 * Gives data access by name to the settings of outline, x-ray, fog and environment map, and builds
 * the set of methods for a toon look. Each property table is made at its first use and then shared
 * by all methods of the class, so it holds members and no values of a single object.
 */
#include "platform/draw3d/material/method.h"

#include "base/properties/properties_builder.h"
#include "platform/draw2d/texture/texture.h"

namespace platform::draw3d {

using base::PropertyTable;

const PropertyTable& Outline::properties() const {
  static const PropertyTable table = PropertyTable::Of<Outline>("outline")
                                         .Colour<&Outline::color>("color")
                                         .Number<&Outline::size>("size")
                                         .Bool<&Outline::showInner>("showInner");
  return table;
}

const PropertyTable& XRay::properties() const {
  static const PropertyTable table = PropertyTable::Of<XRay>("x-ray").Colour<&XRay::color>("color");
  return table;
}

const PropertyTable& Fog::properties() const {
  static const PropertyTable table = PropertyTable::Of<Fog>("fog")
                                         .Number<&Fog::minDistance>("minDistance")
                                         .Number<&Fog::maxDistance>("maxDistance")
                                         .Colour<&Fog::fogColor>("fogColor");
  return table;
}

// The kind comes from the class that is built, because the drawing code decides by it, without a
// check, which class to cast to. A derived map has to pass its own.
EnvironmentMap::EnvironmentMap(Ref<draw2d::Texture> surroundings, Kind kind)
    : Method(kind), surroundings(std::move(surroundings)) {}
EnvironmentMap::~EnvironmentMap() = default;

FresnelEnvironmentMap::FresnelEnvironmentMap(Ref<draw2d::Texture> surroundings)
    : EnvironmentMap(std::move(surroundings), Kind::FresnelEnvironmentMap) {}

base::Value EnvironmentMap::maskValue() const { return base::Value(mask); }
// The mask is a texture and not a plain number or text, so it passes through a general value in
// both directions.
void EnvironmentMap::SetMaskValue(const base::Value& texture) {
  mask = texture.hostAs<draw2d::Texture>();
}

const PropertyTable& EnvironmentMap::properties() const {
  static const PropertyTable table =
      PropertyTable::Of<EnvironmentMap>("environment map")
          .Number<&EnvironmentMap::alpha>("alpha")
          .Value<&EnvironmentMap::maskValue, &EnvironmentMap::SetMaskValue>("mask");
  return table;
}

// Makes new methods at each call, so changing the outline of one set leaves other sets alone.
// Materials that are given the same set share its methods and change together. Nothing is attached
// here: the caller adds the four to a material, where the diffuse, specular and outline methods
// fill different slots.
std::array<Ref<Method>, 4> ToonLook(bool showInner) {
  const auto outline = base::MakeRef<Outline>();
  outline->showInner = showInner;
  return {base::MakeRef<BasicAmbient>(), base::MakeRef<CelDiffuse>(),
          base::MakeRef<FresnelSpecular>(), outline};
}

}  // namespace platform::draw3d
