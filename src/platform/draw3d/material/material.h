// material.h
// How a surface looks: a picture or one colour, how it blends with what lies behind it, what lights
// it, and methods that change all this. Shared by any number of meshes; everything may be changed
// at any time and shows at the next picture.
#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "base/properties/properties.h"
#include "platform/draw3d/material/method.h"

namespace platform::draw3d {

class Light;
class LightPicker;

enum class BlendMode : std::uint8_t {
  Normal,
  Layer,     // normal, and always blended
  Add,       // source * alpha + what is there
  Multiply,  // source * what is there
  Screen,
};

class Material : public base::Host {
 public:
  Material();  // draws nothing until it has a texture or a colour
  explicit Material(Ref<draw2d::Texture> texture);
  explicit Material(std::uint32_t color);
  ~Material() override;

  Ref<draw2d::Texture> texture;
  std::optional<std::uint32_t> color;  // 0xRRGGBB; counts when there is no texture
  Ref<draw2d::Texture> normalMap;

  // What data may name, in the order in which it is applied.
  float alpha() const { return alpha_; }
  void SetAlpha(float alpha);  // held between 0 and 1
  float alphaThreshold = 0;    // a pixel with less alpha is not drawn
  bool alphaBlending = false;  // blends by alpha; below alpha 1 it always does
  BlendMode blendMode = BlendMode::Normal;
  bool bothSides = false;  // back faces too, lit from their own side
  bool repeat = false;     // the texture goes on beyond its edges
  bool mipmap = false;     // for billboards; smooth textures of meshes always have them
  float specular = 1;      // strength of highlights
  float gloss = 50;        // their sharpness; below 1 there are none
  const base::PropertyTable& properties() const override;

  std::string_view blendModeName() const;
  void SetBlendModeName(const std::string& name);  // an unknown one is reported and means "normal"

  bool smooth = true;  // filters the texture
  float ambient = 1;   // share taken of the lights' ambient part

  // Without lights the material shows in full brightness.
  Ref<LightPicker> lightPicker;
  // The shadows it receives, when there is a light.
  struct Shadow {
    Ref<Light> light;
    float epsilon = 0.1f;  // tolerance in world units along the light
  } shadow;

  // A method that is there already counts once; removing an absent one does nothing. Of the colour
  // methods the first eight are drawn, and of environment maps the first two.
  void Add(const Ref<Method>& method);
  void Remove(const Ref<Method>& method);
  bool Has(const Ref<Method>& method) const;

  // For drawing: a method of one of the single kinds, or null; and the row of the others.
  const Method* method(Method::Kind kind) const;
  const std::vector<Ref<Method>>& colorMethods() const { return colorMethods_; }
  // Counts the materials of a run: pieces are drawn in groups, in the same order each time.
  std::uint32_t number() const { return number_; }
  static std::uint32_t lastNumber() { return lastNumber_; }

 private:
  static std::uint32_t lastNumber_;
  const std::uint32_t number_;
  float alpha_ = 1;
  std::array<Ref<Method>, Method::kSingleKinds> single_;
  std::vector<Ref<Method>> colorMethods_;
};

}  // namespace platform::draw3d
