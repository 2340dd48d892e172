// The two players of sounds on one mixer, by a clock that the test drives.
#include "base/text/safe_path.h"
#include "base/time/time.h"
#include "device/sound/sound_manager.h"
#include "device/sound/sound_mg.h"
#include "platform/native/scripted_extension.h"
#include "platform/net/http.h"
#include "platform/storage/files.h"
#include "tests/support/media/wav.h"

namespace device {
namespace {

// Sets up the players on a mixer whose output follows the manual clock, so that no test waits in
// real time. Two files last 20 seconds and one 400 ms, short enough to end or repeat within a
// test.
class SoundTest : public testing::Test {
 protected:
  SoundTest() {
    for (const auto& [name, ms] : {std::pair{"a", 20'000}, {"b", 20'000}, {"short", 400}}) {
      files.storage().Write(std::string(name) + ".wav", Hum(ms)->span());
    }
    // The engine gets bare file names from the tests and needs this to find them in the storage.
    engine->addressOf = [this](std::string_view source) { return files.Address(source); };
  }
  ~SoundTest() override { store.Clear(); }  // volumes are remembered
  // A ramp that begins anew every 100 frames, so a playing hum always has samples above zero for
  // the loudness checks.
  static base::Ref<base::Bytes> Hum(double ms) {
    return Wav([](std::uint32_t frame) { return frame % 100; }, ms);
  }
  // Background work is finished before the clock moves, so a file just asked for is ready and
  // plays for the whole span. The second call finishes what the timers have begun. Pass(0)
  // therefore lets files be read without any playing time going by.
  void Pass(double ms) {
    time.workers.Settle();
    clock.Advance(ms);
    time.workers.Settle();
  }

  // Members are built in this order, and many take earlier ones as arguments: the time needs the
  // clock, the mixer needs the time and the network, the players need the mixer. Moving one up
  // would hand on something not yet built.
  base::ManualClock clock;
  base::Time time{clock};
  platform::storage::Files files{time};
  std::unique_ptr<platform::net::Http> http = platform::net::OpenHttp(time, files);
  platform::media::Mixer mixer{time, *http, platform::media::Mixer::Output::Clock};
  platform::storage::RecordStore store{time, files.storage(), "sounds"};
  platform::storage::SecretStore secrets{files.storage()};
  net::Cookie cookie{store, secrets};
  platform::app::DeviceFacts facts;
  platform::native::Extensions extensions;
  DeviceInformation information{facts, extensions};
  base::Ref<SoundBase> engine = base::MakeRef<SoundBase>(time.timers, mixer);
  base::Ref<SoundManager> sounds = base::MakeRef<SoundManager>(engine, cookie, information);
};

TEST_F(SoundTest, MusicGoesOnWhereItWasStopped) {
  sounds->PlayBgm("a.wav");
  Pass(5000);
  sounds->StopBgm();
  sounds->StopBgm();  // a second stop keeps the place
  Pass(1000);
  sounds->PlayBgm();
  sounds->StopBgm();  // so does one before the file is read again
  sounds->PlayBgm();
  Pass(0);
  // Stopping a sound by its id returns the place it had reached in ms, which is how the tests read
  // it. Here 5,000 ms of play and 1,000 ms for both fades make 6,000.
  EXPECT_NEAR(engine->StopSound("a.wav_playItemID_1"), 6000, 30) << "with two fades";

  sounds->PlayBgm("b.wav");
  Pass(20'000 - SoundManager::kFadeMs);
  sounds->StopBgm();  // it fades to its very end
  sounds->PlayBgm();
  Pass(1000);
  EXPECT_NEAR(engine->StopSound("b.wav_playItemID_1"), 1500, 30) << "from the beginning";

  sounds->PlayBgm("b.wav");
  Pass(1000);
  // With true the piece itself is forgotten, so the PlayBgm() that follows has nothing to go on
  // with and the id is unknown.
  sounds->StopBgm(true);
  sounds->PlayBgm();
  Pass(100);
  EXPECT_EQ(engine->StopSound("b.wav_playItemID_1"), 0);  // forgotten
}

TEST_F(SoundTest, MusicFadesAndThePlaceIsHeardUnderIt) {
  constexpr double kFade = SoundManager::kFadeMs;
  const auto heard = [&] { return mixer.heard().size(); };
  // The noise belongs to the music: it takes no channel until a piece plays, rests when the piece
  // is stopped and comes back with it.
  sounds->SetNoise("short.wav");
  Pass(100);
  EXPECT_EQ(heard(), 0) << "it waits for the music";
  sounds->PlayBgm("a.wav");
  Pass(0);
  Pass(1000);
  // The noise lasts only 400 ms, so hearing it beside the music after a whole second also shows
  // that it repeats.
  EXPECT_EQ(heard(), 2);
  sounds->PlayBgm("b.wav");
  Pass(0);
  Pass(kFade / 2);
  // Three channels are the old piece, the new piece and the noise. The old one is gone once the
  // fade is over.
  EXPECT_EQ(heard(), 3) << "one piece fades while the next one begins";
  Pass(kFade);
  EXPECT_EQ(heard(), 2);
  sounds->StopBgm();
  Pass(kFade + 50);
  EXPECT_EQ(heard(), 0) << "both rest";
  sounds->PlayBgm();
  Pass(0);
  Pass(100);
  EXPECT_EQ(heard(), 2);
  // An empty name ends the noise and leaves the music alone.
  sounds->SetNoise("");
  Pass(kFade + 50);
  EXPECT_EQ(heard(), 1);
}

// A film has stopped it, say: neither a call nor a volume brings it back, but whoever asks for it.
TEST_F(SoundTest, MusicThatIsOffStaysOff) {
  // Waits a little longer than a fade, so that a channel which is only dying away doesn't count as
  // heard.
  const auto isHeard = [&] {
    Pass(0);
    Pass(SoundManager::kFadeMs + 50);
    return !mixer.heard().empty();
  };
  // Goes through a whole absence: everything must be silent during it, and the answer tells
  // whether the music returned by itself.
  const auto comeBack = [&] {
    sounds->SetActive(false);
    EXPECT_FALSE(isHeard());
    sounds->SetActive(true);
    return isHeard();
  };
  sounds->SetNoise("b.wav");
  sounds->PlayBgm("a.wav");
  EXPECT_TRUE(comeBack());
  sounds->StopBgm();
  EXPECT_FALSE(comeBack());
  // Turning the volume up resumes only music that is still wanted. After StopBgm it isn't.
  sounds->SetSoundVolume("bgm", 0);
  sounds->SetSoundVolume("bgm", 1);
  EXPECT_FALSE(isHeard());
  sounds->SetActive(false);
  sounds->PlayBgm("short.wav");
  EXPECT_FALSE(isHeard()) << "he is away";
  sounds->SetActive(true);
  EXPECT_TRUE(isHeard()) << "what has begun meanwhile";
  sounds->Mute();
  sounds->PlayBgm();
  EXPECT_FALSE(isHeard()) << "somebody speaks";
  sounds->Mute(false);
  EXPECT_TRUE(isHeard());
  sounds->StopBgm();
  sounds->PlayBgm();
  Pass(0);
  // No time has passed since PlayBgm, so a place other than 0 can only be the one kept by StopBgm.
  EXPECT_NE(engine->StopSound("short.wav_playItemID_1"), 0);
}

TEST_F(SoundTest, GatesAndVolumes) {
  EXPECT_EQ(sounds->GetSoundVolume("other"), 0);
  EXPECT_EQ(sounds->GetSoundVolume("bgm"), 1);
  // The volume is cut to 1 before it is stored, so the cookie never gets the 1.5.
  sounds->SetSoundVolume("bgm", 1.5);
  EXPECT_EQ(cookie.baseCookie()["sound"]["bgm"]["volume"].toNumber(), 1);
  // A pause and a volume of 0 refuse a sound with an empty id. Mute doesn't: the sound still gets
  // its id.
  sounds->pauseState = true;
  EXPECT_EQ(sounds->PlaySound("short.wav"), "");
  sounds->pauseState = false;
  sounds->Mute();
  EXPECT_EQ(sounds->PlaySound("short.wav"), "short.wav_playItemID_1");
  // The same source gets the same id, as the second call replaces the first play and doesn't run
  // beside it.
  EXPECT_EQ(sounds->PlaySound("short.wav"), "short.wav_playItemID_1");  // begins anew
  sounds->SetSoundVolume("sound", 0);
  EXPECT_EQ(sounds->PlaySound("short.wav"), "");
}

TEST_F(SoundTest, WhatIsSwitchedOffIsSilent) {
  float loudest = 0;
  // Keeps the loudest sample of the mix. Counting channels wouldn't do here, since one may play on
  // at volume 0.
  mixer.listener = [&](std::span<const float> mix) {
    for (const float sample : mix) loudest = std::max(loudest, std::abs(sample));
  };
  const auto heard = [&] {
    Pass(100);  // what has played before dies away
    loudest = 0;
    Pass(200);
    return loudest > 0;
  };
  // This player knows nothing of the manager. The volumes set there still reach it, because both
  // play through one mixer.
  const auto tagged = base::MakeRef<SoundMG>(time, mixer);
  tagged->addressOf = engine->addressOf;
  tagged->playSoundNew("a.wav", {.tag = "button"});
  EXPECT_TRUE(heard());
  sounds->SetSoundVolume("sound", 0);
  EXPECT_FALSE(heard()) << "what plays follows the setting";
  sounds->SetSoundVolume("bgm", 0);
  sounds->PlayBgm("a.wav");
  EXPECT_FALSE(heard());
  // PlayBgm at volume 0 has kept the piece as wanted, so it begins once there is a volume.
  sounds->SetSoundVolume("bgm", 0.5);
  EXPECT_TRUE(heard()) << "the piece that was asked for meanwhile";
  sounds->SetSoundVolume("bgm", 0);
  std::string end;
  tagged->playSoundNew(
      "a.wav",
      {.tag = "film", .callBack = [&](std::string_view result, const auto&) { end = result; }});
  // No time passes between the call and this check: a refused sound is answered inside
  // playSoundNew.
  EXPECT_EQ(end, SoundMG::SOUND_PLAY_FORBID);
  const auto hum = mixer.Open(Hum(3000));
  time.workers.Settle();
  mixer.Play(hum);  // as a video does
  EXPECT_FALSE(heard());
  // The group Own doesn't follow the two volumes, which are both 0 by now.
  mixer.Play(hum, {.group = platform::media::Group::Own});
  EXPECT_TRUE(heard());
}

TEST_F(SoundTest, TheSilentSwitchIsSetUpWhileSomethingPlays) {
  std::vector<base::Handle<platform::media::Channel>> others;
  const auto other = mixer.Open(Hum(300));
  time.workers.Settle();
  // Stands in for the native set-up and takes channels until Play gives an inactive handle, which
  // is kept as well. With N channels free that makes N + 1 handles. The total equals kMostChannels
  // only if one channel was already busy when the native side was called.
  const auto setUp = base::Value::FunctionOf([&](std::span<const base::Value>) {
    while (others.empty() || others.back().active()) others.push_back(mixer.Play(other));
    return base::Value();
  });
  const auto extension = base::MakeRef<platform::native::ScriptedExtension>(time.timers);
  extension->script = base::Value::Record(
      {{"functions",
        base::Value::Record({{"initSilentSwitch", base::Value::Record({{"answer", setUp}})}})}});
  extensions.Add("com.oru.deviceInformation", extension);
  facts.platform = "ios";
  DeviceInformation phone(facts, extensions);
  const SoundManager made(engine, cookie, phone);
  time.workers.Settle();
  EXPECT_EQ(others.size(), std::size_t(platform::media::Mixer::kMostChannels));  // one was taken
}

TEST_F(SoundTest, PlaysTellTheirPassesAndWaitForAChannel) {
  std::string log;
  const PlayEvent note = [&](std::string_view type, int loop) {
    log += std::string(type) + std::to_string(loop) + " ";
  };
  engine->PlaySound("short.wav", {.loops = 2, .callback = note});
  EXPECT_EQ(log, "");
  Pass(1000);
  // Passes count from 0, so two loops end in play_over0 and play_over1. They need 800 of the 1,000
  // ms.
  EXPECT_EQ(log, "play_start0 play_over0 play_over1 ");

  std::vector<base::Handle<platform::media::Channel>> all;
  const auto other = mixer.Open(Hum(300));
  time.workers.Settle();
  // Fills the channels with sounds of 300 ms. The next sound is told that there is none, waits and
  // begins once they end. It can't be over at 450 ms, as it needs 400 ms of its own.
  for (int i = 0; i < 32; ++i) all.push_back(mixer.Play(other));
  log.clear();
  engine->PlaySound("short.wav", {.callback = note});
  Pass(450);
  EXPECT_TRUE(log.starts_with("no_sound_channel0 ")) << log;
  EXPECT_TRUE(log.ends_with("play_start0 ")) << log;
  engine->PlaySound("missing.wav", {.callback = note});
  Pass(500);
  EXPECT_EQ(engine->StopSound("missing.wav_playItemID_1"), 0);
}

TEST_F(SoundTest, TagsEndInOneResult) {
  const auto player = base::MakeRef<SoundMG>(time, mixer);
  player->addressOf = engine->addressOf;
  std::string log;
  const TaggedPlay::CallBack note = [&](std::string_view result, const std::string& tag) {
    log += tag + ":" + std::string(result) + " ";
  };
  player->playSoundNew("short.wav", {.callBack = note});
  // Three passes of the 100 ms between start and end take 300 ms, so this one ends before the
  // whole file at 400 ms. At 290 ms neither is over. Without a tag the player makes one up and
  // counts on.
  player->playSoundNew("short.wav", {.loops = 3, .start = 100, .end = 200, .callBack = note});
  player->playSoundNew("missing.wav", {.tag = "m", .callBack = note});
  Pass(290);
  EXPECT_EQ(log, "m:soundStreamLoadError ");
  Pass(200);
  EXPECT_EQ(log, "m:soundStreamLoadError souMG_sou1:playComplete souMG_sou0:playComplete ");

  log.clear();
  player->playBgmNew("a.wav", {.tag = "t", .callBack = note});
  // Only the second in the middle, with the state on, counts as played, hence the 1000 below. A
  // piece asked for while the state is off is refused at once and isn't kept for later.
  player->setBgmState(false);  // before the file is read
  Pass(1000);
  player->setBgmState(true);
  Pass(1000);
  player->setBgmState(false);
  player->playBgmNew("b.wav", {.callBack = note});
  Pass(1000);
  player->setBgmState(true);
  EXPECT_EQ(player->startOneSound("t"), 0);  // it runs again
  EXPECT_NEAR(player->stopOneSound("t"), 1000, 30);
  player->startOneSound("t");
  player->soundFadeOut("t");
  Pass(1100);
  EXPECT_EQ(player->stopOneSound("t"), 0);
  // Neither stopOneSound nor a fade to the end calls back, so nothing is told of "t".
  EXPECT_EQ(log, "souMG_bgm1:soundPlayForbid ");
}

TEST_F(SoundTest, CutScenesBringTheirSounds) {
  const auto player = base::MakeRef<SoundMG>(time, mixer);
  std::string log;
  const TaggedPlay::CallBack note = [&](std::string_view result, const std::string& tag) {
    log += tag + ":" + std::string(result) + " ";
    // Removes another sound from inside a callback, so the player must bear that its sounds change
    // while it hands out a result.
    player->clearSound("c");
  };
  player->playSoundNew(base::Ref<base::Bytes>(), {.tag = "none", .callBack = note});
  player->playSoundNew(Hum(1000), {.tag = "a", .callBack = note});
  Pass(300);
  EXPECT_NEAR(player->stopOneSound("a"), 300, 30);
  // Goes on from the place where it was stopped. 700 ms are left, so it still plays after 690 and
  // is over after 730.
  player->playSoundNew(Hum(1000), {.tag = "a", .start = 300, .callBack = note});
  // A broken one, whose end ends another that waits or plays: either may be read first.
  player->playSoundNew(base::MakeRef<base::Bytes>("no sound"), {.tag = "b", .callBack = note});
  player->playSoundNew(Hum(1000), {.tag = "c", .callBack = note});
  Pass(690);
  // "c" never appears: the failure of "b" has cleared it, and a cleared sound isn't told of its
  // end.
  EXPECT_EQ(log, "none:soundNull b:soundStreamLoadError ");
  Pass(40);
  EXPECT_EQ(log, "none:soundNull b:soundStreamLoadError a:playComplete ");
}

}  // namespace
}  // namespace device
