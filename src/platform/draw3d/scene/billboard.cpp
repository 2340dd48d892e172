/*
 * Makes, copies and shows a flat picture; showing it just enters it into the sight.
 */
#include "platform/draw3d/scene/billboard.h"

#include "platform/draw3d/material/material.h"
#include "platform/draw3d/view/sight.h"

namespace platform::draw3d {

Billboard::Billboard(Ref<Material> material, float width, float height)
    : material(std::move(material)), width(width), height(height) {}

Billboard::~Billboard() = default;

// The copy shares the material. A new field of Billboard must be added here, or clones fall back
// to its default.
Ref<Node> Billboard::CloneSelf() const {
  auto copy = base::MakeRef<Billboard>(material, width, height);
  CopyTo(*copy);
  copy->alpha = alpha;
  copy->corners = corners;
  return copy;
}

void Billboard::ShowSelf(Sight& sight, const Mat4& transform, float) {
  sight.Enter(*this, transform);
}

}  // namespace platform::draw3d
