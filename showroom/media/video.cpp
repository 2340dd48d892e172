// A video that the page makes itself: once a second it flashes, and a beep is heard with it. Two
// taps skip it; then, and at its end, it begins anew.
#include "core/ground.h"
#include "core/ground_options.h"
#include "device/device.h"
#include "device/media/media.h"
#include "device/screen/device_manager.h"
#include "showroom/page.h"
#include "tests/support/media/flash_video.h"
#include "tests/support/temporary.h"

namespace {

class Video : public base::Counted {
 public:
  explicit Video(platform::app::Application& app)
      : ground_(app,
                {.places = {.application = folder_.path("none"), .storage = folder_.path("own")}}) {
    const FlashVideo film{.width = 1136, .height = 640, .pictures = 600};
    ground_.files.storage().Write(kFile, film.File()->view());
    Play();
  }

 private:
  static constexpr const char* kFile = "flash.avi";

  void Play() {
    if (player_) player_->Dispose();
    player_ = ground_.media->makeVideoPlayer();
    ground_.device.layers.ctn->Add(player_);
    player_->playVideo(kFile, {this, &Video::Play}, {}, device::VideoPlayer::kSecondTap);
  }

  const Temporary folder_;
  core::Ground ground_;
  base::Ref<device::VideoPlayer> player_;
};

const showroom::Page page("video", "A flash with a beep each second; two taps skip it",
                          [](platform::app::Application& app) {
                            return base::MakeRef<Video>(app);
                          });

}  // namespace
