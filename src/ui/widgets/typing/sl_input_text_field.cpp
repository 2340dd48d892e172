/*
 * Shows a typed text in a screen and has it edited in an overlay. A tap leads from
 * `TouchEventCallback` to `Edit`, which opens the editor with a copy of the stored settings; the
 * answer comes to `OnEdited`, which sets the text and tells `InputChangeCall`. `Init` creates the
 * text and the tip, and what needs them does nothing before that. Changes of text or size end in
 * `FitTouches`, which keeps the touched area in step with what is shown.
 */
#include "ui/widgets/typing/sl_input_text_field.h"

#include <algorithm>

#include "base/numbers/rounding.h"
#include "base/properties/properties_builder.h"
#include "ui/pictures/sl_ui_maker_base_fun.h"

namespace ui {

namespace {

constexpr double kMargin = 5;  // on each side of the text
constexpr const char* kPrompt = "请输入文本：";

// Goes down through visible containers and gathers the fields that take input. It does not look
// inside a field, even one whose input is off.
void FindFields(const Container& place, std::vector<Ref<SLInputTextField>>& found) {
  for (const Ref<Node>& node : place.children()) {
    if (!node->visible()) continue;
    if (const auto field = node.as<SLInputTextField>()) {
      if (field->input) found.push_back(field);
    } else if (const auto inner = node.as<Container>()) {
      FindFields(*inner, found);
    }
  }
}

}  // namespace

void SLInputTextField::Init(Arguments arguments) {
  // `text_` marks a begun item; `Dispose` clears it, so that `Init` works again.
  if (text_) return;
  // Added first, so it lies beneath the text, and transparent; `FitTouches` gives it its real
  // size.
  touches_ = base::MakeRef<platform::draw2d::Quad>(1, 1);
  touches_->SetAlpha(0);
  Add(touches_);
  text_ = AddText(arguments[0].toBool());
  text_->markup = false;
  tip_ = AddText(arguments[0].toBool());
  SetBorder(base::ColourOf(arguments[1]));
  SetBackColor(base::ColourOf(arguments[2]));
  InputChangeCall = arguments[3];
}

Ref<SLTextfield> SLInputTextField::AddText(bool useDevFont) {
  // Borrowed from the pool, to which `Dispose` returns it.
  const auto text = maker_.fun.GetItemFromPool<SLTextfield>(CLASSPATH_TEXTFIELD);
  text->Init({});
  text->SetAllUseDevFont(useDevFont);
  Add(text);
  return text;
}

// ---- The text and the tip

void SLInputTextField::SetText(const std::string& text) {
  if (!text_) return;
  text_->SetText(text);
  ShowTip();
  Refresh();
}

void SLInputTextField::SetInputTip(const std::string& tip) {
  if (!tip_) return;
  tip_->SetText(tip);
  ShowTip();
}

// Needs `tip_`, so callers check first. It is made and cleared together with `text_`, so a check
// of either will do.
void SLInputTextField::ShowTip() { tip_->SetVisible(text().empty()); }

void SLInputTextField::SetFormat(const Value& format) {
  if (text_) text_->TakeFormat(format);
}

void SLInputTextField::SetInputFormat(const Value& format) {
  if (!tip_) return;
  tip_->TakeFormat(format);
  // A new format holds for texts set from then on, so the same tip is set again to show it.
  // `SetFormat` leaves the shown text until the next `SetText`.
  tip_->SetText(tip_->text());
}

void SLInputTextField::SetDisplayAsPassword(bool on) {
  // Kept even before `Init`, for the next editor; one that is already open follows at once.
  editing_.asPassword = on;
  // Only ever switched on here: showing the characters for a while does not clear it, only
  // `Dispose` does.
  secret_ |= on;
  if (editor_) editor_->SetDisplayAsPassword(on);
  if (!text_) return;
  text_->SetDisplayAsPassword(on);
  SetText(text());
}

void SLInputTextField::SetUseDevFont(bool on) {
  if (text_) text_->SetAllUseDevFont(on);
}
void SLInputTextField::SetInputUseDevFont(bool on) {
  if (tip_) tip_->SetAllUseDevFont(on);
}

void SLInputTextField::SetMultiline(bool on) {
  editing_.multiline = on;
  if (text_) text_->SetMultiline(on);
}

void SLInputTextField::SetWordWrap(bool on) {
  wordWrap_ = on;
  ShowWordWrap();
}

// Only lines that are broken are held to the width: any other text is as wide as it is, and stands
// in its room.
void SLInputTextField::ShowWordWrap() {
  if (!text_) return;
  const bool broken = wordWrap_ && width_ > 0;
  text_->SetWordWrap(wordWrap_);
  // A width of 200 leaves 190 for wrapped lines, and one of 6 gives 0 rather than -4, since below
  // 0 means as wide as the text.
  text_->SetTextWidth(broken ? std::max(0, base::Cut(width_ - 2 * kMargin)) : -1);
}

// ---- Sizes

void SLInputTextField::SetWidth(double width) {
  width_ = width;
  ShowWordWrap();
  SizeFrame(width, 0);
  FitTouches();
}

void SLInputTextField::SetHeight(double height) {
  height_ = height;
  SizeFrame(0, height);
  FitTouches();
}

void SLInputTextField::Refresh() {
  const bool framed = back_ || border_[kLeft];
  text_->SetPosition(framed ? kMargin : 0, framed ? kMargin : 0);
  // The frame follows the text: one of 80 by 20 gets a frame of 90 by 30. A window left from a
  // fixed width is dropped first.
  if (autoSize) {
    text_->SetClip({});
    SizeFrame(text_->width() + 2 * kMargin, text_->height() + 2 * kMargin);
  } else {
    PlaceText(text_->y());
  }
  text_->Snap();
  FitTouches();
}

// A text that is too long shows through a window: its end with the layout "right", else its
// beginning.
void SLInputTextField::PlaceText(double y) {
  // With a width of 100 the room is 90. A text of 60 stands at 5, centred at 20, and with "right"
  // at 35, which leaves the margin of 5 behind it. One of 150 does not fit and, with the layout
  // "left", shows its first 90 from 5 on.
  const double width = text_->width(), room = width_ - 2 * kMargin;
  const bool right = layout == "right", centre = layout == "center";
  double x = kMargin;
  // A longer text may have left its window here, which would cut one that now fits.
  text_->SetClip({});
  if (width_ > 0 && width > room) {
    Rect window{0, 0, std::max(0.0, room), height_ > 0 ? height_ : text_->height()};
    if (right) window.x = width - width_;
    x = centre ? base::Half(width_ - window.width) : kMargin - window.x;
    text_->SetClip(window);
  } else if (width_ > 0 && centre) {
    x = base::Half(width_ - width);
  } else if (width_ > 0 && right) {
    x = width_ - width - kMargin;
  }
  text_->SetPosition(x, y);
}

// Touches reach the whole item, also where nothing shows.
void SLInputTextField::FitTouches() {
  // `SetWidth` and `SetHeight` may come before `Init`.
  if (!touches_) return;
  const auto least = [this](double size) { return autoSize || size <= 0 ? 1 : size; };
  // Shrunk before measuring, because this quad is part of the content itself: after a change from
  // 300 to 100 its old width would keep the content at 300. The second `Resize` then also takes in
  // text or frame that reaches further.
  touches_->Resize(least(width_), least(height_));
  const Rect& all = content();
  touches_->Resize(all.right(), all.bottom());
}

// ---- Border and back

void SLInputTextField::SetBorder(std::uint32_t argb) {
  if (!text_) return;
  // Alpha decides: 0xFF000000 draws black lines, 0x00FFFFFF removes them. Lines that exist only
  // change their texture, so a new colour adds no second set.
  const bool on = argb >> 24;
  for (Ref<Image>& line : border_) {
    if (line && !on) line->Dispose();
    if (!on) line.reset();
    if (!on) continue;
    const auto colour = maker_.fun.GetColorTexture(argb);
    if (line) {
      line->SetTexture(colour);
    } else {
      line = base::MakeRef<Image>(colour);
      Add(line);
    }
  }
  // New lines have only the size of their texture. Where a size is still 0, that side waits for
  // `SetWidth`, `SetHeight` or, with `autoSize`, `Refresh`.
  SizeFrame(width_, height_);
}

void SLInputTextField::SetBackColor(std::uint32_t argb) {
  if (!text_) return;
  if (back_) back_->Dispose();
  back_ = argb >> 24 ? base::MakeRef<Image>(maker_.fun.GetColorTexture(argb)) : nullptr;
  // At the bottom, beneath the text, as it is made after it.
  if (back_) AddAt(back_, 0);
  SizeFrame(width_, height_);
}

// A size of 0 or less leaves that side as it is.
void SLInputTextField::SizeFrame(double width, double height) {
  const auto& [left, top, right, bottom] = border_;
  if (back_ && width > 0) back_->SetWidth(width);
  if (back_ && height > 0) back_->SetHeight(height);
  // One line stands for all four, since `SetBorder` makes and drops them together.
  if (!left) return;
  if (width > 0) {
    top->SetWidth(width);
    bottom->SetWidth(width);
    right->SetX(width);
  }
  if (height > 0) {
    left->SetHeight(height);
    right->SetHeight(height);
    bottom->SetY(height);
  }
}

// ---- Typing

void SLInputTextField::TouchEventCallback(SLMouseEvent::Type type, double, double, bool active) {
  if (!input || !text_) return;
  if (type == SLMouseEvent::TYPE_DOWN) pressed_ = true;
  // The mark is cleared before `active` is looked at, so a release that does not count cannot
  // leave it set for a later one.
  if (type == SLMouseEvent::TYPE_UP && std::exchange(pressed_, false) && active) Edit();
}

void SLInputTextField::Edit() {
  if (!text_) return;
  // A copy, so that the text, callback and default prompt of this opening do not stay in the
  // settings.
  core::InputBox box = editing_;
  box.callBack = {this, &SLInputTextField::OnEdited};
  box.text = text();
  if (box.prompt.empty()) box.prompt = kPrompt;
  editor_ = InputOverlay::Show(maker_, box);
  // Tab confirms this editor first, so `OnEdited` has run here before the next field opens its
  // own.
  if (const auto next = Next()) editor_->next = {next.get(), &SLInputTextField::Edit};
}

// The one below on the same panel, and after the last one the first; none when it is alone there.
Ref<SLInputTextField> SLInputTextField::Next() {
  const Container* panel = parent();
  while (dynamic_cast<const Widget*>(panel)) panel = panel->parent();  // it is a part of that one
  std::vector<Ref<SLInputTextField>> fields;
  if (panel) FindFields(*panel, fields);
  // Alone, the field would be its own successor, and Tab would open the same editor again.
  if (fields.size() < 2) return {};
  // Measured on the stage, because the fields may lie in different containers, where their own
  // positions cannot be compared.
  const auto top = [](const Ref<SLInputTextField>& field) { return field->ToStage({0, 0}).y; };
  std::ranges::sort(fields, {}, top);
  const auto own = std::ranges::find(fields, this, &Ref<SLInputTextField>::get);
  // With fields at 100, 200 and 300, the one at 200 leads to 300, and the one at 300 back to 100.
  return own + 1 < fields.end() ? own[1] : fields[0];
}

void SLInputTextField::OnEdited(const std::string& text, bool confirmed) {
  // Cancelled, the old text stays and nobody is told.
  if (!confirmed || !text_) return;
  SetText(text);
  InputChangeCall({text});
  // The screen may be gone by now, and the item in another one: then this changes nothing there.
  if (!autoSize) return;
  maker_.ResetItemShow(
      moduleName,
      Value::Record({{"key", myKey}, {"width", content().width}, {"height", content().height}}));
}

void SLInputTextField::Dispose() {
  // The editor goes first and without an answer, so nothing typed reaches an item that is being
  // cleared.
  if (editor_) editor_->Dispose();
  // The texts go back to the pool before the references to them are dropped.
  for (const Ref<SLTextfield>& text : {text_, tip_}) {
    if (text) text->Dispose();
    maker_.fun.BackItemToPool(text);
  }
  Widget::Dispose();
  text_ = tip_ = nullptr;
  back_.reset();
  touches_.reset();
  std::ranges::fill(border_, nullptr);
  // From here on everything returns to its first value, so that a reused item carries over no
  // caller, size or password setting. With `autoSize` off, `OnEdited` also stops early if its own
  // call has disposed the item.
  InputChangeCall = Value();
  moduleName = myKey = layout = "";
  autoSize = wordWrap_ = pressed_ = secret_ = false;
  input = true;
  width_ = height_ = 0;
  editing_ = {};
}

const base::PropertyTable& SLInputTextField::Properties() {
  using This = SLInputTextField;
  // Built once, at the first call, on top of the properties of `Widget`. A `nullptr` stands where
  // a property can be set but not read. The quoted names are matched as text, so data has to spell
  // them exactly as here.
  static const base::PropertyTable table =
      base::PropertyTable::Of<This>("SLInputTextField", &Widget::Properties())
          .Text<&This::moduleName>("moduleName")
          .Text<&This::myKey>("myKey")
          .Bool<&This::autoSize>("autoSize")
          .Text<&This::layout>("layout")
          .Text<&This::text, &This::SetText>("text")
          .Text<nullptr, &This::SetInputTip>("inputTip")
          .Method<&This::SetFormat>("SetFormat")
          .Value<nullptr, &This::SetInputFormat>("inputFormat")
          .Bool<nullptr, &This::SetUseDevFont>("useDevFont")
          .Bool<nullptr, &This::SetInputUseDevFont>("inputUseDevFont")
          .Bool<nullptr, &This::SetMultiline>("mulitline")
          .Bool<nullptr, &This::SetWordWrap>("wordWrap")
          .Whole<nullptr, &This::SetMaxChars>("maxChars")
          .Text<nullptr, &This::SetRestrict>("restrict")
          .Bool<&This::displayAsPassword, &This::SetDisplayAsPassword>("displayAsPassword")
          .Bool<&This::isSecret>("isSecret")
          .Bool<&This::input>("input")
          .Text<&This::prompt, &This::SetPrompt>("inputInfo")
          .Colour<nullptr, &This::SetBorder>("border")
          .Colour<nullptr, &This::SetBackColor>("backColor");
  return table;
}

}  // namespace ui
