/*
 * Turns a material and its lights into the numbers that the surface program reads, and chooses the
 * simplest form of that program that will do. FinishOf picks the form, CanShow and IsBlended say
 * whether and how a piece is drawn, and LookAlike whether two materials can share a call. The
 * public Describe fills the block of a piece, first with defaults and then with lights and single
 * methods. Colour methods go into a block of their own, where MirrorsOf decides which environment
 * maps get a place.
 */
#include "platform/draw3d/material/look.h"

#include <algorithm>
#include <span>
#include <tuple>

#include "base/events/guarded.h"
#include "platform/draw2d/texture/texture.h"
#include "platform/draw3d/scene/light.h"

namespace platform::draw3d {
namespace {

constexpr float kLeastAlpha = 1.0f / 512;  // below it a pixel is fully clear

// Each byte becomes a share of 1: 0xFF8000 gives about (1, 0.5, 0). Bits above the lower 24 are
// ignored.
Vec3 ColorOf(std::uint32_t rgb) {
  return Vec3(rgb >> 16 & 0xFF, rgb >> 8 & 0xFF, rgb & 0xFF) / 255.0f;
}

template <class T>
const T* Find(const Material& material, Method::Kind kind) {
  // The cast is unchecked: T must be the class that belongs to this kind. An empty slot stays
  // null.
  return static_cast<const T*>(material.method(kind));
}

const std::vector<Ref<Light>>& LightsOf(const Material& material) {
  // One lasting empty list, so that a reference can be returned when there is no picker.
  static const std::vector<Ref<Light>> none;
  return material.lightPicker ? material.lightPicker->lights : none;
}

bool IsShadowed(const Material& material, const Light* shadowLight) {
  const auto& lights = LightsOf(material);
  // The light must cast the shadow map of this picture, be the one the material takes shadows
  // from, and be among the lights that shine on it.
  return shadowLight && material.shadow.light.get() == shadowLight &&
         std::find(lights.begin(), lights.end(), material.shadow.light) != lights.end();
}

bool HasData(const Ref<draw2d::Texture>& texture) { return texture && texture->hasData(); }

// Strength falls from 1 at `full` to 0 at `none`, as x + y * distance.
Vec4 Falling(float full, float none) {
  // Full at 100 and none at 300 gives 1.5 - 0.005 * distance: 1 at 100, 0.5 at 200, 0 at 300.
  // Outside that range the line runs on past 1 and 0. The least length avoids a division by zero
  // when both distances are equal.
  const float length = std::max(none - full, 1e-3f);
  return {none / length, -1 / length, 0, 0};
}

LightBlock Describe(const Light& light, const Material& material, bool shadowed) {
  LightBlock block;
  // The fourth number is no colour: it tells whether this light is shadowed.
  block.diffuse = Vec4(ColorOf(light.color) * light.diffuse, shadowed ? 1 : 0);
  const float shine = material.gloss < 1 ? 0 : light.specular * material.specular;
  block.specular = Vec4(ColorOf(light.color) * shine, 0);
  if (light.kind == Light::Kind::Point) {
    block.place = Vec4(light.scenePosition(), 1);
    block.reach = Falling(light.radius, light.fallOff);
  } else {
    const float length = glm::length(light.direction);
    // For a light from afar this is the direction towards it, of length 1, and the fourth number 0
    // tells it from a point light's 1. A direction of no length falls back to the y axis instead
    // of dividing by zero.
    block.place = Vec4(length > 0 ? -light.direction / length : Vec3(0, 1, 0), 0);
    // 1 + 0 * distance: the same strength everywhere.
    block.reach = Vec4(1, 0, 0, 0);
  }
  return block;
}

void DescribeLights(const Material& material, const Light* shadowLight, PieceBlock& block) {
  const auto& lights = LightsOf(material);
  // Leaves the ambient of 1 and the count that the block already has, so the defaults must be
  // written before this call.
  if (lights.empty()) return;  // full brightness
  Vec3 ambient(0);
  int count = 0;
  const std::size_t used = std::min(lights.size(), LightPicker::kMost);
  for (std::size_t i = 0; i < used; ++i) {
    const Light& light = *lights[i];
    ambient += ColorOf(light.ambientColor) * (light.ambient * material.ambient);
    // A probe adds its ambient part but takes no place among the lights, so count can fall behind
    // i.
    if (light.kind == Light::Kind::Probe) continue;
    const bool shadowed = &light == shadowLight && material.shadow.light == lights[i];
    block.lights[count++] = Describe(light, material, shadowed);
  }
  // The fourth number is the alpha threshold, written earlier, and has to survive.
  block.ambient = Vec4(ambient, block.ambient.w);
  block.counts.x = static_cast<float>(count);
}

void DescribeSlots(const Material& material, PieceBlock& block) {
  if (const auto* cel = Find<CelDiffuse>(material, Method::Kind::Diffuse)) {
    // A smoothness of 0.1 puts the edge at 0.9. It stays below 1 even when smoothness is 0.
    const float edge = std::clamp(1 - cel->smoothness, 0.0f, 0.999f);
    block.steps = {std::max(cel->levels, 1.0f), edge, 1, 0};
  }
  if (const auto* rim = Find<FresnelSpecular>(material, Method::Kind::Specular)) {
    block.fresnel = {rim->power, rim->normalReflectance, rim->basedOnSurface ? 0 : 1, 0};
  }
  if (const auto* line = Find<Outline>(material, Method::Kind::Outline)) {
    block.outline = Vec4(ColorOf(line->color), line->size);
  }
  if (const auto* shape = Find<XRay>(material, Method::Kind::XRay)) {
    block.xRay = Vec4(ColorOf(shape->color), 1);
  }
}

// Rows of factors become columns, offsets leave the range of bytes.
ChangeBlock Describe(const ColorMatrix& matrix) {
  ChangeBlock block;
  for (int row = 0; row < 4; ++row) {
    // Each row has five numbers, four factors and an offset: row 1 starts at number 5 and has its
    // offset at number 9. An offset of 51 becomes 0.2.
    const float* numbers = &matrix.numbers[row * 5];
    block.factors[row] = {numbers[0], numbers[1], numbers[2], numbers[3]};
    block.offsets[row] = numbers[4] / 255;
  }
  return block;
}

ChangeBlock Describe(const ColorTransform& transform) {
  ChangeBlock block;
  for (int i = 0; i < 4; ++i) {
    // A channel scales only itself, so just the diagonal is written.
    block.factors[i][i] = transform.factors[i];
    block.offsets[i] = transform.offsets[i] / 255;
  }
  return block;
}

ChangeBlock Describe(const Fog& fog) {
  ChangeBlock block;
  block.target = Vec4(ColorOf(fog.fogColor), 0);
  const Vec4 clear = Falling(fog.minDistance, std::max(fog.minDistance, fog.maxDistance));
  // The share of fog is 1 less the clear part. From 100 to 300 it is -0.5 + 0.005 * distance: 0 at
  // 100, 0.5 at 200, 1 at 300. A maximum below the minimum counts as equal to it.
  block.share = {1 - clear.x, -clear.y, 0, 0};
  return block;
}

ChangeBlock Describe(const Method& method) {
  switch (method.kind) {
    case Method::Kind::ColorMatrix:
      return Describe(static_cast<const ColorMatrix&>(method));
    case Method::Kind::ColorTransform:
      return Describe(static_cast<const ColorTransform&>(method));
    case Method::Kind::Fog:
      return Describe(static_cast<const Fog&>(method));
    default:
      // Environment maps end here with a blank change; their numbers go to the mirrors of the
      // block instead.
      return {};
  }
}

Vec4 Describe(const EnvironmentMap& map) {
  if (map.kind != Method::Kind::FresnelEnvironmentMap) return {map.alpha, 1, 1, 0};
  const auto& rim = static_cast<const FresnelEnvironmentMap&>(map);
  return {rim.alpha, rim.power, rim.normalReflectance, 0};
}

// Relies on the order of the kinds: whatever stands from EnvironmentMap on is cast to that class,
// so a new kind of another class has to come before it.
bool IsMirror(const Method& method) { return method.kind >= Method::Kind::EnvironmentMap; }

// The colour methods that are drawn.
std::span<const Ref<Method>> ChangesOf(const Material& material) {
  // A view into the material's own row: adding or removing methods while it is in use would leave
  // it dangling.
  const std::span<const Ref<Method>> methods = material.colorMethods();
  if (methods.size() <= ChangesBlock::kMost) return methods;
  base::ReportError("material", "more than 8 colour methods: the last ones are left out");
  return methods.first(ChangesBlock::kMost);
}

}  // namespace

// Tests run from the most demanding form down, so the first match is enough. One distant light
// with gloss 50 and specular 1 gives Shiny; with specular 0, one side and no diffuse method it
// gives Lit or Shadowed. Two colour methods still fit Changed, a third needs Full.
Finish FinishOf(const Material& material, const Light* shadowLight) {
  const auto& lights = LightsOf(material);
  const auto shining = std::count_if(lights.begin(), lights.end(), [](const Ref<Light>& light) {
    return light->kind != Light::Kind::Probe;
  });
  const std::size_t changes = material.colorMethods().size();
  if (shining > 1 || changes > 2 || MirrorsOf(material)[0]) return Finish::Full;
  // Without lights a normal map has nothing to change, so it does not call for the full form.
  if (!lights.empty() && HasData(material.normalMap)) return Finish::Full;
  if (changes > 0) return Finish::Changed;
  if (lights.empty()) return Finish::Plain;
  const bool shines = material.gloss >= 1 && material.specular > 0;
  if (shines || material.bothSides || material.method(Method::Kind::Diffuse) ||
      lights[0]->kind == Light::Kind::Point) {
    return Finish::Shiny;
  }
  return IsShadowed(material, shadowLight) ? Finish::Shadowed : Finish::Lit;
}

bool CanShow(const Material& material, float alpha) {
  // A texture goes before the colour even while its data is missing: such a material waits and
  // does not show its colour meanwhile.
  const bool hasSurface =
      material.texture ? material.texture->hasData() : material.color.has_value();
  return hasSurface && material.alpha() * alpha > 0;
}

bool IsBlended(const Material& material, float alpha) {
  // A material at 1 on a mesh at 0.5 blends, even without alphaBlending.
  return material.alphaBlending || material.blendMode != BlendMode::Normal ||
         material.alpha() * alpha < 1;
}

bool LookAlike(const Material& a, const Material& b) {
  // Compares the store behind the textures, so two texture objects on the same store still go
  // together.
  const auto picture = [](const Material& m) { return m.texture ? m.texture->store() : nullptr; };
  const auto numbers = [](const Material& m) {
    return std::tuple(m.color, m.alphaThreshold, m.alphaBlending, m.blendMode, m.bothSides,
                      m.repeat, m.mipmap, m.smooth, m.specular, m.gloss, m.ambient);
  };
  return &a == &b || (picture(a) == picture(b) && numbers(a) == numbers(b) &&
                      a.normalMap == b.normalMap && a.lightPicker == b.lightPicker &&
                      a.shadow.light == b.shadow.light && a.colorMethods() == b.colorMethods());
}

void Describe(const Material& material, float alpha, const Light* shadowLight, PieceBlock& block) {
  // With a texture the colour is white, so that it does not tint the picture.
  const Vec3 color = material.texture ? Vec3(1) : ColorOf(material.color.value_or(0xFFFFFF));
  block.color = Vec4(color, material.alpha() * alpha);
  // Full ambient light, for materials without lights; DescribeLights replaces it when there are
  // some. The threshold never falls to 0, so fully clear pixels are cut in any case.
  block.ambient = Vec4(1, 1, 1, std::max(material.alphaThreshold, kLeastAlpha));
  const bool opaque = !IsBlended(material, alpha);
  const bool addsLight =
      material.blendMode == BlendMode::Add || material.blendMode == BlendMode::Screen;
  // A gloss below 1 is raised to 1 here; its highlights are already gone, as their strength is set
  // to 0 for each light.
  block.cut = {opaque, addsLight, std::max(material.gloss, 1.0f), material.shadow.epsilon};
  DescribeLights(material, shadowLight, block);
  DescribeSlots(material, block);
}

// The first maps whose surroundings have data get the places, in the order of the methods. One
// that is still loading takes none, and free places stay null, so a null first entry means no
// mirrors.
Mirrors MirrorsOf(const Material& material) {
  Mirrors mirrors{};
  std::size_t count = 0;
  for (const auto& method : ChangesOf(material)) {
    if (!IsMirror(*method)) continue;
    const auto& map = static_cast<const EnvironmentMap&>(*method);
    if (count < mirrors.size() && HasData(map.surroundings)) mirrors[count++] = &map;
  }
  return mirrors;
}

int Describe(const Material& material, ChangesBlock& block) {
  const Mirrors mirrors = MirrorsOf(material);
  int count = 0;
  for (const auto& method : ChangesOf(material)) {
    ChangeBlock& change = block.changes[count];
    // Written afresh each time, because a skipped mirror leaves its numbers in this place for the
    // next method to overwrite.
    change = Describe(*method);
    if (IsMirror(*method)) {
      const auto place = std::find(mirrors.begin(), mirrors.end(), method.get()) - mirrors.begin();
      if (place == std::ssize(mirrors)) continue;  // a third one, or its picture is not there yet
      block.mirrors[place] = Describe(*mirrors[place]);
      // Place 0 marks the third number of the share, place 1 the fourth, which ties this change to
      // its mirror.
      change.share[2 + place] = 1;
    }
    ++count;
  }
  return count;
}

}  // namespace platform::draw3d
