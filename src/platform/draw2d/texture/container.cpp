/*
 * Reads a texture container that starts with the letters ATF and makes a Bitmap of it.
 * DecodeContainer takes the head, then for each face the list of levels, unpacks the best packing
 * of the first level and copies it into place. One Reader runs through the faces, so their levels
 * must be read in order and completely. Until they are unpacked or copied, the blocks are views
 * into the caller's bytes. Damage and unsupported forms come back as text in the Picture.
 */
#include "platform/draw2d/texture/container.h"

#include <algorithm>
#include <array>
#include <bit>

#include "platform/draw2d/texture/blocks.h"

namespace platform::draw2d {
namespace {

using Span = std::span<const std::uint8_t>;

constexpr std::uint8_t kStart[] = {'A', 'T', 'F'};
constexpr int kFaces = 6;

// Takes numbers from the front, the highest byte first; all is 0 behind the end.
struct Reader {
  // Once a read goes beyond the end, `ended` stays set and numbers are 0. Callers can therefore
  // read a whole structure and test `ended` once, before they trust the values.
  Span rest;
  bool ended = false;

  Span Take(std::size_t count) {
    ended |= count > rest.size();
    const Span taken = rest.first(std::min(count, rest.size()));
    rest = rest.subspan(taken.size());
    return taken;
  }
  std::uint32_t Number(std::size_t bytes) {
    std::uint32_t number = 0;
    // Four bytes are the most that fit into the number.
    for (const std::uint8_t byte : Take(bytes)) number = number << 8 | byte;
    return ended ? 0 : number;
  }
};

struct Head {
  int version = 0, format = 0;
  bool isCube = false;
  int width = 0, height = 0;  // of one face
  int levels = 0;
  // A view into the caller's bytes, which must outlive the Head.
  Span blocks;  // all that follows

  int faces() const { return isCube ? kFaces : 1; }
  // ReadHead returns an empty Head on damage; a valid one is at least 1 wide.
  explicit operator bool() const { return width > 0; }
};

Head ReadHead(Span bytes) {
  constexpr int kMostLog = 14;  // far above what a picture may be
  constexpr std::size_t kMark = 6;
  Reader in{bytes};
  in.Take(std::size(kStart));
  Head head;
  // In the older form byte 6 is already the format. The value 255 there announces the longer head,
  // with a version and a length of four bytes; without it the version stays 0.
  if (bytes.size() > kMark && bytes[kMark] == 255) {
    in.Take(4);
    head.version = int(in.Number(1));
    in.Number(4);
  } else {
    in.Number(3);
  }
  const std::uint32_t format = in.Number(1), width = in.Number(1), height = in.Number(1);
  head.levels = int(in.Number(1));
  // The top bit tells a cube, the other seven are the format.
  head.isCube = format & 0x80;
  head.format = int(format & 0x7F);
  // Must come before the shifts, which a large number from the file would overflow.
  if (in.ended || width > kMostLog || height > kMostLog) return {};
  // Sizes are stored as powers of two: 9 means 512.
  head.width = 1 << width;
  head.height = 1 << height;
  head.blocks = in.rest;
  return head;
}

// Which packings follow each other in a level; the best of them comes first in `kOrder`.
enum Packing { kDxt, kPvrtc, kEtc1, kEtc2, kPackings };
// kPvrtc is missing because nothing here unpacks it. Unpack and WholeForms both go by this order.
constexpr Packing kOrder[] = {kDxt, kEtc2, kEtc1};

struct Format {
  int number;
  bool hasAlpha;
};
// Formats that can be decoded; DecodeContainer turns others away with the text of NameOf.
constexpr Format kFormats[] = {{3, false}, {5, true}};

std::string NameOf(int format) {
  constexpr const char* kNames[] = {"RGB", "RGBA", "packed twice", "", "packed twice, with alpha"};
  // The number comes from the file and may lie outside of the table; then the message has the
  // number alone.
  const bool isKnown = format >= 0 && format < int(std::size(kNames));
  return "textures of the format " + std::to_string(format) +
         (isKnown ? " (" + std::string(kNames[format]) + ")" : "") + " are not read";
}

// Its colours are those of one picture, its alpha the brightness of a second one behind it.
std::vector<std::uint8_t> UnpackEtc1Alpha(Span bytes, int width, int height) {
  // Both pictures have the same size and kind, so the middle is the border. Unpack has checked the
  // doubled length before.
  const Span colours = bytes.first(bytes.size() / 2), alpha = bytes.subspan(bytes.size() / 2);
  std::vector<std::uint8_t> rgba = UnpackBlocks(Blocks::Etc, colours, width, height);
  const std::vector<std::uint8_t> grey = UnpackBlocks(Blocks::Etc, alpha, width, height);
  // Green stands for the brightness of the second picture.
  for (std::size_t i = 0; i < rgba.size(); i += 4) rgba[i + 3] = grey[i + 1];
  return rgba;
}

using Packings = std::array<Span, kPackings>;  // of one level

std::vector<Packings> ReadLevels(Reader& in, const Head& head) {
  // The length in front of each packing grew from three to four bytes with the longer head.
  const std::size_t lengthBytes = head.version > 0 ? 4 : 3;
  // kEtc2 serves as a count here: files before version 3 have the three packings in front of it,
  // and the fourth view stays empty.
  const int packings = head.version >= 3 ? kPackings : kEtc2;
  // At least one level, so that levels[0] exists even if the head says 0.
  std::vector<Packings> levels(std::size_t(std::max(head.levels, 1)));
  for (Packings& level : levels) {
    // If the file ends inside, the remaining lengths read as 0 and the views stay empty; the
    // caller finds out by `ended`.
    for (int i = 0; i < packings; ++i) level[std::size_t(i)] = in.Take(in.Number(lengthBytes));
  }
  return levels;
}

Blocks KindOf(Packing packing, bool hasAlpha) {
  // Etc1 with alpha still gives Etc, as it consists of two such pictures.
  if (packing == kDxt) return hasAlpha ? Blocks::Dxt5 : Blocks::Dxt1;
  return packing == kEtc2 && hasAlpha ? Blocks::EtcAlpha : Blocks::Etc;
}

// Empty when it is damaged or there is nothing that can be read; `error` says which.
std::vector<std::uint8_t> Unpack(const Packings& level, const Head& head, bool hasAlpha,
                                 std::string& error) {
  const auto best =
      std::ranges::find_if(kOrder, [&](Packing packing) { return !level[packing].empty(); });
  if (best == std::end(kOrder)) {
    error = level[kPvrtc].empty() ? "the texture is empty"
                                  : "textures that hold PVRTC alone are not read";
    return {};
  }
  const Span bytes = level[*best];
  const Blocks kind = KindOf(*best, hasAlpha);
  const bool isTwoPictures = *best == kEtc1 && hasAlpha;
  // UnpackBlocks goes by width and height and not by the length, so the length must match exactly
  // before the call. A 4 x 4 picture in Etc1 takes 8 bytes, with alpha 16.
  if (bytes.size() != SizeOfBlocks(kind, head.width, head.height) * (isTwoPictures ? 2 : 1)) {
    error = "the texture is not as long as its size demands";
    return {};
  }
  return isTwoPictures ? UnpackEtc1Alpha(bytes, head.width, head.height)
                       : UnpackBlocks(kind, bytes, head.width, head.height);
}

// The packings that have every smaller copy, too.
Bitmap::Packed WholeForms(const std::vector<Packings>& levels, const Head& head, bool hasAlpha) {
  Bitmap::Packed forms;
  // The number of halvings down to one pixel, plus the full size: 512 gives 10.
  const int sizes = std::bit_width(unsigned(std::max(head.width, head.height)));
  if (int(levels.size()) < sizes) return forms;
  for (const Packing packing : kOrder) {
    if (packing == kEtc1 && hasAlpha) continue;  // two pictures
    PackedPixels form{KindOf(packing, hasAlpha), head.width, head.height, {}};
    for (int i = 0; i < sizes; ++i) {
      const Span bytes = levels[std::size_t(i)][packing];
      // The shorter side stops at 1: 8 x 2 goes on as 4 x 1, 2 x 1 and 1 x 1.
      const int width = std::max(head.width >> i, 1), height = std::max(head.height >> i, 1);
      // A gap or a wrong length ends this packing; it is then short of levels and dropped below,
      // while the others still have their chance.
      if (bytes.size() != SizeOfBlocks(form.kind, width, height)) break;
      // Copied, because the form may live longer than the file's bytes.
      form.levels.emplace_back(bytes.begin(), bytes.end());
    }
    if (int(form.levels.size()) < sizes) continue;
    forms.push_back(std::make_shared<const PackedPixels>(std::move(form)));
  }
  return forms;
}

// Only then cards may have it as it is packed: there, colours are multiplied by alpha.
bool IsOpaque(const Bitmap& bitmap) {
  const Span rgba(bitmap.pixels(), std::size_t{4} * bitmap.width() * bitmap.height());
  for (std::size_t i = 3; i < rgba.size(); i += 4) {
    if (rgba[i] != 255) return false;
  }
  return true;
}

}  // namespace

// Looks at the first letters alone; a damaged file can still pass and is turned away when it is
// decoded.
bool IsContainer(Span bytes) {
  return bytes.size() >= std::size(kStart) &&
         std::equal(std::begin(kStart), std::end(kStart), bytes.begin());
}

PictureSize SizeOfContainer(Span bytes) {
  const Head head = ReadHead(bytes);
  // An empty Head has one face and no width, so damage gives 0 x 0.
  return {head.width * head.faces(), head.height};
}

Picture DecodeContainer(Span bytes) {
  const Head head = ReadHead(bytes);
  if (!head) return {{}, "the texture has no head"};
  const auto format = std::ranges::find(kFormats, head.format, &Format::number);
  if (format == std::end(kFormats)) return {{}, NameOf(head.format)};
  // Tested here to return a message, where the Bitmap constructor would throw. The faces count
  // together: 1024 gives a width of 6144, 2048 gives 12288 and is too much.
  if (!Bitmap::Fits(head.width * head.faces(), head.height)) return {{}, "the picture is too big"};

  Reader in{head.blocks};
  Ref<Bitmap> whole;
  std::vector<Packings> levels;
  for (int face = 0; face < head.faces(); ++face) {
    // The smaller levels are read although they are not drawn, for the next face begins behind
    // them.
    levels = ReadLevels(in, head);
    if (in.ended) return {{}, "the texture ends too early"};
    std::string error;
    std::vector<std::uint8_t> rgba = Unpack(levels[0], head, format->hasAlpha, error);
    if (rgba.empty()) return {{}, error};
    const Bitmap side(head.width, head.height, std::move(rgba));
    if (!whole) whole = MakeRef<Bitmap>(head.width * head.faces(), head.height);
    // Face 2 of a cube with sides of 512 starts at x = 1024.
    whole->Copy(side, {0, 0, double(head.width), double(head.height)},
                {double(face * head.width), 0});
  }
  const bool fitsCards = !head.isCube && IsOpaque(*whole);
  // Must follow the last Copy, since writing drops the packed forms. `levels` holds the last face
  // read, which is the whole picture when there is no cube.
  if (fitsCards) whole->SetPacked(WholeForms(levels, head, format->hasAlpha));
  return {whole, ""};
}

}  // namespace platform::draw2d
