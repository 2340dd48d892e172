/*
 * Cuts a texture into named parts as its XML sheet describes, once in the constructor, and
 * afterwards only looks them up in a sorted map.
 */
#include "platform/draw2d/texture/atlas.h"

#include "base/codec/xml.h"

namespace platform::draw2d {

Atlas::Atlas(Ref<Texture> texture, std::string_view sheet) : texture_(std::move(texture)) {
  const auto root = base::ParseXml(sheet);
  if (!root || !texture_) return;
  for (const base::XmlNode& entry : root->children) {
    const auto number = [&](const char* name) { return entry.attribute(name).numberOr(0); };
    const std::string name = entry.attribute("name").textOr("");
    if (name.empty()) continue;
    const double scale = number("scale") > 0 ? number("scale") : 1;
    std::optional<TextureFrame> frame;
    if (number("frameWidth") > 0 && number("frameHeight") > 0) {
      // The sheet counts in painted pixels, the frame in shown units with the sign turned: frameX
      // -4 at scale 2 becomes 2.
      frame = {-number("frameX") / scale, -number("frameY") / scale, number("frameWidth") / scale,
               number("frameHeight") / scale};
    }
    // If a name occurs twice, the later entry replaces the earlier.
    entries_[name] =
        texture_->Sub({number("x"), number("y"), number("width"), number("height")}, frame, scale);
  }
}

Ref<Texture> Atlas::Get(std::string_view name) const {
  const auto found = entries_.find(name);
  return found == entries_.end() ? Ref<Texture>() : found->second;
}

std::vector<std::string> Atlas::List(std::string_view prefix) const {
  std::vector<std::string> names;
  // Names with a common prefix are neighbours in the sorted map, so the first one without it ends
  // the search.
  for (auto it = entries_.lower_bound(prefix); it != entries_.end(); ++it) {
    if (!it->first.starts_with(prefix)) break;
    names.push_back(it->first);
  }
  return names;
}

}  // namespace platform::draw2d
