#include "net/loads/texture_restore.h"

#include <algorithm>

#include "base/events/guarded.h"

namespace net {

using platform::draw2d::Bitmap;

struct TextureRestore::TextureItem : base::Counted {
  Texture texture;  // none once it is removed
  MakeBitmap make;  // else the path
  std::string url;
  bool isRestore = false;  // its picture is on the way

  void Fill(const base::Ref<Bitmap>& bitmap) {
    isRestore = false;
    if (!texture || !bitmap) return;
    texture->Update(bitmap);
    if (!texture->hasData()) texture->Clear();
  }
};

TextureRestore::TextureRestore(CNet& net, platform::app::Lifecycle& lifecycle,
                               platform::app::Graphics& graphics)
    : net_(net) {
  const auto hear = [&](const char* event, bool active) {
    scope_.Own(lifecycle.Listen(event, {this, [=, this](base::Event&) { OnLifecycle(active); }}));
  };
  hear("activate", true);
  hear("deactivate", false);
  hear("exiting", false);
  scope_.Own(graphics.Listen("created", {this, [this](base::Event&) { OnContext(); }}));
}

TextureRestore::~TextureRestore() = default;

TextureRestore::Item TextureRestore::Find(const Texture& texture) const {
  const auto found = std::find_if(textureList_.begin(), textureList_.end(),
                                  [&](const Item& item) { return item->texture == texture; });
  return found == textureList_.end() ? nullptr : *found;
}

int TextureRestore::Add(const Texture& texture, MakeBitmap make, const std::string& url) {
  if (!texture || (!make && url.empty())) return 1;
  Item item = Find(texture);
  if (!item) item = textureList_.emplace_back(base::MakeRef<TextureItem>());
  item->texture = texture;
  item->make = std::move(make);
  item->url = url;
  // Nothing comes by itself: this registry brings the picture when it is time.
  texture->SetSource([] { return base::Ref<Bitmap>(); });
  return 0;
}

int TextureRestore::AddTextureBmd(const Texture& texture, MakeBitmap make) {
  return Add(texture, std::move(make), "");
}

int TextureRestore::AddTextureBmd(const Texture& texture, const std::string& url) {
  return Add(texture, {}, url);
}

void TextureRestore::DltTexture(const Texture& texture) {
  const Item item = Find(texture);
  if (!item) return;
  texture->SetSource({});
  item->texture = nullptr;
  std::erase(textureList_, item);
}

void TextureRestore::OnLifecycle(bool active) {
  active_ = active;
  Restore();
}

void TextureRestore::OnContext() {
  restore_ = true;
  Restore();
}

void TextureRestore::Restore() {
  if (!active_ || !std::exchange(restore_, false)) return;
  for (const Item& item : std::vector(textureList_)) {
    if (!item->isRestore) Restore(item);
  }
}

void TextureRestore::Restore(const Item& item) {
  item->isRestore = true;
  if (item->make) {
    base::Ref<Bitmap> bitmap;
    base::Guarded("source of a texture", [&] { bitmap = item->make(); });
    return item->Fill(bitmap);
  }
  net_.LoadPhoto(
      item->url,
      [item](const base::Value& picture, const Request&) { item->Fill(picture.hostAs<Bitmap>()); },
      [item](const std::string&, const Request&) { item->Fill(nullptr); },
      {.style = STYLE_ATTACH});  // kept nowhere: contexts are lost when memory is short
}

}  // namespace net
