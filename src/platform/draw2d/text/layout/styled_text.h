// styled_text.h
// A text and how its stretches look: what markup means, and what is laid out.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "platform/draw2d/text/text_format.h"

namespace platform::draw2d {

// A picture in a line stands in a run of its own, with this unit in its place.
inline constexpr char16_t kPictureUnit = 0xFFFC;
struct InlinePicture {
  std::string source;
  double width = 0, height = 0;
};

struct TextRun {
  std::size_t end = 0;  // in UTF-16 units; it begins where the run before it ends
  TextFormat format;
  std::string link{};
  InlinePicture picture{};
};

struct StyledText {
  std::u16string units;
  std::vector<TextRun> runs;

  // The whole in one format; keeps the memory it has.
  void Set(std::string_view text, const TextFormat& format);
  void Append(std::string_view text);  // without a run
  std::string plain() const;
};

}  // namespace platform::draw2d
