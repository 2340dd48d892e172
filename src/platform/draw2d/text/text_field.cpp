#include "platform/draw2d/text/text_field.h"

#include "base/properties/properties_builder.h"
#include "platform/draw2d/text/layout/markup.h"
#include "platform/draw2d/text/text_picture.h"

namespace platform::draw2d {
namespace {

constexpr double kClassicMargin = 2;
constexpr double kNoise = 0.001;

}  // namespace

// The text and everything that follows from it, found out when it is asked for.
struct TextField::Laid {
  std::string plain;  // what `SetText` got last
  bool isPlain = false;
  StyledText text;
  double width = 0, height = 0;  // of the box

  bool valid = false;
  int fonts = 0;
  TextLayout layout;
  std::size_t firstLine = 0, endLine = 0;  // that show
  Point origin;
  TextPicture picture;
};

TextField::TextField(double width, double height, std::string_view text, std::string_view font,
                     double size, std::uint32_t colour, bool bold)
    : format_{.font = std::string(font), .size = size, .colour = colour, .bold = bold},
      laid_(std::make_unique<Laid>()) {
  laid_->width = width;
  laid_->height = height;
  TextField::SetText(text);
}

TextField::TextField(Classic box) : TextField(box.width, box.height) {
  hAlign_ = HAlign::Left;
  vAlign_ = VAlign::Top;
  wordWrap_ = false;
  margin_ = kClassicMargin;
}

TextField::~TextField() = default;

std::string TextField::text() const { return laid_->isPlain ? laid_->plain : laid_->text.plain(); }

void TextField::SetText(std::string_view text) {
  Laid& laid = *laid_;
  if (laid.isPlain && laid.plain == text && laid.text.runs[0].format == format_) return;
  laid.plain = text;
  laid.isPlain = true;
  laid.text.Set(text, format_);
  Changed();
}

void TextField::SetHtml(std::string_view markup) { Show(ReadMarkup(markup, format_)); }

void TextField::Show(StyledText text) {
  laid_->text = std::move(text);
  laid_->isPlain = false;
  Changed();
}

const TextFormat& TextField::shownFormat() const { return laid_->text.runs[0].format; }

void TextField::SetDefaultFormat(const TextFormat& format) { format_.Apply(format); }

void TextField::SetFormat(const TextFormat& format) {
  for (TextRun& run : laid_->text.runs) run.format.Apply(format);
  Changed();
}

void TextField::SetFontName(std::string_view font) {
  format_.font = font;
  for (TextRun& run : laid_->text.runs) run.format.font = font;
  Changed();
}

void TextField::SetFontSize(double size) {
  format_.size = size;
  SetFormat({.size = size});
}

void TextField::SetColour(std::uint32_t rgb) {
  format_.colour = rgb;
  SetFormat({.colour = rgb});
}

void TextField::SetBold(bool bold) {
  format_.bold = bold;
  SetFormat({.bold = bold});
}

template <class T>
void TextField::Change(T& member, T value) {
  if (member == value) return;
  member = std::move(value);
  Changed();
}

void TextField::SetAlign(HAlign across, VAlign down) {
  Change(hAlign_, across);
  Change(vAlign_, down);
}
void TextField::SetWordWrap(bool on) { Change(wordWrap_, on); }
void TextField::SetMultiline(bool on) { Change(multiline_, on); }
void TextField::SetAutoSize(AutoSize how) { Change(autoSize_, how); }
void TextField::SetEffects(TextEffects effects) { Change(effects_, std::move(effects)); }
void TextField::ScrollTo(Point scrolled) { Change(scrolled_, scrolled); }

// The box grows by its edges; letters keep their size.
void TextField::SetWidth(double width) {
  if (scaleX() != 0) Change(laid_->width, width / std::abs(scaleX()));
}
void TextField::SetHeight(double height) {
  if (scaleY() != 0) Change(laid_->height, height / std::abs(scaleY()));
}

void TextField::Changed() {
  laid_->valid = false;
  Resized();
}

TextField::Laid& TextField::Lay() const {
  Laid& laid = *laid_;
  if (laid.valid && laid.fonts == FontsVersion()) return laid;
  laid.valid = true;
  laid.fonts = FontsVersion();
  laid.picture.Forget();

  const bool wraps = wordWrap_ && autoSize_ != AutoSize::BothWays;
  const double margins = 2 * margin_;
  laid.layout.Lay(laid.text, {wraps ? laid.width - margins : kAnyWidth, multiline_});
  if (autoSize_ != AutoSize::Off) {
    if (!wraps) laid.width = laid.layout.width() + margins;
    laid.height = laid.layout.height() + margins;
  }
  laid.layout.Align(laid.width - margins, hAlign_);

  // A line shows whole if half of it lies in the box; the first one always does.
  const auto& lines = laid.layout.lines();
  const double height = laid.height - margins;
  const auto shows = [&](const TextLayout::Line& line) {
    const double middle = line.top + line.height / 2 - scrolled_.y;
    return middle >= -kNoise && middle <= height + kNoise;
  };
  laid.firstLine = 0;
  while (laid.firstLine + 1 < lines.size() && !shows(lines[laid.firstLine])) ++laid.firstLine;
  if (!shows(lines[laid.firstLine])) laid.firstLine = 0;
  laid.endLine = laid.firstLine + 1;
  while (laid.endLine < lines.size() && shows(lines[laid.endLine])) ++laid.endLine;

  const TextLayout::Line& last = lines[laid.endLine - 1];
  const double rest = height - (last.top + last.height);
  const double down = vAlign_ == VAlign::Top ? 0 : vAlign_ == VAlign::Bottom ? rest : rest / 2;
  laid.origin = Point{margin_, margin_ + down} - scrolled_;
  return laid;
}

const TextLayout& TextField::layout() const { return Lay().layout; }
Point TextField::origin() const { return Lay().origin; }

Rect TextField::inside() const {
  const Laid& laid = Lay();
  return {margin_, margin_, laid.width - 2 * margin_, laid.height - 2 * margin_};
}

double TextField::textWidth() const { return layout().width(); }
double TextField::textHeight() const { return layout().height(); }

Rect TextField::textBounds() const {
  const Laid& laid = Lay();
  double left = laid.width;
  for (const TextLayout::Line& line : laid.layout.lines()) left = std::min(left, line.x);
  return {laid.origin.x + std::floor(left + kNoise), laid.origin.y, laid.layout.width(),
          laid.layout.height()};
}

std::string TextField::LinkAt(Point own) const {
  const Laid& laid = Lay();
  const Point at = own - laid.origin;
  const TextLayout::Line& line = laid.layout.lines()[laid.layout.LineAt(at.y)];
  const bool hit = at.y >= line.top && at.y < line.top + line.height && at.x >= line.x &&
                   at.x < line.x + line.width;
  if (!hit) return {};
  const std::size_t unit = laid.layout.UnitUnder(line, at.x);
  for (const TextRun& run : laid.text.runs) {
    if (unit < run.end) return run.link;
  }
  return {};
}

Rect TextField::Measure() const {
  const Laid& laid = Lay();
  return {0, 0, laid.width, laid.height};
}

void TextField::Paint(Painter& painter, const Look& look) const {
  Laid& laid = Lay();
  laid.picture.Paint(painter, look,
                     {laid.layout, laid.firstLine, laid.endLine, laid.origin, effects_});
}

const base::PropertyTable& TextField::Properties() {
  static const base::PropertyTable table =
      base::PropertyTable::Of<TextField>("text field", &Node::Properties())
          .Text<&TextField::text, &TextField::SetText>("text")
          .Text<&TextField::fontName, &TextField::SetFontName>("fontName")
          .Number<&TextField::fontSize, &TextField::SetFontSize>("fontSize")
          .Colour<&TextField::colour, &TextField::SetColour>("color")
          .Bool<&TextField::bold, &TextField::SetBold>("bold")
          .Text<&TextField::across, &TextField::SetAcross>("hAlign")
          .Text<&TextField::down, &TextField::SetDown>("vAlign")
          .Bool<&TextField::wordWrap, &TextField::SetWordWrap>("wordWrap")
          .Bool<&TextField::multiline, &TextField::SetMultiline>("multiline")
          .Number<&TextField::textWidth>("textWidth")
          .Number<&TextField::textHeight>("textHeight")
          .Value<nullptr, &TextField::SetFilters>("filters")
          .Value<nullptr, &TextField::Tune>("embedFonts")
          .Value<nullptr, &TextField::Tune>("antiAliasType");
  return table;
}

const base::PropertyTable& TextField::properties() const { return Properties(); }

}  // namespace platform::draw2d
