// sl_texture_atlas.h
// The pictures of all loaded atlases, found by their names alone.
//
//   maker.atlas.GetTexture("CPublic_closeButton")
#pragma once

#include <map>
#include <string>

#include "platform/draw2d/texture/atlas.h"

namespace ui {

class SLTextureAtlas {
 public:
  // Registers an atlas that the caller has made: 0, or 1 when there is none. Of two pictures with
  // one name the later counts.
  int SetTextureAtlas(const base::Ref<platform::draw2d::Atlas>& atlas, std::string_view key);

  bool IsTextureExist(std::string_view name) const { return textures_.contains(name); }
  // Shared by all who ask for it: drop it, never release it. None when no atlas holds the name.
  base::Ref<platform::draw2d::Texture> GetTexture(std::string_view name) const;
  void dispose() {
    atlases_.clear();
    textures_.clear();
  }

 private:
  std::map<std::string, base::Ref<platform::draw2d::Atlas>, std::less<>> atlases_;
  std::map<std::string, base::Ref<platform::draw2d::Texture>, std::less<>> textures_;
};

}  // namespace ui
