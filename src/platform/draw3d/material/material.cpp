/*
 * Holds the state of a material and guards the parts that could go wrong: alpha, blend mode names
 * and the methods. Methods are kept in two ways, one slot for each single kind and a growing row
 * for the colour methods, whose order is the order of adding. Drawing code reads both through
 * method() and colorMethods(). The property table gives data access by name to a part of the
 * fields.
 */
#include "platform/draw3d/material/material.h"

#include <algorithm>
#include <cmath>

#include "base/events/guarded.h"
#include "base/properties/properties_builder.h"
#include "platform/draw2d/texture/texture.h"
#include "platform/draw3d/scene/light.h"

namespace platform::draw3d {
namespace {

// In the order of BlendMode, since names and values are converted by index: "add" at 2 is
// BlendMode::Add.
constexpr std::array<std::string_view, 5> kBlendModes = {"normal", "layer", "add", "multiply",
                                                         "screen"};

}  // namespace

std::uint32_t Material::lastNumber_ = 0;

Material::Material() : number_(++lastNumber_) {}
// Goes through the plain constructor, so a material takes exactly one number.
Material::Material(Ref<draw2d::Texture> picture) : Material() { texture = std::move(picture); }
Material::Material(std::uint32_t rgb) : Material() { color = rgb; }
Material::~Material() = default;

void Material::SetAlpha(float alpha) {
  // Not a number is ignored and the old alpha stays, because clamp would let it through.
  if (!std::isnan(alpha)) alpha_ = std::clamp(alpha, 0.0f, 1.0f);
}

std::string_view Material::blendModeName() const {
  return kBlendModes[static_cast<std::size_t>(blendMode)];
}

void Material::SetBlendModeName(const std::string& name) {
  const auto found = std::find(kBlendModes.begin(), kBlendModes.end(), name);
  const bool known = found != kBlendModes.end();
  if (!known) base::ReportError("material", "unknown blend mode \"" + name + "\"");
  // The place in the list is the value. For an unknown name found is the end, one past the last
  // mode, and must not be cast.
  blendMode = known ? static_cast<BlendMode>(found - kBlendModes.begin()) : BlendMode::Normal;
}

void Material::Add(const Ref<Method>& method) {
  if (!method || Has(method)) return;
  // A single kind has one slot, so a new method pushes out the former one of its kind. The colour
  // methods pile up instead.
  if (const auto kind = static_cast<std::size_t>(method->kind); kind < Method::kSingleKinds) {
    single_[kind] = method;
    return;
  }
  colorMethods_.reserve(8);  // what is drawn: later changes take no memory
  colorMethods_.push_back(method);
}

void Material::Remove(const Ref<Method>& method) {
  // Null is harmless here: empty slots are replaced by empty ones, and the row holds no null
  // because Add refuses it.
  std::replace(single_.begin(), single_.end(), method, Ref<Method>());
  std::erase(colorMethods_, method);
}

bool Material::Has(const Ref<Method>& method) const {
  const auto holds = [&](const auto& row) {
    return std::find(row.begin(), row.end(), method) != row.end();
  };
  // Null counts as absent, though empty slots would match it.
  return method && (holds(single_) || holds(colorMethods_));
}

const Method* Material::method(Method::Kind kind) const {
  // The kind must be one of the single kinds; it is used as an index without a check.
  return single_[static_cast<std::size_t>(kind)].get();
}

const base::PropertyTable& Material::properties() const {
  // Built at the first call and shared by all materials. Alpha and the blend mode go through their
  // setters, so data gets the same clamping and the same report of unknown names as code does.
  static const base::PropertyTable table =
      base::PropertyTable::Of<Material>("material")
          .Number<&Material::alpha, &Material::SetAlpha>("alpha")
          .Number<&Material::alphaThreshold>("alphaThreshold")
          .Bool<&Material::alphaBlending>("alphaBlending")
          .Text<&Material::blendModeName, &Material::SetBlendModeName>("blendMode")
          .Bool<&Material::bothSides>("bothSides")
          .Bool<&Material::repeat>("repeat")
          .Bool<&Material::mipmap>("mipmap")
          .Number<&Material::specular>("specular")
          .Number<&Material::gloss>("gloss");
  return table;
}

}  // namespace platform::draw3d
