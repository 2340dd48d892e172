/*
 * Lays out one row from left to right: the text is split at "@", and words and pictures are put
 * down at `end_`, which then moves on by their width and a gap. The bar is drawn last, because its
 * length follows from where `end_` came to rest.
 */
#include "hud/tutorial/lesson_line.h"

#include "base/text/text.h"
#include "platform/draw2d/tree/shape.h"
#include "ui/pictures/sl_filters_manager.h"
#include "ui/pictures/sl_texture_atlas.h"

namespace hud {

namespace {

constexpr double kTall = 56, kMargin = 44, kApart = 12, kPicture = 60, kRoundPicture = 4;
constexpr std::uint32_t kInk = 0x141B2D, kNavy = 0x24365C, kShade = 0x1B2A49;

}  // namespace

LessonLine::LessonLine(ui::SLUIMaker& maker, std::string_view text,
                       const std::vector<std::string_view>& pictures)
    : tall_(pictures.empty() ? kTall : kPicture + 2 * kRoundPicture) {
  touchable = false;
  end_ = kMargin;
  const auto words = base::Split(text, "@");
  for (std::size_t i = 0; i < words.size(); ++i) {
    for (const std::string_view picture : pictures) {
      // The pictures go in just before the second piece, so at the first "@"; a text without one
      // shows no picture, and a later "@" merely parts words.
      if (i == 1) AddPicture(maker.atlas.GetTexture(picture));
    }
    if (!words[i].empty()) AddWord(maker, words[i]);
  }
  AddBar();
}

void LessonLine::AddWord(ui::SLUIMaker& maker, std::string_view word) {
  constexpr double kSize = 40;
  const auto field = Line(0, tall_, kSize);
  field->SetHtml(word);
  field->SetBold(true);
  // The field starts with no width, so it is measured here, after markup and bold have settled how
  // wide the text is.
  field->SetWidth(field->textWidth() + 4);
  field->SetEffects(maker.filters.GetFilters(Value::List({"GlowFilters_Ink"})));
  field->SetPosition(end_, 0);
  Add(field);
  end_ += field->width() + kApart;
}

void LessonLine::AddPicture(const Ref<Texture>& picture) {
  if (!picture) return;
  const auto image = MakeRef<Image>(picture);
  image->SetScale(kPicture / image->height());
  image->SetPosition(end_, kRoundPicture);
  Add(image);
  end_ += image->width() + kApart;
}

// A slanted one, as all titles of the house have it.
void LessonLine::AddBar() {
  constexpr double kSlant = 12, kBorder = 5, kShaded = 16;
  // Takes back the gap after the last piece: a word ending at 200 leaves `end_` at 212, and
  // `right` becomes 244.
  const double right = end_ - kApart + kMargin;
  const auto bar = MakeRef<platform::draw2d::Shape>();
  const auto fill = [&](std::uint32_t colour, double top, double border) {
    // Keeps the three layers on one slope: with a height of 56 the lean is 12 at the top, about
    // 3.4 where the shade begins at 40, and 0 at the foot.
    const double bottom = tall_ + border, lean = kSlant * (tall_ - top) / tall_;
    bar->BeginFill(colour).MoveTo({lean - border, top}).LineTo({right + lean + border, top});
    bar->LineTo({right + border, bottom}).LineTo({-border, bottom}).LineTo({lean - border, top}).EndFill();
  };
  fill(kInk, -kBorder, kBorder);
  fill(kNavy, 0, 0);
  fill(kShade, tall_ - kShaded, 0);
  // Index 0 puts the bar behind the words already added.
  AddAt(bar, 0);
}

}  // namespace hud
