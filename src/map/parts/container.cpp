/*
 * Builds a block from a stretched back and a title picture, and fits its height to what is put in.
 * Contents do not resize it by themselves: whoever fills it calls `setBackH`, or `EndWith` for a
 * last line of text.
 */
#include "map/parts/container.h"

#include "platform/draw2d/text/text_field.h"
#include "ui/pictures/sl_texture_atlas.h"

namespace map {

using platform::draw2d::Image, platform::draw2d::TextField;

namespace {

constexpr double kWide = 640, kTall = 125, kTitleX = 8, kTitleY = 20, kLow = 60;

}  // namespace

container::container(ui::SLUIMaker& maker, Text title)
    : back_(PanelOf(maker, "back_light_all", kWide, kTall)), title_(PictureOf(maker, title)) {
  title_->SetPosition(kTitleX, kTitleY);
  Add(back_);
  Add(title_);
}

void container::setBackH(double height) {
  back_->SetHeight(height);
  // A block lower than 60 has no room for the usual gap of 20, so its title moves to the top edge.
  title_->SetY(height < kLow ? 0 : kTitleY);
}

void container::EndWith(const std::string& line, double y) {
  constexpr std::uint32_t kBrown = 0x7A5A2C;
  const auto field = MakeRef<TextField>(460, 26, line, "Microsoft YaHei", 20, kBrown, true);
  field->SetAlign(platform::draw2d::HAlign::Left);
  field->SetWordWrap(false);
  field->SetPosition(140, y - 8);
  Add(field);
  // With `y` 100 the text covers 92 to 118 and the block ends at 130.
  setBackH(y + 30);
}

Ref<Image> PictureOf(ui::SLUIMaker& maker, Text name) {
  return MakeRef<Image>(maker.atlas.GetTexture(name));
}

}  // namespace map
