#include "ui/pictures/sl_texture_atlas.h"

namespace ui {

int SLTextureAtlas::SetTextureAtlas(const base::Ref<platform::draw2d::Atlas>& atlas,
                                    std::string_view key) {
  if (!atlas) return 1;
  atlases_.insert_or_assign(std::string(key), atlas);
  for (const std::string& name : atlas->List()) textures_.insert_or_assign(name, atlas->Get(name));
  return 0;
}

base::Ref<platform::draw2d::Texture> SLTextureAtlas::GetTexture(std::string_view name) const {
  const auto found = textures_.find(name);
  return found == textures_.end() ? nullptr : found->second;
}

}  // namespace ui
