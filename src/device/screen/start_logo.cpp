/*
 * Shows a logo on a plain background and fades both out. `Show` sizes and centres them, `Release`
 * starts the fade, `Step` runs each frame, and `Remove` disposes both and calls back. A null
 * `logo_` marks that all is over.
 */
#include "device/screen/start_logo.h"

#include "base/events/guarded.h"
#include "base/numbers/rounding.h"
#include "platform/draw2d/tree/quad.h"

namespace device {
namespace {

constexpr double kBeyond = 1.1;  // the background covers a little more than it must

}  // namespace

StartLogo::StartLogo(base::Frames& frames, const base::Ref<platform::draw2d::Container>& ctn,
                     base::Ref<platform::draw2d::Node> logo)
    : frames_(frames),
      back_(base::MakeRef<platform::draw2d::Quad>(1, 1, 0)),
      logo_(std::move(logo)) {
  ctn->Add(back_);
  ctn->Add(logo_);
}

void StartLogo::Show(platform::app::Size stage) {
  // After the removal a late call, say for a new size, does nothing.
  if (!logo_) return;
  back_->SetWidth(stage.width * kBeyond);
  back_->SetHeight(stage.height * kBeyond);
  logo_->SetPosition(base::Cut((stage.width - logo_->width()) / 2),
                     base::Cut((stage.height - logo_->height()) / 2));
  logo_->Snap();
}

void StartLogo::Release(base::Callback<> done, double ms) {
  if (!logo_) {
    // The logo has gone already, so the caller is answered at once.
    base::Guarded("logo", done);
    return;
  }
  // A second call during the fade moves it on by one step; its own `done` and `ms` are ignored.
  if (fade_.active()) return Step();
  done_ = std::move(done);
  left_ = std::max(0.0, ms);
  total_ = left_;
  // No fade is wanted, and `Step` would have no total to divide by.
  if (left_ == 0) return Remove();
  fade_ = frames_.EveryFrame({this, &StartLogo::Step});
}

void StartLogo::Step() {
  left_ -= base::Frames::kFrameMs;
  if (left_ <= 0) return Remove();
  back_->SetAlpha(left_ / total_);
  logo_->SetAlpha(left_ / total_);
}

void StartLogo::Remove() {
  fade_.Cancel();
  for (auto* node : {&back_, &logo_}) std::exchange(*node, nullptr)->Dispose();
  // Emptied before it is called, so it runs once, and it already finds the logo gone.
  base::Guarded("logo", std::exchange(done_, {}));
}

}  // namespace device
