// media.h
// What the device sees, hears and shows: made once, by `core::Ground`.
#pragma once

#include "device/media/audio_record.h"
#include "device/media/camera_use_manager.h"
#include "device/media/video_player.h"

namespace device {

// Builds the microphone, recorder and camera in the order of the members. `recorder` takes a
// reference to `microphone`, so that one has to stay declared before it, and `this->` picks the
// member because the parameter of the same name has been moved from. A null microphone or camera
// list is replaced by the device's own. `makeVideoPlayer` creates a new player per call and keeps
// references to its four arguments, which must outlive it.
struct Media {
  // Microphone and cameras: a test brings its own.
  Media(platform::app::Application& app, platform::media::Mixer& mixer,
        const platform::storage::Files& files, DeviceInformation& information,
        std::shared_ptr<platform::media::Microphone> microphone,
        std::shared_ptr<const platform::media::Cameras> cameras,
        CameraNative::MakeSymbol makeSymbol)
      : microphone(microphone ? std::move(microphone) : platform::media::MicrophoneOfDevice()),
        recorder(app.time, *this->microphone),
        camera(app, cameras ? std::move(cameras) : platform::media::CamerasOfDevice(),
               std::move(makeSymbol)),
        makeVideoPlayer([&app, &mixer, &files, &information] {
          return base::MakeRef<VideoPlayer>(app, mixer, files, information);
        }) {}

  const std::shared_ptr<platform::media::Microphone> microphone;
  AudioRecord recorder;
  CameraUseManager camera;
  const std::function<base::Ref<VideoPlayer>()> makeVideoPlayer;
};

}  // namespace device
