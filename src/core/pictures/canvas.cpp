#include "core/pictures/canvas.h"

#include <cmath>
#include <stdexcept>

#include "platform/draw2d/paint/draw_into.h"
#include "platform/draw2d/text/text_field.h"
#include "platform/draw2d/texture/atlas.h"
#include "platform/draw2d/tree/shape.h"

namespace core {

using base::Value;
using namespace platform::draw2d;

namespace {

constexpr double kMargin = 8;      // around a text
constexpr double kLineMargin = 4;  // above and below one that is drawn into a picture

Value MemberOf(const Value& object, const std::string& key) {
  const auto host = object.host();
  if (host ? !host->HasProperty(key) : !object.has(key)) {
    const std::string name = host ? host->properties().className() : object.toText();
    throw std::invalid_argument(name + "对象:" + MemberOf(object, "name").textOr("") +
                                "没有属性：" + key);
  }
  return host ? host->GetProperty(key) : object[key];
}

Ref<TextField> FieldOf(const std::string& html, const CanvasText& style, double margin) {
  const auto field = MakeRef<TextField>(TextField::Classic{});
  for (const Value& attribute : style.attributes.items()) setAttributeValue(field, attribute);
  field->SetHtml(html.empty() ? " " : html);
  if (style.format && html.find("</font") == std::string::npos) field->SetFormat(*style.format);
  field->SetWidth(field->textWidth() + kMargin);
  field->SetHeight(field->textHeight() + margin);
  field->SetEffects(style.filters);
  return field;
}

// Where something of size `size` begins in a box: at its start, in its middle or at its end.
double Aligned(int place, std::optional<double> box, double size) {
  if (!box || place == 0) return 0;
  return place == 1 ? std::floor((*box - size) / 2) : *box - size;
}

}  // namespace

Value createTextureList(const Ref<Texture>& texture, std::string_view sheet) {
  const Atlas atlas(texture, sheet);
  Value list = Value::Record({{"totalTexture", texture}});
  for (const std::string& name : atlas.List()) list.Set(name, atlas.Get(name));
  return list;
}

Value setAttributeValue(const Value& target, const Value& attribute) {
  Value undo = Value::List();
  const auto steps = attribute.items();
  if (steps.size() < 2) return undo;
  Value object = target, old;
  for (std::size_t i = 0; i + 1 < steps.size(); ++i) {
    if (i > 0) object = old;
    old = MemberOf(object, steps[i].toText());
    undo.Push(steps[i]);
  }
  const std::string last = steps[steps.size() - 2].toText();
  const auto host = object.host();
  host ? host->SetProperty(last, steps.back()) : object.Set(last, steps.back());
  undo.Push(old.toBool() ? old : Value(nullptr));
  return undo;
}

Ref<Bitmap> createStrCacheBmd(const std::string& html, const CanvasText& style) {
  const auto field = FieldOf(html, style, kMargin);
  const auto picture = MakeRef<Bitmap>(static_cast<int>(std::ceil(field->width())),
                                       static_cast<int>(std::ceil(field->height())));
  DrawInto(*picture, *field);
  return picture;
}

Drawn Canvas::Draw(const Drawable& source, const Matrix& matrix, const Rect& area, bool cut,
                   const DrawStyle& style) {
  Drawn drawn{area, {}};
  if (style.snapshot && !area.empty()) {
    drawn.before = MakeRef<Bitmap>(static_cast<int>(area.width), static_cast<int>(area.height));
    drawn.before->Copy(*bitmap_, area, {});
  }
  DrawOptions options{.matrix = matrix, .blend = style.blend, .colours = style.colours};
  if (cut) options.clip = area;
  if (source.node_) {
    DrawInto(*bitmap_, *source.node_, options);
  } else {
    DrawInto(*bitmap_, *source.bitmap_, options);
  }
  return drawn;
}

Drawn Canvas::DrawToCanvas(const Drawable& source, const Placement& place, const DrawStyle& style) {
  const Rect size =
      source.node_ ? source.node_->content()
                   : Rect{0, 0, double(source.bitmap_->width()), double(source.bitmap_->height())};
  // A turned picture would reach over its left or its upper edge.
  const double sine = std::sin(place.rotation);
  const Matrix turned =
      Matrix::Move(std::max(0.0, size.height * sine), std::max(0.0, -size.width * sine)) *
      Matrix::Turn(place.rotation);
  const Matrix matrix =
      Matrix::Move(place.x, place.y) * Matrix::Scale(place.scaleX, place.scaleY) * turned;
  return Draw(source, matrix,
              {place.x, place.y, size.width * place.scaleX, size.height * place.scaleY}, false,
              style);
}

Drawn Canvas::DrawToCanvasByClipRect(const Drawable& source, Point at, const Rect& clip,
                                     const DrawStyle& style) {
  return Draw(source, Matrix::Move(at.x, at.y),
              {at.x + clip.x, at.y + clip.y, clip.width, clip.height}, true, style);
}

Drawn Canvas::DrawStrToCanvas(const std::string& html, const Box& box, const CanvasText& text,
                              const DrawStyle& style) {
  const auto field = FieldOf(html, text, kLineMargin);
  const double width = std::floor(field->width()) + 1, height = std::floor(field->height()) + 1;
  const Point at{box.at.x + Aligned(static_cast<int>(box.across), box.width, width),
                 box.at.y + Aligned(static_cast<int>(box.down), box.height, height)};
  const Rect shown{0, 0, std::min(width, box.width.value_or(width)),
                   std::min(height, box.height.value_or(height))};
  return DrawToCanvasByClipRect(*field, at, shown, style);
}

void Canvas::BmdRectToCircle() {
  const int width = bitmap_->width(), height = bitmap_->height();
  Shape circle;
  circle.BeginFill(0).Circle({double(width / 2), double(height / 2)}, std::min(width, height) / 2);
  circle.EndFill();
  Bitmap mask(width, height);
  DrawInto(mask, circle);
  bitmap_->CopyChannel(mask, {0, 0, double(width), double(height)}, {}, Bitmap::Channel::Alpha,
                       Bitmap::Channel::Alpha);
}

}  // namespace core
