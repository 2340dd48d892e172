#include "platform/media/microphone/microphone.h"

#include <SDL2/SDL.h>

#include <algorithm>
#include <cstring>
#include <string_view>

#include "platform/media/pcm.h"

namespace platform::media {
namespace {

class DeviceMicrophone : public Microphone {
 public:
  ~DeviceMicrophone() override { Stop(); }

  bool present() const override {
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0) return false;
    const char* driver = SDL_GetCurrentAudioDriver();
    const bool real = driver && driver != std::string_view("dummy");  // that one is always deaf
    const bool present = real && SDL_GetNumAudioDevices(1) != 0;      // -1: it does not know
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
    return present;
  }

  bool Start() override {
    if (device_ || !present() || SDL_InitSubSystem(SDL_INIT_AUDIO) != 0) return false;
    heard_.clear();
    heard_.reserve(static_cast<std::size_t>(FramesOf(kLongestMs)));
    SDL_AudioSpec wanted = {};
    wanted.freq = kFrameRate;
    wanted.format = AUDIO_S16SYS;
    wanted.channels = 1;
    wanted.samples = 1024;
    wanted.callback = Hear;
    wanted.userdata = this;
    device_ = SDL_OpenAudioDevice(nullptr, 1, &wanted, nullptr, 0);
    if (device_) {
      SDL_PauseAudioDevice(device_, 0);
    } else {
      SDL_QuitSubSystem(SDL_INIT_AUDIO);
    }
    return device_ != 0;
  }

  std::vector<std::int16_t> Stop() override {
    if (device_) {
      SDL_CloseAudioDevice(device_);  // waits for `Hear`
      SDL_QuitSubSystem(SDL_INIT_AUDIO);
      device_ = 0;
    }
    return std::exchange(heard_, {});
  }

 private:
  // On the device's thread, which no memory is taken for.
  static void Hear(void* self, std::uint8_t* bytes, int size) {
    std::vector<std::int16_t>& heard = static_cast<DeviceMicrophone*>(self)->heard_;
    const std::size_t count = std::min(static_cast<std::size_t>(size) / sizeof(std::int16_t),
                                       heard.capacity() - heard.size());
    const std::size_t before = heard.size();
    heard.resize(before + count);
    std::memcpy(heard.data() + before, bytes, count * sizeof(std::int16_t));
  }

  SDL_AudioDeviceID device_ = 0;
  std::vector<std::int16_t> heard_;
};

}  // namespace

std::unique_ptr<Microphone> MicrophoneOfDevice() { return std::make_unique<DeviceMicrophone>(); }

}  // namespace platform::media
