#include "content/tool/figures/shape/solid.h"

#include <algorithm>
#include <cmath>
#include <glm/gtc/constants.hpp>
#include <map>
#include <stdexcept>
#include <tuple>

namespace content::figures {

namespace {

constexpr float kLift = 0.35f;  // of the colour before its ink

// The one step of shade that the pictures have: light comes from the top left.
Color Shaded(Color color, glm::vec3 normal) {
  static const Color kShade = ParseColor("1C2145"), kShine = ParseColor("FFEFD2");
  if (normal.y > 0.6f) return glm::mix(color, kShine, 0.13f);
  return normal.x - normal.y > 0.5f ? glm::mix(color, kShade, 0.38f) : color;
}

}  // namespace

int Solid::Swatch(Color color) {
  constexpr int kPixels = 6;
  for (size_t i = 0; i < patches_.size(); ++i)
    if (patches_[i].name.empty() && glm::distance(patches_[i].paints[0].color, color) < 0.004f)
      return i;
  patches_.push_back({"", 1, 1, {{color, Rectangle({0, -1}, {3, 3})}}, {0, 0, kPixels, kPixels}});
  return static_cast<int>(patches_.size()) - 1;
}

int Solid::Picture(const Patch& picture) {
  for (size_t i = 0; i < patches_.size(); ++i)
    if (patches_[i].name == picture.name) return i;
  patches_.push_back(picture);
  return static_cast<int>(patches_.size()) - 1;
}

void Solid::Fill(const Plane& plane, const Outline& outline, int patch, const Skin& skin) {
  const auto normal = plane.normal();
  const auto corners = Triangles(outline);
  for (size_t i = 0; i < corners.size(); i += 3)
    for (const int corner :
         {corners[i], corners[i + 2], corners[i + 1]}) {  // clockwise from the front
      const auto point = outline[corner];
      const auto at = skin.picture ? (point - skin.from) / skin.size : glm::vec2(0.5f);
      corners_.push_back(
          {plane.origin + plane.across * point.x + plane.up * point.y, normal, patch, joint_, at});
    }
}

void Solid::Face(const Plane& plane, const Outline& outline, const Skin& skin, float ink) {
  const int patch = skin.picture
                        ? Picture(*skin.picture)
                        : Swatch(skin.shaded ? Shaded(skin.color, plane.normal()) : skin.color);
  if (ink <= 0) return Fill(plane, outline, patch, skin);
  Fill(plane, outline, Swatch(kInk), {});
  Plane lifted = plane;
  lifted.origin += plane.normal() * kLift;
  Fill(lifted, Grown(outline, -ink), patch, skin);
}

void Solid::Pole(const std::vector<glm::vec4>& points, int sides, Color color) {
  const auto ring = [&](size_t i, int side) {
    const auto along = glm::normalize(
        glm::vec3(points[std::min(i + 1, points.size() - 1)] - points[i ? i - 1 : 0]));
    const auto across = glm::normalize(
        glm::cross(along, std::abs(along.z) < 0.9f ? glm::vec3(0, 0, 1) : glm::vec3(1, 0, 0)));
    const float angle = glm::two_pi<float>() * side / sides;
    return across * std::cos(angle) + glm::cross(along, across) * std::sin(angle);
  };
  for (size_t i = 0; i + 1 < points.size(); ++i)
    for (int side = 0; side < sides; ++side) {
      const auto out = glm::normalize(ring(i, side) + ring(i, side + 1));
      const int patch = Swatch(Shaded(color, {out.x, 0, out.z}));
      const auto add = [&](size_t point, int edge) {
        const auto away = ring(point, edge);
        corners_.push_back({glm::vec3(points[point]) + away * points[point].w, away, patch, joint_,
                            glm::vec2(0.5f)});
      };
      add(i, side);
      add(i + 1, side + 1);
      add(i + 1, side);
      add(i, side);
      add(i, side + 1);
      add(i + 1, side + 1);
    }
}

Mesh Solid::Finish(Canvas& texture) {
  texture = PaintTexture(patches_);
  Mesh mesh;
  std::map<std::tuple<float, float, float, float, float, float, int, float, float, int>, uint16_t>
      known;
  for (const auto& corner : corners_) {
    const auto &p = corner.place, &n = corner.normal;
    const std::tuple key(p.x, p.y, p.z, n.x, n.y, n.z, corner.patch, corner.at.x, corner.at.y,
                         corner.joint);
    const auto [entry, isNew] = known.try_emplace(key, static_cast<uint16_t>(mesh.vertices.size()));
    if (isNew) {
      if (mesh.vertices.size() > 65534) throw std::runtime_error("more than 65535 vertices");
      const auto& area = patches_[corner.patch].area;
      Vertex vertex{.position = p, .normal = n};
      vertex.uv =
          glm::vec2(area.x + corner.at.x * area.width, area.y + (1 - corner.at.y) * area.height) /
          glm::vec2(texture.width(), texture.height());
      vertex.joints[0] = corner.joint;
      mesh.vertices.push_back(vertex);
    }
    mesh.indices.push_back(entry->second);
  }
  mesh.parts = {{"body", 0, static_cast<uint32_t>(mesh.indices.size())}};
  return mesh;
}

}  // namespace content::figures
