#include "platform/draw2d/text/paragraphs/paragraph.h"

#include "platform/draw2d/paint/symbol_library.h"
#include "platform/draw2d/text/layout/markup.h"
#include "platform/draw2d/text/layout/text_layout.h"
#include "platform/draw2d/text/text_field.h"
#include "platform/draw2d/tree/frame_clip.h"

namespace platform::draw2d {
namespace {

constexpr std::string_view kSymbol = "class_";
constexpr double kBeside = 3;  // between a picture and the letters beside it

std::string_view Bounded(std::string_view markup) {
  if (markup.size() <= Paragraph::kMostMarkup) return markup;
  std::size_t end = Paragraph::kMostMarkup;
  while (end > 0 && (markup[end] & 0xC0) == 0x80) --end;  // not inside of a character
  return markup.substr(0, end);
}

void DropLastBreak(StyledText& text) {
  if (text.units.empty() || text.units.back() != u'\n') return;
  text.units.pop_back();
  for (TextRun& run : text.runs) run.end = std::min(run.end, text.units.size());
}

}  // namespace

class Paragraph::Letters : public TextField {
 public:
  Letters(double width, const TextFormat& format) : TextField(Classic{width, 1}) {
    SetDefaultFormat(format);
    SetWordWrap(true);
    SetAutoSize(AutoSize::FromLeft);
  }
  using TextField::layout;
  using TextField::origin;
  using TextField::Show;
};

Paragraph::Paragraph(std::string_view markup, const TextFormat& format, double width,
                     SymbolLibrary& library)
    : width_(width), letters_(MakeRef<Letters>(width, format)) {
  StyledText text = ReadMarkup(Bounded(markup), letters_->defaultFormat());
  DropLastBreak(text);

  std::vector<std::size_t> units;  // where the pictures stand
  for (TextRun& run : text.runs) {
    InlinePicture& picture = run.picture;
    const auto at = picture.source.find(kSymbol);
    if (at == picture.source.npos) continue;
    const std::string symbol = picture.source.substr(at + kSymbol.size());
    const Ref<Node> node = pictures_.size() < kMostPictures ? library.Make(symbol) : nullptr;
    if (!node) {
      picture = {};
      continue;
    }
    node->name = symbol;
    if (picture.width > 0) node->SetWidth(picture.width);
    if (picture.height > 0) node->SetHeight(picture.height);
    picture.width = node->width() + 2 * kBeside;
    picture.height = node->height();
    pictures_.push_back(node);
    units.push_back(run.end - 1);
  }
  letters_->Show(std::move(text));
  height_ = letters_->height();
  Add(letters_);

  const TextLayout& layout = letters_->layout();
  for (std::size_t i = 0; i < pictures_.size(); ++i) {
    const TextLayout::Line& line = layout.lines()[layout.LineOf(units[i])];
    const Point place{layout.XOf(line, units[i]) + kBeside,
                      line.top + (line.height - pictures_[i]->height()) / 2};
    pictures_[i]->SetPosition(letters_->origin().x + place.x, letters_->origin().y + place.y);
    Add(pictures_[i]);
  }
  halted_.reserve(pictures_.size());
}

std::string Paragraph::shownText() const { return letters_->text(); }

Paragraph::Hit Paragraph::HitAt(Point own) const {
  Hit hit{.link = letters_->LinkAt(own), .picture = {}};
  for (const Ref<Node>& picture : pictures_) {
    if (picture->Bounds(this).Contains(own)) hit.picture = picture;
  }
  return hit;
}

void Paragraph::Animate(bool on) {
  if (std::exchange(animated_, on) == on) return;
  if (on) {
    for (const Ref<Node>& clip : halted_) clip.as<FrameClip>()->Play();
    halted_.clear();
    return;
  }
  for (const Ref<Node>& picture : pictures_) {
    const auto clip = picture.as<FrameClip>();
    if (!clip || !clip->playing()) continue;
    clip->Pause();
    halted_.push_back(picture);
  }
}

}  // namespace platform::draw2d
