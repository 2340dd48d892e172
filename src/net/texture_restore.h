// texture_restore.h
// Brings textures back after the graphics context was lost, as happens to phones in the background.
// Whoever uploads a picture registers its texture with the place from which it can be had again.
// When a new context is there and the game is in front, all are filled anew.
#pragma once

#include <functional>
#include <string>
#include <variant>
#include <vector>

#include "net/cnet.h"
#include "platform/app/graphics.h"
#include "platform/app/lifecycle.h"
#include "platform/draw2d/texture/texture.h"

namespace net {

class TextureRestore : public base::Counted {
 public:
  using Texture = platform::draw2d::Texture;
  using MakeBitmap = std::function<base::Ref<platform::draw2d::Bitmap>()>;

  TextureRestore(CNet& net, platform::app::Lifecycle& lifecycle, platform::app::Graphics& graphics);

  // Registers a texture, or gives a registered one another source. `url` is a picture file or its
  // address. False when something is missing.
  bool AddTextureBmd(const base::Ref<Texture>& texture, MakeBitmap make);
  bool AddTextureBmd(const base::Ref<Texture>& texture, std::string url);
  void DltTexture(const base::Ref<Texture>& texture);
  int count() const { return static_cast<int>(textureList_.size()); }

 private:
  struct TextureItem;
  void Restore();

  CNet& net_;
  std::vector<base::Ref<TextureItem>> textureList_;
  bool active_ = true;
  bool restore_ = false;  // a new context waits to be filled
};

}  // namespace net
