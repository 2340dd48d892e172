/*
 * Shows a text either through a text field or as a ready picture from the atlas, found by the MD5
 * of what is to be shown. The setters keep their values here, and Render turns text, format and
 * flags into one of the two forms, then FitBox gives the field its box. A change of format doesn't
 * render by itself; it sets `refresh_`, which makes the next SetText render even an unchanged
 * text. So the format should be set before the text.
 */
#include "ui/widgets/texts/sl_textfield.h"

#include <algorithm>

#include "base/codec/codec.h"
#include "base/properties/properties_builder.h"
#include "base/text/text.h"
#include "ui/pictures/sl_filters_manager.h"
#include "ui/pictures/sl_texture_atlas.h"
#include "ui/widgets/texts/format_value.h"

namespace ui {

using platform::draw2d::Image;
using platform::draw2d::SharedFormat;
using platform::draw2d::TextField;
using platform::draw2d::TextFormat;

namespace {

constexpr double kMargins = 4;    // of both sides together, in a box that fits its text
constexpr double kPlainRoom = 5;  // more, around a plain text

// Takes the place of what a format doesn't name.
const TextFormat& PlainFormat() {
  static const TextFormat format{
      .font = "", .size = 12, .colour = 0, .bold = false, .italic = false, .underline = false};
  return format;
}

// Counts UTF-16 units, so a character outside the basic plane, such as most emoji, gives two dots.
std::string Dots(const std::string& text) {
  std::string dots;
  for (std::size_t i = base::Utf16Length(text); i > 0; --i) dots += "●";
  return dots;
}

}  // namespace

void SLTextfield::Init(Arguments arguments) {
  if (!InitBase()) return;
  plain_ = arguments[1].toBool();
  format_ = PlainFormat();
  format_.Apply({.font = arguments[2].textOr(DEFAULTFONT),
                 .size = arguments[3].numberOr(12),
                 .colour = arguments[4].toUInt32(),
                 .bold = arguments[5].toBool()});
  field_ = base::MakeRef<TextField>(TextField::Classic{});
  // The field must exist before SetText, whose rendering writes to it.
  Add(field_);
  SetText(arguments[0].textOr(""));
}

void SLTextfield::SetText(const std::string& text) {
  if (!running() || (text == text_ && !refresh_)) return;
  text_ = text;
  Render();
}

void SLTextfield::SetAllUseDevFont(bool on) {
  allUseDevFont_ = on;
  if (running()) Render();
}

// Replaces the whole format, while SetFormat changes only what is named. After size 20, a format
// that names only bold gives size 12 here, but keeps 20 through SetFormat.
void SLTextfield::SetTextformat(const TextFormat& format) {
  TextFormat whole = PlainFormat();
  whole.Apply(format);
  SetFormat(whole);
}

void SLTextfield::SetFormat(const TextFormat& format) {
  format_.Apply(format);
  refresh_ = true;
  // A plain field takes the change at once; otherwise it waits for the next Render.
  if (running() && plain()) field_->SetFormat(format);
}

void SLTextfield::TakeFormat(const Value& value) {
  const auto format = FormatOf(maker_, value);
  // An unknown name or a missing value leaves the format as it is.
  if (!format) return;
  value.isList() ? SetFormat(*format) : SetTextformat(*format);
}

void SLTextfield::SetTextFilters(const Value& filters) {
  textFilters_ = filters;
  ShowFilters();
}

void SLTextfield::SetFilters(const std::string& name) {
  filters_ = name;
  ShowFilters();
}

// Joins the effects from both sources, those of `textFilters_` first, so that setting one doesn't
// remove the other.
void SLTextfield::ShowFilters() {
  if (!running()) return;
  auto effects = maker_.filters.GetFilters(textFilters_);
  std::ranges::copy(maker_.filters.GetFilters(filters_), std::back_inserter(effects));
  field_->SetEffects(std::move(effects));
}

// ---- What shows

void SLTextfield::Render() {
  refresh_ = false;
  std::string shown = displayAsPassword_ ? Dots(text_) : text_;

  // The key is made from the shown text, so a password is looked up by its dots.
  const auto drawn = textToImage ? maker_.atlas.GetTexture(base::Md5(shown)) : nullptr;
  field_->SetVisible(!drawn);
  if (picture_) picture_->Dispose();
  picture_ = drawn ? base::MakeRef<Image>(drawn) : nullptr;
  // Returns early: the hidden field keeps its earlier text and box, and `size` goes by the
  // picture.
  if (drawn) return Add(picture_);

  // A copy, so that the font in `format_` comes back when `allUseDevFont_` is switched off.
  TextFormat format = format_;
  if (allUseDevFont_) format.font = "device";  // any name that no font of pictures has
  field_->SetDefaultFormat(format);
  // FitBox then measures a space instead of nothing.
  if (shown.empty() && !plain()) shown = " ";
  if (markup && !plain()) {
    field_->SetHtml(shown);
  } else {
    field_->SetText(shown);
  }
  FitBox();
}

// Wrapping and width are set before measuring, because the height of the text depends on where its
// lines break. Automatic sizing is on only while measuring. A negative width or height means none
// was given, and a given height counts only for plain text. A text of 50 by 14 gets a box of 59 by
// 23 if plain, else 54 by 18.
void SLTextfield::FitBox() {
  TextField& field = *field_;
  field.SetMultiline(multiline_);
  field.SetWordWrap(wordWrap_ && textWidth_ >= 0);
  if (textWidth_ >= 0) field.SetWidth(textWidth_);
  field.SetAutoSize(TextField::AutoSize::FromLeft);
  const double room = plain() ? kMargins + kPlainRoom : kMargins;
  const double width = textWidth_ >= 0 ? textWidth_ : field.textWidth() + room;
  const double height = plain() && textHeight_ >= 0 ? textHeight_ : field.textHeight() + room;
  field.SetAutoSize(TextField::AutoSize::Off);
  field.SetWidth(width);
  field.SetHeight(height);
}

platform::app::Size SLTextfield::size() const {
  if (picture_) return {picture_->width(), picture_->height()};
  if (!field_) return {};
  if (!plain()) return {field_->width(), field_->height()};
  // For plain text the extra room of the box is left out: bounds that begin at 2 and are 50 wide
  // give 52, not the 59 of the box.
  const Rect text = field_->textBounds();
  return {text.right(), text.bottom()};
}

void SLTextfield::Dispose() {
  SLUIBase::Dispose();
  field_.reset();
  picture_.reset();
  text_.clear();
  // Init doesn't itself set most of these, so a field used again would keep the old values if they
  // weren't put back here. `format_` can stay, as Init assigns it anew.
  refresh_ = textToImage = plain_ = allUseDevFont_ = false;
  wordWrap_ = displayAsPassword_ = false;
  markup = multiline_ = true;
  textWidth_ = textHeight_ = -1;
  textFilters_ = Value();
  filters_.clear();
}

// ---- By name

Value SLTextfield::formatValue() const { return base::MakeRef<SharedFormat>(format_); }

void SLTextfield::SetFormatPairs(const Value& pairs) {
  SetFormat(SLUIMakerBaseFun::GetTextformat(pairs));
}

// Takes only a format object; names and pairs are ignored here, unlike in TakeFormat.
void SLTextfield::SetFormatValue(const Value& value) {
  if (const auto format = value.hostAs<SharedFormat>()) SetTextformat(format->format);
}

// The word goes straight to the field and isn't kept, so one set while the widget isn't running is
// lost.
void SLTextfield::SetAcross(const std::string& word) {
  if (running()) field_->SetProperty("hAlign", word);
}
void SLTextfield::SetDown(const std::string& word) {
  if (running()) field_->SetProperty("vAlign", word);
}

const base::PropertyTable& SLTextfield::Properties() {
  // `textToImage` and `markup` are bound without setters, so a change to them shows only at the
  // next Render.
  static const base::PropertyTable table =
      base::PropertyTable::Of<SLTextfield>("SLTextfield", &SLUIBase::Properties())
          .Text<&SLTextfield::text, &SLTextfield::SetText>("text")
          .Value<&SLTextfield::formatValue, &SLTextfield::SetFormatValue>("textformat")
          .Method<&SLTextfield::SetFormatPairs>("SetFormat")
          .Text<nullptr, &SLTextfield::SetFontName>("fontName")
          .Whole<nullptr, &SLTextfield::SetFontSize>("fontSize")
          .Colour<nullptr, &SLTextfield::SetColour>("color")
          .Bool<nullptr, &SLTextfield::SetBold>("bold")
          .Whole<&SLTextfield::textWidth, &SLTextfield::SetTextWidth>("textWidth")
          .Whole<&SLTextfield::textHeight, &SLTextfield::SetTextHeight>("textHeight")
          .Bool<&SLTextfield::wordWrap, &SLTextfield::SetWordWrap>("wordWrap")
          .Bool<&SLTextfield::multiline, &SLTextfield::SetMultiline>("multiline")
          .Bool<&SLTextfield::displayAsPassword, &SLTextfield::SetDisplayAsPassword>(
              "displayAsPassword")
          .Bool<&SLTextfield::allUseDevFont, &SLTextfield::SetAllUseDevFont>("allUseDevFont")
          .Bool<&SLTextfield::textToImage>("textToImage")
          .Bool<&SLTextfield::markup>("markup")
          .Value<&SLTextfield::textFilters, &SLTextfield::SetTextFilters>("textFilters")
          .Text<&SLTextfield::filters, &SLTextfield::SetFilters>("filters")
          .Text<nullptr, &SLTextfield::SetAcross>("hAlign")
          .Text<nullptr, &SLTextfield::SetDown>("vAlign");
  return table;
}

}  // namespace ui
