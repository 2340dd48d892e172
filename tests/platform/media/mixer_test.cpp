/*
 * Plays made-up sounds through a Mixer that runs on a hand-moved clock and checks the mixed
 * samples one by one. A test opens a sound, lets the workers finish decoding, plays it and
 * advances the clock; the mixer then passes its output to the listener, which collects it in
 * `heard`. Because the samples are computed from their frame number, a test can tell from a heard
 * value which frame of the sound it came from, or whether a cut or a fade makes it jump.
 */
#include "platform/media/mixer.h"

#include <sndfile.h>

#include <cmath>

#include "base/time/time.h"
#include "platform/media/decoder.h"
#include "platform/net/http.h"
#include "platform/storage/files.h"
#include "tests/support/media/wav.h"
#include "tests/support/temporary.h"

namespace platform::media {
namespace {

using Samples = std::function<double(std::uint32_t frame)>;

// Sample number n has the value n (mod 30000) + 1: every mixed sample tells where it comes from.
double Ramp(std::uint32_t frame) { return frame % 30000 + 1; }
// So loud and deep that any cut through it jumps.
double Tone(std::uint32_t frame) { return 30'000 * std::cos(frame * 0.02); }

class MixerTest : public testing::Test {
 protected:
  MixerTest() {
    mixer.listener = [this](std::span<const float> samples) {
      // Samples come in pairs, left and right; one side is kept, so that an index into `heard` is
      // a frame. 32768 turns them back to the 16-bit scale of Ramp and Tone.
      for (std::size_t i = 0; i < samples.size(); i += 2) heard.push_back(samples[i] * 32768);
    };
  }
  base::Ref<Sound> Open(double ms, int rate = kFrameRate, const Samples& samples = Ramp) {
    auto sound = mixer.Open(Wav(samples, ms, rate));
    // Waits for the decoding, and the clearing makes index 0 the first frame mixed after it.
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
  // The first pass runs from 100 to 300, the next two from 200 to 300: 200 + 100 + 100 = 400 ms in
  // all. After 250 ms one pass is over and the second is 50 ms in, at 250.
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
  // The last frame of the first pass; the one after it, at 200 ms, is already the frame to loop
  // from.
  EXPECT_NEAR(heard[FramesOf(200) - 1] - 1, FramesOf(300) - 1, 0.5);  // no gap, no sample lost
  EXPECT_NEAR(At(200), FramesOf(200), 0.5);
  EXPECT_NEAR(At(300), FramesOf(200), 0.5);
  EXPECT_EQ(heard.at(FramesOf(401)), 0);
}

// Files from outside claim what they like.
TEST(Decoder, OpensNothingWithoutARateOrAFrame) {
  constexpr std::size_t kRate = 24;  // where a WAV file tells it
  const std::string sound(Wav(Ramp, 20)->view());
  const auto opens = [&](std::uint32_t rate) {
    std::vector<std::uint8_t> bytes(sound.begin(), sound.end());
    // The lowest byte comes first, as WAV files have it.
    for (int i = 0; i < 4; ++i) bytes[kRate + i] = static_cast<std::uint8_t>(rate >> 8 * i);
    return Decoder::Open(std::make_shared<const std::vector<std::uint8_t>>(bytes)) != nullptr;
  };
  EXPECT_TRUE(opens(8000));
  // At the last rate the 20 ms of samples would shrink to less than one frame.
  for (const std::uint32_t rate : {0u, 10u, 1'593'843'520u}) EXPECT_FALSE(opens(rate)) << rate;
}

TEST_F(MixerTest, LongSoundsLoopWithoutAGapWhileTheyAreDecoded) {
  const auto sound = Open(12'000);
  // Zero passes means that it plays on past the end. It gets there after 500 ms, so the loop back
  // to frame 0 falls within the second that is heard.
  mixer.Play(sound, {.startMs = 11'500, .passes = 0, .loopFromMs = 0});
  clock.Advance(1000);
  const std::int64_t turn = FramesOf(500);
  // Beyond 30000 frames Ramp has wrapped, so the expected value must wrap too.
  EXPECT_NEAR(heard.at(turn - 1) - 1, (FramesOf(12'000) - 1) % 30000, 0.5);
  EXPECT_NEAR(heard.at(turn) - 1, 0, 0.5);
  EXPECT_NEAR(heard.at(turn + 10'000) - 1, 10'000, 0.5);
}

TEST_F(MixerTest, AFileIsAsLoudWhateverItsSamplesAreWrittenIn) {
  for (const int form : {SF_FORMAT_PCM_16, SF_FORMAT_PCM_24, SF_FORMAT_FLOAT, SF_FORMAT_DOUBLE}) {
    const Temporary folder;
    const std::string place = folder.path("tone.wav");
    SF_INFO info{.samplerate = kFrameRate, .channels = 1, .format = SF_FORMAT_WAV | form};
    SNDFILE* file = sf_open(place.c_str(), SFM_WRITE, &info);
    for (int i = 0; i < kFrameRate; ++i) {
      // A value that is no number spreads through sums and filters. The form that stores it as it
      // is must still give right samples later on.
      const double sample = i == 0 ? NAN : Tone(i) / 32768;
      sf_write_double(file, &sample, 1);
    }
    sf_close(file);
    const auto sound = mixer.Open(storage::ReadPlace(place));
    time.workers.Settle();
    heard.clear();
    mixer.Play(sound);
    clock.Advance(1100);
    for (const int at : {100, 5000, 15'000}) EXPECT_NEAR(heard.at(at), Tone(at), 1) << form;
  }
}

TEST_F(MixerTest, ACutOffFileEndsWhereItsSoundEnds) {
  const Temporary folder;
  const std::string place = folder.path("tone.ogg");
  SF_INFO info{.samplerate = kFrameRate, .channels = 1, .format = SF_FORMAT_OGG | SF_FORMAT_VORBIS};
  SNDFILE* file = sf_open(place.c_str(), SFM_WRITE, &info);
  for (std::uint32_t i = 0; i < 12 * kFrameRate; ++i) {
    const auto sample = static_cast<std::int16_t>(Tone(i));
    sf_write_short(file, &sample, 1);
  }
  sf_close(file);
  const auto bytes = storage::ReadPlace(place);
  // Half of the bytes, cut wherever that falls. The length must come from what can be decoded, and
  // so lies below the 12 seconds that were written.
  const auto sound = mixer.Open(base::MakeRef<base::Bytes>(bytes->span().first(bytes->size() / 2)));
  time.workers.Settle();
  EXPECT_GT(sound->lengthMs(), 1000);
  EXPECT_LT(sound->lengthMs(), 12'000);
  bool completed = false;
  const auto channel = mixer.Play(sound, {.completed = [&] { completed = true; }});
  clock.Advance(12'000);
  // A sound that breaks off still reports its end; whoever waits for it would wait forever
  // otherwise.
  EXPECT_TRUE(completed);
  EXPECT_FALSE(channel.active());
}

TEST_F(MixerTest, FadesAndStopsAreSoft) {
  const auto sound = Open(4000);
  // 3000 + 3000 do not fit into 4000, so both shrink by the same factor, 2 / 3. Half way through
  // each, at 1000 and 3000 ms, the volume is 0.5.
  mixer.Play(sound, {.fadeInMs = 3000, .fadeOutMs = 3000});  // become 2000 and 2000
  clock.Advance(4000);
  EXPECT_NEAR(heard.at(FramesOf(1000)), (FramesOf(1000) % 30000 + 1) * 0.5, 2);
  EXPECT_NEAR(heard.at(FramesOf(3000)), (FramesOf(3000) % 30000 + 1) * 0.5, 2);

  const auto channel = mixer.Play(sound, {.startMs = 500});
  clock.Advance(100);
  // Stop tells the place in the sound, 500 + 100, and not the time played.
  EXPECT_NEAR(channel->Stop(), 600, 0.1);
  clock.Advance(100);
  EXPECT_EQ(channel->Stop(), channel->positionMs());
}

TEST_F(MixerTest, NothingClicks) {
  const auto sound = Open(3000, kFrameRate, Tone);
  // Each case does something abrupt in the middle of a tone; left alone, the cut could jump by up
  // to 30000.
  const std::vector<std::pair<const char*, std::function<void(Channel&)>>> cases = {
      {"the range ends", [](Channel&) {}},
      {"stop", [](Channel& channel) { channel.Stop(); }},
      {"pause and resume",
       [this](Channel& channel) {
         channel.Pause();
         clock.Advance(20);
         channel.Resume();
       }},
      {"pause and stop at once",
       [](Channel& channel) {
         channel.Pause();
         channel.Stop();
       }},
      {"volume", [](Channel& channel) { channel.SetVolume(0.1); }},
      {"fade", [](Channel& channel) { channel.FadeTo(0, 0, true); }},
  };
  for (const auto& [name, change] : cases) {
    heard.clear();
    const auto channel = mixer.Play(sound, {.startMs = 100, .endMs = 300});
    clock.Advance(100);
    change(*channel.task());
    clock.Advance(300);
    EXPECT_FALSE(channel.active()) << name;
    double jump = 0;
    for (std::size_t i = 1; i < heard.size(); ++i) {
      // The steepest step of Tone is 30000 * 0.02 = 600, so 800 leaves little room for what a soft
      // ending adds.
      jump = std::max(jump, std::abs(heard[i] - heard[i - 1]));
    }
    EXPECT_LT(jump, 800) << name;  // the tone itself: 600
  }
}

TEST_F(MixerTest, ManyLoudSoundsGrowQuieterInsteadOfDistorted) {
  const auto sound = Open(3000, kFrameRate, Tone);
  for (int i = 0; i < 8; ++i) mixer.Play(sound);
  clock.Advance(500);
  for (int frame = FramesOf(400); frame < FramesOf(450); ++frame) {
    // Eight tones add up to 240000, far over the full 32768. The expected wave is the tone itself
    // with its peak at just that limit; cut-off peaks would be flat and miss it. The check starts
    // at 400 ms, when the volume has settled.
    EXPECT_NEAR(heard.at(frame), Tone(frame) * 32768 / 30'000, 300);
  }
}

TEST_F(MixerTest, PauseKeepsThePlaceAndFadeToEndsSilently) {
  const auto sound = Open(5000);
  bool completed = false;
  const auto channel = mixer.Play(sound, {.completed = [&] { completed = true; }});
  clock.Advance(100);
  channel->Pause();
  clock.Advance(1000);
  // The sound runs on for about 5 ms while it fades out for the pause, and then holds its place
  // for the rest of the second.
  EXPECT_NEAR(channel->positionMs(), 105, 1);
  channel->Resume();
  clock.Advance(100);
  EXPECT_NEAR(channel->positionMs(), 205, 1);
  channel->FadeTo(0, 200, true);
  clock.Advance(300);
  EXPECT_FALSE(channel.active());
  // `completed` is for sounds that reach their end, not for those that are faded away before it.
  EXPECT_FALSE(completed);
}

TEST_F(MixerTest, RefusesWhatItCannotPlay) {
  int known = 0;
  const auto broken =
      mixer.Open(base::MakeRef<base::Bytes>(std::string_view("no sound")), [&] { ++known; });
  const auto missing = mixer.Open("res/sound/missing.mp3", [&] { ++known; });
  EXPECT_FALSE(mixer.Play(broken).active());
  // The callbacks wait for the workers to settle, even for sounds that cannot be played; a caller
  // has returned from Open by then.
  EXPECT_EQ(known, 0);
  time.workers.Settle();
  EXPECT_EQ(known, 2);
  EXPECT_EQ(missing->state(), Sound::State::Failed);

  const auto sound = Open(100, 22'050);  // another rate keeps the length
  EXPECT_NEAR(sound->lengthMs(), 100, 0.1);
  base::Handle<Channel> last;
  // The clock stands still, so no channel can run out and free its place while they are being
  // filled.
  for (int i = 0; i < Mixer::kMostChannels; ++i) {
    last = mixer.Play(sound);
    EXPECT_TRUE(last.active());
  }
  EXPECT_FALSE(mixer.Play(sound).active());
  last.Cancel();
  EXPECT_TRUE(mixer.Play(sound).active()) << "in the place of the one that was stopped";
}

TEST_F(MixerTest, AReversedRangeIsPlayedForwardsToItsEnd) {
  const auto sound = Open(1000);
  // The range is as long as if its ends were swapped: two passes of 200 ms, over after 400 and
  // therefore between the checks at 390 and 410.
  const auto channel =
      mixer.Play(sound, {.startMs = 300, .endMs = 100, .passes = 2, .loopFromMs = 300});
  clock.Advance(390);
  EXPECT_TRUE(channel.active());
  clock.Advance(20);
  EXPECT_FALSE(channel.active());
}

TEST_F(MixerTest, AnotherRateSoundsTheSame) {
  // At half the rate each frame spans two of the mixer's, so the same tone comes out once the rate
  // is converted.
  const auto sound = Open(500, 22'050, [](std::uint32_t frame) { return Tone(2 * frame); });
  mixer.Play(sound);
  clock.Advance(500);
  // Keeps away from both ends of the sound, and ASSERT stops at the first wrong frame instead of
  // reporting thousands.
  for (int frame = FramesOf(100); frame < FramesOf(400); ++frame) {
    ASSERT_NEAR(heard.at(frame), Tone(frame), 30);
  }
}

}  // namespace
}  // namespace platform::media
