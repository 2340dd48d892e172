#include "shell/pages/open_show.h"

#include "base/events/guarded.h"
#include "core/ground.h"
#include "core/states/state_records.h"
#include "platform/app/application.h"
#include "platform/storage/files.h"

namespace shell {

void OpenShow::init() {
  const auto& show = GetStateItem<core::StateOpenShow>();
  const bool exists = game.ground.files.Exists(show.url);
  videoPlayer_ = exists ? slots_.MakeVideoPlayer() : nullptr;
  if (!videoPlayer_) return Finish();
  Add(videoPlayer_);
  const int skip = show.passSure ? VideoPlayer::kSecondTap : VideoPlayer::kTap;
  videoPlayer_->AllowSkip(show.passTime > 0 ? VideoPlayer::kNever : skip);
  if (show.passTime > 0) {
    scope_.Own(game.ground.app.time.timers.After(
        show.passTime * 1000, {this, [this, skip] { videoPlayer_->AllowSkip(skip); }}));
  }
  videoPlayer_->Play(show.url, {this, &OpenShow::Finish});
}

void OpenShow::release() {
  scope_.Clear();
  if (videoPlayer_) videoPlayer_->Dispose();
  videoPlayer_ = {};
}

void OpenShow::Finish() {
  auto& show = GetStateItem<core::StateOpenShow>();
  const base::Value call = show.callBackFun, arguments = show.param;
  show.clearStyle();  // a second end does nothing
  base::Guarded("end of the opening", [&] { call(arguments.items()); });
}

}  // namespace shell
