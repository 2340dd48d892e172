// glyph_pages.h
// Painted glyphs, side by side on a few textures that all texts share. A glyph is painted once for
// each size and look; after that a text only moves rectangles. When the pages are full, the one
// that was not used for the longest time is emptied.
#pragma once

#include <deque>
#include <unordered_map>

#include "platform/draw2d/text/font/typeface.h"
#include "platform/draw2d/texture/texture.h"

namespace platform::draw2d {

class GlyphPages {
 public:
  // The one set of the program.
  static GlyphPages& Get();

  struct Key {
    const Typeface* face = nullptr;
    std::uint32_t glyph = 0;
    std::int32_t width = 0, height = 0;  // 1/64 pixels of the font's size
    std::uint16_t halos = 0;             // a number of `HalosOf`
    std::uint8_t halo = 0;               // 0: the glyph itself, else the place in their list
    std::uint8_t shift = 0;              // quarters of a pixel to the right
    bool italic = false;
    bool operator==(const Key&) const = default;
  };
  struct Place {
    int page = -1;          // none: nothing to show
    int left = 0, top = 0;  // in pixels, from the pen on the baseline
    // In pixels of the page; around it lies one transparent pixel.
    int x = 0, y = 0, width = 0, height = 0;
  };

  const Place& Find(const Key& key);
  // A number for glows and shadows; 0: none.
  std::uint16_t HalosOf(const std::vector<Halo>& halos);

  const Texture& texture(int page) const { return *pages_[page].texture; }
  // Tells that a page is in use. False when it was emptied since `version`.
  bool Use(int page, int version);
  int version(int page) const { return pages_[page].version; }

  // Glyphs that are painted at present.
  std::size_t count() const { return places_.size(); }
  // Forgets the glyphs of a font that goes.
  void Forget(const Typeface* face);

 private:
  struct Hash {
    std::size_t operator()(const Key& key) const;
  };
  struct Shelf {
    int y = 0, height = 0, used = 0;
  };
  struct Page {
    Ref<Texture> texture;
    std::vector<Shelf> shelves;
    int version = 0;
    std::uint64_t lastUse = 0;
  };

  Place Put(const Coverage& coverage);
  bool Reserve(Page& page, int width, int height, Place& place) const;
  int MakeRoom();

  std::deque<Page> pages_;
  std::unordered_map<Key, Place, Hash> places_;
  std::vector<std::vector<Halo>> halos_{{}};
  std::uint64_t uses_ = 0;
};

}  // namespace platform::draw2d
