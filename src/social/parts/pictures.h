// pictures.h
// Small things that several screens are made of.
#pragma once

#include <string>

#include "platform/draw2d/text/text_field.h"
#include "platform/draw2d/tree/image.h"
#include "ui/widgets/pictures/sl_scroll_grid_item.h"

namespace social {

using base::MakeRef;
using base::Ref;
using base::Value;
using platform::draw2d::Container;
using platform::draw2d::Image;
using platform::draw2d::Node;
using platform::draw2d::TextField;
using platform::draw2d::Texture;

inline constexpr std::uint32_t kInk = 0x141B2D, kCream = 0xFFF3DC, kGrey = 0xA9B4C8;

// A picture of the atlases; `PanelOf` gives one that is stretched in nine parts.
Ref<Image> PictureOf(ui::SLUIMaker& maker, std::string_view name);
// The plate of all bubbles on the classic layer, in any size.
Ref<Node> PlateOf(ui::SLUIMaker& maker, double width, double height);
// One line as large as its text, or of `width` and then shortened to it ("糖葫芦和…").
Ref<TextField> LineOf(const std::string& text, double size, std::uint32_t colour, bool bold = false,
                      double width = 0);

}  // namespace social
