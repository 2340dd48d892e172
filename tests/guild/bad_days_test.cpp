// Whatever goes wrong ends with a message and a screen that can be used.
#include "net/loads/texture_restore.h"
#include "tests/guild/guild_game.h"

namespace {

using base::Value;
using Failure = localserver::LocalServer::Failure;
// The numbers of these kinds name the rounds and also go into the notices that are written. Refuse
// is not among them; the letter test uses it by itself.
constexpr Failure kFailures[] = {Failure::Error, Failure::Silent, Failure::CutOff,
                                 Failure::NotJson};

// A refused tab is only an empty one.
TEST(Guild, WhatCannotBeReadLeadsHome) {
  GuildGame test({.job = "100"});
  ASSERT_TRUE(test.ComeHome() && test.OpenGuild("noticeText"));
  test.game.SetState(core::STATE_HOUSE);
  const struct {
    // An empty way means that opening the guild already asks for it.
    const char *request, *way;  // what is tapped until it is asked
  } kCalls[] = {
      {"471", ""}, {"470", "Btn_gangList"}, {"477", "tab_off_消息"}, {"1414", "tab_off_活动"}};
  for (const auto& call : kCalls) {
    for (const Failure kind : kFailures) {
      const std::string what = std::string(call.request) + " " + std::to_string(int(kind));
      // Has to stand before the guild opens, because with an empty way the request goes out during
      // the opening.
      test.server.FailNext(call.request, kind);
      test.Step(30);
      test.game.SetState(core::STATE_GANG);
      ASSERT_TRUE(!*call.way || (test.Await("noticeText") && test.Tap(call.way))) << what;
      EXPECT_NE(test.Hear(), "") << what;
      // Only a plain error behind a button leaves him where he is. The same error while the guild
      // opens leads home, as do the other three kinds everywhere.
      const bool stays = *call.way && kind == Failure::Error;
      // Passes when exactly one of the two is true: for 477 with Error he must not get home, for
      // 477 with Silent he must.
      EXPECT_NE(test.Until([&] { return test.isHome(); }, 0.1), stays) << what;
      // Brings home those who stayed as well, so that the next round opens the guild afresh.
      test.game.SetState(core::STATE_HOUSE);
    }
  }
}

TEST(Guild, WhatIsNotDoneIsSaidAndCanBeTriedAgain) {
  GuildGame test({.job = "100", .change = R"({"exp":5000})"});
  ASSERT_TRUE(test.ComeHome() && test.OpenGuild("noticeText"));
  for (const Failure kind : kFailures) {
    test.server.FailNext("1414", kind);
    ASSERT_TRUE(test.Tap("Btn_ganglvUp"));
    EXPECT_NE(test.Hear(), "") << int(kind);
    EXPECT_TRUE(test.Shows("noticeText")) << int(kind);
    test.server.FailNext("480", kind);
    ASSERT_TRUE(test.Tap("noticePen"));
    // Each round writes a text of its own, so the notice tells later which round the server kept
    // last.
    test.Type("第" + std::to_string(int(kind)) + "次");
    EXPECT_NE(test.Hear(), "") << int(kind);
  }
  // Only the answers were lost: what was done shows when he looks again.
  test.game.SetState(core::STATE_HOUSE);
  // The notice of the last round, NotJson, is the one expected here, with that kind's number in
  // it.
  ASSERT_TRUE(test.OpenGuild("4级"));
  EXPECT_TRUE(test.Shows("第4次"));
}

TEST(Guild, ALetterToAllThatDoesNotArriveComesBack) {
  GuildGame test({.job = "100"});
  std::vector<std::string> begun;
  // Stands in for the letter's editor. It hands back a text only when it is opened empty; the
  // second opening brings the lost text along and must not send it again.
  test.guilds.writeLetter = [&](const std::string&, const std::string& text, auto written) {
    begun.push_back(text);
    if (text.empty()) written("今晚踢馆");
  };
  ASSERT_TRUE(test.ComeHome() && test.OpenGuild("noticeText"));
  ASSERT_TRUE(test.Tap("tab_off_消息") && test.Await("Btn_email"));
  test.server.FailNext("1414", Failure::Refuse);
  ASSERT_TRUE(test.Tap("Btn_email"));
  test.Hear();  // what it costs
  // The second message is about the failure; the first was the question that Hear answered with
  // yes.
  EXPECT_NE(test.Hear(), "");
  EXPECT_EQ(begun, (std::vector<std::string>{"", "今晚踢馆"}));
}

// A server whose tables are not finished.
TEST(Guild, AFightThatIsNotReadyIsRefused) {
  GuildGame test({.job = "100"});
  ASSERT_TRUE(test.ComeHome() && test.OpenGuild("noticeText"));
  ASSERT_TRUE(test.Tap("Btn_gangList") && test.Await("三碗面"));
  // The test relies on this being the table that the game reads, not a copy: Set and Remove below
  // must reach the running game.
  Value rules = test.Table("gang");
  // Refused means a message, the list still in place and no fight noted. Closing the card leaves
  // the list ready for the next call.
  const auto fight = [&] {
    EXPECT_TRUE(test.Tap("三碗面") && test.Await("joinBtn") && test.Tap("joinBtn"));
    EXPECT_NE(test.Hear(), "");
    EXPECT_TRUE(test.Shows("createGang") && test.requests.empty());
    test.CloseCard();
  };
  rules.Set("tgseen", "nowhere");
  fight();
  rules.Remove("tginstance");
  fight();
}

// Another one dissolves it, or shows him the door, while he is anywhere in it.
TEST(Guild, WhoLosesHisGuildStandsInTheList) {
  // Each entry holds the buttons that lead from the first screen to a place; the empty one stays
  // there. Each gets a game of its own, since the guild is lost in it.
  const std::vector<const char*> kPlaces[] = {
      {}, {"Btn_memberList"}, {"tab_off_活动"}, {"tab_off_消息"}, {"Btn_gangList"}, {"noticePen"}};
  for (const auto& way : kPlaces) {
    GuildGame test({.job = "10"});
    ASSERT_TRUE(test.ComeHome() && test.OpenGuild("noticeText"));
    for (const char* button : way) ASSERT_TRUE(test.Tap(button)) << button;
    test.Step(20);
    // Takes the guild's id out of the player's record, as an answer of the server would.
    test.game.server.ReturnAct(Value::List({"delobj|0.gang.id"}));
    test.Step(20);
    // After noticePen the editor is still open, and it has to go before the list can be looked at.
    test.game.HideInputTextBox();
    EXPECT_TRUE(test.Await("createGang")) << (way.empty() ? "" : way[0]);
    EXPECT_FALSE(test.Shows("Btn_memberList"));
    ASSERT_TRUE(test.Tap("close"));
    EXPECT_TRUE(test.Until([&] { return test.isHome(); }, 0.1)) << (way.empty() ? "" : way[0]);
  }
}

// By the close button, the back key and another screen, in every moment of the opening.
TEST(Guild, LeavesNothingBehind) {
  for (const char* job : {"", "100"}) {
    GuildGame test({.job = job});
    ASSERT_TRUE(test.ComeHome());
    const auto& layers = test.ground.device.layers;
    // What could be left over: children of the layer, textures and timers.
    const auto count = [&] {
      return std::vector<std::size_t>{std::size_t(layers.stelvoContain->count()),
                                      std::size_t(test.ground.textures.count()),
                                      std::size_t(test.driver.time.timers.count())};
    };
    std::vector<std::size_t> first;
    // The remainders by 5 and 3 pair differently in any fifteen rounds, so taps and ways out meet
    // in all combinations, after 0 to 22 frames of opening.
    for (int i = 0; i < 60; ++i) {
      test.game.SetState(core::STATE_GANG);
      test.Step(i % 23);
      // The result is not checked, because after so few frames the button may not be there yet.
      if (i % 5 == 0) test.Tap(*job ? "Btn_memberList" : "三碗面");
      if (i % 5 == 1) test.Tap(*job ? "tab_off_消息" : "createGang");
      if (i % 3 == 0) test.Tap("close");
      if (i % 3 == 1) test.game.backKey.Exit(true);
      test.game.SetState(core::STATE_HOUSE);
      test.Step(40);
      if (!test.message().empty()) test.Hear();
      ASSERT_TRUE(test.isHome()) << i;
      // By now all fifteen pairings have been seen once, so what is loaded once and kept is
      // already counted. Counting in the first round would take that for a leak.
      if (i == 15) first = count();
    }
    EXPECT_EQ(count(), first) << job;
  }
}

TEST(Guild, SigningOutEndsItInEveryMoment) {
  // With 0 frames he signs out before the opening has had a single step; with 30 the list of
  // members is tapped first.
  for (const int frames : {0, 1, 3, 9, 30}) {
    GuildGame test({.job = "100"});
    ASSERT_TRUE(test.ComeHome());
    test.game.SetState(core::STATE_GANG);
    test.Step(frames);
    if (frames == 30) test.Tap("Btn_memberList");
    test.game.RestartGame();
    ASSERT_TRUE(test.Until([&] { return test.Shows(WholeGame::kQuickStart); })) << frames;
    EXPECT_FALSE(test.Shows("noticeText") || test.Shows("createGang")) << frames;
  }
}

}  // namespace
