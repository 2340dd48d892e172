// Which step follows which, what time does, and how a film ends whatever its script says.
#include <gtest/gtest.h>

#include "core/ground.h"
#include "device/device.h"
#include "device/sound/sound_manager.h"
#include "platform/draw2d/tree/quad.h"
#include "shell/start/device_life.h"
#include "tests/cutscene/studio.h"
#include "tests/support/errors.h"

namespace {

TEST(Steps, FollowEachOtherDepthFirstInTheOrderOfTheirIds) {
  Studio studio;
  ASSERT_TRUE(studio.Play(R"([
      {"id": 7, "idPrevType": 3, "action": "addSkip"},
      {"id": 4, "idPrevType": 3, "action": "addSkip"},
      {"id": 5, "idPrevType": 4, "action": "blackQuad", "backName": "a"},
      {"id": 3, "action": "addSkip"},
      {"id": 9, "idPrevType": 7, "action": "timeDelay", "time": 0.2},
      {"id": 10, "idPrevType": 9, "action": "completeFun"}])"));
  EXPECT_EQ(studio.order, "") << "nothing begins inside the call";
  studio.Step(2);
  EXPECT_EQ(studio.order, "3 4 5 7 ");
  studio.Step(11);
  EXPECT_EQ(studio.ends, 0);
  studio.Step(6);  // the shortest wait is half a second
  EXPECT_EQ(studio.order, "3 4 5 7 9 ");
  EXPECT_EQ(studio.ends, 1);
  EXPECT_FALSE(studio.films.playing());
}

TEST(Steps, EndWithOneReportWhateverIsWrong) {
  const std::string end = R"({"id": 99, "idPrevType": 1, "action": "completeFun"}])";
  const struct {
    const char* about;
    std::string steps, sources;
  } cases[] = {
      {"no steps", "[]", ""},
      {"an unknown action", R"([{"id": 5, "action": "dance"}, {"id": 1, "action": "addSkip"},)" + end, ""},
      {"a missing picture",
       R"([{"id": 1, "action": "addBackImage", "backName": "p", "sourceId": "s"},)" + end,
       R"(,{"name": "p", "url": "p.png", "type": "bitmap"})"},
      {"a model that is not there",
       R"([{"id": 1, "action": "addRoleAbsolute", "roleID": "x", "sourceName": "nobody"},)" + end, ""},
      {"a folder above",
       R"([{"id": 1, "action": "addRoleAbsolute", "roleID": "x", "sourceName": "../role/grunt"},)" + end,
       ""},
      {"a scene that is not there",
       R"([{"id": 1, "action": "addGedouAddScene", "sourceName": "nowhere"},)" + end, ""},
      {"no end", R"([{"id": 1, "action": "blackQuad", "backName": "a"}])", ""},
      {"a circle", R"([{"id": 1, "idPrevType": 2, "action": "addSkip"},
                       {"id": 2, "idPrevType": 1, "action": "addSkip"}])", ""},
      {"a circle that begins anew", R"([{"id": 1, "idPrevType": 2, "action": "addRestart", "isOpen": true},
                                        {"id": 2, "idPrevType": 1, "action": "addSkip"}])", ""},
      {"nobody to walk", R"([{"id": 1, "action": "geDouRoleAction", "roleID": "x"},)" + end, ""},
      {"no curtain", R"([{"id": 1, "action": "blackQuadTween", "quadName": "x"}])", ""}};
  for (const auto& [about, steps, sources] : cases) {
    Studio studio;
    const ReportedErrors errors;
    ASSERT_TRUE(studio.Play(steps, true, sources));
    studio.Step(60);
    EXPECT_EQ(studio.ends, 1) << about;
    EXPECT_EQ(errors.texts.size(), 1u) << about << ": " << testing::PrintToString(errors.texts);
  }
  for (const char* list : {R"({"list": []})", R"({"list": [{"name": "taskList", "url": "../x", "type": "obj"}]})"}) {
    Studio studio;
    const ReportedErrors errors;
    studio.Write("data", list);
    ASSERT_TRUE(studio.Start());
    studio.Step(5);
    EXPECT_EQ(studio.ends, 1) << list;
    EXPECT_EQ(errors.texts.size(), 1u) << testing::PrintToString(errors.texts);
  }
  Studio studio;
  const ReportedErrors errors;
  EXPECT_FALSE(studio.Start()) << "there is no folder";
  EXPECT_EQ(errors.texts, std::vector<std::string>{"cut-scene: res/film has no description"});
}

TEST(Steps, SlipsOfThePenStandInTheLog) {
  Studio studio;
  std::string log;
  studio.world.trace = [&](const std::string& line) { log += line + "\n"; };
  ASSERT_TRUE(studio.Play(R"([{"id": 1, "action": "timeDelay", "time": 1, "tiem": 2}, {"id": 2, "idPrevType": 1, "action": "completeFun"}])"));
  studio.Step(5);
  EXPECT_NE(log.find("film res/film, step 1: tiem: "), log.npos) << log;
  EXPECT_EQ(log.find("step 2"), log.npos) << log;
}

constexpr const char* kSkip = R"([
    {"id": 1, "action": "addTouchLisner"},
    {"id": 2, "idPrevType": 1, "action": "timeDelay", "time": 20},
    {"id": 5, "idPrevType": 2, "action": "addSkip", "isOpen": true},
    {"id": 6, "idPrevType": 5, "action": "message", "msg": "bye", "beginTime": 0, "endTime": 1},
    {"id": 7, "idPrevType": 6, "action": "completeFun"}])";

TEST(Skip, TakesTwoTapsSoonAfterEachOther) {
  Studio studio;
  const auto shows = [&](const char* text) { return !studio.driver.Find(text).empty(); };
  ASSERT_TRUE(studio.Play(kSkip));
  studio.Step(3);
  studio.driver.Tap({300, 300});
  studio.Step(75);  // too late
  EXPECT_FALSE(shows("再次点击一次跳过"));
  studio.driver.Tap({300, 300});
  studio.Step(45);
  EXPECT_TRUE(shows("再次点击一次跳过"));
  EXPECT_FALSE(shows("bye"));
  studio.driver.Tap({300, 300});
  studio.Step(2);
  EXPECT_FALSE(shows("再次点击一次跳过"));
  EXPECT_TRUE(shows("bye"));
  EXPECT_EQ(studio.ends, 0);
  studio.Step(31);
  EXPECT_EQ(studio.ends, 1);
}

TEST(Skip, NobodyWaitsForTapsThatLeadNowhere) {
  Studio studio;
  const ReportedErrors errors;  // the film has no end
  ASSERT_TRUE(studio.Play(R"([
      {"id": 1, "action": "addTouchLisner"},
      {"id": 2, "idPrevType": 1, "action": "timeDelay", "time": 1},
      {"id": 3, "idPrevType": 2, "action": "addSkip", "isOpen": true}])"));
  studio.Step(25);
  EXPECT_EQ(studio.ends, 0);
  studio.Step(15);
  EXPECT_EQ(studio.ends, 1);
}

TEST(Skip, IsForThoseWhoMayAndNotForTapsOnADialog) {
  Studio studio;
  const ReportedErrors errors;  // nothing waits for a tap: the film has no end
  ASSERT_TRUE(studio.Play(kSkip, false));
  studio.Step(5);
  EXPECT_EQ(studio.ends, 1);

  ASSERT_TRUE(studio.Play(kSkip));
  studio.ground.device.layers.stelvoContain->Add(base::MakeRef<platform::draw2d::Quad>(400, 400));
  studio.Step(3);
  for (int i = 0; i < 3; ++i) studio.driver.Tap({100, 100});
  EXPECT_TRUE(studio.driver.Find("再次点击一次跳过").empty());
  for (int i = 0; i < 2; ++i) studio.driver.Tap({800, 100});
  EXPECT_FALSE(studio.driver.Find("bye").empty());
}

TEST(Skip, EndsTheFilmsSong) {
  Studio studio;
  float loudest = 0;
  studio.ground.mixer.listener = [&](std::span<const float> samples) {
    for (const float sample : samples) loudest = std::max(loudest, std::abs(sample));
  };
  const auto hears = [&] {
    loudest = 0;
    studio.Step(15);
    return loudest > 0.01f;
  };
  for (const bool skips : {true, false}) {
    ASSERT_TRUE(studio.Play(R"([
        {"id": 1, "action": "addTouchLisner"},
        {"id": 2, "idPrevType": 1, "action": "freeSoundPlay", "soundID": "song"},
        {"id": 3, "idPrevType": 1, "action": "timeDelay", "time": 3},
        {"id": 4, "idPrevType": 3, "action": "addSkip", "isOpen": true},
        {"id": 5, "idPrevType": 4, "action": "completeFun"}])",
                            true, R"(, {"name": "song", "url": "res/sound/homecoming.mp3", "type": "sound"})"));
    studio.Step(60);
    EXPECT_TRUE(hears());
    for (int i = 0; i < 2 && skips; ++i) studio.driver.Tap({300, 300});
    studio.Step(skips ? 5 : 30);
    EXPECT_EQ(studio.ends, 1);
    EXPECT_EQ(hears(), !skips);
  }
}

TEST(Break, BeginsAnewWhatRanAndForgetsNothing) {
  Studio studio;
  auto& life = studio.driver.app.lifecycle;
  ASSERT_TRUE(studio.Play(R"([
      {"id": 1, "action": "addSkip"},
      {"id": 2, "idPrevType": 1, "action": "message", "msg": "hello", "beginTime": 0, "endTime": 2},
      {"id": 3, "idPrevType": 1, "action": "addRoleAbsolute", "roleID": "x", "sourceName": "grunt",
       "pos": "0,0,0"},
      {"id": 4, "idPrevType": 3, "action": "geDouRoleRemove", "roleID": "x"},
      {"id": 5, "idPrevType": 2, "action": "completeFun"}])"));
  life.SetMinimised(true);
  studio.Step(5);
  EXPECT_EQ(studio.order, "") << "it was read meanwhile, and waits";
  life.SetMinimised(false);
  EXPECT_FALSE(studio.driver.Find("hello").empty());
  life.SetMinimised(true);
  EXPECT_TRUE(studio.driver.Find("hello").empty());
  studio.Step(90);
  EXPECT_EQ(studio.order, "1 ");
  life.SetMinimised(false);
  studio.Step(55);
  EXPECT_EQ(studio.order, "1 3 4 ") << "the figure came while nobody looked";
  EXPECT_EQ(studio.ends, 0) << "the line has its whole time again";
  studio.Step(8);
  EXPECT_EQ(studio.ends, 1);
}

TEST(Break, IsNoEndForTheFilmsSong) {
  Studio studio;
  const auto life = base::MakeRef<shell::DeviceLife>(studio.game);
  life->Listen();
  studio.ground.device.sounds.PlayBgm("res/sound/fight.mp3");
  studio.ground.device.sounds.StopBgm();  // as a fight does when a film begins
  ASSERT_TRUE(studio.Play(R"([
      {"id": 1, "action": "addSkip"},
      {"id": 2, "idPrevType": 1, "action": "freeSoundPlay", "soundID": "song"},
      {"id": 3, "idPrevType": 1, "action": "freeSoundPlay", "soundID": "step"},
      {"id": 4, "idPrevType": 1, "action": "timeDelay", "time": 9},
      {"id": 5, "idPrevType": 4, "action": "completeFun"}])",
                          true, R"(,
      {"name": "song", "url": "res/sound/homecoming.mp3", "type": "sound"},
      {"name": "step", "url": "res/sound/step1.mp3", "type": "sound"})"));
  studio.Step(60);
  for (const bool isAway : {true, false}) {
    studio.driver.app.lifecycle.SetMinimised(isAway);
    studio.Step(30);
    EXPECT_EQ(studio.ground.mixer.heard().size(), isAway ? 0 : 1);
  }
  const double at =
      studio.ground.device.sounds.StopSound("res/sound/homecoming.mp3_playItemID_1");
  EXPECT_NEAR(at, 3000, 100) << "it went on where it was";
}

TEST(Waits, CountFromTheLastPass) {
  Studio studio;
  const auto time = base::MakeRef<cutscene::Time>(studio.driver.time);
  std::string told;
  const auto tell = [&](const char* name) {
    return [&told, name](double ms, int left) { told += fmt::format("{}{}/{} ", name, ms, left); };
  };
  studio.driver.Step();
  EXPECT_EQ(time->addGap(0.1, tell("a"), 2, [&] { told += "end "; }), 2);
  const int endless = time->addGap(0.1, tell("b"), -1, {}, false);
  studio.driver.Step(7);
  EXPECT_EQ(told, "a100/1 b100/-1 a100/0 b100/-1 ");
  studio.driver.Step(3);
  EXPECT_EQ(told, "a100/1 b100/-1 a100/0 b100/-1 end b100/-1 ");
  time->pause();
  studio.driver.Step(60);
  time->resume();
  told.clear();
  studio.driver.Step(1);
  EXPECT_EQ(told, "") << "a break is no time";
  time->removeGap(endless);
  time->removeGap(77);
  time->addDelayCall([&] { told += "soon "; });
  studio.driver.Step(5);
  EXPECT_EQ(told, "soon ");
  time->stop();
}

}  // namespace
