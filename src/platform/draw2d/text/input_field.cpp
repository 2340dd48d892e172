/*
 * Joins an editor that holds the text, caret and selection with the base class's layout, which
 * shows them, and with the application's text entry, pointers and clipboard. Keys and commits
 * change the editor first; then Refresh builds the shown text from it, Show takes that text, and
 * ShowCaret scrolls to the caret and tells the system where it stands. Presses and drags only move
 * the caret, so they go straight to ShowCaret. Lines and pixels are read from the layout, which
 * must therefore match the editor by then.
 */
#include "platform/draw2d/text/input_field.h"

#include "base/properties/properties_builder.h"
#include "base/text/text.h"
#include "platform/app/application.h"
#include "platform/draw2d/text/edit/text_editor.h"
#include "platform/draw2d/text/layout/markup.h"
#include "platform/draw2d/text/layout/text_layout.h"
#include "platform/draw2d/tree/touch.h"

namespace platform::draw2d {
namespace {

namespace key = app::key;

constexpr double kBlink = 500;  // ms lit, then as long dark
constexpr std::uint32_t kSelected = 0x804A90E2;
// One UTF-16 unit, so replacing unit by unit keeps the length, and offsets into the text fit the
// dots as well.
constexpr char16_t kDot = u'●';

}  // namespace

InputField::InputField(app::Application& app, double width, double height)
    : TextField(Classic{width, height}), app_(app), editor_(std::make_unique<TextEditor>()) {
  SetMultiline(false);
  Listen(event::kPress, {this, &InputField::OnPress});
  // Also told on each frame, since the field may move on the screen while its caret stays at the
  // same unit.
  Listen(event::kFrame, {this, [this](base::Event&) { TellCaret(); }});
}

InputField::~InputField() {
  focus_.Cancel();
  drag_.Cancel();
}

std::string InputField::text() const { return base::ToUtf8(editor_->text()); }

void InputField::SetText(std::string_view text) {
  editor_->SetText(base::Utf16(text).units());
  Refresh(defaultFormat());
}

void InputField::SetHtml(std::string_view markup) {
  // Sizes and colours of the markup are lost here: only its plain text goes on, and SetText shows
  // it in the default format.
  SetText(ReadMarkup(markup, defaultFormat()).plain());
}

int InputField::maxChars() const { return static_cast<int>(editor_->maxLength); }
// A negative number becomes 0, which is no limit; the cast alone would turn -1 into a huge length.
// Text that is already there is not shortened here.
void InputField::SetMaxChars(int most) { editor_->maxLength = std::size_t(std::max(0, most)); }
std::string InputField::restriction() const { return editor_->restriction.text(); }
void InputField::SetRestriction(std::string_view characters) {
  editor_->restriction = Restriction(characters);
}
void InputField::SetDisplayAsPassword(bool on) {
  password_ = on;
  Refresh();
}

int InputField::caret() const { return static_cast<int>(editor_->caret()); }
int InputField::selectionBegin() const { return static_cast<int>(editor_->selectionBegin()); }
int InputField::selectionEnd() const { return static_cast<int>(editor_->selectionEnd()); }
void InputField::Select(int begin, int end) {
  editor_->Select(std::size_t(std::max(0, begin)), std::size_t(std::max(0, end)));
  ShowCaret();
}

// ---- Focus and input

void InputField::Focus() {
  if (focused()) return;
  focus_ = app_.textEntry.Focus({.key = {this, &InputField::OnKey},
                                 .commit = {this, &InputField::OnCommit},
                                 .compose = {this, &InputField::OnCompose},
                                 .blur = {this, &InputField::OnBlur}});
  ShowCaret();
  Dispatch(event::kFocusIn);
}

void InputField::OnBlur() {
  drag_.Cancel();
  // Dropped before Refresh, which would otherwise still show the unfinished text underlined.
  editor_->Compose({}, 0);
  Refresh();
  Dispatch(event::kFocusOut);
}

void InputField::OnKey(app::KeyEvent& event) {
  app::KeyEvent told = event;
  told.type = event.down ? event::kKeyDown : event::kKeyUp;
  Dispatch(told);
  // The focus is asked for again, because a listener may have taken it away just now, and then the
  // key must not edit. Releases are only told.
  if (!event.down || !focused()) return;
  editor_->multiline = multiline();
  Finish(Edit(event));
}

void InputField::OnCommit(const std::string& text) {
  editor_->multiline = multiline();
  Finish(editor_->Insert(base::Utf16(text).units()));
}

void InputField::Finish(bool changed) {
  // Cleared before Refresh, whose caretArea reads it. Refresh runs without a change too, as a key
  // may have moved only the caret, and comes before kChange so that listeners find the new layout.
  if (changed) hangs_ = false;
  Refresh();
  if (changed) Dispatch(event::kChange);
}

void InputField::OnCompose(const app::Composition& composition) {
  editor_->Compose(base::Utf16(composition.text).units(),
                   std::size_t(std::max(0, composition.caret)));
  Refresh();
}

void InputField::OnPress(base::Event& event) {
  const PressEvent& press = PressEvent::Of(event);
  // During a composition the shown text has units that the editor's own text lacks, so a place in
  // the layout would not fit the editor.
  if (editor_->composing()) return;
  pointer_ = press.id;
  // The place is read before Focus, whose ShowCaret may scroll the text away from under the press.
  editor_->MoveTo(PlaceAt(press.local), false);
  Focus();
  ShowCaret();
  drag_.Cancel();
  // Listens at the application instead of the field, so the selection goes on when the pointer
  // leaves the box.
  drag_ = app_.pointers.Listen(app::PointerStep::First, {this, &InputField::OnPointer});
}

void InputField::OnPointer(app::PointerEvent& event) {
  if (event.id != pointer_) return;
  if (event.ends()) return drag_.Cancel();
  if (event.phase != app::PointerPhase::Moved || editor_->composing()) return;
  editor_->MoveTo(PlaceAt(ToLocal({event.game.x, event.game.y})), true);
  ShowCaret();
}

// ---- Editing

bool InputField::Edit(const app::KeyEvent& event) {
  switch (event.code) {
    case key::kBackspace:
      return editor_->EraseBack(event.ctrl);
    case key::kDelete:
      return editor_->EraseOn(event.ctrl);
    case key::kEnter:
      return editor_->Insert(u"\n");
    case key::kEscape:
      Blur();
      return false;
    default:
      // Ctrl with Alt is left out because Windows reports AltGr that way, and AltGr types
      // characters. A shortcut that returns false goes on to MoveCaret as well.
      if (event.ctrl && !event.alt && EditByShortcut(event)) return true;
      MoveCaret(event);
      return false;
  }
}

bool InputField::EditByShortcut(const app::KeyEvent& event) {
  switch (event.code) {
    case 'A':
      editor_->SelectAll();
      return false;
    case 'C':
      Copy();
      return false;
    case 'X':
      Copy();
      // Without a selection EraseBack would take what Backspace takes. A password is not cut,
      // since Copy has kept nothing of it.
      return !password_ && editor_->hasSelection() && editor_->EraseBack();
    case 'V':
      return editor_->Insert(base::Utf16(app_.device.clipboard()).units());
    case 'Z':
      return editor_->Undo();
    default:
      return false;
  }
}

void InputField::Copy() {
  if (password_ || !editor_->hasSelection()) return;
  app_.device.SetClipboard(base::ToUtf8(editor_->selected()));
}

void InputField::MoveCaret(const app::KeyEvent& event) {
  const bool select = event.shift, far = event.ctrl;
  // Line and x are found with the old `hangs_`, before the cases below change it. Where one line
  // ends at unit 10 and the next begins at 10, it tells which of the two the caret is on.
  const std::size_t at = layout().LineOf(editor_->caret(), hangs_);
  const TextLayout::Line& line = layout().lines()[at];
  const double x = layout().XOf(line, editor_->caret());
  switch (event.code) {
    case key::kLeft:
      hangs_ = false;
      return editor_->MoveBack(far, select);
    case key::kRight:
      hangs_ = false;
      return editor_->MoveOn(far, select);
    case key::kHome:
      hangs_ = false;
      return editor_->MoveTo(far ? 0 : line.begin, select);
    case key::kEnd:
      hangs_ = true;
      return editor_->MoveTo(far ? editor_->text().size() : line.end, select);
    case key::kUp:
      // On the first line, Up goes to the start of the text; on the last, Down goes to its end.
      return at == 0 ? editor_->MoveTo(0, select) : MoveToLine(at - 1, x, select);
    case key::kDown:
      if (at + 1 < layout().lines().size()) return MoveToLine(at + 1, x, select);
      return editor_->MoveTo(editor_->text().size(), select);
  }
}

void InputField::MoveToLine(std::size_t to, double x, bool select) {
  const TextLayout::Line& line = layout().lines()[to];
  const std::size_t place = layout().UnitAt(line, x);
  hangs_ = place == line.end;
  editor_->MoveTo(place, select);
}

std::size_t InputField::PlaceAt(Point own) {
  const Point at = own - origin();
  const TextLayout::Line& line = layout().lines()[layout().LineAt(at.y)];
  const std::size_t place = layout().UnitAt(line, at.x);
  hangs_ = place == line.end;
  return place;
}

// ---- What shows

void InputField::Refresh() {
  // An empty layout has no glyphs whose format could be kept, so the default is taken.
  const bool wasEmpty = layout().glyphs().empty();
  Refresh(TextFormat(wasEmpty ? defaultFormat() : shownFormat()));
}

void InputField::Refresh(const TextFormat& format) {
  StyledText shown{editor_->shownText(), {}};
  if (password_) std::fill(shown.units.begin(), shown.units.end(), kDot);
  // Runs hold where they end. When 2 units are composed at unit 3 of a text of 5, the 7 shown
  // units have runs that end at 3, 5 and 7, the middle one underlined.
  if (editor_->composing()) {
    const std::size_t begin = editor_->selectionBegin(), end = begin + editor_->composedLength();
    TextFormat composed = format;
    composed.underline = true;
    shown.runs = {{begin, format}, {end, composed}};
  }
  shown.runs.push_back({shown.units.size(), format});
  Show(std::move(shown));
  ShowCaret();
}

// Scrolls until the caret stands in the box; without focus the text shows from its beginning.
void InputField::ShowCaret() {
  if (!focused()) return ScrollTo({});
  // Starts the blinking anew, so the caret is lit right after a move.
  caretMoved_ = app_.time.clock.now();
  const Rect box = inside();
  const Rect caret = caretArea();
  Point to = scrolled();
  // Adds what stands out of the box: a caret from 110 to 111 in a box that ends at 102 scrolls on
  // by 9, and one that begins 7 before the box scrolls back by 7.
  const auto bring = [](double& scrolled, double from, double to, double begin, double end) {
    if (to > end) scrolled += to - end;
    if (from < begin) scrolled += from - begin;
  };
  bring(to.x, caret.x, caret.right(), box.x, box.right());
  bring(to.y, caret.y, caret.bottom(), box.y, box.bottom());
  // No gap behind a text that has become shorter.
  if (hAlign() == HAlign::Left) {
    // A text 300 wide with a caret of 1 in a box of 100 scrolls by 201 at most; one that fits
    // stays at 0.
    to.x = std::clamp(to.x, 0.0, std::max(0.0, layout().width() + caret.width - box.width));
  }
  to.y = std::clamp(to.y, 0.0, std::max(0.0, layout().height() - box.height));
  ScrollTo(to);
  TellCaret();
}

void InputField::TellCaret() {
  if (!focused()) return;
  const Rect own = caretArea();
  const Point from = ToStage({own.x, own.y}), to = ToStage({own.right(), own.bottom()});
  const app::SurfacePoint begin = app_.surface.ToSurface({from.x, from.y});
  const app::SurfacePoint end = app_.surface.ToSurface({to.x, to.y});
  const app::SurfaceRect caret{begin.x, begin.y, end.x - begin.x, end.y - begin.y};
  // This runs on each frame, so the system is told only when the rectangle differs.
  if (caret != app_.textEntry.caret()) app_.textEntry.SetCaret(caret);
}

Rect InputField::caretArea() const {
  const std::size_t caret = editor_->shownCaret();
  const TextLayout::Line& line = layout().lines()[layout().LineOf(caret, hangs_)];
  const double width = std::max(1.0, std::round(fontSize() / 16));
  return {origin().x + layout().XOf(line, caret), origin().y + line.top, width, line.height};
}

void InputField::Paint(Painter& painter, const Look& look) const {
  const Rect box = Measure();
  if (backColour >> 24) painter.Fill(look, box, backColour);
  // Across, the clip ends at the inner box; down, it spans the whole field. `inner` keeps a
  // pointer to it, so it must live as long as `inner` is used.
  const ClipArea clip(look.clip, {inside().x, 0, inside().width, box.height}, look.matrix);
  Look inner = look;
  inner.clip = &clip;
  PaintSelection(painter, inner);
  TextField::Paint(painter, inner);
  // 1200 ms after the last move leave 200, which is lit; 700 ms are dark.
  const double lit = std::fmod(app_.time.clock.now() - caretMoved_, 2 * kBlink);
  if (focused() && lit < kBlink) painter.Fill(inner, caretArea(), Opaque(colour()));
  if (!border) return;
  const std::uint32_t ink = Opaque(borderColour);
  // Painted with the outer look, because the clip is meant for the text. The sides leave out the
  // corners, which top and bottom cover.
  painter.Fill(look, Rect{0, 0, box.width, 1}, ink);
  painter.Fill(look, Rect{0, box.height - 1, box.width, 1}, ink);
  painter.Fill(look, Rect{0, 1, 1, box.height - 2}, ink);
  painter.Fill(look, Rect{box.width - 1, 1, 1, box.height - 2}, ink);
}

void InputField::PaintSelection(Painter& painter, const Look& look) const {
  if (!focused() || !editor_->hasSelection() || editor_->composing()) return;
  const std::size_t begin = editor_->selectionBegin(), end = editor_->selectionEnd();
  for (const TextLayout::Line& line : layout().lines()) {
    // With units 3 to 10 selected, a line from 0 to 5 is painted from 3 on, and a line that begins
    // at 10 is skipped. XOf is also asked for units outside the line, so it has to cope with them.
    if (line.end < begin || line.begin >= end) continue;
    const double from = layout().XOf(line, begin), to = layout().XOf(line, end);
    painter.Fill(look, Rect{origin().x + from, origin().y + line.top, to - from, line.height},
                 kSelected);
  }
}

const base::PropertyTable& InputField::Properties() {
  // Built on the first call, on top of TextField's table. Setting displayAsPassword runs its
  // setter and so refreshes the text, while border is bound to the plain member.
  static const base::PropertyTable table =
      base::PropertyTable::Of<InputField>("input field", &TextField::Properties())
          .Whole<&InputField::maxChars, &InputField::SetMaxChars>("maxChars")
          .Text<&InputField::restriction, &InputField::SetRestriction>("restrict")
          .Bool<&InputField::displayAsPassword, &InputField::SetDisplayAsPassword>(
              "displayAsPassword")
          .Bool<&InputField::border>("border");
  return table;
}

const base::PropertyTable& InputField::properties() const { return Properties(); }

}  // namespace platform::draw2d
