// texture_restore.h
// Brings textures back after the graphics context was lost, as happens to phones in the background.
// Whoever shows a picture registers its texture with the place from which the picture can be had
// again, so that it need not stay in memory. When there is a new context and the game is in front,
// all are filled anew.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "net/loads/cnet.h"
#include "platform/app/lifecycle.h"
#include "platform/app/picture/graphics.h"
#include "platform/draw2d/texture/texture.h"

namespace net {

class TextureRestore : public base::Counted {
 public:
  using Texture = base::Ref<platform::draw2d::Texture>;
  using MakeBitmap = std::function<base::Ref<platform::draw2d::Bitmap>()>;

  TextureRestore(CNet& net, platform::app::Lifecycle& lifecycle, platform::app::Graphics& graphics);
  ~TextureRestore() override;

  // Registers a texture, or gives a registered one another source: a function that makes the bitmap
  // anew, or the path of a picture. 0, or 1 when something is missing.
  int AddTextureBmd(const Texture& texture, MakeBitmap make);
  int AddTextureBmd(const Texture& texture, const std::string& url);
  int AddTextureAtf(const Texture& texture, const std::string& path) {
    return AddTextureBmd(texture, path);
  }
  // For a texture that is shown no more.
  void DltTexture(const Texture& texture);
  int count() const { return static_cast<int>(textureList_.size()); }

 private:
  struct TextureItem;
  using Item = base::Ref<TextureItem>;

  int Add(const Texture& texture, MakeBitmap make, const std::string& url);
  Item Find(const Texture& texture) const;
  void OnLifecycle(bool active);
  void OnContext();
  void Restore();
  void Restore(const Item& item);

  CNet& net_;
  base::Scope scope_;
  std::vector<Item> textureList_;  // in order of registration
  bool active_ = true;
  bool restore_ = false;  // a new context waits to be filled
};

}  // namespace net
