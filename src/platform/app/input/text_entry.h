// text_entry.h
// Typing into the one input field that has the focus, with the system's input methods: what is
// being composed (Chinese, accents) comes as a preview and counts for nothing until it is
// committed.
//
//   focus_ = entry.Focus({.key = {this, &InputField::OnKey},
//                         .commit = {this, &InputField::OnCommit},
//                         .compose = {this, &InputField::OnCompose},
//                         .blur = {this, &InputField::OnBlur}});
#pragma once

#include <functional>
#include <string>

#include "base/events/callback.h"
#include "base/life/scope.h"
#include "platform/app/picture/surface.h"

namespace platform::app {

struct KeyEvent;

// The text being composed; empty when the composition has ended.
struct Composition {
  std::string text;
  int caret = 0;     // in UTF-16 units of `text`
  int selected = 0;  // units from the caret on that the input method marks
};

struct TextListener {
  // Keys that the composition does not use: editing, shortcuts, Enter, Escape.
  base::Callback<KeyEvent&> key;
  // Typed characters and committed compositions.
  base::Callback<const std::string&> commit;
  base::Callback<const Composition&> compose;
  // The focus has gone, for whatever reason.
  base::Callback<> blur;
};

class TextEntry {
 public:
  TextEntry();
  ~TextEntry();

  // Takes the focus from whoever has it; cancelling the handle gives it up.
  base::Handle<> Focus(TextListener listener);
  void Blur();
  bool focused() const;

  // Where the caret stands; the list of candidates opens beside it. Tell every change.
  void SetCaret(SurfaceRect caret);
  SurfaceRect caret() const { return caret_; }

  // What the window, or a test, tells. `Key` answers false when nobody has the focus.
  bool Key(KeyEvent& event);
  void Commit(const std::string& text);
  void Compose(const Composition& composition);

  // Filled by the window: text entry begins or ends, the caret moves.
  std::function<void(bool)> onFocus;
  std::function<void(SurfaceRect)> onCaret;

 private:
  class Holder;
  void Left();
  base::Ref<Holder> holder_;
  SurfaceRect caret_;
  bool composing_ = false;
};

}  // namespace platform::app
