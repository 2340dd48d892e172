/*
 * Lays out two to four arrows with the page number between the middle ones, and turns the page
 * when one is tapped. A press notes the arrow under the finger; a release on the same arrow goes
 * to Turn, which works out the page, redraws the text and tells the callback. Pages count from 0
 * in the code and from 1 in the text. text_ also marks whether the pager has begun: Init runs only
 * without it, and touches count only with it.
 */
#include "ui/widgets/sl_turn_page.h"

#include <fmt/format.h>

#include <algorithm>

#include "base/numbers/rounding.h"
#include "base/properties/properties_builder.h"
#include "ui/pictures/sl_ui_maker_base_fun.h"
#include "ui/widgets/base/touch_place.h"

namespace ui {

namespace {

constexpr const char* kFormat = "turnPage";  // of a pager that names none
// In the order of the enum Arrow, which is also the index into `wanted` in Turn.
constexpr const char* kArrowNames[] = {"firstPage", "prePage", "nextPage", "lastPage"};

}  // namespace

void SLTurnPage::Init(Arguments arguments) {
  const Value &previous = arguments[0], &next = arguments[1];
  if (text_ || !previous.toBool() || !next.toBool()) return;
  if (iconSpace == 0) iconSpace = ICONSPACE;
  if (textSpace == 0) textSpace = TEXTSPACE;

  // With arrows 30 wide and the usual spaces, the first stands at 0, the previous at 50, the text
  // room begins at 80, the next stands at 180 and the last at 230. Without a first arrow the
  // previous one moves to 0.
  const double first = AddArrow(kFirst, arguments[2], 0);
  textStart_ = AddArrow(kPrevious, previous, first > 0 ? first + iconSpace : 0);
  const double end = AddArrow(kNext, next, textStart_ + textSpace);
  AddArrow(kLast, arguments[3], end + iconSpace);

  text_ = maker_.fun.GetItemFromPool<SLTextfield>(CLASSPATH_TEXTFIELD);
  text_->Init({});
  text_->TakeFormat(arguments[8].isNothing() ? Value(kFormat) : arguments[8]);
  Add(text_);
  loop_ = arguments[6].toBool();
  callback_ = arguments[7];
  pages_ = std::max(arguments[5].toInt(), 0);
  page_ = arguments[4].toInt();
  ShowPage();
  // Done after ShowPage, when the text has its content and thus its height.
  const Node& arrow = *arrows_[kPrevious];
  text_->SetY(arrow.y() + base::Half(arrow.height() - text_->height()));
}

// Answers where it ends; 0 without a picture.
double SLTurnPage::AddArrow(Arrow arrow, const Value& picture, double x) {
  if (!picture.toBool()) return 0;
  const auto image = base::MakeRef<SLScrollGridItem>(maker_);
  image->Init({picture.text(), picture.host()});
  image->SetX(x);
  Add(image);
  arrows_[arrow] = image;
  return x + image->width();
}

void SLTurnPage::ResetPageNum(int page, int pages) {
  if (pages > 0) pages_ = pages;
  page_ = page;
  // Before Init there is no text to change, and Init will overwrite both numbers.
  if (text_) ShowPage();
}

void SLTurnPage::ShowPage() {
  text_->SetText(fmt::format("{}/{}", page_ + 1, pages_));
  // The text is centred anew each time, as "9/10" and "10/10" differ in width.
  text_->SetX(textStart_ + base::Half(textSpace - text_->width()));
  text_->Snap();
}

// ---- Touches

SLTurnPage::Arrow SLTurnPage::ArrowAt(double x, double y) const {
  const auto at = PlaceOn(*this, maker_, x, y);
  const auto hit = std::ranges::find_if(
      arrows_, [&](const auto& arrow) { return arrow && arrow->Bounds(this).Contains(at); });
  // Without a hit the search ends at index 4, which is kNone. Empty places of arrows that were not
  // given are skipped.
  return Arrow(hit - std::begin(arrows_));
}

void SLTurnPage::TouchEventCallback(SLMouseEvent::Type type, double x, double y, bool active) {
  if (!text_) return;
  if (type == SLMouseEvent::TYPE_DOWN) pressed_ = ArrowAt(x, y);
  // Sliding off the arrow before letting go cancels the turn.
  if (type != SLMouseEvent::TYPE_UP || pressed_ == kNone || ArrowAt(x, y) != pressed_) return;
  if (active) Turn(pressed_);
}

void SLTurnPage::Turn(Arrow arrow) {
  const int last = std::max(pages_ - 1, 0);
  const int wanted[] = {0, page_ - 1, page_ + 1, last};
  page_ = wanted[arrow];
  // Back from page 0 gives -1, which becomes the last page when it goes round and else stays 0.
  if (page_ < 0) page_ = loop_ ? last : 0;
  // Forward from page 9 of 10 gives 10, which becomes 0 or stays at 9. With no pages at all the
  // result is 0 either way.
  if (page_ == pages_ || pages_ == 0) page_ = loop_ ? 0 : last;
  ShowPage();
  // Told even when the page stayed the same at an end.
  callback_({name, kArrowNames[arrow], page_});
}

void SLTurnPage::Dispose() {
  if (text_) text_->Dispose();
  maker_.fun.BackItemToPool(text_);
  text_.reset();
  Widget::Dispose();
  std::ranges::fill(arrows_, nullptr);
  callback_ = Value();
  // 0 lets the next Init fall back to the usual spaces.
  iconSpace = textSpace = 0;
  pressed_ = kNone;
  name.clear();
}

const base::PropertyTable& SLTurnPage::Properties() {
  static const base::PropertyTable table =
      base::PropertyTable::Of<SLTurnPage>("SLTurnPage", &Widget::Properties())
          .Whole<&SLTurnPage::iconSpace>("iconSpace")
          .Whole<&SLTurnPage::textSpace>("textSpace")
          .Method<&SLTurnPage::ResetPageNum>("ResetPageNum");
  return table;
}

}  // namespace ui
