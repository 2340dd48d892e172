// parts.h
// What the cells of these screens are made of.
#pragma once

#include "platform/draw2d/text/text_field.h"
#include "platform/draw2d/tree/image.h"
#include "ui/widgets/base/picture_use.h"

namespace heroes {

using base::MakeRef;
using base::Ref;
using base::Value;
using platform::draw2d::Container;
using platform::draw2d::HAlign;
using platform::draw2d::Image;
using platform::draw2d::Node;
using platform::draw2d::Rect;
using platform::draw2d::TextField;
using ui::Text;

// Letters of pictures, with an outline: digits and a few words.
inline constexpr const char* kDigits = "青铃兄弟小白";

// A picture of the atlases in this place; panels keep their corners.
Ref<Node> PictureAt(ui::SLUIMaker& maker, Text name, const Rect& place);

// One line in the middle of its place, unless `across` says otherwise.
Ref<TextField> LineAt(const Rect& place, double size, const char* font = kDigits,
                      std::uint32_t colour = 0xFFFFFF, HAlign across = HAlign::Centre);
// Letters of `size`, or smaller ones where the text is longer than its line.
void Write(TextField& line, const std::string& text, double size);

// A picture by address. All who show it share one texture.
class UrlImage : public Image {
 public:
  UrlImage(ui::SLUIMaker& maker, const Rect& place);

  void Show(const std::string& url);  // "": nothing

 private:
  ui::PictureUse picture_;
  const Rect place_;
  std::string url_;
};

// An item of a description that has several alike: "dress0", "dress1", …
inline std::string Key(const char* item, int index) { return item + std::to_string(index); }

// Of an item, by the number of its picture.
std::string PropPicUrl(int picID);
// The picture of what it is bought with, by its row in a table.
std::string CurrencyOf(const Value& item);

}  // namespace heroes
