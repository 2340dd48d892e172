#include "platform/draw2d/text/layout/text_layout.h"

#include "base/numbers/rounding.h"
#include "platform/draw2d/text/layout/characters.h"

namespace platform::draw2d {
namespace {

constexpr double kUsualSize = 12, kMostSize = 1000;
constexpr double kTolerance = 2;  // many callers estimate their widths
constexpr double kNoise = 0.001;  // of added advances

char32_t CharacterAt(std::u16string_view units, std::size_t at) { return NextCharacter(units, at); }

int WholeUnits(double length) { return base::CeilInt(length - kNoise); }

}  // namespace

void TextLayout::Lay(const StyledText& text, const Options& options) {
  glyphs_.clear();
  styles_.clear();
  lines_.clear();
  std::u16string flat;
  std::u16string_view units = text.units;
  if (!options.multiline && text.units.find_first_of(u"\r\n") != text.units.npos) {
    flat = text.units;
    std::replace_if(flat.begin(), flat.end(), IsLineBreak, u' ');
    units = flat;
  }

  std::size_t begin = 0;
  for (const TextRun& run : text.runs) {
    Shape(units, begin, run);
    begin = run.end;
  }

  const auto count = static_cast<std::uint32_t>(glyphs_.size());
  std::uint32_t first = 0;
  for (std::uint32_t i = 0; i < count; ++i) {
    const std::uint32_t at = glyphs_[i].unit;
    if (!IsLineBreak(units[at])) continue;
    Wrap(units, first, i, options.width);
    const bool pair = units[at] == u'\r' && i + 1 < count && units[at + 1] == u'\n';
    i += pair;
    first = i + 1;
  }
  Wrap(units, first, count, options.width);
  Stack();
  if (units.empty()) width_ = styles_.empty() ? 0 : blank_;
}

void TextLayout::Shape(std::u16string_view units, std::size_t begin, const TextRun& run) {
  const TextFormat& format = run.format;
  const std::string_view font = format.font ? std::string_view(*format.font) : "";
  Style style{.face = &FindTypeface(font, format.bold.value_or(false)),
              .size = std::clamp(format.size.value_or(kUsualSize), 1.0, kMostSize),
              .leading = format.leading.value_or(0),
              .colour = format.colour.value_or(0),
              .italic = format.italic.value_or(false),
              .underline = format.underline.value_or(false),
              .align = format.align};
  const bool isPicture = run.end == begin + 1 && units[begin] == kPictureUnit;
  if (isPicture) {  // one without a size takes no room
    style.picture = run.picture.height;
    glyphs_.push_back({.unit = static_cast<std::uint32_t>(begin),
                       .advance = static_cast<float>(run.picture.width)});
  } else if (run.end > begin) {
    style.face->Shape(units, begin, run.end, style.size, glyphs_);
  } else if (units.empty()) {
    style.face->Shape(u" ", 0, 1, style.size, glyphs_);
    blank_ = WholeUnits(glyphs_.back().advance);
    glyphs_.clear();
  }
  style.endGlyph = static_cast<std::uint32_t>(glyphs_.size());
  styles_.push_back(style);
}

// Breaks one paragraph into lines that are not too long.
void TextLayout::Wrap(std::u16string_view units, std::uint32_t begin, std::uint32_t end,
                      double width) {
  std::uint32_t start = begin, mayEnd = begin;
  double x = 0;
  char32_t before = 0;
  for (std::uint32_t i = begin; i < end && width < kAnyWidth; ++i) {
    const char32_t character = CharacterAt(units, glyphs_[i].unit);
    const bool apart = i > start && glyphs_[i].unit != glyphs_[i - 1].unit;
    if (apart && MayBreak(before, character)) mayEnd = i;
    while (apart && i > start && !IsBlank(character) &&
           x + glyphs_[i].advance > width + kTolerance) {
      const std::uint32_t cut = mayEnd > start ? mayEnd : i;
      EndLine(units, start, cut);
      for (std::uint32_t gone = start; gone < cut; ++gone) x -= glyphs_[gone].advance;
      start = mayEnd = cut;
    }
    x += glyphs_[i].advance;
    before = character;
  }
  EndLine(units, start, end);
}

void TextLayout::EndLine(std::u16string_view units, std::uint32_t begin, std::uint32_t end) {
  const auto unitOf = [&](std::uint32_t glyph) {
    return glyph < glyphs_.size() ? glyphs_[glyph].unit : static_cast<std::uint32_t>(units.size());
  };
  Line line{.begin = unitOf(begin), .end = unitOf(end), .firstGlyph = begin, .endGlyph = end};
  double x = 0;
  for (std::uint32_t i = begin; i < end; ++i) {
    x += glyphs_[i].advance;
    if (!IsBlank(units[glyphs_[i].unit])) line.width = x;
  }
  if (line.width == 0) line.width = x;  // nothing but blanks

  // The styles that the line touches; an empty line has that of its place.
  std::uint32_t first = 0;
  double above = 0, below = 0, picture = 0;
  for (const Style& style : styles_) {
    const bool last = &style == &styles_.back();
    const bool touches = first < end && style.endGlyph > begin;
    const bool holds = begin == end && (style.endGlyph > begin || last);
    if (touches || (holds && above == 0)) {
      if (above == 0) {
        line.align = style.align;
        line.leading = style.leading;  // also below 0
      }
      const double baseline = style.face->baseline(style.size);
      above = std::max(above, baseline);
      below = std::max(below, style.face->lineHeight(style.size) - baseline);
      picture = std::max(picture, style.picture);
      line.leading = std::max(line.leading, style.leading);
    }
    first = style.endGlyph;
  }
  const double rest = std::max(0.0, picture - above - below);
  line.height = above + below + rest;
  line.baseline = above + rest / 2;
  lines_.push_back(line);
}

// Puts the lines beneath each other.
void TextLayout::Stack() {
  double top = 0, width = 0;
  for (Line& line : lines_) {
    line.top = top;
    line.baseline += top;
    width = std::max(width, line.width);
    height_ = top + line.height;
    top = height_ + line.leading;
  }
  width_ = WholeUnits(width);
  height_ = WholeUnits(height_);
}

void TextLayout::Align(double boxWidth, HAlign usual) {
  for (Line& line : lines_) {
    const HAlign align = line.align.value_or(usual);
    const double rest = boxWidth - line.width;
    line.x = align == HAlign::Left ? 0 : align == HAlign::Right ? rest : rest / 2;
  }
}

std::size_t TextLayout::LineOf(std::size_t unit, bool hangs) const {
  std::size_t found = 0;
  for (std::size_t i = 0; i < lines_.size() && lines_[i].begin <= unit; ++i) {
    const bool stays = hangs && i > 0 && lines_[i].begin == unit && lines_[i - 1].end == unit;
    if (!stays) found = i;
  }
  return found;
}

std::size_t TextLayout::LineAt(double y) const {
  std::size_t found = 0;
  while (found + 1 < lines_.size() && y >= lines_[found + 1].top) ++found;
  return found;
}

double TextLayout::XOf(const Line& line, std::size_t unit) const {
  double x = line.x;
  for (std::uint32_t i = line.firstGlyph; i < line.endGlyph && glyphs_[i].unit < unit; ++i) {
    x += glyphs_[i].advance;
  }
  return x;
}

std::size_t TextLayout::UnitUnder(const Line& line, double x) const {
  double right = line.x;
  for (std::uint32_t i = line.firstGlyph; i < line.endGlyph; ++i) {
    right += glyphs_[i].advance;
    if (x < right) return glyphs_[i].unit;
  }
  return line.end;
}

std::size_t TextLayout::UnitAt(const Line& line, double x) const {
  double left = line.x;
  for (std::uint32_t i = line.firstGlyph; i < line.endGlyph; ++i) {
    if (x < left + glyphs_[i].advance / 2) return glyphs_[i].unit;
    left += glyphs_[i].advance;
  }
  return line.end;
}

}  // namespace platform::draw2d
