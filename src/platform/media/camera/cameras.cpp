#include "platform/media/camera/cameras.h"

extern "C" {
#include <libavdevice/avdevice.h>
}

#include <chrono>
#include <thread>

#include "platform/media/video/picture_scaler.h"
#include "platform/media/video/track.h"

namespace platform::media {
namespace {

class DevicePictures : public CameraPictures {
 public:
  explicit DevicePictures(std::unique_ptr<Track> track) : track_(std::move(track)) {}

  Got Read(Picture& picture) override {
    constexpr int kLooks = 20;
    constexpr std::chrono::milliseconds kBetween(5);
    for (int i = 0; i < kLooks; ++i) {
      if (const AVFrame* frame = track_->Next()) {
        picture.width = frame->width;
        picture.height = frame->height;
        picture.rgba.resize(std::size_t{4} * frame->width * frame->height);
        const bool read = scaler_.Write(*frame, picture.rgba.data(), frame->width, frame->height);
        return read ? Got::Picture : Got::Nothing;
      }
      if (track_->ended()) return Got::Gone;
      std::this_thread::sleep_for(kBetween);
    }
    return Got::Nothing;
  }

 private:
  std::unique_ptr<Track> track_;
  PictureScaler scaler_;
};

// The library's way to cameras, which is another one on each system.
const AVInputFormat* Input() {
  avdevice_register_all();
  for (const char* name : {"v4l2", "avfoundation", "dshow"}) {
    if (const AVInputFormat* input = av_find_input_format(name)) return input;
  }
  return nullptr;
}

class DeviceCameras : public Cameras {
 public:
  std::vector<std::string> names() const override {
    std::vector<std::string> names;
    AVDeviceInfoList* list = nullptr;
    const AVInputFormat* input = Input();
    if (!input || avdevice_list_input_sources(input, nullptr, nullptr, &list) < 0) return names;
    for (int i = 0; i < list->nb_devices; ++i) names.push_back(list->devices[i]->device_name);
    if (list->default_device > 0) std::swap(names[0], names[std::size_t(list->default_device)]);
    avdevice_free_list_devices(&list);
    return names;
  }
  std::unique_ptr<CameraPictures> Open(const std::string& name) const override {
    auto track = Track::OpenCamera(name, Input());
    return track ? std::make_unique<DevicePictures>(std::move(track)) : nullptr;
  }
};

}  // namespace

std::shared_ptr<const Cameras> CamerasOfDevice() { return std::make_shared<DeviceCameras>(); }

}  // namespace platform::media
