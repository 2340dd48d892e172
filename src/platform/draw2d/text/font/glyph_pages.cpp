/*
 * Keeps painted glyphs on a few large textures, so that they need not be painted for each use.
 * Find answers from places_ or paints, and Put gets room from Reserve or, when no page has any,
 * from MakeRoom, which may empty the page unused for longest. Whoever holds on to a place asks Use
 * with the version it knew: false means that the page was emptied since and the glyph must be
 * found again.
 */
#include "platform/draw2d/text/font/glyph_pages.h"

namespace platform::draw2d {
namespace {

constexpr int kSide = 1024;
constexpr std::size_t kMostPages = 8;
constexpr int kGap = 2;  // transparent pixels between glyphs: one belongs to each

}  // namespace

GlyphPages& GlyphPages::Get() {
  static auto* const pages = new GlyphPages;  // as long as the program runs
  return *pages;
}

std::size_t GlyphPages::Hash::operator()(const Key& key) const {
  constexpr std::uint64_t kMix = 0x9E3779B97F4A7C15;
  std::uint64_t hash = reinterpret_cast<std::uintptr_t>(key.face) + key.glyph;
  hash = hash * kMix ^ (std::uint64_t(key.width) << 32 | std::uint32_t(key.height));
  hash = hash * kMix ^ (key.halos << 16 | key.halo << 8 | key.shift << 1 | key.italic);
  return hash * kMix >> 16;
}

const GlyphPages::Place& GlyphPages::Find(const Key& key) {
  const auto found = places_.find(key);
  if (found != places_.end()) return found->second;

  Key plain = key;
  plain.halo = 0;
  const Coverage glyph = key.face->Paint(
      key.glyph, {key.width / 64.0, key.height / 64.0, key.shift / 4.0, key.italic});
  // Put runs before the entry is made, so the erasing in MakeRoom cannot take the new entry away.
  if (key.halo == 0) return places_[key] = Put(glyph);
  // A halo is made from those before it, so all are painted and stored together: painted[i] under
  // i + 1, as 0 is the glyph itself.
  const std::vector<Coverage> painted = PaintHalos(glyph, halos_[key.halos]);
  for (std::size_t i = 0; i < painted.size(); ++i) {
    plain.halo = static_cast<std::uint8_t>(i + 1);
    places_[plain] = Put(painted[i]);
  }
  return places_[key];
}

std::uint16_t GlyphPages::HalosOf(const std::vector<Halo>& halos) {
  const auto found = std::find(halos_.begin(), halos_.end(), halos);
  if (found != halos_.end()) return static_cast<std::uint16_t>(found - halos_.begin());
  // Added at the end, so the numbers in existing keys keep their meaning.
  halos_.push_back(halos);
  return static_cast<std::uint16_t>(halos_.size() - 1);
}

bool GlyphPages::Use(int page, int version) {
  pages_[page].lastUse = ++uses_;
  return pages_[page].version == version;
}

// Drops the entries only; their room comes back when the page is emptied.
void GlyphPages::Forget(const Typeface* face) {
  std::erase_if(places_, [&](const auto& entry) { return entry.first.face == face; });
}

GlyphPages::Place GlyphPages::Put(const Coverage& coverage) {
  Place place{.left = coverage.left,
              .top = coverage.top,
              .width = coverage.width,
              .height = coverage.height};
  // Blank glyphs and those over 1020 pixels wide or high get a place without a page. Find stores
  // that too, which spares painting them again.
  if (coverage.empty() || coverage.width + 2 * kGap > kSide || coverage.height + 2 * kGap > kSide)
    return {};
  for (std::size_t i = 0; i < pages_.size() && place.page < 0; ++i) {
    if (Reserve(pages_[i], coverage.width, coverage.height, place)) place.page = int(i);
  }
  if (place.page < 0) {
    place.page = MakeRoom();
    Reserve(pages_[place.page], coverage.width, coverage.height, place);
  }

  std::vector<std::uint8_t> rgba(coverage.pixels.size() * 4, 0xFF);
  for (std::size_t i = 0; i < coverage.pixels.size(); ++i) {
    if (!coverage.colours.empty()) std::copy_n(&coverage.colours[3 * i], 3, &rgba[4 * i]);
    rgba[4 * i + 3] = coverage.pixels[i];
  }
  const Bitmap bitmap(coverage.width, coverage.height, std::move(rgba));
  // Taken only now, since MakeRoom may grow pages_ and move its elements.
  Page& page = pages_[place.page];
  page.texture->Update(bitmap, place.x, place.y);
  page.lastUse = ++uses_;
  return place;
}

// Glyphs stand on shelves of about their height.
bool GlyphPages::Reserve(Page& page, int width, int height, Place& place) const {
  // A height of 21 needs 23 and opens a shelf of 24. It may also stand on a shelf up to 30 high,
  // and the lowest that fits wins.
  const int needed = height + kGap, step = (needed + 3) / 4 * 4;
  Shelf* shelf = nullptr;
  for (Shelf& each : page.shelves) {
    const bool fits = each.height >= needed && each.used + width + kGap <= kSide;
    const bool wasteful = each.height > step + step / 4;
    if (fits && !wasteful && (!shelf || each.height < shelf->height)) shelf = &each;
  }
  if (!shelf) {
    // Starts at 1, as each shelf does at the left, which keeps a pixel free at the page's edge.
    const int top = page.shelves.empty() ? 1 : page.shelves.back().y + page.shelves.back().height;
    if (top + step > kSide) return false;
    shelf = &page.shelves.emplace_back(Shelf{top, step, 1});
  }
  place.x = shelf->used;
  place.y = shelf->y;
  shelf->used += width + kGap;
  return true;
}

// A new page, or the one that is used least, emptied.
int GlyphPages::MakeRoom() {
  if (pages_.size() < kMostPages) {
    pages_.push_back({.texture = Texture::Make(MakeRef<Bitmap>(kSide, kSide), {.keep = true})});
    return static_cast<int>(pages_.size() - 1);
  }
  const auto oldest =
      std::min_element(pages_.begin(), pages_.end(),
                       [](const Page& a, const Page& b) { return a.lastUse < b.lastUse; });
  const int index = static_cast<int>(oldest - pages_.begin());
  // These places lie on the page that is cleared next; for copies held elsewhere, the raised
  // version is the sign.
  std::erase_if(places_, [&](const auto& entry) { return entry.second.page == index; });
  oldest->texture->Clear();
  oldest->shelves.clear();
  ++oldest->version;
  return index;
}

}  // namespace platform::draw2d
