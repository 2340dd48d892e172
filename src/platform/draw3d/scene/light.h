// light.h
// Lights, and the fixed choice of them that materials share. All numbers may change at any time.
#pragma once

#include <optional>
#include <string_view>

#include "platform/draw3d/scene/node.h"

namespace platform::draw3d {

class Light : public Node {
 public:
  enum class Kind : std::uint8_t {
    Direct,  // from far away, the same everywhere
    Point,   // from its position, all round
    Probe,   // only its ambient part
  };
  explicit Light(Kind kind) : kind(kind) {}
  // "direct", "point" or "probe"; none for anything else.
  static std::optional<Kind> KindOf(std::string_view name);

  const Kind kind;
  std::uint32_t color = 0xFFFFFF;
  std::uint32_t ambientColor = 0xFFFFFF;
  float ambient = 0;
  float diffuse = 1;
  float specular = 1;

  // Direct: the way the light travels, of any length; zero counts as straight down.
  Vec3 direction{0, -1, 0};
  // Point: full strength up to `radius`, none from `fallOff` on.
  float radius = 500;
  float fallOff = 1000;

  // Direct: its shadows cover the picture from the near plane through this share of its depth.
  bool castsShadows = false;
  float shadowCoverage = 0.1f;

  const base::PropertyTable& properties() const override;

 protected:
  Ref<Node> CloneSelf() const override;
};

// The lights that shine on a material; the first four count.
class LightPicker : public base::Counted {
 public:
  static constexpr std::size_t kMost = 4;
  explicit LightPicker(std::vector<Ref<Light>> lights) : lights(std::move(lights)) {}
  const std::vector<Ref<Light>> lights;
};

}  // namespace platform::draw3d
