/*
 * Plays a video inside a container and decides what a tap does meanwhile. `playVideo` starts it,
 * adds the picture and listens at the stage's root, so the container must already be on a stage.
 * Taps then go through `OnTap`, which shows the hint or calls `ended_`. The player does not remove
 * itself at the end: its owner calls `Dispose`.
 */
#include "device/media/video_player.h"

#include "base/numbers/rounding.h"
#include "platform/draw2d/text/text_field.h"
#include "platform/draw2d/tree/image.h"
#include "platform/draw2d/tree/shape.h"
#include "platform/draw2d/tree/stage.h"

namespace device {

using base::Cut;
using platform::draw2d::Image, platform::draw2d::Rect, platform::draw2d::TextField;
namespace event = platform::draw2d::event;

namespace {

constexpr double kHintMs = 5000;  // a second tap within it counts
constexpr char kHint[] = "再点击一次跳过";

}  // namespace

void VideoPlayer::playVideo(const std::string& url, base::Callback<> ended,
                            std::optional<Rect> rectangle, int skip) {
  ended_ = std::move(ended);
  // A number that is none of the three modes counts as `kNever`.
  allowSkip = skip == kTap || skip == kSecondTap ? skip : kNever;
  // One millisecond outside the window, so the first tap brings the hint and does not skip: at
  // 20000 this is 14999, and 5001 is more than `kHintMs`.
  hintedAt_ = app_.time.clock.now() - kHintMs - 1;
  video_ = base::MakeRef<platform::media::Video>(
      app_.time, mixer_, platform::storage::PlaceOfUrl(files_.Find(url)), ended_);
  // The listeners below hear changes alone, so a video started in the background has to be paused
  // here; "activate" resumes it.
  if (!app_.lifecycle.active()) video_->Pause();
  scope_.Own(app_.loop.watched.Take("video"));

  const platform::app::Size screen = app_.surface.size(), unit = app_.surface.gameScale();
  // In pixels, while the picture is placed in game units: at 2 pixels per unit a width of 300
  // becomes 150.
  const Rect area = rectangle.value_or(Rect{0, 0, screen.width, screen.height});
  const auto picture = base::MakeRef<Image>(video_->texture);
  picture->SetPosition(Cut(area.x / unit.width), Cut(area.y / unit.height));
  picture->SetWidth(Cut(area.width / unit.width));
  picture->SetHeight(Cut(area.height / unit.height));
  Add(picture);

  for (const base::Name type : {event::kPress, event::kClick}) {
    scope_.Own(stage()->root->Listen(type, {this, &VideoPlayer::OnTap}));
  }
  scope_.Own(
      app_.lifecycle.Listen("deactivate", {this, [this](base::Event&) { video_->Pause(); }}));
  scope_.Own(app_.lifecycle.Listen("activate", {this, [this](base::Event&) { video_->Resume(); }}));
}

void VideoPlayer::OnTap(base::Event& event) {
  event.Stop();
  // The press has been stopped above like the click, but it decides nothing.
  if (event.type != event::kClick || allowSkip == kNever) return;
  const double now = app_.time.clock.now();
  // A tap exactly 5000 ms after the hint still skips; a later one starts over with a new hint.
  if (allowSkip == kSecondTap && now - hintedAt_ > kHintMs) {
    hintedAt_ = now;
    return ShowHint();
  }
  RemoveHint();
  ended_();
}

// Phones have a way of their own to say such a thing.
void VideoPlayer::ShowHint() {
  if (app_.device.facts.phone()) return information_.showMessage(kHint);
  constexpr double kCorner = 15, kAcross = 15, kDown = 10;
  RemoveHint();
  const auto text = base::MakeRef<TextField>(0, 0, kHint, "", 40, 0xFFFFFF);
  text->SetAutoSize(TextField::AutoSize::BothWays);
  text->SetPosition(kAcross, kDown);
  const auto back = base::MakeRef<platform::draw2d::Shape>();
  back->BeginFill(0).RoundRect({0, 0, text->width() + 2 * kAcross, text->height() + 2 * kDown},
                               kCorner);
  hint_ = base::MakeRef<Container>();
  hint_->Add(back);
  hint_->Add(text);
  hint_->SetPosition(Cut((width() - back->width()) / 2), Cut((height() - back->height()) / 2));
  Add(hint_);
  // The call below makes it 10 at once, for an alpha of 0.5. Each tick takes off 0.05, and the
  // tenth, after 5 s, removes the hint just as `kHintMs` runs out.
  hintSteps_ = 11;
  FadeHint();
  hintFades_ = scope_.Own(app_.time.timers.Every(500, {this, &VideoPlayer::FadeHint}));
}

void VideoPlayer::FadeHint() {
  constexpr double kFirst = 0.5, kSteps = 10;
  if (--hintSteps_ <= 0) return RemoveHint();
  hint_->SetAlpha(kFirst / kSteps * hintSteps_);
}

void VideoPlayer::RemoveHint() {
  hintFades_.Cancel();
  if (hint_) std::exchange(hint_, nullptr)->Dispose();
}

void VideoPlayer::Dispose() {
  // Listeners and the fading timer go first, as they use `video_` and `hint_`, which are emptied
  // next.
  scope_.Clear();
  hint_ = {};
  video_ = {};
  ended_ = {};
  Container::Dispose();
}

}  // namespace device
