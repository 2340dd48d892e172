// text_editor.h
// The text of an input field while the player types: caret, selection, limits, input method and
// undo. It draws nothing. Positions and lengths are UTF-16 units; a character of two units is never
// cut, and marks go with their character.
//
// Every editing call answers whether the text has changed.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "platform/draw2d/text/edit/restriction.h"

namespace platform::draw2d {

class TextEditor {
 public:
  bool multiline = false;
  std::size_t maxLength = 0;  // 0: no limit
  Restriction restriction;

  const std::u16string& text() const { return text_; }
  // The program's own text is not checked, and cannot be undone. The caret goes to its end.
  void SetText(std::u16string text);

  // The selection lies between anchor and caret.
  std::size_t caret() const { return caret_; }
  std::size_t anchor() const { return anchor_; }
  std::size_t selectionBegin() const { return std::min(caret_, anchor_); }
  std::size_t selectionEnd() const { return std::max(caret_, anchor_); }
  bool hasSelection() const { return caret_ != anchor_; }
  std::u16string_view selected() const;

  void Select(std::size_t anchor, std::size_t caret);
  void SelectAll() { Select(0, text_.size()); }
  void MoveTo(std::size_t position, bool select);
  // One character or one word; without `select`, a selection collapses to its edge.
  void MoveBack(bool word, bool select);
  void MoveOn(bool word, bool select);

  // Typed, pasted or committed by an input method: replaces the selection by what passes the
  // limits.
  bool Insert(std::u16string_view text);
  // Takes away the selection, else one character or word.
  bool EraseBack(bool word = false);
  bool EraseOn(bool word = false);
  bool Undo();

  // What an input method is composing stands in place of the selection and counts for nothing.
  void Compose(std::u16string_view text, std::size_t caret);
  bool composing() const { return !composed_.empty(); }
  std::size_t composedLength() const { return composed_.size(); }

  // What is to be seen: the text with the composition in it, and the caret there.
  std::u16string shownText() const;
  std::size_t shownCaret() const;

 private:
  // One step back: `removed` stood where `inserted` units are now.
  struct Step {
    std::size_t at, inserted;
    std::u16string removed;
    std::size_t caret, anchor;
    bool typed;  // joins the typing before it
  };

  bool Replace(std::size_t from, std::size_t to, std::u16string_view with);
  std::u16string Passing(std::u16string_view text, std::size_t room) const;
  std::size_t Before(std::size_t position, bool word) const;
  std::size_t After(std::size_t position, bool word) const;

  std::u16string text_;
  std::size_t caret_ = 0, anchor_ = 0;
  std::u16string composed_;
  std::size_t composedCaret_ = 0;
  std::vector<Step> steps_;
};

}  // namespace platform::draw2d
