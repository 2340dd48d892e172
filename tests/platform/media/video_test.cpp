/*
 * Plays small films made on the spot, on a clock moved by hand, and compares what is seen with
 * what is heard. Play starts a video from a file that Write has made, and Step moves the clock and
 * then waits for the workers, so the result depends on steps and not on the speed of the machine.
 * The end callback only counts in ends, which the tests watch to stop stepping and to see that a
 * video ends once.
 */
#include "platform/media/video/video.h"

#include <fstream>
#include <set>

#include "base/time/time.h"
#include "platform/net/http.h"
#include "platform/storage/files.h"
#include "tests/support/media/flash_video.h"
#include "tests/support/temporary.h"

namespace platform::media {
namespace {

struct VideoTest : testing::Test {
  std::string Write(std::string_view bytes) {
    const std::string place = folder.path("video" + std::to_string(files_++));
    std::ofstream(place, std::ios::binary) << bytes;
    return place;
  }
  // The count is cleared before the new video exists, since its callback adds to it. An end has to
  // come later than the constructor, even for a missing file.
  void Play(const std::string& place) {
    ends = 0;
    video = base::MakeRef<Video>(time, mixer, place, [this] { ++ends; });
    EXPECT_EQ(ends, 0) << "inside of the call";
    time.workers.Settle();
  }
  // Nothing is late on this machine, however busy it is.
  void Step() {
    clock.Step();
    time.workers.Settle();
  }

  const Temporary folder;
  base::ManualClock clock;
  base::Time time{clock};
  storage::Files files{time};
  std::unique_ptr<net::Http> http = net::OpenHttp(time, files);
  Mixer mixer{time, *http, Mixer::Output::Clock};
  base::Ref<Video> video;
  int ends = 0;

 private:
  int files_ = 0;
};

TEST_F(VideoTest, EachFlashShowsWithItsBeep) {
  std::vector<double> beeps, flashes;  // ms of the clock
  std::int64_t heard = 0;
  double loudAt = -1000;
  mixer.listener = [&](std::span<const float> samples) {
    for (std::size_t i = 0; i < samples.size(); i += 2, ++heard) {
      // A wave passes through silence many times, so a beep begins only where nothing was loud for
      // 500 ms. The start at -1000 lets a beep at 0 ms count: 0 + 1000 > 500.
      if (std::abs(samples[i]) < 0.1) continue;
      if (MsOf(heard) - loudAt > 500) beeps.push_back(MsOf(heard));
      loudAt = MsOf(heard);
    }
  };
  for (const bool sound : {true, false}) {
    SCOPED_TRACE(sound ? "with sound" : "without sound");
    Play(Write(FlashVideo{.sound = sound}.File()->view()));
    beeps.clear();
    flashes.clear();
    std::set<const std::uint8_t*> bitmaps;
    bool bright = false;
    const double begin = clock.now();
    // Ten steps are about 333 ms, so 200 steps leave more than twice the 3000 ms expected.
    for (int i = 0; i < 200 && ends == 0; ++i) {
      Step();
      const auto shown = video->texture->ToBitmap();
      bitmaps.insert(shown->pixels());
      if (std::exchange(bright, (shown->Get(160, 40) & 0xFF) > 200) < bright) {
        flashes.push_back(clock.now());
      }
    }
    EXPECT_EQ(ends, 1);
    EXPECT_NEAR(clock.now() - begin, 3000, 120);
    ASSERT_EQ(flashes.size(), 3);
    EXPECT_LE(bitmaps.size(), 7) << "they are used again";
    if (!sound) {
      EXPECT_NEAR(flashes[2] - flashes[0], 2000, 40);
      continue;
    }
    ASSERT_EQ(beeps.size(), 3);
    for (int i = 0; i < 3; ++i) EXPECT_NEAR(flashes[i], beeps[i], 40);
  }
}

TEST_F(VideoTest, WhatCannotBePlayedHasEnded) {
  const auto file = FlashVideo{.pictures = 30}.File();
  const std::string_view whole = file->view();
  std::string damaged(whole);
  // The damage begins behind the first 5000 bytes and then hits one byte in 97, so the file still
  // begins like a video.
  for (std::size_t i = 5000; i < damaged.size(); i += 97) damaged[i] = char(i);
  const std::pair<const char*, std::string> cases[] = {
      {"missing", folder.path("missing")},
      {"empty", Write("")},
      {"a text", Write("This is no video at all, whatever its name says.")},
      {"a list of other files", Write("#EXTM3U\n#EXTINF:1,\nfile:///etc/passwd\n")},
      {"cut off in its head", Write(whole.substr(0, 200))},
      {"cut off later", Write(whole.substr(0, whole.size() / 2))},
      {"damaged", Write(damaged)},
  };
  for (const auto& [name, place] : cases) {
    SCOPED_TRACE(name);
    Play(place);
    for (int i = 0; i < 60 && ends == 0; ++i) Step();
    EXPECT_EQ(ends, 1);
  }
}

TEST_F(VideoTest, APauseHoldsPicturesAndSound) {
  Play(Write(FlashVideo().File()->view()));
  for (int i = 0; i < 10; ++i) Step();
  video->Pause();
  const double at = video->positionMs();
  EXPECT_GT(at, 200);
  for (int i = 0; i < 100; ++i) Step();
  // The position must not creep by even a fraction. After Resume it goes on from there, without
  // leaping over the 100 steps that passed.
  EXPECT_EQ(video->positionMs(), at);
  video->Resume();
  for (int i = 0; i < 10; ++i) Step();
  EXPECT_NEAR(video->positionMs(), at + 333, 50);
}

}  // namespace
}  // namespace platform::media
