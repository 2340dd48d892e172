#include "content/tool/glyphs.h"

#include <fmt/format.h>

#include <algorithm>
#include <set>

#include "base/text.h"
#include "platform/draw2d/paint/draw_into.h"
#include "platform/draw2d/text/measure.h"
#include "platform/draw2d/text/text_field.h"

namespace content {
namespace {

using namespace platform::draw2d;

constexpr int kWidth = 2048;  // of the picture
constexpr int kMargin = 2;    // around each character

std::set<char32_t> CharactersOf(std::string_view texts) {
  std::set<char32_t> characters;
  for (char32_t latin = ' '; latin <= '~'; ++latin) characters.insert(latin);
  for (std::size_t at = 0; at < texts.size();) {
    const char32_t character = base::NextCharacter(texts, at);
    if (character >= ' ') characters.insert(character);
  }
  return characters;
}

}  // namespace

Glyphs DrawGlyphs(std::string_view texts, int size, const std::string& face) {
  const std::set<char32_t> characters = CharactersOf(texts);
  const int line = Measure("A", {.size = size}).height;
  const int cell = size + 2 * kMargin, row = line + 2 * kMargin, columns = kWidth / cell;
  const int rows = (static_cast<int>(characters.size()) + columns - 1) / columns;

  Glyphs glyphs{base::MakeRef<Bitmap>(kWidth, rows * row, 0x00FFFFFF), ""};
  int index = 0;
  for (const char32_t character : characters) {
    std::string text;
    base::AppendUtf8(text, character);
    const int x = index % columns * cell, y = index / columns * row;
    ++index;
    const auto field = base::MakeRef<TextField>(cell, line, text, "", size, 0xFFFFFF);
    field->SetAlign(HAlign::Left, VAlign::Top);
    field->SetWordWrap(false);
    DrawInto(*glyphs.bitmap, *field,
             {.matrix = Matrix::Move(x + kMargin, y + kMargin),
              .clip = Rect{double(x), double(y), double(cell), double(row)}});
    glyphs.xml += fmt::format(
        "<char id=\"{}\" x=\"{}\" y=\"{}\" width=\"{}\" height=\"{}\" xoffset=\"{}\" "
        "yoffset=\"{}\" "
        "xadvance=\"{}\"/>\n",
        static_cast<std::uint32_t>(character), x, y, cell, row, -kMargin, -kMargin,
        Measure(text, {.size = size}).width);
  }
  glyphs.xml = fmt::format(
      "<font>\n<info face=\"{0}\" size=\"{1}\"/>\n<common lineHeight=\"{2}\" base=\"{3}\"/>\n"
      "<pages><page id=\"0\" file=\"{0}_0.png\"/></pages>\n<chars "
      "count=\"{4}\">\n{5}</chars>\n</font>\n",
      face, size, line, std::lround(1.05 * size), characters.size(), glyphs.xml);
  return glyphs;
}

}  // namespace content
