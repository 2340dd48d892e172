// video_player.h
// A video above everything else, and what a tap does meanwhile. It goes onto the classic layer
// first and plays then; whoever put it there disposes it.
#pragma once

#include <optional>
#include <string>

#include "device/system/device_information.h"
#include "platform/app/application.h"
#include "platform/draw2d/tree/container.h"
#include "platform/media/video/video.h"
#include "platform/storage/files.h"

namespace device {

class VideoPlayer : public platform::draw2d::Container {
 public:
  VideoPlayer(platform::app::Application& app, platform::media::Mixer& mixer,
              const platform::storage::Files& files, DeviceInformation& information)
      : app_(app), mixer_(mixer), files_(files), information_(information) {}

  // What ends the video early: nothing, a tap, or a second tap within 5 s. Counts from the next tap
  // on. Whatever it is, nothing below the video feels a tap.
  enum { kNever, kTap, kSecondTap };
  int allowSkip = kNever;

  // `ended` may come more than once: when the video was skipped, has come to its end, cannot be
  // played or breaks. Without a rectangle, in pixels of the screen, it covers all of it.
  void playVideo(const std::string& url, base::Callback<> ended,
                 std::optional<platform::draw2d::Rect> rectangle = {}, int skip = kNever);
  void Dispose() override;

 private:
  void OnTap(base::Event& event);
  void ShowHint();
  void FadeHint();
  void RemoveHint();

  platform::app::Application& app_;
  platform::media::Mixer& mixer_;
  const platform::storage::Files& files_;
  DeviceInformation& information_;

  base::Callback<> ended_;
  base::Ref<platform::media::Video> video_;
  double hintedAt_ = 0;  // ms of the clock
  base::Ref<Container> hint_;
  int hintSteps_ = 0;  // until it has faded
  base::TimerHandle hintFades_;
  base::Scope scope_;
};

}  // namespace device
