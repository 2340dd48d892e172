#include "platform/app/lifecycle.h"

namespace platform::app {
namespace {

// Windows of input methods take the focus for a moment.
constexpr double kFocusLostMs = 200;

}  // namespace

void Lifecycle::Exit() {
  if (exiting_) return;
  exiting_ = true;
  Dispatch("exiting");
}

void Lifecycle::SetMinimised(bool minimised) {
  minimised_ = minimised;
  Update();
}

void Lifecycle::SetFocus(bool focus) {
  unfocused_.Cancel();
  if (!focus) {
    unfocused_ = timers_.After(kFocusLostMs, {this, &Lifecycle::LoseFocus});
    return;
  }
  focus_ = true;
  Update();
}

void Lifecycle::LoseFocus() {
  focus_ = false;
  Update();
}

void Lifecycle::Update() {
  const bool active = focus_ && !minimised_;
  if (active == active_) return;
  active_ = active;
  Dispatch(active ? "activate" : "deactivate");
}

}  // namespace platform::app
