// pretended_media.h
// A microphone that hears a tone, and cameras that show a moving picture: for tests and for pages
// of the showroom. Either can be missing, refuse, or be taken away.
#pragma once

#include <atomic>
#include <cmath>
#include <numbers>
#include <thread>

#include "base/time/clock.h"
#include "platform/media/camera/cameras.h"
#include "platform/media/microphone/microphone.h"
#include "platform/media/pcm.h"

// Records nothing while it is open: `Stop` works out the whole tone from the time that has passed
// on the clock. With a clock moved by hand, a long recording therefore takes no real time.
struct PretendedMicrophone : platform::media::Microphone {
  explicit PretendedMicrophone(const base::Clock& clock) : clock(clock) {}

  bool isThere = true, opens = true;
  double hearsMs = kLongestMs;  // taken away then
  double pitch = 440;           // Hz
  // Counts only the starts that succeeded.
  int opened = 0;

  bool present() const override { return isThere; }
  // Also refuses while a recording runs, so that one keeps its start time.
  bool Start() override {
    if (!isThere || !opens || open) return false;
    ++opened;
    startedAt = clock.now();
    return open = true;
  }
  std::vector<std::int16_t> Stop() override {
    std::vector<std::int16_t> heard;
    // Closes in the same step, so a second `Stop`, or one without a start, gives an empty
    // recording.
    if (!std::exchange(open, false)) return heard;
    // With `hearsMs` at 500 and the clock 800 ms on, 500 ms are heard; the microphone still counts
    // as open until `Stop`.
    const double ms = std::min(clock.now() - startedAt, hearsMs);
    for (std::int64_t i = 0; i < platform::media::FramesOf(ms); ++i) {
      constexpr double kLoud = 12'000;
      // Counted from the first frame, so equal times give equal samples.
      const double turns = pitch * double(i) / platform::media::kFrameRate;
      heard.push_back(std::int16_t(kLoud * std::sin(2 * std::numbers::pi * turns)));
    }
    return heard;
  }

  // Only referred to, so the clock must outlive the microphone.
  const base::Clock& clock;
  bool open = false;
  double startedAt = 0;
};

// Each camera has a colour of its own; a bright bar wanders from left to right over it.
struct PretendedCameras : platform::media::Cameras {
  using Pictures = platform::media::CameraPictures;
  // `opens` here refuses one camera; the field of the same name below refuses them all.
  struct Camera {
    std::string name;
    std::uint8_t red, green, blue;
    bool opens = true;
  };
  std::vector<Camera> cameras = {{"front", 43, 196, 182}, {"back", 242, 84, 91}};
  int width = 640, height = 480;
  bool opens = true;
  // Read by films at each picture, possibly on another thread, hence atomic. Being mutable, they
  // can be switched through a const reference too.
  mutable std::atomic<bool> unplugged = false, silent = false;

  // Lists cameras that refuse to open as well, and does so even when unplugged.
  std::vector<std::string> names() const override {
    std::vector<std::string> names;
    for (const Camera& camera : cameras) names.push_back(camera.name);
    return names;
  }
  // Null for an unknown name, just as for a camera that refuses.
  std::unique_ptr<Pictures> Open(const std::string& name) const override {
    if (!opens || unplugged) return nullptr;
    for (const Camera& camera : cameras) {
      if (camera.name == name && camera.opens) return std::make_unique<Film>(*this, camera);
    }
    return nullptr;
  }

 private:
  // Holds its own copy of the camera but refers to the whole set, which must outlive it. A new
  // size shows in the next picture, a new colour only after opening again.
  struct Film : Pictures {
    Film(const PretendedCameras& all, Camera camera) : all(all), camera(std::move(camera)) {}

    Got Read(Picture& picture) override {
      constexpr std::chrono::milliseconds kBetween(20);
      // Real time, not that of a test clock: at most about fifty pictures a second. The switches
      // are looked at after the wait, and `unplugged` wins over `silent`.
      std::this_thread::sleep_for(kBetween);
      if (all.unplugged) return Got::Gone;
      if (all.silent) return Got::Nothing;
      picture.width = all.width;
      picture.height = all.height;
      picture.rgba.resize(std::size_t(4) * all.width * all.height);
      constexpr int kBar = 16;
      // Moves four pixels a picture and starts over at the right edge, so 640 pixels take 160
      // pictures. The width must not be zero.
      bar = (bar + kBar / 4) % all.width;
      std::uint8_t* pixel = picture.rgba.data();
      for (int i = 0; i < all.width * all.height; ++i, pixel += 4) {
        const int x = i % all.width;
        const bool bright = x >= bar && x < bar + kBar;
        pixel[0] = bright ? 255 : camera.red;
        pixel[1] = bright ? 255 : camera.green;
        pixel[2] = bright ? 255 : camera.blue;
        pixel[3] = 255;
      }
      return Got::Picture;
    }

    const PretendedCameras& all;
    const Camera camera;
    int bar = 0;
  };
};
