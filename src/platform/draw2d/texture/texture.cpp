/*
 * Handles to pixels that a shared TextureStore holds. A handle adds a rectangle in pixels, a frame
 * and a scale, and turns its units into pixels before it asks the store. New pixels given to one
 * handle therefore show in all that share the store, parts included. Release is the exception: on
 * a part it marks the handle alone, on a whole it empties the store.
 */
#include "platform/draw2d/texture/texture.h"

#include "base/events/guarded.h"
#include "base/time/workers.h"
#include "platform/draw2d/gpu/sampling.h"
#include "platform/draw2d/texture/texture_store.h"

namespace platform::draw2d {
namespace {

// Without a file name an error is not reported here; Load still passes its text to the answer.
void Tell(const std::string& file, const Picture& picture) {
  if (!picture.bitmap && !file.empty()) base::ReportError("picture", file + ": " + picture.error);
}

}  // namespace

Texture::Texture(Ref<TextureStore> store) : store_(std::move(store)), scale_(store_->scale()) {}

Ref<Texture> Texture::Make(const Ref<Bitmap>& bitmap, TextureOptions options) {
  if (!bitmap) return {};
  auto store = MakeRef<TextureStore>(bitmap->width(), bitmap->height(), options);
  store->Update(bitmap);
  return MakeRef<Texture>(std::move(store));
}

Ref<Texture> Texture::OfColour(std::uint32_t argb) { return Make(MakeRef<Bitmap>(1, 1, argb)); }

Ref<Texture> Texture::Decode(const Ref<base::Bytes>& bytes, TextureOptions options) {
  if (!bytes) return {};
  const Picture picture = DecodePicture(bytes->span());
  Tell(options.file, picture);
  return Make(picture.bitmap, options);
}

Ref<Texture> Texture::Load(base::Workers& workers, const Ref<base::Bytes>& bytes,
                           std::function<void(const std::string& error)> answer,
                           TextureOptions options) {
  const PictureSize size = bytes ? SizeOfPicture(bytes->span()) : PictureSize{};
  auto texture = MakeRef<Texture>(MakeRef<TextureStore>(size.width, size.height, options));
  // Weak, so that a picture nobody holds any more is not kept for its pixels. The answer is called
  // all the same.
  const Weak<TextureStore> store = texture->store_;
  const std::string file = bytes ? options.file : "";
  DecodePicture(workers, bytes, [store, file, answer = std::move(answer)](const Picture& picture) {
    // After a failure the bitmap is null, which the store's Update ignores.
    if (const Ref<TextureStore> waiting = store.Lock()) waiting->Update(picture.bitmap);
    Tell(file, picture);
    if (answer) answer(picture.error);
  });
  return texture;
}

Ref<Texture> Texture::Sub(const Rect& region, std::optional<TextureFrame> frame,
                          double scale) const {
  const Rect own = pixels();
  // Offset by this texture's own corner, so a part of a part still counts in pixels of the store.
  // At 2 pixels per unit, {20, 30, 16, 16} in a whole picture becomes {40, 60, 32, 32}; with
  // `scale` 2 the part has 4 pixels per unit and is 8 units wide.
  const Rect wanted{own.x + region.x * scale_, own.y + region.y * scale_, region.width * scale_,
                    region.height * scale_};
  auto part = MakeRef<Texture>(store_);
  part->part_ = wanted.Intersect(own);
  part->frame_ = frame;
  part->scale_ = scale_ * scale;
  return part;
}

Rect Texture::pixels() const {
  if (released_) return {};
  // Without a part the size comes from the store, so it follows an Update with another size; a
  // part keeps its rectangle.
  return part_.value_or(Rect{0, 0, double(store_->width()), double(store_->height())});
}

double Texture::width() const { return frame_ ? frame_->width : pixels().width / scale_; }
double Texture::height() const { return frame_ ? frame_->height : pixels().height / scale_; }

Rect Texture::area() const {
  const Rect own = pixels();
  const double x = frame_ ? frame_->x : 0, y = frame_ ? frame_->y : 0;
  return {x, y, own.width / scale_, own.height / scale_};
}

bool Texture::hasData() const { return !released_ && store_->hasData(); }

void Texture::Update(const Ref<Bitmap>& bitmap) { store_->Update(bitmap); }
void Texture::Update(const Bitmap& part, int x, int y) { store_->Update(part, x, y); }

void Texture::Clear() {
  if (store_->width() <= 0 || store_->height() <= 0) return;
  // Replaces the whole picture, even when called on a part.
  store_->Update(MakeRef<Bitmap>(store_->width(), store_->height()));
}

void Texture::Release() {
  if (part_) {
    released_ = true;
  } else {
    store_->Release();
  }
}

void Texture::SetSource(std::function<Ref<Bitmap>()> source) {
  store_->SetSource(std::move(source));
}
int Texture::sources() { return TextureStore::sources(); }
std::size_t Texture::bytesOnCard() { return TextureStore::bytes(); }

Ref<Bitmap> Texture::ToBitmap() const {
  if (!hasData()) return {};
  return part_ ? store_->ToBitmap(pixels()) : store_->ToBitmap();
}

bool Texture::Bind(int unit, const gpu::Sampling& sampling) const {
  // The store comes first: it may have to move or upload the picture, and it binds the texture to
  // the unit that the sampling is for.
  if (released_ || !store_->Bind(unit, sampling.mipmaps)) return false;
  sampling.Bind(unit);
  return true;
}

std::array<Point, 4> Texture::Region() const {
  const Rect own = pixels();
  // At least 1, as a picture that could not be read has size 0 x 0. In a picture 256 wide, a part
  // from 64 to 96 gives 0.25 and 0.375.
  const double width = std::max(store_->width(), 1), height = std::max(store_->height(), 1);
  const double left = own.x / width, right = own.right() / width;
  const double top = own.y / height, bottom = own.bottom() / height;
  return {{{left, top}, {right, top}, {right, bottom}, {left, bottom}}};
}

}  // namespace platform::draw2d
