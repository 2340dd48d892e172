/*
 * Maps names to registered bitmap fonts, with the device font for all other names, and raises a
 * version at each change of the table, so that a caller can notice it.
 */
#include "platform/draw2d/text/font.h"

#include "platform/draw2d/text/font/bitmap_font.h"
#include "platform/draw2d/text/font/device_font.h"
#include "platform/draw2d/text/font/glyph_pages.h"

namespace platform::draw2d {
namespace {

struct Fonts {
  std::map<std::string, Ref<BitmapFont>, std::less<>> byName;
  int version = 0;
};

Fonts& fonts() {
  static auto* const fonts = new Fonts;  // as long as the program runs
  return *fonts;
}

}  // namespace

void RegisterBitmapFont(std::string_view name, const base::Ref<Texture>& glyphs,
                        std::string_view description) {
  // Made before the old font goes: when the description throws, the old one stays registered.
  auto font = MakeRef<BitmapFont>(glyphs, description);
  RemoveBitmapFont(name);
  fonts().byName.emplace(name, std::move(font));
  ++fonts().version;
}

void RemoveBitmapFont(std::string_view name) {
  const auto found = fonts().byName.find(name);
  if (found == fonts().byName.end()) return;
  // The pages key their glyphs by this address, which a later font could get again after the
  // erase.
  GlyphPages::Get().Forget(found->second.get());
  fonts().byName.erase(found);
  ++fonts().version;
}

bool IsBitmapFont(std::string_view name) { return fonts().byName.contains(name); }

const Typeface& FindTypeface(std::string_view font, bool bold) {
  const auto found = fonts().byName.find(font);
  if (found != fonts().byName.end()) return *found->second;
  return DeviceFont::Get(bold);
}

int FontsVersion() { return fonts().version; }

}  // namespace platform::draw2d
