/*
 * Keeps text, caret and selection in step while edits come in. Insert and the erasing calls work
 * out a stretch of the text and hand it to Replace, which changes it and records the step that
 * Undo takes back. Insert first sends its text through Passing, which applies the restriction, the
 * line rule and the length. Before and After find the borders of characters and words for both
 * movement and erasing. A composition is held apart and joined to the text in shownText.
 */
#include "platform/draw2d/text/edit/text_editor.h"

#include <algorithm>

#include "platform/draw2d/text/layout/characters.h"

namespace platform::draw2d {
namespace {

constexpr std::size_t kMostSteps = 200;

// Ctrl and the arrows stop where the kind changes.
enum class Kind { Blank, Letter, Wide, Sign };

Kind KindOf(char32_t c) {
  if (IsBlank(c) || IsLineBreak(c)) return Kind::Blank;
  if (IsOpening(c) || IsClosing(c)) return Kind::Sign;
  if (IsWide(c)) return Kind::Wide;
  // The subtraction is unsigned, so a character below "a" wraps to a huge number and fails; "Q"
  // becomes "q" and gives 16.
  const bool letter = c > 0x7F || (c >= U'0' && c <= U'9') || (c | 0x20) - U'a' < 26 || c == U'_';
  return letter ? Kind::Letter : Kind::Sign;
}

}  // namespace

void TextEditor::SetText(std::u16string text) {
  text_ = std::move(text);
  caret_ = anchor_ = text_.size();
  composed_.clear();
  steps_.clear();
}

std::u16string_view TextEditor::selected() const {
  return std::u16string_view(text_).substr(selectionBegin(), selectionEnd() - selectionBegin());
}

void TextEditor::Select(std::size_t anchor, std::size_t caret) {
  anchor_ = std::min(anchor, text_.size());
  caret_ = std::min(caret, text_.size());
  // Ends the run of typing, so that what is typed after a move of the caret is undone by itself.
  if (!steps_.empty()) steps_.back().typed = false;
}

void TextEditor::MoveTo(std::size_t position, bool select) {
  Select(select ? anchor_ : position, position);
}

void TextEditor::MoveBack(bool word, bool select) {
  const bool collapse = hasSelection() && !select;
  MoveTo(collapse ? selectionBegin() : Before(caret_, word), select);
}

void TextEditor::MoveOn(bool word, bool select) {
  const bool collapse = hasSelection() && !select;
  MoveTo(collapse ? selectionEnd() : After(caret_, word), select);
}

bool TextEditor::Insert(std::u16string_view text) {
  composed_.clear();
  const std::size_t kept = text_.size() - selected().size();
  // Text set by the program may be longer than the limit, and the plain difference would wrap
  // round. With a limit of 10, 10 units and 3 of them selected, the room is 3.
  const std::size_t room = !maxLength ? text_.npos : maxLength > kept ? maxLength - kept : 0;
  const std::u16string passing = Passing(text, room);
  if (passing.empty()) return false;
  return Replace(selectionBegin(), selectionEnd(), passing);
}

bool TextEditor::EraseBack(bool word) {
  if (hasSelection()) return Replace(selectionBegin(), selectionEnd(), {});
  return Replace(Before(caret_, word), caret_, {});
}

bool TextEditor::EraseOn(bool word) {
  if (hasSelection()) return Replace(selectionBegin(), selectionEnd(), {});
  return Replace(caret_, After(caret_, word), {});
}

bool TextEditor::Undo() {
  if (steps_.empty()) return false;
  const Step step = std::move(steps_.back());
  steps_.pop_back();
  text_.replace(step.at, step.inserted, step.removed);
  Select(step.anchor, step.caret);
  return true;
}

void TextEditor::Compose(std::u16string_view text, std::size_t caret) {
  composed_ = text;
  composedCaret_ = std::min(caret, text.size());
}

std::u16string TextEditor::shownText() const {
  if (!composing()) return text_;
  std::u16string shown = text_;
  return shown.replace(selectionBegin(), selected().size(), composed_);
}

std::size_t TextEditor::shownCaret() const {
  return composing() ? selectionBegin() + composedCaret_ : caret_;
}

bool TextEditor::Replace(std::size_t from, std::size_t to, std::u16string_view with) {
  if (from == to && with.empty()) return false;
  const bool typed = from == to;
  Step* last = steps_.empty() ? nullptr : &steps_.back();
  // Typing that goes on where the last step ended lengthens that step: "a" at 5, then "b" at 6,
  // leaves one step at 5 with 2 inserted, and one Undo takes both.
  if (typed && last && last->typed && last->at + last->inserted == from) {
    last->inserted += with.size();
  } else {
    if (steps_.size() == kMostSteps) steps_.erase(steps_.begin());
    steps_.push_back({from, with.size(), text_.substr(from, to - from), caret_, anchor_, typed});
  }
  text_.replace(from, to - from, with);
  caret_ = anchor_ = from + with.size();
  return true;
}

// What of a text may be put in: refused characters are dropped, the rest stays.
std::u16string TextEditor::Passing(std::u16string_view text, std::size_t room) const {
  std::u16string passing;
  for (std::size_t at = 0; at < text.size();) {
    const std::size_t begin = at;
    const char32_t character = NextCharacter(text, at);
    if (character == U'\r' && at < text.size() && text[at] == u'\n') continue;  // one break
    const bool control = character < 0x20 && character != U'\t';
    // Line breaks are judged by `multiline` alone, without the restriction. Other control
    // characters are refused, except the tab, which the restriction decides.
    if (IsLineBreak(character) ? !multiline : control || !restriction.Takes(character)) continue;
    // Stops at the first character that does not fit whole, so a pair is not cut and nothing
    // shorter behind it slips in.
    if (at - begin > room - passing.size()) break;
    passing.append(text, begin, at - begin);
  }
  return passing;
}

std::size_t TextEditor::Before(std::size_t position, bool word) const {
  const auto step = [&](std::size_t at) {
    while (at > 0) {
      --at;
      const bool half = at > 0 && text_[at] >= 0xDC00 && text_[at] <= 0xDFFF;
      if (half) --at;
      std::size_t next = at;
      if (!IsMark(NextCharacter(text_, next))) break;
    }
    return at;
  };
  const auto kind = [&](std::size_t at) { return KindOf(NextCharacter(text_, at)); };
  std::size_t at = step(position);
  // For a word, blanks are skipped first, then the run of one kind: in "one two " Before goes from
  // the end to 4.
  if (!word) return at;
  while (at > 0 && kind(at) == Kind::Blank) at = step(at);
  while (at > 0 && kind(step(at)) == kind(at)) at = step(at);
  return at;
}

std::size_t TextEditor::After(std::size_t position, bool word) const {
  const auto step = [&](std::size_t at) {
    if (at < text_.size()) NextCharacter(text_, at);
    for (std::size_t next = at; next < text_.size() && IsMark(NextCharacter(text_, next));) {
      at = next;
    }
    return at;
  };
  const auto kind = [&](std::size_t at) { return KindOf(NextCharacter(text_, at)); };
  std::size_t at = step(position);
  // At the end there is no character whose kind could be asked. Otherwise the run and the blanks
  // behind it are passed: from 0 in "one two", After reaches 4.
  if (!word || position == text_.size()) return at;
  const Kind first = kind(position);
  while (at < text_.size() && kind(at) == first) at = step(at);
  while (at < text_.size() && kind(at) == Kind::Blank) at = step(at);
  return at;
}

}  // namespace platform::draw2d
