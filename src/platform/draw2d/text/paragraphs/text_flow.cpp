#include "platform/draw2d/text/paragraphs/text_flow.h"

#include <cmath>

#include "platform/draw2d/tree/touch.h"

namespace platform::draw2d {

TextFlow::TextFlow(SymbolLibrary& library, double width, TextFormat format)
    : library_(library), width_(width), format_(std::move(format)) {
  Listen(event::kFrame, {this, &TextFlow::OnFrame});
  Listen(event::kPress, {this, &TextFlow::OnPress});
  Listen(event::kClick, {this, &TextFlow::OnClick});
}

Ref<Paragraph> TextFlow::Make(std::string_view markup) const {
  return MakeRef<Paragraph>(markup, format_, width_, library_);
}

void TextFlow::Append(const Ref<Paragraph>& paragraph) {
  if (count() > 0) height_ += format_.leading.value_or(0);
  paragraph->SetPosition(0, height_);
  height_ += paragraph->textHeight();
  Add(paragraph);
  paragraph->Snap();
}

void TextFlow::Clear() {
  RemoveAll();
  height_ = 0;
  Resized();
}

// Pictures move only while they are in sight.
void TextFlow::OnFrame(base::Event&) {
  const Rect shown = clip().value_or(Measure());
  for (const Ref<Node>& child : children()) {
    auto& paragraph = static_cast<Paragraph&>(*child);
    const double top = paragraph.y();
    paragraph.Animate(top < shown.bottom() && top + paragraph.textHeight() > shown.y);
  }
}

void TextFlow::OnPress(base::Event& event) { pressed_ = PressEvent::Of(event).onStage; }

void TextFlow::OnClick(base::Event& event) {
  constexpr double kTap = 10;  // units that a finger may slip
  const auto& click = PressEvent::Of(event);
  const Point way = click.onStage - pressed_;
  if (std::hypot(way.x, way.y) > kTap) return;
  const Paragraph::Hit hit = HitAt(click.local);
  if (!hit.link.empty() || hit.picture) tapped(hit);
}

Paragraph::Hit TextFlow::HitAt(Point own) const {
  for (const Ref<Node>& child : children()) {
    const auto& paragraph = static_cast<const Paragraph&>(*child);
    const Point inside = own - Point{0, paragraph.y()};
    if (inside.y >= 0 && inside.y < paragraph.textHeight()) return paragraph.HitAt(inside);
  }
  return {};
}

}  // namespace platform::draw2d
