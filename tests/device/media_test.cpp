// Video, camera and recorder as a player meets them.
#include <gtest/gtest.h>

#include "device/media/audio_record.h"
#include "device/media/camera_use_manager.h"
#include "device/media/video_player.h"
#include "device/screen/device_manager.h"
#include "platform/app/driver.h"
#include "platform/draw2d/tree/quad.h"
#include "platform/draw2d/tree/touch.h"
#include "platform/media/decoder.h"
#include "platform/native/scripted_extension.h"
#include "platform/net/http.h"
#include "tests/support/media/flash_video.h"
#include "tests/support/media/pretended_media.h"
#include "tests/support/temporary.h"
#include "tests/support/wake_up.h"

namespace device {
namespace {

using platform::draw2d::Quad;

// Plays videos, takes photos and records speech with pretended devices on a driven clock. Work on
// other threads is brought into step in two ways: Step runs frames and settles the workers after
// each, and Await holds the clock still until another thread reports. Each part of the file builds
// its own fixture on this one, with a helper that begins a film, a camera view or a recording and
// counters or a log for what the player is told.
struct MediaTest : testing::Test {
  // Frames in which nothing is late.
  void Step(int frames = 1) {
    for (; frames > 0; --frames) {
      driver.Step();
      // The workers finish before the next frame begins, so a slow machine cannot make a picture
      // late.
      driver.time.workers.Settle();
    }
  }
  // Lets another thread do its work; time stands still meanwhile.
  template <class Done>
  bool Await(Done done) {
    constexpr double kLongest = 10'000;  // real ms
    // Each round sleeps until a worker calls, then runs what has become due without moving the
    // clock. It gives up after 1000 calls, or when no call comes within the longest wait, so a
    // broken device fails the test instead of hanging it.
    for (int i = 0; i < 1000 && !done(); ++i) {
      if (!wake.Sleep(kLongest)) return false;
      driver.clock.RunDue();
    }
    return done();
  }

  // Stands first so that it is destroyed last, after the files that lie in it.
  Temporary folder;
  platform::app::Driver driver;
  WakeUp wake;
  platform::storage::Files files{driver.time, {folder.path("application"), folder.path("storage")}};
  std::unique_ptr<platform::net::Http> http = platform::net::OpenHttp(driver.time, files);
  platform::media::Mixer mixer{driver.time, *http, platform::media::Mixer::Output::Clock};
  platform::native::Extensions extensions;
  DeviceInformation information{driver.app.device.facts, extensions};
  DeviceManager layers{driver.app};

  MediaTest() {
    // Tells Await that a worker has something for the main thread. Without this call Await would
    // sleep its full time.
    driver.time.workers.onWaiting = [this] { wake.Call(); };
  }
};

// ---- Video

struct VideoPlayerTest : MediaTest {
  void SetUp() override {
    files.storage().Write("film.avi", FlashVideo().File()->view());
    // This area fills the game below the player. A click that gets through the player is counted
    // in felt.
    below->Listen(platform::draw2d::event::kClick, [this](base::Event&) { ++felt; });
    layers.ctn->Add(below);
  }
  void Play(int skip, const std::string& file = "film.avi") {
    // The old player is disposed before the new one starts, so only one film at a time reports its
    // end.
    if (player) player->Dispose();
    player = base::MakeRef<VideoPlayer>(driver.app, mixer, files, information);
    layers.ctn->Add(player);
    // Set back for each film, so a test compares the ends of the last one alone.
    ends = 0;
    player->playVideo(file, {player.get(), [this] { ++ends; }}, {}, skip);
    Step(5);
  }

  const base::Ref<Quad> below = base::MakeRef<Quad>(1136, 640);
  base::Ref<VideoPlayer> player;
  int ends = 0, felt = 0;
};

TEST_F(VideoPlayerTest, ATapSkipsItWhereThatIsAllowed) {
  // 3 is none of the known rules. The same film can be skipped as soon as allowSkip is changed
  // while it plays.
  Play(3);
  driver.Tap({500, 300});
  EXPECT_EQ(ends, 0) << "an unknown rule allows nothing";
  player->allowSkip = VideoPlayer::kTap;
  driver.Tap({500, 300});
  EXPECT_EQ(ends, 1);

  Play(VideoPlayer::kSecondTap);
  // The first tap shows the hint and the second one ends the film and takes the hint away.
  driver.Tap({500, 300});
  EXPECT_EQ(driver.Find("再点击一次跳过").size(), 1);
  driver.Tap({500, 300});
  EXPECT_EQ(ends, 1);
  EXPECT_TRUE(driver.Find("再点击一次跳过").empty());
  EXPECT_EQ(felt, 0) << "nobody below it feels a tap";
}

TEST_F(VideoPlayerTest, TheHintFadesAndASecondTapThatIsLateShowsItAnew) {
  // With 300 pictures the film is still running after the 155 steps below; otherwise its own end
  // would be counted.
  files.storage().Write("long.avi", FlashVideo{.pictures = 300}.File()->view());
  Play(VideoPlayer::kSecondTap, "long.avi");
  driver.Tap({500, 300});
  Step(155);
  EXPECT_TRUE(driver.Find("再点击一次跳过").empty());
  // The hint has faded, so this tap counts as a first one again and only the next may end the
  // film.
  driver.Tap({500, 300});
  EXPECT_EQ(ends, 0);
  driver.Tap({500, 300});
  EXPECT_EQ(ends, 1);
}

TEST_F(VideoPlayerTest, EndsByItselfAndWaitsWhileTheProgramIsMinimised) {
  Play(VideoPlayer::kNever);
  EXPECT_TRUE(driver.app.loop.isWatched()) << "a film has all its pictures";
  driver.app.lifecycle.SetMinimised(true);
  // The same 100 steps are enough to end the film once the program is back, so no end here means
  // that it stood still.
  Step(100);
  EXPECT_EQ(ends, 0);
  driver.app.lifecycle.SetMinimised(false);
  Step(100);
  EXPECT_EQ(ends, 1);
  // The callback comes for a missing file as well, so whoever waits for the film goes on.
  Play(VideoPlayer::kNever, "missing.avi");
  EXPECT_EQ(ends, 1) << "what cannot be played has ended";
  player->Dispose();
  EXPECT_FALSE(driver.app.loop.isWatched());
}

TEST_F(VideoPlayerTest, StandsInGameUnits) {
  driver.app.surface.SetGameScale(1.8, 1.8);
  player = base::MakeRef<VideoPlayer>(driver.app, mixer, files, information);
  layers.ctn->Add(player);
  // The rectangle is given in pixels of the screen. Divided by the scale of 1.8 it is 1137.8 by
  // 853.3, and the player takes the whole numbers of that.
  player->playVideo("film.avi", {}, platform::draw2d::Rect{0, 0, 2048, 1536});
  EXPECT_EQ(player->width(), 1137);
  EXPECT_EQ(player->height(), 853);
}

TEST_F(VideoPlayerTest, PhonesShowTheHintTheirWay) {
  driver.app.device.facts.platform = "android";
  const auto extension = base::MakeRef<platform::native::ScriptedExtension>(driver.time.timers);
  extensions.Add("com.oru.deviceInformation", extension);
  DeviceInformation phone(driver.app.device.facts, extensions);
  player = base::MakeRef<VideoPlayer>(driver.app, mixer, files, phone);
  layers.ctn->Add(player);
  player->playVideo("film.avi", {}, {}, VideoPlayer::kSecondTap);
  // Drops the calls made while the player was set up, so that only those of the tap are compared.
  extension->TakeCalls();
  driver.Tap({500, 300});
  EXPECT_EQ(extension->TakeCalls(),
            std::vector<std::string>{"showMessage_device(\"再点击一次跳过\")"});
}

// ---- Camera

struct CameraTest : MediaTest {
  void Show() {
    answers = 0;
    photo = {};
    // The answer disposes of the camera, as its user does, so the tests can expect the view to be
    // gone afterwards.
    camera.setup([this](const CameraNative::Photo& taken) {
      ++answers;
      photo = taken;
      camera.dispose();
    });
    camera.showCamera(1136, 640, [this](const auto& shown) {
      view = shown;
      layers.ctn->Add(view);
    });
  }
  void Tap(const char* button) {
    const auto found = driver.Find(button);
    ASSERT_EQ(found.size(), 1) << button;
    // The buttons are made 50 by 50 by the function given to the camera, so 25 is their middle.
    driver.Tap({found[0].area.x + 25, found[0].area.y + 25});
  }
  // What the camera shows, once it does.
  bool Sees(std::uint32_t colour) {
    return Await([&] {
      const auto taken = driver.Picture();
      // Reads one pixel, at x 300 and y 200, with four bytes for each. Its first three make a
      // number such as 0x2BC4B6, and each pretended camera shows a colour of its own, so this
      // tells which of them is open.
      const std::uint8_t* pixel = &taken.rgba[std::size_t(4 * (200 * taken.width + 300))];
      return std::uint32_t(pixel[0] << 16 | pixel[1] << 8 | pixel[2]) == colour;
    });
  }

  const std::shared_ptr<PretendedCameras> cameras = std::make_shared<PretendedCameras>();
  CameraUseManager camera{driver.app, cameras,
                          [](std::string_view) { return base::MakeRef<Quad>(50, 50, 0xFFFFFF); }};
  base::Ref<Container> view;
  CameraNative::Photo photo;
  int answers = 0;
};

TEST_F(CameraTest, TakesAPhotoThatIsCroppedAndNotStretched) {
  cameras->width = 1280;  // asked for 4 : 3, it gives 8 : 3
  Show();
  ASSERT_TRUE(Sees(0x2BC4B6));
  Tap("CameraRedBack");
  ASSERT_EQ(answers, 1);
  ASSERT_TRUE(photo);
  // 1136 wide in 4 : 3 is 852 high, although the camera's own picture is twice as wide for its
  // height.
  EXPECT_EQ(photo->width(), 1136);
  EXPECT_EQ(photo->height(), 852);
  // The top byte is the opacity. A full one in the picture's middle shows that something was
  // really drawn there.
  EXPECT_EQ(photo->Get(568, 400) >> 24, 0xFF);
  EXPECT_EQ(view->parent(), nullptr);
}

TEST_F(CameraTest, PhonesTurnThePhotoAndTheSecondCamera) {
  // On a phone the photo is turned by a quarter, so its width and height change places: 852 by
  // 1136.
  driver.app.device.facts.platform = "ios";
  Show();
  ASSERT_TRUE(Sees(0x2BC4B6));
  Tap("CameraChange");
  ASSERT_TRUE(Sees(0xF2545B));
  EXPECT_NE(view->at(1)->rotation(), 0);
  Tap("CameraRedBack");
  ASSERT_TRUE(photo);
  EXPECT_EQ(photo->width(), 852);
  EXPECT_EQ(photo->height(), 1136);
}

TEST_F(CameraTest, OneThatShowsNothingGivesWayToTheOther) {
  // The second camera fails to open, so the change must lead back to the first, with the buttons
  // still there.
  cameras->cameras[1].opens = false;
  Show();
  ASSERT_TRUE(Sees(0x2BC4B6));
  Tap("CameraChange");
  EXPECT_FALSE(driver.Find("CameraRedBack").empty());
  EXPECT_TRUE(Sees(0x2BC4B6));
  Tap("CameraQuit");
  // Now the first one fails, and Show has to find the second without a tap.
  std::swap(cameras->cameras[0].opens, cameras->cameras[1].opens);
  Show();
  EXPECT_TRUE(Sees(0xF2545B));
  // Show has set the count back to 0. Going from one camera to the other is not reported to the
  // user as an answer.
  EXPECT_EQ(answers, 0);
}

TEST_F(CameraTest, WhoGivesUpOrLosesTheCameraHearsOfNoPhoto) {
  // The order matters. Pulling the camera out leaves it unplugged for the case after it, which
  // does nothing itself and fails on opening. The last case plugs it in again and makes it silent
  // instead.
  const std::pair<const char*, std::function<void()>> cases[] = {
      {"close", [&] { Tap("CameraQuit"); }},
      {"back key", [&] { driver.app.lifecycle.Back(); }},
      {"pulled out", [&] { cameras->unplugged = true; }},
      {"cannot be opened any more", [] {}},
      {"falls silent",
       [&] {
         cameras->unplugged = false;
         cameras->silent = true;
         // A silent camera is given up after a while and the next one is tried, so the wait is
         // needed once for each of them.
         for (std::size_t i = 0; i < cameras->cameras.size(); ++i) driver.Advance(5100);
       }},
  };
  for (const auto& [name, end] : cases) {
    SCOPED_TRACE(name);
    Show();
    // An unplugged camera shows no picture, so there is nothing to wait for.
    if (!cameras->unplugged) {
      ASSERT_TRUE(Sees(0x2BC4B6));
    }
    end();
    EXPECT_TRUE(Await([&] { return answers > 0; }));
    EXPECT_FALSE(photo);
    EXPECT_EQ(view->parent(), nullptr);
  }
  cameras->cameras.clear();
  EXPECT_FALSE(camera.isSupported());
  // Cleared first, because an old view would hide that the callback did not come.
  view = {};
  Show();
  EXPECT_FALSE(view) << "nobody gets a view without a camera";
}

// ---- Microphone

struct RecorderTest : MediaTest {
  RecorderTest() {
    recorder.tooShort = [this] { log.push_back("short"); };
  }
  void Record(double seconds) {
    recorder.startRecording(seconds, [this](int ms) { log.push_back(std::to_string(ms)); });
  }
  // Hands out the entries and leaves an empty log, so each check sees what came since the last
  // one.
  std::vector<std::string> TakeLog() { return std::exchange(log, {}); }
  using Log = std::vector<std::string>;

  PretendedMicrophone microphone{driver.time.clock};
  AudioRecord recorder{driver.time, microphone};
  Log log;
};

TEST_F(RecorderTest, TellsHowLongItWas) {
  Record(10);
  // Were this accepted, the recording would end after one second and the log would say 1000.
  Record(1);  // it records already
  driver.Advance(3000);
  recorder.stopRecord();
  // The second stop finds no recording and tells nothing.
  recorder.stopRecord();
  EXPECT_EQ(TakeLog(), Log{"3000"});
  Record(10);
  driver.Advance(12'000);
  EXPECT_EQ(TakeLog(), Log{"10000"}) << "it ends by itself";
  // 1000 seconds are asked for, but the limit of 60 ends it.
  Record(1000);
  driver.Advance(100'000);
  EXPECT_EQ(TakeLog(), Log{"60000"}) << "nobody speaks longer than a minute";

  Record(10);
  // 800 ms are too short to be told as a length. The recording after it is long enough, but
  // stopping with true gives the same answer, so both end as short.
  driver.Advance(800);
  recorder.stopRecord();
  Record(10);
  driver.Advance(5000);
  recorder.stopRecord(true);
  EXPECT_EQ(TakeLog(), (Log{"short", "short"}));
  EXPECT_FALSE(microphone.open);
}

TEST_F(RecorderTest, AMicrophoneMayBeMissingOrBeTakenAway) {
  microphone.opens = false;
  EXPECT_FALSE(recorder.startRecording(3, {}));
  EXPECT_FALSE(recorder.recording());
  microphone.opens = true;
  // The microphone falls silent before the 3 seconds are over. What it heard counts, not what was
  // asked for: 500 ms are too short, 1500 are told as they are.
  for (const auto& [hears, told] : {std::pair(500, "short"), std::pair(1500, "1500")}) {
    microphone.hearsMs = hears;
    Record(3);
    driver.Advance(3000);
    EXPECT_EQ(TakeLog(), Log{told});
  }
}

TEST_F(RecorderTest, WhatWasSaidComesBackFromTheFile) {
  Record(3);
  driver.Advance(2500);
  recorder.stopRecord();
  AudioRecord::Bytes mp3;
  recorder.startMp3Encoder([&](const AudioRecord::Bytes& made) { mp3 = made; });
  // The encoder works on another thread; settling the workers delivers its result.
  driver.time.workers.Settle();
  ASSERT_TRUE(mp3);
  // 2.5 seconds at 64,000 bits each, divided by 8, are 20,000 bytes. The tolerance leaves room for
  // the whole frames in which such a file is written.
  EXPECT_NEAR(double(mp3->size()), 2.5 * 64'000 / 8, 1500);
  const auto decoder = platform::media::Decoder::Open(
      std::make_shared<const std::vector<std::uint8_t>>(mp3->span().begin(), mp3->span().end()));
  ASSERT_TRUE(decoder);
  EXPECT_NEAR(platform::media::MsOf(decoder->frames()), 2500, 60);
  // Two channels, so one second needs twice as many samples as frames.
  std::vector<std::int16_t> samples(2 * platform::media::kFrameRate);
  ASSERT_EQ(decoder->Read(samples.data(), platform::media::kFrameRate),
            platform::media::kFrameRate);
  int turns = 0;  // of the tone, in a second
  // Counts how often the first channel rises through zero, which happens once in each turn of the
  // tone. In one second that is its pitch, so 440 proves that the sound itself has survived and
  // not just its length.
  for (std::size_t i = 2; i < samples.size(); i += 2)
    turns += samples[i - 2] < 0 && samples[i] >= 0;
  EXPECT_NEAR(turns, 440, 15);
}

}  // namespace
}  // namespace device
