/*
 * Turns catalogue entries into nodes, textures and plain values by name. Make runs through Build,
 * which picks the node by the entry's kind and calls itself for the children of a sprite. Picture
 * files pass through TextureOf, which keeps one texture for each file, so nodes that show the same
 * picture share it. Prepare fills that same store ahead of time, and a later Make finds the
 * texture there.
 */
#include "platform/draw2d/paint/symbol_library.h"

#include <algorithm>

#include "platform/draw2d/paint/draw_into.h"
#include "platform/draw2d/text/text_field.h"
#include "platform/draw2d/texture/picture.h"
#include "platform/draw2d/tree/container.h"
#include "platform/draw2d/tree/frame_clip.h"

namespace platform::draw2d {
namespace {

// A sprite that names itself among its children would otherwise build without end. At this depth
// Build gives no node for a sprite, and the one above leaves that child out.
constexpr int kDeepest = 16;       // sprites within sprites
constexpr int kMostFrames = 1000;  // of a clip

std::vector<Ref<Texture>> FramesOf(const Ref<Texture>& strip, int count) {
  std::vector<Ref<Texture>> frames;
  const double width = strip->width() / count;
  for (int i = 0; i < count; ++i)
    frames.push_back(strip->Sub({i * width, 0, width, strip->height()}));
  return frames;
}

Ref<Node> MakeText(const base::Value& entry) {
  auto field = base::MakeRef<TextField>(
      TextField::Classic{entry["width"].numberOr(100), entry["height"].numberOr(100)});
  field->SetText(entry["text"].textOr(""));
  return field;
}

}  // namespace

void SymbolLibrary::Add(const base::Value& catalogue) {
  for (const auto& [name, entry] : catalogue.entries()) {
    if (!Has(name)) entries_.Set(name, entry);
  }
}

Ref<Node> SymbolLibrary::Make(std::string_view name) { return Build(entries_[name], 0); }

Ref<Node> SymbolLibrary::Build(const base::Value& entry, int depth) {
  const std::string_view kind = entry["kind"].text();
  if (kind == "text") return MakeText(entry);
  if (kind == "sprite" && depth < kDeepest) {
    auto sprite = base::MakeRef<Container>();
    for (const base::Value& child : entry["children"].items()) {
      const Ref<Node> node = Build(entries_[child["symbol"].text()], depth + 1);
      if (!node) continue;
      node->name = child["name"].textOr("");
      node->SetPosition(child["x"].numberOr(0), child["y"].numberOr(0));
      sprite->Add(node);
    }
    return sprite;
  }
  if (kind != "picture" && kind != "clip" && kind != "button") return nullptr;
  const std::string file = entry["file"].textOr("");
  const Ref<Texture> texture =
      TextureOf(file, [&](const auto& bytes) { return Texture::Decode(bytes, {.file = file}); });
  if (!texture) return nullptr;
  // At least 1, because FramesOf divides the width by it: a strip 320 wide with 8 frames gives
  // pieces of 40, beginning at 0, 40, 80 and so on.
  const int frames = std::clamp(entry["frames"].intOr(1), 1, kMostFrames);
  Ref<Node> node;
  if (kind == "clip") {
    node = base::MakeRef<FrameClip>(FramesOf(texture, frames), entry["fps"].numberOr(12));
  } else {
    node = base::MakeRef<Image>(frames > 1 ? FramesOf(texture, frames).front() : texture);
  }
  node->SetScale(entry["scale"].numberOr(1));
  return node;
}

void SymbolLibrary::Prepare(std::string_view name, base::Workers& workers) {
  const std::string file = entries_[name]["file"].textOr("");
  TextureOf(file,
            [&](const auto& bytes) { return Texture::Load(workers, bytes, {}, {.file = file}); });
}

Ref<Texture> SymbolLibrary::TextureOf(const std::string& file, const Decode& decode) {
  // A reference into the map, so the assignment below fills the store. A failed read or decode
  // leaves it empty, and the next call tries the file again.
  Ref<Texture>& texture = textures_[file];
  if (texture) return texture;
  const Ref<base::Bytes> bytes = read_(file);
  if (!bytes) return nullptr;
  texture = decode(bytes);
  if (texture) {
    // The function holds its own copies of the reader and the file name, not `this`, so it does
    // not need the library to be alive when it is called.
    texture->SetSource([read = read_, file] {
      const Ref<base::Bytes> again = read(file);
      return again ? DecodePicture(again->span()).bitmap : nullptr;
    });
  }
  return texture;
}

Ref<Bitmap> SymbolLibrary::Picture(std::string_view name) {
  // Builds a node just to take its texture, so the choice of frame is the one Build makes; the
  // entry's scale does not change these pixels.
  const auto image = Build(entries_[name], 0).as<Image>();
  return image && image->texture() ? image->texture()->ToBitmap() : nullptr;
}

std::optional<Rect> SymbolLibrary::gridOf(std::string_view name) const {
  const base::Value& grid = entries_[name]["grid"];
  if (grid.size() != 4) return {};
  return Rect{grid[0].toNumber(), grid[1].toNumber(), grid[2].toNumber(), grid[3].toNumber()};
}

std::string SymbolLibrary::soundOf(std::string_view name) const {
  const base::Value& entry = entries_[name];
  return entry["kind"].text() == "sound" ? entry["file"].textOr("") : "";
}

}  // namespace platform::draw2d
