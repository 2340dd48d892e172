#include "platform/media/mixer.h"

#include <numeric>

#include "base/time/time.h"
#include "platform/net/http.h"
#include "platform/storage/files.h"

namespace platform::media {
namespace {

// A WAV file whose sample number n has the value n (mod 30000) + 1, so that every mixed sample
// tells where it comes from.
base::Ref<base::Bytes> Ramp(double ms, int rate = kFrameRate) {
  const auto frames = static_cast<std::uint32_t>(ms * rate / 1000 + 0.5);
  auto wav = base::MakeRef<base::Bytes>();
  wav->Write("RIFF");
  wav->WriteLeU32(36 + frames * 2);
  wav->Write("WAVEfmt ");
  wav->WriteLeU32(16);
  wav->WriteLeU16(1);
  wav->WriteLeU16(1);
  wav->WriteLeU32(rate);
  wav->WriteLeU32(rate * 2);
  wav->WriteLeU16(2);
  wav->WriteLeU16(16);
  wav->Write("data");
  wav->WriteLeU32(frames * 2);
  for (std::uint32_t i = 0; i < frames; ++i) {
    wav->WriteLeU16(static_cast<std::uint16_t>(i % 30000 + 1));
  }
  return wav;
}

class MixerTest : public testing::Test {
 protected:
  MixerTest() {
    mixer.listener = [this](std::span<const float> samples) {
      for (std::size_t i = 0; i < samples.size(); i += 2) heard.push_back(samples[i] * 32768);
    };
  }
  base::Ref<Sound> Open(double ms, int rate = kFrameRate) {
    auto sound = mixer.Open(Ramp(ms, rate));
    time.workers.Settle();
    heard.clear();
    return sound;
  }
  // The frame of the sound that was heard after `ms`.
  double At(double ms) const { return heard.at(FramesOf(ms)) - 1; }

  base::ManualClock clock;
  base::Time time{clock};
  storage::Files files{time};
  std::unique_ptr<net::Http> http = net::OpenHttp(time, files);
  Mixer mixer{time, *http, Mixer::Output::Clock};
  std::vector<double> heard;
};

TEST_F(MixerTest, PassesAreExactToTheSample) {
  const auto sound = Open(1000);
  EXPECT_EQ(sound->lengthMs(), 1000);
  std::string log;
  const auto channel = mixer.Play(sound, {.startMs = 100,
                                          .endMs = 300,
                                          .passes = 3,
                                          .loopFromMs = 200,
                                          .passEnded = [&](int n) { log += std::to_string(n); },
                                          .completed = [&] { log += "!"; }});
  clock.Advance(250);
  EXPECT_EQ(log, "1");
  EXPECT_NEAR(channel->positionMs(), 250, 0.1);
  clock.Advance(250);
  EXPECT_EQ(log, "123!");
  EXPECT_FALSE(channel.active());
  EXPECT_NEAR(At(50), FramesOf(150), 0.5);
  EXPECT_NEAR(heard[FramesOf(200) - 1] - 1, FramesOf(300) - 1, 0.5);  // no gap, no sample lost
  EXPECT_NEAR(At(200), FramesOf(200), 0.5);
  EXPECT_NEAR(At(300), FramesOf(200), 0.5);
  EXPECT_EQ(heard.at(FramesOf(401)), 0);
}

TEST_F(MixerTest, LongSoundsLoopWithoutAGapWhileTheyAreDecoded) {
  const auto sound = Open(12'000);
  mixer.Play(sound, {.startMs = 11'500, .passes = 0, .loopFromMs = 0});
  clock.Advance(1000);
  const std::int64_t turn = FramesOf(500);
  EXPECT_NEAR(heard.at(turn - 1) - 1, (FramesOf(12'000) - 1) % 30000, 0.5);
  EXPECT_NEAR(heard.at(turn) - 1, 0, 0.5);
  EXPECT_NEAR(heard.at(turn + 10'000) - 1, 10'000, 0.5);
}

TEST_F(MixerTest, FadesAndStopsAreSoft) {
  const auto sound = Open(4000);
  mixer.Play(sound, {.fadeInMs = 3000, .fadeOutMs = 3000});  // become 2000 and 2000
  clock.Advance(4000);
  EXPECT_NEAR(heard.at(FramesOf(1000)), (FramesOf(1000) % 30000 + 1) * 0.5, 2);
  EXPECT_NEAR(heard.at(FramesOf(3000)), (FramesOf(3000) % 30000 + 1) * 0.5, 2);

  heard.clear();
  const auto channel = mixer.Play(sound, {.startMs = 500});
  clock.Advance(100);
  EXPECT_NEAR(channel->Stop(), 600, 0.1);
  clock.Advance(100);
  EXPECT_EQ(channel->Stop(), channel->positionMs());
  double jump = 0;
  for (std::size_t i = 1; i < heard.size(); ++i)
    jump = std::max(jump, std::abs(heard[i] - heard[i - 1]));
  EXPECT_LT(jump, 150);  // a click would be a jump of more than 20,000
  EXPECT_EQ(heard.back(), 0);
}

TEST_F(MixerTest, PauseKeepsThePlaceAndFadeToEndsSilently) {
  const auto sound = Open(5000);
  bool completed = false;
  const auto channel = mixer.Play(sound, {.completed = [&] { completed = true; }});
  clock.Advance(100);
  channel->Pause();
  clock.Advance(1000);
  EXPECT_NEAR(channel->positionMs(), 105, 1);
  channel->Resume();
  clock.Advance(100);
  EXPECT_NEAR(channel->positionMs(), 205, 1);
  channel->FadeTo(0, 200, true);
  clock.Advance(300);
  EXPECT_FALSE(channel.active());
  EXPECT_FALSE(completed);
}

TEST_F(MixerTest, RefusesWhatItCannotPlay) {
  int known = 0;
  const auto broken =
      mixer.Open(base::MakeRef<base::Bytes>(std::string_view("no sound")), [&] { ++known; });
  const auto missing = mixer.Open("res/sound/missing.mp3", [&] { ++known; });
  EXPECT_FALSE(mixer.Play(broken).active());
  EXPECT_EQ(known, 0);
  time.workers.Settle();
  EXPECT_EQ(known, 2);
  EXPECT_EQ(missing->state(), Sound::State::Failed);

  const auto sound = Open(100, 22'050);  // another rate keeps the length
  EXPECT_NEAR(sound->lengthMs(), 100, 0.1);
  for (std::size_t i = 0; i < Mixer::kMostChannels; ++i) EXPECT_TRUE(mixer.Play(sound).active());
  EXPECT_FALSE(mixer.Play(sound).active());
  clock.Advance(200);
  EXPECT_TRUE(mixer.Play(sound).active());
}

}  // namespace
}  // namespace platform::media
