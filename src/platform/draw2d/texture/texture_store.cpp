/*
 * Keeps the pixels behind textures and brings them to the graphics card when they are needed
 * there. Update just notes a bitmap or a changed part; OnCard then uploads what is outstanding,
 * also after a change of context, and returns the place to draw from. That place lies on the
 * shared pages or in a texture of its own, and Bind moves a picture from the first to the second.
 * Pixels on the card are multiplied by alpha, those in bitmaps are not, so each way up multiplies
 * where needed and ReadBack divides.
 */
#include "platform/draw2d/texture/texture_store.h"

#include <GLES3/gl3.h>
// gl2ext.h needs a gl header before it.
#include <GLES2/gl2ext.h>

#include <algorithm>
#include <bit>

#include "base/events/guarded.h"
#include "base/numbers/rounding.h"
#include "platform/draw2d/gpu/read_from.h"
#include "platform/draw2d/texture/arrivals.h"

namespace platform::draw2d {
namespace {

constexpr int kLarge = 512 * 512;  // pixels

// Colours multiplied by alpha, as the card has them.
void Multiply(const std::uint8_t* from, std::uint8_t* into, int width) {
  for (int i = 0; i < width; ++i, from += 4, into += 4) {
    const unsigned alpha = from[3];
    if (alpha == 255) {  // most pixels are, or are not there
      std::copy_n(from, 4, into);
    } else if (alpha == 0) {
      std::fill_n(into, 4, 0);
    } else {
      // Times 257, shifted by 16, stands for a rounded division by 255: 200 at alpha 128 gives
      // 100.
      for (int c = 0; c < 3; ++c) into[c] = std::uint8_t((from[c] * alpha * 257 + 32768) >> 16);
      into[3] = std::uint8_t(alpha);
    }
  }
}

std::vector<std::uint8_t> Multiplied(const Bitmap& bitmap, int x, int y, int width, int height) {
  // Packed without gaps between rows, as the uploads expect. The rectangle must lie within the
  // bitmap; it is not checked.
  std::vector<std::uint8_t> result(std::size_t{4} * width * height);
  for (int row = 0; row < height; ++row) {
    Multiply(bitmap.pixels() + 4 * (std::size_t(y + row) * bitmap.width() + x),
             result.data() + std::size_t{4} * row * width, width);
  }
  return result;
}

// Half as wide and as high; of an odd side the last pixel counts for nothing.
std::vector<std::uint8_t> Halved(const std::uint8_t* rgba, int width, int height) {
  const int wide = std::max(width / 2, 1), high = std::max(height / 2, 1);
  // A side of 1 has no neighbour. The step of 0 then reads the same pixel twice instead of one
  // beyond the end.
  const std::size_t right = width > 1 ? 4 : 0, down = height > 1 ? std::size_t{4} * width : 0;
  std::vector<std::uint8_t> result(std::size_t{4} * wide * high);
  std::uint8_t* into = result.data();
  for (int y = 0; y < high; ++y) {
    const std::uint8_t* from = rgba + 2 * y * down;
    for (int x = 0; x < wide; ++x, from += 2 * right) {
      for (int c = 0; c < 4; ++c, ++into) {
        const std::uint8_t* at = from + c;
        *into = std::uint8_t((at[0] + at[right] + at[down] + at[down + right] + 2) / 4);
      }
    }
  }
  return result;
}

// For the bound texture, whose largest pixels are there already. A renderer on the processor would
// build a program for each shape of texture, which takes it 50 ms.
void SendHalves(const std::uint8_t* rgba, int width, int height) {
  if (!gpu::DrawsOnProcessor()) return glGenerateMipmap(GL_TEXTURE_2D);
  std::vector<std::uint8_t> pixels;
  for (int level = 1; width > 1 || height > 1; ++level) {
    // Each level is made from the one before. The new vector is complete before it replaces the
    // one it reads. 5 x 3 goes to 2 x 1 and then to 1 x 1.
    pixels = Halved(level == 1 ? rgba : pixels.data(), width, height);
    width = std::max(width / 2, 1);
    height = std::max(height / 2, 1);
    glTexSubImage2D(GL_TEXTURE_2D, level, 0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE,
                    pixels.data());
  }
}

Ref<Bitmap> Unpacked(const std::shared_ptr<const PackedPixels>& packed) {
  const auto& [kind, width, height, levels] = *packed;
  auto bitmap = MakeRef<Bitmap>(width, height, UnpackBlocks(kind, levels[0], width, height));
  // The blocks stay attached, so that UploadPacked can send them again instead of the unpacked
  // pixels.
  bitmap->SetPacked({packed});
  return bitmap;
}

bool HasExtension(std::string_view name) {
  GLint count = 0;
  glGetIntegerv(GL_NUM_EXTENSIONS, &count);
  for (GLint i = 0; i < count; ++i) {
    if (name == reinterpret_cast<const char*>(glGetStringi(GL_EXTENSIONS, GLuint(i)))) return true;
  }
  return false;
}

// As the card calls it; 0 when it doesn't take such blocks.
GLenum FormatOf(Blocks kind) {
  // OpenGL ES 3.0 includes the ETC2 formats, so just the S3TC ones need a look at the extensions.
  if (kind == Blocks::Etc) return GL_COMPRESSED_RGB8_ETC2;
  if (kind == Blocks::EtcAlpha) return GL_COMPRESSED_RGBA8_ETC2_EAC;
  if (!HasExtension("GL_EXT_texture_compression_s3tc")) return 0;
  return kind == Blocks::Dxt1 ? GL_COMPRESSED_RGB_S3TC_DXT1_EXT : GL_COMPRESSED_RGBA_S3TC_DXT5_EXT;
}

std::size_t allBytes = 0;  // of textures of their own

void Divide(std::vector<std::uint8_t>& rgba) {
  for (std::size_t i = 0; i < rgba.size(); i += 4) {
    const int alpha = rgba[i + 3];
    // Alpha 0 would divide by zero, and 255 changes nothing. Between them the way back is not
    // exact: 200 at alpha 128 was stored as 100 and returns as 199.
    if (alpha == 0 || alpha == 255) continue;
    for (int c = 0; c < 3; ++c) {
      rgba[i + c] = std::uint8_t(std::min(255, (rgba[i + c] * 255 + alpha / 2) / alpha));
    }
  }
}

}  // namespace

int TextureStore::sources_ = 0;
// Counted up for each new content on the card; the number in a place tells one content from the
// next.
std::uint32_t TextureStore::contents_ = 0;

TextureStore::TextureStore(int width, int height, TextureOptions options)
    : width_(width), height_(height), options_(options), alone_(options.mipmaps) {}

TextureStore::~TextureStore() { Release(); }

bool TextureStore::hasData() const {
  if (bitmap_ || packed_) return true;
  // What was shown in another context is gone. With neither bitmap nor blocks in memory, only a
  // source can bring it back.
  return context_ == gpu::context() ? shown_ : source_ != nullptr;
}

void TextureStore::Update(const Ref<Bitmap>& bitmap) {
  if (!bitmap || !bitmap->pixels()) return;
  // A page place and a texture's storage have a fixed size, so another size needs new ones. At the
  // same size they are used again.
  if (bitmap->width() != width_ || bitmap->height() != height_) Leave();
  width_ = bitmap->width();
  height_ = bitmap->height();
  // Parts will be written into a kept bitmap, and the caller's may be shared with others, so it
  // gets a copy.
  bitmap_ = options_.keep ? bitmap->Clone() : bitmap;
  changed_ = true;
  const bool isSheet = !options_.keep && !alone_ && width_ * height_ >= kLarge;
  if (isSheet) Arrivals::all().Add(*this);
}

void TextureStore::Update(const Bitmap& part, int x, int y) {
  if (!bitmap_) return;
  // Blocks cannot take a few changed pixels; the whole picture goes up again, uncompressed.
  changed_ = changed_ || packed_;  // goes there as a whole
  const Rect area{0, 0, double(part.width()), double(part.height())};
  bitmap_->Copy(part, area, {double(x), double(y)});
  const Rect place{double(x), double(y), area.width, area.height};
  // One rectangle around all changes, cut to the picture: parts of 10 x 10 at (0, 0) and (90, 90)
  // make it 100 x 100.
  changedPart_ = changedPart_.Union(place.Intersect({0, 0, double(width_), double(height_)}));
}

void TextureStore::SetSource(std::function<Ref<Bitmap>()> source) {
  // Counts the change: 1 for a first source, 0 when one replaces another, -1 when it is taken
  // away.
  sources_ += (source ? 1 : 0) - (source_ ? 1 : 0);
  source_ = std::move(source);
}

void TextureStore::Release() {
  SetSource(nullptr);
  bitmap_.reset();
  Leave();
}

void TextureStore::DropHalves() {
  for (const Half& half : halves_) Pages::all().Give(half.page);
  halves_.clear();
}

void TextureStore::Leave() {
  // Gives up all that is on the card and the packed blocks, but neither the bitmap nor the source,
  // from which a later OnCard can start afresh.
  DropHalves();
  Pages::all().Give(page_);
  page_ = {};
  texture_.Delete();
  packed_.reset();
  SetBytes(0);
  shown_ = false;
}

void TextureStore::SetBytes(std::size_t bytes) {
  // The difference may wrap below zero, and the unsigned sum wraps back: from 400 to 100 takes 300
  // off.
  allBytes += bytes - bytes_;
  bytes_ = bytes;
}

std::size_t TextureStore::bytes() {
  // A page layer counts in full, however little of it is taken: 2064 x 2064 x 4 = 17040384 bytes.
  return allBytes + std::size_t{4} * Pages::kSide * Pages::kSide * Pages::all().layers();
}

Ref<Bitmap> TextureStore::ToBitmap() {
  // From the nearest to the dearest: memory, blocks, the card, the source. The result stays in
  // bitmap_, so a second call finds it there.
  if (!bitmap_ && packed_) bitmap_ = Unpacked(packed_);
  if (bitmap_) return bitmap_;
  if (onCard()) {
    bitmap_ = ReadBack(0, 0, width_, height_);
  } else if (source_) {
    base::Guarded("texture", [&] { bitmap_ = source_(); });
  }
  return bitmap_;
}

Ref<Bitmap> TextureStore::ToBitmap(const Rect& part) {
  const int width = int(part.width + 0.5), height = int(part.height + 0.5);
  if (width < 1 || height < 1) return {};
  // Reads back no more than the part when the card alone has the pixels.
  if (!bitmap_ && !packed_ && onCard()) {
    // Rounding position and width apart could reach over the edge. With x 10.5 and width 20.5 in a
    // picture 31 wide, the width becomes 21 and x is held at 10.
    return ReadBack(std::min(base::RoundInt(part.x), width_ - width),
                    std::min(base::RoundInt(part.y), height_ - height), width, height);
  }
  const Ref<Bitmap> whole = ToBitmap();
  if (!whole) return {};
  auto bitmap = MakeRef<Bitmap>(width, height);
  bitmap->Copy(*whole, part, {});
  return bitmap;
}

Ref<Bitmap> TextureStore::ReadBack(int x, int y, int width, int height) const {
  std::vector<std::uint8_t> rgba(std::size_t{4} * width * height);
  {
    // A place without a texture of its own lies on a layer of the pages; -1 stands for no layer.
    const gpu::ReadFrom reading(place_.texture ? place_.texture : Pages::all().id(),
                                place_.texture ? -1 : place_.layer);
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
    glReadPixels(int(place_.x) + x, int(place_.y) + y, width, height, GL_RGBA, GL_UNSIGNED_BYTE,
                 rgba.data());
  }
  Divide(rgba);
  return MakeRef<Bitmap>(width, height, std::move(rgba));
}

const TextureStore::Place* TextureStore::OnCard() {
  // The whole goes first. When it succeeds it has the changed parts in it and empties
  // changedPart_, so they are not sent twice.
  if (changed_ || context_ != gpu::context()) BringToCard();
  if (!changedPart_.empty()) {
    if (shown_ && bitmap_) {
      UploadPart(*bitmap_, changedPart_);
      // The new part may be transparent where the picture was solid, so nothing is claimed any
      // more.
      solid_ = {};
      place_.content = ++contents_;
    }
    changedPart_ = {};
  }
  return shown_ ? &place_ : nullptr;
}

const TextureStore::Place* TextureStore::Halved(int times, bool make) {
  const Place* whole = OnCard();
  // A texture of its own has no halves on the pages, and a kept picture changes in parts, which
  // would leave its halves out of date.
  if (!whole || whole->texture || options_.keep) return whole;
  while (make && int(halves_.size()) < times && AddHalf()) continue;
  // Gives the smallest there is when the wanted one is missing. The pointer holds until the next
  // half is added or the halves are dropped, as it points into the vector.
  const std::size_t there = std::min(std::size_t(times), halves_.size());
  return there == 0 ? whole : &halves_[there - 1].place;
}

bool TextureStore::AddHalf() {
  constexpr int kLeast = 8;  // pixels
  const Pages::Place from = halves_.empty() ? page_ : halves_.back().page;
  // A side of 100 goes to 50, 25, 13 and 7, and there it ends.
  if (std::min(from.width, from.height) < kLeast) return false;
  const Pages::Place to = Pages::all().Take((from.width + 1) / 2, (from.height + 1) / 2);
  Pages::all().Halve(from, to);
  // It is found by the same coordinates as the whole.
  const float x = float(to.width) / float(width_), y = float(to.height) / float(height_);
  // Position and share are scaled against each other. For a half 50 wide at 300, of a picture 100
  // wide, x is 600 and the share 0.5 / 2064, so pixel p lies at (600 + p) * 0.5 / 2064, which is
  // (300 + p / 2) / 2064.
  halves_.push_back({to,
                     {.layer = to.layer,
                      .x = float(to.x) / x,
                      .y = float(to.y) / y,
                      .shareOfX = x / Pages::kSide,
                      .shareOfY = y / Pages::kSide,
                      .content = place_.content}});
  return true;
}

void TextureStore::TakePlace() {
  if (alone_ || page_.layer >= 0) return;
  const bool isLarge = width_ * height_ >= kLarge;
  // A large picture may use free room on the pages but must not make them grow. Once alone_ is set
  // it stays so, and later uploads go to the own texture.
  alone_ = !Pages::fits(width_, height_) || (isLarge && !Pages::all().hasRoom(width_, height_));
  if (!alone_) page_ = Pages::all().Take(width_, height_);
}

void TextureStore::BringToCard() {
  // Halves show the old content and are made again on demand.
  DropHalves();
  shown_ = false;
  // Without a context changed_ stays as it is, so the upload is tried again later.
  if (gpu::context() == 0) return;
  context_ = gpu::context();
  // Cleared before the source is asked: one that fails or gives nothing is not asked again at
  // every drawing, but after the next Update or in a new context.
  changed_ = false;
  changedPart_ = {};
  Ref<Bitmap> bitmap = bitmap_;
  if (!bitmap && packed_) bitmap = Unpacked(packed_);
  if (!bitmap && source_) base::Guarded("texture", [&] { bitmap = source_(); });
  if (!bitmap || !bitmap->pixels()) return;
  width_ = bitmap->width();
  height_ = bitmap->height();
  Upload(*bitmap);
  place_.content = ++contents_;
  const bool mayCover =
      !options_.mipmaps && !options_.keep;  // the others are seldom large pictures
  solid_ = mayCover ? SolidParts(*bitmap) : SolidParts();
  shown_ = true;
  // Must come after Upload, which decides whether packed_ is there. Blocks or a source can restore
  // the picture, so the bitmap is then let go.
  const bool keep = options_.keep || (gpu::contextCanBeLost() && !source_ && !packed_);
  bitmap_ = keep ? bitmap : nullptr;
}

void TextureStore::Upload(const Bitmap& bitmap) {
  // The old texture has a compressed format and cannot take plain pixels, so it is made anew
  // below.
  if (std::exchange(packed_, nullptr)) texture_.Delete();
  if (options_.mipmaps && !options_.keep && UploadPacked(bitmap)) return;
  TakePlace();
  if (!alone_) {
    Pages::all().Write(page_, [&](int row, std::uint8_t* into) {
      const std::uint8_t* from = bitmap.pixels() + std::size_t{4} * row * width_;
      if (bitmap.opaque()) {  // a video's pictures go as they are
        std::copy_n(from, std::size_t{4} * width_, into);
      } else {
        Multiply(from, into, width_);
      }
    });
    place_ = {.layer = page_.layer,
              .x = float(page_.x),
              .y = float(page_.y),
              .shareOfX = 1.f / Pages::kSide,
              .shareOfY = 1.f / Pages::kSide};
    return;
  }
  // Lives to the end of the function, because `pixels` may point into it while it is uploaded.
  const auto multiplied =
      bitmap.opaque() ? std::vector<std::uint8_t>() : Multiplied(bitmap, 0, 0, width_, height_);
  const std::uint8_t* pixels = bitmap.opaque() ? bitmap.pixels() : multiplied.data();
  // The storage is made once; a later picture of the same size just replaces the pixels.
  if (!texture_.alive()) MakeOwnTexture(GL_RGBA8);
  glActiveTexture(GL_TEXTURE0 + gpu::kScratchUnit);
  glBindTexture(GL_TEXTURE_2D, texture_.id());
  glTexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, width_, height_, GL_RGBA, GL_UNSIGNED_BYTE, pixels);
  if (place_.mipmaps) SendHalves(pixels, width_, height_);
}

// As its file has it, in a fifth to an eighth of the memory.
bool TextureStore::UploadPacked(const Bitmap& bitmap) {
  // The first kind in the bitmap's order that this card takes. With none, Upload goes on with
  // plain pixels.
  const auto taken = std::ranges::find_if(
      bitmap.packed(), [](const auto& packed) { return FormatOf(packed->kind) != 0; });
  if (taken == bitmap.packed().end()) return false;
  packed_ = *taken;
  texture_.Delete();
  const GLenum format = FormatOf(packed_->kind);
  MakeOwnTexture(format);
  std::size_t all = 0;
  for (int i = 0; i < int(packed_->levels.size()); ++i) {
    const std::vector<std::uint8_t>& level = packed_->levels[std::size_t(i)];
    // Each side is halved per level but not below 1: 64 x 16 has 2 x 1 at level 5 and 1 x 1 at
    // level 6.
    glCompressedTexSubImage2D(GL_TEXTURE_2D, i, 0, 0, std::max(width_ >> i, 1),
                              std::max(height_ >> i, 1), format, GLsizei(level.size()),
                              level.data());
    all += level.size();
  }
  // Replaces the count that MakeOwnTexture made for four bytes a pixel.
  SetBytes(all);
  return true;
}

void TextureStore::UploadPart(const Bitmap& bitmap, const Rect& part) {
  const int x = int(part.x), y = int(part.y), width = int(part.width), height = int(part.height);
  const auto pixels = Multiplied(bitmap, x, y, width, height);
  if (!alone_) {
    Pages::all().WritePart(page_, x, y, width, height, pixels.data());
    return;
  }
  glActiveTexture(GL_TEXTURE0 + gpu::kScratchUnit);
  glBindTexture(GL_TEXTURE_2D, texture_.id());
  glTexSubImage2D(GL_TEXTURE_2D, 0, x, y, width, height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
  // The smaller levels still show the old part until they are made again.
  if (place_.mipmaps) glGenerateMipmap(GL_TEXTURE_2D);
}

void TextureStore::MakeOwnTexture(unsigned format) {
  texture_.Make();
  // One level for each halving down to 1: a longer side of 300 gives 9, from 300, 150, 75 to 2 and
  // 1.
  const int levels = options_.mipmaps ? std::bit_width(unsigned(std::max(width_, height_))) : 1;
  glActiveTexture(GL_TEXTURE0 + gpu::kScratchUnit);
  glBindTexture(GL_TEXTURE_2D, texture_.id());
  // This storage cannot change size or format afterwards. The texture stays bound, and callers
  // upload or copy into it without binding it again.
  glTexStorage2D(GL_TEXTURE_2D, levels, format, width_, height_);
  const std::size_t bytes = std::size_t{4} * width_ * height_;
  // The smaller levels add a quarter, a sixteenth and so on, together about a third.
  SetBytes(levels > 1 ? bytes / 3 * 4 : bytes);
  place_ = {.texture = texture_.id(),
            .mipmaps = levels > 1,
            .shareOfX = 1.f / float(width_),
            .shareOfY = 1.f / float(height_)};
}

// Copies what is on the card; nothing is read back.
void TextureStore::MoveOut() {
  // A copy, since MakeOwnTexture overwrites place_ with the new texture.
  const Place from = place_;
  gpu::Object old(gpu::Object::Kind::Texture);
  // Keeps the former texture, if there is one, alive until the copy is done.
  old.Swap(texture_);
  MakeOwnTexture(GL_RGBA8);
  {
    const gpu::ReadFrom reading(from.texture ? from.texture : Pages::all().id(),
                                from.texture ? -1 : from.layer);
    glCopyTexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, int(from.x), int(from.y), width_, height_);
  }
  if (place_.mipmaps) glGenerateMipmap(GL_TEXTURE_2D);
  place_.content = ++contents_;
  DropHalves();
  // After the copy, since another picture may be given this place and write over it.
  Pages::all().Give(page_);
  page_ = {};
}

bool TextureStore::Bind(int unit, bool mipmaps) {
  // Settled before the two flags below change, as it compares the present state with the wanted
  // one.
  const bool moves = !alone_ || (mipmaps && !options_.mipmaps);
  alone_ = true;
  options_.mipmaps = options_.mipmaps || mipmaps;
  // A picture not yet on the card needs no move: alone_ is set, so OnCard uploads it straight into
  // its own texture.
  if (moves && onCard()) MoveOut();
  if (!OnCard()) return false;
  // After OnCard, which may switch to the scratch unit for an upload.
  glActiveTexture(GL_TEXTURE0 + unit);
  glBindTexture(GL_TEXTURE_2D, place_.texture);
  return true;
}

}  // namespace platform::draw2d
