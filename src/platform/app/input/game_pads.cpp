#include "platform/app/input/game_pads.h"

#include <fmt/format.h>

namespace platform::app {
namespace {

constexpr int kCross = 16;             // up, down, left, right
constexpr double kStickAsCross = 0.5;  // of its whole way

}  // namespace

void GamePads::SetButton(int control, double value) {
  if (control < 0 || control >= kControls) return;
  if (control < kCross) return Change(control, value);
  cross_[control - kCross] = value > 0;
  Change(control, value > 0 || stick_[control - kCross]);
}

void GamePads::SetStick(double x, double y) {
  stick_ = {y<-kStickAsCross, y> kStickAsCross, x<-kStickAsCross, x> kStickAsCross};
  for (int i = 0; i < 4; ++i) Change(kCross + i, cross_[i] || stick_[i]);
}

void GamePads::Clear() {
  cross_ = stick_ = {};
  for (int i = 0; i < kControls; ++i) Change(i, 0);
}

void GamePads::Change(int control, double value) {
  if (values_[control] == value) return;
  values_[control] = value;
  PadEvent event(fmt::format("BUTTON_{}", control), value);
  Dispatch(event);
}

}  // namespace platform::app
