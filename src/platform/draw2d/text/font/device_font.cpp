#include "platform/draw2d/text/font/device_font.h"

#include <fontconfig/fontconfig.h>
#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_MODULE_H
#include FT_OUTLINE_H
#include <hb-ot.h>
#include <hb.h>

#include <stdexcept>

#include "base/numbers/rounding.h"
#include "platform/draw2d/text/layout/characters.h"

namespace platform::draw2d {
namespace {

constexpr const char* kFamily = "Noto Sans CJK SC";
constexpr double kLineHeight = 1.32, kBaseline = 1.05;  // per unit of size
constexpr int kBlanksInTab = 4;
constexpr double kSlant = 0.2;

struct FontFile {
  std::string path;
  int index = 0;  // of the face in the file
  bool bold = false;
};

// The system knows its fonts; without ours it names the next best for Chinese.
FontFile FindFile(bool bold) {
  const struct Question {
    ~Question() { FcFini(); }  // it is asked twice at most: nothing stays in memory
  } question;
  const std::unique_ptr<FcPattern, decltype(&FcPatternDestroy)> wanted(FcPatternCreate(),
                                                                       FcPatternDestroy);
  FcPatternAddString(wanted.get(), FC_FAMILY, reinterpret_cast<const FcChar8*>(kFamily));
  FcPatternAddString(wanted.get(), FC_LANG, reinterpret_cast<const FcChar8*>("zh-cn"));
  FcPatternAddInteger(wanted.get(), FC_WEIGHT, bold ? FC_WEIGHT_BOLD : FC_WEIGHT_REGULAR);
  FcConfigSubstitute(nullptr, wanted.get(), FcMatchPattern);
  FcDefaultSubstitute(wanted.get());
  FcResult result;
  const std::unique_ptr<FcPattern, decltype(&FcPatternDestroy)> found(
      FcFontMatch(nullptr, wanted.get(), &result), FcPatternDestroy);
  FcChar8* path = nullptr;
  if (!found || FcPatternGetString(found.get(), FC_FILE, 0, &path) != FcResultMatch) {
    throw std::runtime_error("the device has no text font");
  }
  FontFile file{reinterpret_cast<const char*>(path)};
  FcPatternGetInteger(found.get(), FC_INDEX, 0, &file.index);
  int weight = FC_WEIGHT_REGULAR;
  FcPatternGetInteger(found.get(), FC_WEIGHT, 0, &weight);
  file.bold = weight >= FC_WEIGHT_DEMIBOLD;
  return file;
}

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
  explicit Files(bool bold) {
    const FontFile file = FindFile(bold);
    embolden = bold && !file.bold;
    if (FT_New_Face(Library(), file.path.c_str(), file.index, &face) != 0) {
      throw std::runtime_error("broken font: " + file.path);
    }
    hb_blob_t* blob = hb_blob_create_from_file(file.path.c_str());
    hb_face_t* shaped = hb_face_create(blob, static_cast<unsigned>(file.index));
    font = hb_font_create(shaped);
    unitsPerEm = hb_face_get_upem(shaped);
    hb_face_destroy(shaped);
    hb_blob_destroy(blob);
    buffer = hb_buffer_create();
  }
  ~Files() {
    hb_buffer_destroy(buffer);
    hb_font_destroy(font);
    FT_Done_Face(face);
  }

  FT_Face face = nullptr;
  hb_font_t* font = nullptr;
  hb_buffer_t* buffer = nullptr;
  double unitsPerEm = 1000;
  bool embolden = false;
  FT_F26Dot6 width = 0, height = 0;  // that the face is set to
};

const DeviceFont& DeviceFont::Get(bool bold) {
  static const auto* const regular = new DeviceFont(false);  // as long as the program runs
  if (!bold) return *regular;
  static const auto* const heavy = new DeviceFont(true);
  return *heavy;
}

DeviceFont::DeviceFont(bool bold) : files_(std::make_unique<Files>(bold)) {}
DeviceFont::~DeviceFont() = default;

double DeviceFont::lineHeight(double size) const { return base::RoundInt(kLineHeight * size); }
double DeviceFont::baseline(double size) const { return base::RoundInt(kBaseline * size); }

void DeviceFont::Shape(std::u16string_view text, std::size_t from, std::size_t to, double size,
                       std::vector<Glyph>& glyphs) const {
  // Letters keep a glyph of their own, so that a caret can stand between them.
  static const hb_feature_t kFeatures[] = {
      {HB_TAG('l', 'i', 'g', 'a'), 0, HB_FEATURE_GLOBAL_START, HB_FEATURE_GLOBAL_END},
      {HB_TAG('c', 'l', 'i', 'g'), 0, HB_FEATURE_GLOBAL_START, HB_FEATURE_GLOBAL_END}};
  hb_buffer_t* buffer = files_->buffer;
  hb_buffer_reset(buffer);
  hb_buffer_add_utf16(buffer, reinterpret_cast<const std::uint16_t*>(text.data()),
                      static_cast<int>(text.size()), static_cast<unsigned>(from),
                      static_cast<int>(to - from));
  hb_buffer_guess_segment_properties(buffer);
  hb_buffer_set_direction(buffer, HB_DIRECTION_LTR);
  hb_shape(files_->font, buffer, kFeatures, std::size(kFeatures));

  unsigned count = 0;
  const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(buffer, &count);
  const hb_glyph_position_t* places = hb_buffer_get_glyph_positions(buffer, &count);
  const double unit = size / files_->unitsPerEm;
  for (unsigned i = 0; i < count; ++i) {
    const std::uint32_t at = infos[i].cluster;
    Glyph glyph{this,
                infos[i].codepoint,
                at,
                static_cast<float>(places[i].x_advance * unit),
                static_cast<float>(places[i].x_offset * unit),
                static_cast<float>(-places[i].y_offset * unit)};
    if (text[at] < 0x20) {  // no font draws these
      glyph.id = kNoGlyph;
      glyph.advance = text[at] == u'\t' ? static_cast<float>(kBlanksInTab * size / 4) : 0.f;
    }
    glyphs.push_back(glyph);
  }
}

Coverage DeviceFont::Paint(std::uint32_t glyph, const GlyphLook& look) const {
  const FT_Face face = files_->face;
  const FT_F26Dot6 width = std::lround(look.width * 64), height = std::lround(look.height * 64);
  if (width != files_->width || height != files_->height) {
    FT_Set_Char_Size(face, files_->width = width, files_->height = height, 72, 72);
  }
  if (FT_Load_Glyph(face, glyph, FT_LOAD_TARGET_LIGHT | FT_LOAD_NO_BITMAP) != 0) return {};
  FT_GlyphSlot slot = face->glyph;
  if (slot->format != FT_GLYPH_FORMAT_OUTLINE) return {};
  if (files_->embolden) FT_Outline_EmboldenXY(&slot->outline, width / 24, height / 48);
  if (look.italic) {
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
    std::copy_n(bitmap.buffer + std::ptrdiff_t(row) * bitmap.pitch, bitmap.width,
                coverage.pixels.data() + std::ptrdiff_t(row) * coverage.width);
  }
  return coverage;
}

}  // namespace platform::draw2d
