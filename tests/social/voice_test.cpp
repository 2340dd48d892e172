// The voice button of the chat, over the true server.
#include "protocol/chat.h"
#include "tests/social/social_game.h"

namespace {

using localserver::LocalServer;
using social::ChatRoomRecord, social::StreamEvent;

// Starts with 500 in userMoney, so a test can tell from the balance whether a voice was paid for.
struct VoiceGame : SocialGame {
  VoiceGame()
      : SocialGame(
            {.newcomer =
                 R"({"0":{"guideRemember":{"first":1},"userMoney":500},"4":{"nickName":"5aSc"}})"}) {
    // Keeps the peak of all that is played; isLoud() sets it back before it listens.
    ground.mixer.listener = [this](std::span<const float> samples) {
      for (const float sample : samples) loudest = std::max(loudest, std::abs(sample));
    };
    for (const auto type : {StreamEvent::WORLDCHANNEL, StreamEvent::PERSONCHANNEL}) {
      social.chat.stream.Listen(type, [this](base::Event& event) {
        const auto voice = protocol::ChatPayload::Read(event.data["msg"].text()).voice;
        // Messages without a voice are passed over, so a typed text never counts as one.
        if (voice) said.emplace_back(event.type.text(), *voice);
      });
    }
  }

  // The chat is open, with the button to speak in the place of the typed line.
  bool Begin() {
    // Each step needs the one before, and the first that fails ends the chain with false.
    return ComeHome() && Await([this] { return social.chat.stream.IsActive(); }) &&
           Tap("chatSpr") && Until([this] { return Shows("input"); }, 0.1) && Press("yuyin");
  }
  Place Middle() {
    const auto area = maker.GetItemArea("chatroom", "speakBut", -1, true);
    return {area.x + area.width / 2, area.y + area.height / 2};
  }
  // The finger stays down until LetGo(), so the two belong together. Further steps between them
  // lengthen the recording.
  void Hold(int frames) {
    driver.Press(Middle());
    Step(frames);
  }
  // The offsets are from the middle of the button, and a negative down slides up. The step between
  // move and release lets the game see the finger in its new place first.
  void LetGo(double across = 0, double down = 0) {
    const Place at{Middle().x + across, Middle().y + down};
    if (across != 0 || down != 0) driver.Move(at);
    Step();
    driver.Release(at);
    Step(2);
  }
  int diamonds() {
    // Stays -1 if the callback has not run by the time this returns, which no expected balance
    // equals.
    int number = -1;
    game.GetUsrData({"0.userMoney"},
                    [&number](const Value&, const Value& values) { number = values[0].toInt(); });
    return number;
  }
  // Music or a voice.
  bool isLoud() {
    // Without this, a sound from before the call would count. The ten frames also pass for a
    // button that is held.
    loudest = 0;
    Step(10);
    return loudest > 0.005;
  }

  float loudest = 0;
  std::vector<std::pair<std::string, std::string>> said;  // channel, voice
};

TEST(Voice, IsHeardByTheOthersOnTheChannelOfThePress) {
  VoiceGame test;
  ASSERT_TRUE(test.Begin());
  ChatRoomRecord& record = test.social.chat.record;
  EXPECT_TRUE(test.isLoud());
  test.social.chat.adapter.talkTargetID = "101";
  record.inputType = ChatRoomRecord::MSGTYPE_PERSON;
  test.Hold(45);
  EXPECT_FALSE(test.isLoud()) << "the microphone would hear the music";
  test.Save("voice");
  // Changed while the button is down: the voice must still go to the person chosen at the press.
  // The second voice is pressed after this and so goes to the world.
  record.inputType = ChatRoomRecord::MSGTYPE_WORLD;
  test.LetGo();
  EXPECT_TRUE(test.isLoud());
  ASSERT_TRUE(test.Await([&] { return !test.said.empty(); }));
  EXPECT_EQ(test.said[0].first, StreamEvent::PERSONCHANNEL);
  EXPECT_EQ(test.diamonds(), 499);

  // Held to the end, and let go later. What another finger does is no matter.
  test.Hold(30);
  test.driver.Press({600, 100}, 1);
  test.driver.Move({500, 90}, 1);
  test.driver.Release({500, 90}, 1);
  test.Step(70);
  // Some 100 frames have passed, and the second finger has been lifted, yet no further voice has
  // come: only letting go of the button sends it.
  EXPECT_EQ(test.said.size(), 1);
  test.LetGo();
  ASSERT_TRUE(test.Await([&] { return test.said.size() == 2; }));
  EXPECT_EQ(test.said[1].first, StreamEvent::WORLDCHANNEL);
  test.Step(5);
  test.Save("voice_said");

  const auto icon = [&] {
    const auto clip = test.ground.library.Make("soundPlayMv").as<platform::draw2d::FrameClip>();
    // Starts every icon at rest, so that playing() can only come from the link.
    clip->Stop();
    clip->Pause();
    return clip;
  };
  const auto first = icon(), second = icon(), missing = icon();
  record.OnLink("event:chatsoundPlay&" + test.said[0].second, first);
  test.Step(5);
  EXPECT_TRUE(first->playing());
  // One voice at a time: starting the second must put the first icon to rest.
  record.OnLink("event:chatsoundPlay&" + test.said[1].second, second);
  test.Step(5);
  EXPECT_FALSE(first->playing());
  EXPECT_TRUE(second->playing());
  record.OnLink("event:chatsoundPlay&gone", missing);
  test.Step(5);
  EXPECT_FALSE(second->playing());
  EXPECT_FALSE(missing->playing()) << "it ends like one that was played";
  EXPECT_TRUE(test.isLoud());
  record.OnLink("event:chatsoundPlay&../../servers", missing);
  EXPECT_FALSE(missing->playing());
}

TEST(Voice, WhatIsNotSentCostsNothing) {
  VoiceGame test;
  ASSERT_TRUE(test.Begin());
  social::Chat& chat = test.social.chat;
  PretendedMicrophone& microphone = *test.microphone;
  // An empty message means that the player is told nothing. The cases share one game, so each puts
  // back what it changes in the microphone or the channel.
  const struct {
    const char* name;
    std::function<void()> speak;
    const char* message = "";
  } cases[] = {
      {"let go at once", [&] { test.Hold(3), test.LetGo(); }},
      {"too short", [&] { test.Hold(20), test.LetGo(); }},
      {"slid up", [&] { test.Hold(45), test.LetGo(0, -80); }},
      {"let go beside, then a short tap",
       [&] {
         test.Hold(45), test.LetGo(600);
         // The tap must not send what the abandoned hold before it had recorded.
         test.Hold(3), test.LetGo();
       }},
      {"the microphone is taken away",
       [&] {
         // The microphone falls silent after 400 ms although the button is held for 45 frames, so
         // what counts is the sound recorded and not the time held.
         microphone.hearsMs = 400;
         test.Hold(45), test.LetGo();
         microphone.hearsMs = 60'000;
       }},
      {"it cannot be opened",
       [&] {
         microphone.opens = false;
         test.Hold(45), test.LetGo();
         microphone.opens = true;
       },
       "录音没有成功，请检查一下麦克风。"},
      {"there is none",
       [&] {
         microphone.isThere = false;
         test.Hold(45), test.LetGo();
         microphone.isThere = true;
       },
       "你当前设备不支持语音功能"},
      {"nobody to hear it",
       [&] {
         chat.record.inputType = ChatRoomRecord::MSGTYPE_PERSON;
         test.Hold(45);
         chat.adapter.talkTargetID = "101";  // too late for this one
         test.LetGo();
         chat.record.inputType = ChatRoomRecord::MSGTYPE_WORLD;
       }},
      {"the fee is refused",
       [&] {
         // The hold itself is long enough; the refused payment alone must keep the voice from
         // going out.
         test.server.FailNext("1107", LocalServer::Failure::Error);
         test.Hold(45), test.LetGo();
       }},
      {"too soon after a text",
       [&] {
         EXPECT_TRUE(chat.speech.SendMessage("等等").sent);
         test.Hold(45), test.LetGo();
       }},
      {"the screen is left",
       [&] {
         test.Hold(45);
         // This case comes last because it leaves the screen on which the others press the button.
         test.game.SetState(core::STATE_HOUSE);
         test.LetGo();
       }},
  };
  for (const auto& [name, speak, message] : cases) {
    SCOPED_TRACE(name);
    speak();
    test.Step(5);
    EXPECT_EQ(test.message(), message);
    if (*message) test.game.backKey.Exit();  // closes it
    // Gives a voice sent by mistake time to come back before the checks at the end.
    test.Step(30);
    EXPECT_TRUE(test.isLoud());
    EXPECT_FALSE(microphone.open);
  }
  // Checked once for all cases: a single voice paid for would leave 499.
  EXPECT_EQ(test.diamonds(), 500);
  EXPECT_TRUE(test.said.empty());
}

TEST(Voice, AnUploadMayFail) {
  VoiceGame test;
  ASSERT_TRUE(test.Begin());
  using enum LocalServer::Failure;
  for (const auto failure : {Refuse, Silent, CutOff}) {
    test.server.FailNext("/chat/save.php", failure);
    test.Hold(45);
    test.LetGo();
    // Time for the failure to arrive and for the button to be ready again, since the next round
    // presses it at once.
    test.Step(30);
    EXPECT_TRUE(test.said.empty());
  }
  test.Hold(45);
  test.LetGo();
  EXPECT_TRUE(test.Await([&] { return !test.said.empty(); })) << "the next one is heard";
}

}  // namespace
