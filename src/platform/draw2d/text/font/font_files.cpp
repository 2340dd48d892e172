/*
 * Asks Fontconfig for font files: the best match for the text font, and a sorted list of spares.
 * Each query completes a pattern by the system's rules and copies path, face index and weight out
 * of the answer. Question then shuts the library down, so no pointer into its data may outlive the
 * call.
 */
#include "platform/draw2d/text/font/font_files.h"

#include <fontconfig/fontconfig.h>

#include <memory>
#include <stdexcept>

namespace platform::draw2d {
namespace {

constexpr const char* kFamily = "Noto Sans CJK SC";
constexpr const char* kSigns = "Symbola";  // emoji and signs by one hand

// The system is asked a few times at most: nothing of its answers stays in memory.
struct Question {
  // Declared first in both functions and so destroyed last, when patterns and sets are already
  // freed.
  ~Question() { FcFini(); }
};

using Pattern = std::unique_ptr<FcPattern, decltype(&FcPatternDestroy)>;

Pattern Wanted(const char* family, bool bold) {
  Pattern wanted(FcPatternCreate(), FcPatternDestroy);
  FcPatternAddString(wanted.get(), FC_FAMILY, reinterpret_cast<const FcChar8*>(family));
  FcPatternAddString(wanted.get(), FC_LANG, reinterpret_cast<const FcChar8*>("zh-cn"));
  FcPatternAddInteger(wanted.get(), FC_WEIGHT, bold ? FC_WEIGHT_BOLD : FC_WEIGHT_REGULAR);
  // Matching expects both substitutions: the configured rules first, then defaults for what is
  // still open.
  FcConfigSubstitute(nullptr, wanted.get(), FcMatchPattern);
  FcDefaultSubstitute(wanted.get());
  return wanted;
}

// Without a path when the system knows none.
FontFile FileOf(const FcPattern* font) {
  FontFile file;
  FcChar8* path = nullptr;
  if (!font || FcPatternGetString(font, FC_FILE, 0, &path) != FcResultMatch) return file;
  file.path = reinterpret_cast<const char*>(path);
  FcPatternGetInteger(font, FC_INDEX, 0, &file.index);
  int weight = FC_WEIGHT_REGULAR;
  FcPatternGetInteger(font, FC_WEIGHT, 0, &weight);
  // A request for bold may be met by a regular font; this tells the caller which it got.
  file.bold = weight >= FC_WEIGHT_DEMIBOLD;
  return file;
}

bool Is(const FcPattern* font, const char* property) {
  FcBool is = FcFalse;
  return FcPatternGetBool(font, property, 0, &is) == FcResultMatch && is;
}

}  // namespace

FontFile FindTextFont(bool bold) {
  const Question question;
  FcResult result;
  const Pattern found(FcFontMatch(nullptr, Wanted(kFamily, bold).get(), &result), FcPatternDestroy);
  FontFile file = FileOf(found.get());
  if (file.path.empty()) throw std::runtime_error("the device has no text font");
  return file;
}

std::vector<FontFile> FindSpareFonts(bool bold) {
  const Question question;
  FcResult result;
  const std::unique_ptr<FcFontSet, decltype(&FcFontSetDestroy)> fonts(
      FcFontSort(nullptr, Wanted(kSigns, bold).get(), FcFalse, nullptr, &result), FcFontSetDestroy);
  const std::unique_ptr<FcCharSet, decltype(&FcCharSetDestroy)> known(FcCharSetCreate(),
                                                                      FcCharSetDestroy);
  std::vector<FontFile> files;
  for (int i = 0; fonts && i < fonts->nfont; ++i) {
    const FcPattern* font = fonts->fonts[i];
    // Skipped before the merge, so a colour font does not keep out an outline font with the same
    // signs.
    if (!Is(font, FC_OUTLINE) || Is(font, FC_COLOR)) continue;
    FcCharSet* characters = nullptr;
    if (FcPatternGetCharSet(font, FC_CHARSET, 0, &characters) != FcResultMatch) continue;
    FcBool isNew = FcFalse;
    // With the sets {1, 2}, {2} and {2, 3} in this order, the second adds nothing and is left out.
    if (FcCharSetMerge(known.get(), characters, &isNew) && isNew) files.push_back(FileOf(font));
  }
  return files;
}

}  // namespace platform::draw2d
