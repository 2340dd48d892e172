#include "platform/app/input/text_entry.h"

#include <set>

#include "platform/app/input/keys.h"

namespace platform::app {

class TextEntry::Holder : public base::Task {
 public:
  Holder(TextEntry& entry, TextListener listener) : listener(std::move(listener)), entry_(entry) {}

  void End() {
    if (!active()) return;
    Finish();
    listener.blur();
  }
  TextListener listener;
  std::set<int> held;  // keys whose press it has heard

 private:
  void OnCancel() override {
    entry_.Left();
    listener.blur();
  }
  TextEntry& entry_;
};

TextEntry::TextEntry() = default;

TextEntry::~TextEntry() {
  onFocus = nullptr;
  Blur();
}

base::Handle<> TextEntry::Focus(TextListener listener) {
  Blur();
  holder_ = base::MakeRef<Holder>(*this, std::move(listener));
  if (onFocus) onFocus(true);
  return base::Handle<>(holder_);
}

void TextEntry::Blur() {
  const base::Ref<Holder> holder = holder_;
  Left();
  if (holder) holder->End();
}

void TextEntry::Left() {
  if (!holder_) return;
  holder_.reset();
  composing_ = false;
  if (onFocus) onFocus(false);
}

bool TextEntry::focused() const { return holder_ && holder_->listener.key; }

void TextEntry::SetCaret(SurfaceRect caret) {
  caret_ = caret;
  if (onCaret) onCaret(caret);
}

bool TextEntry::Key(KeyEvent& event) {
  if (holder_ && !focused()) Blur();  // the field has gone without a word
  if (!holder_) return false;
  const base::Ref<Holder> holder = holder_;
  // The release of a key that ended a composition says as little as its press.
  const bool heard = event.down ? !composing_ : holder->held.erase(event.code) > 0;
  if (!heard) return true;
  if (event.down) holder->held.insert(event.code);
  holder->listener.key(event);
  return true;
}

void TextEntry::Compose(const Composition& composition) {
  const base::Ref<Holder> holder = holder_;
  if (!holder) return;
  const bool before = composing_;
  composing_ = !composition.text.empty();
  if (before || composing_) holder->listener.compose(composition);
}

void TextEntry::Commit(const std::string& text) {
  const base::Ref<Holder> holder = holder_;
  if (!holder) return;
  Compose({});
  holder->listener.commit(text);
}

}  // namespace platform::app
