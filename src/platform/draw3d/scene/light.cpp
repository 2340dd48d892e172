/*
 * Turns names into kinds of light, lists the light's numbers for access by name, and copies
 * lights. The light itself reckons nothing here; it just holds values for others to read.
 */
#include "platform/draw3d/scene/light.h"

#include "base/properties/properties_builder.h"

namespace platform::draw3d {

std::optional<Light::Kind> Light::KindOf(std::string_view name) {
  if (name == "direct") return Kind::Direct;
  if (name == "point") return Kind::Point;
  if (name == "probe") return Kind::Probe;
  return std::nullopt;
}

const base::PropertyTable& Light::properties() const {
  // Built at the first call and shared by all lights; it builds on the table of Node. `kind`,
  // `direction` and `shadowCoverage` are not reachable through it.
  static const base::PropertyTable table =
      base::PropertyTable::Of<Light>("Light", &Node::properties())
          .Colour<&Light::color>("color")
          .Colour<&Light::ambientColor>("ambientColor")
          .Number<&Light::ambient>("ambient")
          .Number<&Light::diffuse>("diffuse")
          .Number<&Light::specular>("specular")
          .Number<&Light::radius>("radius")
          .Number<&Light::fallOff>("fallOff")
          .Bool<&Light::castsShadows>("castsShadows");
  return table;
}

Ref<Node> Light::CloneSelf() const {
  // `kind` is const and can come in only through the constructor.
  auto copy = base::MakeRef<Light>(kind);
  CopyTo(*copy);
  copy->color = color;
  copy->ambientColor = ambientColor;
  copy->ambient = ambient;
  copy->diffuse = diffuse;
  copy->specular = specular;
  copy->direction = direction;
  copy->radius = radius;
  copy->fallOff = fallOff;
  copy->castsShadows = castsShadows;
  copy->shadowCoverage = shadowCoverage;
  return copy;
}

}  // namespace platform::draw3d
