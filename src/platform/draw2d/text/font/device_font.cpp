/*
 * Shapes text with HarfBuzz and paints its glyphs with FreeType, both from the same font file.
 * Shape cuts the text into stretches that one font can draw, and ShapeAlone turns each into glyphs
 * that carry their font, since a glyph number means nothing in another. Spare fonts are looked up
 * and opened only when a character is lacking. Const methods change the shared buffer and the size
 * of the face without a lock, so two threads must not use one font at once.
 */
#include "platform/draw2d/text/font/device_font.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_MODULE_H
#include FT_OUTLINE_H
#include <hb-ot.h>
#include <hb.h>

#include <optional>
#include <stdexcept>

#include "base/numbers/rounding.h"
#include "platform/draw2d/text/font/font_files.h"
#include "platform/draw2d/text/layout/characters.h"

namespace platform::draw2d {
namespace {

constexpr double kLineHeight = 1.32, kBaseline = 1.05;  // per unit of size
constexpr int kBlanksInTab = 4;
constexpr double kSlant = 0.2;

constexpr bool IsControl(char32_t c) { return c < 0x20; }  // no font draws these
// These colour the emoji before them, which letters of one colour cannot show.
constexpr bool IsSkinTone(char32_t c) { return c >= 0x1F3FB && c <= 0x1F3FF; }
constexpr char32_t kUnseen = 0xFE0E;  // a mark that no font draws

FT_Library Library() {
  static const FT_Library library = [] {
    FT_Library made = nullptr;
    FT_Init_FreeType(&made);
    FT_Bool thin = 0;  // small letters get stronger stems: light text on dark stays readable
    FT_Property_Set(made, "cff", "no-stem-darkening", &thin);
    return made;
  }();
  return library;
}

}  // namespace

struct DeviceFont::Files {
  // The file found for a bold request may hold a regular face; only then does Paint have to
  // thicken the outlines.
  Files(const FontFile& file, bool bold) : bold(bold), embolden(bold && !file.bold) {
    // A file that will not open leaves a null face: Get throws on it, and Has answers no, so such
    // a spare is passed over.
    if (FT_New_Face(Library(), file.path.c_str(), file.index, &face) != 0) face = nullptr;
    hb_blob_t* blob = hb_blob_create_from_file(file.path.c_str());
    hb_face_t* shaped = hb_face_create(blob, static_cast<unsigned>(file.index));
    font = hb_font_create(shaped);
    unitsPerEm = hb_face_get_upem(shaped);
    // HarfBuzz counts references: the font keeps the face and the face keeps the blob, so only our
    // own are given up here.
    hb_face_destroy(shaped);
    hb_blob_destroy(blob);
    buffer = hb_buffer_create();
  }
  ~Files() {
    hb_buffer_destroy(buffer);
    hb_font_destroy(font);
    FT_Done_Face(face);
  }

  bool bold, embolden;
  FT_Face face = nullptr;
  hb_font_t* font = nullptr;
  hb_buffer_t* buffer = nullptr;
  double unitsPerEm = 1000;
  FT_F26Dot6 width = 0, height = 0;  // that the face is set to
  // For what it lacks: their files, once a text has asked, and the first of them, open.
  std::optional<std::vector<FontFile>> spares;
  std::vector<std::unique_ptr<DeviceFont>> opened;
};

const DeviceFont& DeviceFont::Get(bool bold) {
  const auto open = [](bool bold) {
    const FontFile file = FindTextFont(bold);
    const auto* const font = new DeviceFont(file, bold);  // as long as the program runs
    if (!font->files_->face) throw std::runtime_error("broken font: " + file.path);
    return font;
  };
  static const DeviceFont* const regular = open(false);
  if (!bold) return *regular;
  static const DeviceFont* const heavy = open(true);
  return *heavy;
}

DeviceFont::DeviceFont(const FontFile& file, bool bold)
    : files_(std::make_unique<Files>(file, bold)) {}
DeviceFont::~DeviceFont() = default;

bool DeviceFont::Has(char32_t character) const {
  hb_codepoint_t glyph = 0;
  return files_->face && hb_font_get_nominal_glyph(files_->font, character, &glyph);
}

const DeviceFont& DeviceFont::FontFor(char32_t character) const {
  // Control characters stay here, or a line break could set off the search through the spares.
  if (IsControl(character) || Has(character)) return *this;
  std::optional<std::vector<FontFile>>& spares = files_->spares;
  auto& opened = files_->opened;
  if (!spares) spares = FindSpareFonts(files_->bold);
  // Tried in order of preference. opened[i] belongs to (*spares)[i], so a file is opened once, and
  // only when those before it lack the character.
  for (std::size_t i = 0; i < spares->size(); ++i) {
    if (i == opened.size()) opened.emplace_back(new DeviceFont((*spares)[i], files_->bold));
    if (opened[i]->Has(character)) return *opened[i];
  }
  return *this;
}

double DeviceFont::lineHeight(double size) const { return base::RoundInt(kLineHeight * size); }
double DeviceFont::baseline(double size) const { return base::RoundInt(kBaseline * size); }

void DeviceFont::Shape(std::u16string_view text, std::size_t from, std::size_t to, double size,
                       std::vector<Glyph>& glyphs) const {
  const DeviceFont* font = this;
  std::size_t begin = from;  // of the stretch that this font draws
  // If only the middle one of three single-unit characters is lacking, this font shapes 0 to 1,
  // the spare 1 to 2, and this font again 2 to 3.
  for (std::size_t at = from; at < to;) {
    const std::size_t here = at;
    const char32_t character = NextCharacter(text, at);
    if (here > from && IsMark(character)) continue;  // combined signs come from one font
    const DeviceFont& its = FontFor(character);
    if (&its == font) continue;
    if (here > begin) font->ShapeAlone(text, begin, here, size, glyphs);
    font = &its;
    begin = here;
  }
  if (to > begin) font->ShapeAlone(text, begin, to, size, glyphs);
}

void DeviceFont::ShapeAlone(std::u16string_view text, std::size_t from, std::size_t to, double size,
                            std::vector<Glyph>& glyphs) const {
  // Letters keep a glyph of their own, so that a caret can stand between them.
  static const hb_feature_t kFeatures[] = {
      {HB_TAG('l', 'i', 'g', 'a'), 0, HB_FEATURE_GLOBAL_START, HB_FEATURE_GLOBAL_END},
      {HB_TAG('c', 'l', 'i', 'g'), 0, HB_FEATURE_GLOBAL_START, HB_FEATURE_GLOBAL_END}};
  hb_buffer_t* buffer = files_->buffer;
  hb_buffer_reset(buffer);
  // HarfBuzz sees the whole text as context but shapes only the stretch. Clusters count from the
  // start of the text, which is why text[at] below finds the right unit.
  hb_buffer_add_utf16(buffer, reinterpret_cast<const std::uint16_t*>(text.data()),
                      static_cast<int>(text.size()), static_cast<unsigned>(from),
                      static_cast<int>(to - from));
  hb_buffer_guess_segment_properties(buffer);
  // A guess of right to left would turn the glyphs round; this way they stay in the order of the
  // text.
  hb_buffer_set_direction(buffer, HB_DIRECTION_LTR);
  unsigned count = 0;
  hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(buffer, &count);  // characters, so far
  // Before shaping, codepoint holds the character, afterwards the glyph number, so the exchange
  // must come first. It starts at 1, as a tone at the start of a stretch has nothing before it to
  // colour.
  for (unsigned i = 1; i < count; ++i) {
    if (IsSkinTone(infos[i].codepoint)) infos[i].codepoint = kUnseen;
  }
  hb_shape(files_->font, buffer, kFeatures, std::size(kFeatures));

  infos = hb_buffer_get_glyph_infos(buffer, &count);
  const hb_glyph_position_t* places = hb_buffer_get_glyph_positions(buffer, &count);
  // Positions come in font units, as no other scale is set: with 1000 units per em and size 20, an
  // advance of 500 is 10 pixels.
  const double unit = size / files_->unitsPerEm;
  for (unsigned i = 0; i < count; ++i) {
    const std::uint32_t at = infos[i].cluster;
    Glyph glyph{this,
                infos[i].codepoint,
                at,
                static_cast<float>(places[i].x_advance * unit),
                static_cast<float>(places[i].x_offset * unit),
                static_cast<float>(-places[i].y_offset * unit)};
    const bool follows = i > 0 && infos[i - 1].cluster == at;
    if (IsControl(text[at]) || (follows && glyph.id == 0)) {  // a mark that it lacks needs no box
      glyph.id = kNoGlyph;
      // A tab moves on by 4 * size / 4, so by 20 at size 20; other control characters take no
      // room.
      glyph.advance = text[at] == u'\t' ? static_cast<float>(kBlanksInTab * size / 4) : 0.f;
    }
    glyphs.push_back(glyph);
  }
}

Coverage DeviceFont::Paint(std::uint32_t glyph, const GlyphLook& look) const {
  const FT_Face face = files_->face;
  // FreeType counts in 64ths, so 16.5 pixels are 1056, and 72 dots per inch make a point one
  // pixel.
  const FT_F26Dot6 width = std::lround(look.width * 64), height = std::lround(look.height * 64);
  if (width != files_->width || height != files_->height) {
    FT_Set_Char_Size(face, files_->width = width, files_->height = height, 72, 72);
  }
  if (FT_Load_Glyph(face, glyph, FT_LOAD_TARGET_LIGHT | FT_LOAD_NO_BITMAP) != 0) return {};
  FT_GlyphSlot slot = face->glyph;
  if (slot->format != FT_GLYPH_FORMAT_OUTLINE) return {};
  // At 24 pixels this adds one pixel across and half a pixel down. Changes to the outline must
  // come before FT_Render_Glyph, which turns the slot into a bitmap.
  if (files_->embolden) FT_Outline_EmboldenXY(&slot->outline, width / 24, height / 48);
  if (look.italic) {
    // Each point moves right by 0.2 of its height: one 10 pixels up moves by 2, and the baseline
    // stays.
    const FT_Matrix slant{0x10000, static_cast<FT_Fixed>(kSlant * 0x10000), 0, 0x10000};
    FT_Outline_Transform(&slot->outline, &slant);
  }
  FT_Outline_Translate(&slot->outline, std::lround(look.shift * 64), 0);
  if (FT_Render_Glyph(slot, FT_RENDER_MODE_NORMAL) != 0) return {};

  const FT_Bitmap& bitmap = slot->bitmap;
  Coverage coverage{slot->bitmap_left,
                    -slot->bitmap_top,
                    static_cast<int>(bitmap.width),
                    static_cast<int>(bitmap.rows),
                    {}};
  coverage.pixels.resize(std::size_t(bitmap.width) * bitmap.rows);
  for (int row = 0; row < coverage.height; ++row) {
    // Rows of the bitmap are pitch bytes apart, which need not be its width.
    std::copy_n(bitmap.buffer + std::ptrdiff_t(row) * bitmap.pitch, bitmap.width,
                coverage.pixels.data() + std::ptrdiff_t(row) * coverage.width);
  }
  return coverage;
}

}  // namespace platform::draw2d
