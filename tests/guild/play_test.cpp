// Guilds as they are played, from the hub on, against a real server.
#include "tests/guild/guild_game.h"

namespace {

using base::Value;

TEST(Guild, WhoHasNoneLooksRoundAsksAndIsLetIn) {
  GuildGame test({.lively = true});
  ASSERT_TRUE(test.ComeHome() && test.OpenGuild());
  test.Save("guilds");
  // The search is typed in the editor, and Hear then confirms the box with its first button.
  ASSERT_TRUE(test.Tap("findUnion") && test.Await("inputText") && test.Tap("inputText"));
  test.Type("猫");
  test.Hear();
  test.game.player.Apply(Value::List({"0|gameMoney|7"}));  // which is no news here
  test.Step(20);
  // The change of money must not fill the list anew, or the search would be lost and 三碗面 would be
  // back.
  EXPECT_TRUE(test.Shows("黑猫钟楼") && !test.Shows("三碗面"));
  ASSERT_TRUE(test.Tap("黑猫钟楼") && test.Await("joinBtn"));
  test.Save("guild_card");
  // The ranking fight is not offered to somebody without a guild; FightsGoThroughTheMap finds the
  // same button as a member.
  EXPECT_FALSE(test.Shows("paimingTZBtn"));
  ASSERT_TRUE(test.Tap("joinBtn"));
  // The markup is typed on purpose: a player may write such signs, and the request must still go
  // through.
  test.Type("我会修<b>灯泡</b>");
  EXPECT_EQ(test.Hear(), test.text("requstSuccessTip"));
  EXPECT_TRUE(test.Shows("markApplied"));
  EXPECT_TRUE(test.Shows("三碗面")) << "the list is another one now, and shows all";

  // Their leader reads it with the next heartbeat, and the own guild opens by itself.
  ASSERT_TRUE(test.Until([&] { return test.Shows("noticeText"); }, 3));
  test.Step(20);
  test.Save("guild_member");
  EXPECT_EQ(test.Own("0.gang.id").toText(), "4");
  // A plain member gets neither the pen nor the welfare button; the founder in WhoFoundsOneRunsIt
  // uses both.
  EXPECT_FALSE(test.Shows("pen") || test.Shows("Btn_welfare"));
  ASSERT_TRUE(test.Tap("tab_off_消息"));
  EXPECT_TRUE(test.Await("夜 住进来了"));
  test.Save("guild_news");

  // And out again, by the own row.
  ASSERT_TRUE(test.Tap("tab_off_信息") && test.Tap("Btn_memberList") && test.Await("夜"));
  ASSERT_TRUE(test.Tap("夜") && test.Await("rightBtn") && test.Tap("rightBtn"));
  // Hear returns a text and also taps yes, so the first call agrees to the question and the second
  // reads the result.
  EXPECT_EQ(test.Hear(), test.text("exitGangTip"));
  EXPECT_EQ(test.Hear(), test.text("exitGangSuccessTip"));
  EXPECT_TRUE(test.Await("createGang"));
}

// By the jobs of both: who may be raised, sent away or left.
TEST(Guild, EachJobHasItsActions) {
  // One sign for each row of the list. A plain member has a single button, on his own row. For the
  // leader GuildHome sets the other members to job 0, so he may both raise and send away all five,
  // and has one button for himself.
  const struct {
    const char *job, *buttons;  // from the top: none, the right one, both
  } kJobs[] = {{"0", "..R..."}, {"10", ".R.RRR"}, {"100", "RBBBBB"}};
  for (const auto& [job, buttons] : kJobs) {
    GuildGame test({.job = job});
    ASSERT_TRUE(test.ComeHome() && test.OpenGuild("noticeText"));
    ASSERT_TRUE(test.Tap("Btn_memberList") && test.Await("jobText"));
    std::string seen;
    for (int row = 0; row < 6; ++row) {
      test.TapMember(row);
      // Asks for the left button first, because a strip that has it counts as both; the right one
      // alone gives R.
      seen += test.Shows("leftBtn") ? 'B' : test.Shows("rightBtn") ? 'R' : '.';
      test.Tap("职位");  // above the rows: the strip goes
      // The strip must be gone before the next row is tapped, or its buttons would be counted for
      // that row too.
      EXPECT_FALSE(test.Shows("rightBtn")) << job << row;
    }
    EXPECT_EQ(seen, buttons) << job;
  }
}

// Everything that a leader does, from the flag to the end.
TEST(Guild, WhoFoundsOneRunsIt) {
  GuildGame test({.lively = true});
  ASSERT_TRUE(test.ComeHome() && test.OpenGuild());
  // Two names are refused before the third is taken: one of a single sign, and one that another
  // guild has.
  EXPECT_EQ(test.Found("灯"), test.text("noGangNameTip"));
  EXPECT_EQ(test.Found("三碗面"), "已经有联盟叫这个名字了。");
  EXPECT_EQ(test.Found("灯塔"), test.text("createSuccessTip"));
  ASSERT_TRUE(test.Await("noticeText"));
  EXPECT_TRUE(test.Shows("灯塔"));
  // kNamed starts with 500 and founding costs 50, so the two refused attempts took nothing.
  EXPECT_EQ(test.Own("0.userMoney").toInt(), 450);

  // Two neighbours come within minutes.
  GuildGame::later += 3 * GuildGame::kMinute;
  // Reads the server's own file, so it waits until both requests are really kept there, whatever
  // the screen shows. The clock moved above is static and stays ahead for later tests of the same
  // process.
  ASSERT_TRUE(test.Until([&] { return test.Kept()["apply"].size() == 2; }, 5));
  ASSERT_TRUE(test.Tap("tab_off_消息") && test.Await("timeText"));
  test.Save("leader_news");
  for (int i = 0; i < 2; ++i) {
    // Accepting one takes its row away, so the same tap finds the other request in the second
    // round.
    ASSERT_TRUE(test.Tap("timeText") && test.Await("acceptBtn")) << i;  // who asked last
    test.Save("guild_apply");
    ASSERT_TRUE(test.Tap("acceptBtn"));
    test.Step(30);
  }
  // The founder and the two he let in.
  ASSERT_TRUE(test.Tap("tab_off_信息") && test.Await("3/10"));
  test.Save("guild_leader");

  ASSERT_TRUE(test.Tap("Btn_memberList") && test.Await("jobText"));
  test.Save("guild_members");
  // Row 0 is the leader himself. The first neighbour is raised and keeps his place, so row 2 is
  // still the other one, who is sent away.
  test.TapMember(1);
  test.Save("guild_strip");
  ASSERT_TRUE(test.Tap("leftBtn"));
  EXPECT_EQ(test.Hear(), test.text("appointEldersSuccessTip"));
  EXPECT_TRUE(test.Shows("长老"));
  test.TapMember(2);
  ASSERT_TRUE(test.Tap("rightBtn"));
  test.Hear();
  EXPECT_EQ(test.Hear(), test.text("TmanSuccessTip"));
  // The first back key closes only the list of members; the second one leaves the guild.
  test.game.backKey.Exit(true);
  test.Step(20);
  EXPECT_FALSE(test.Shows("jobText")) << "the list closes alone";
  EXPECT_TRUE(test.Shows("Btn_memberList"));
  test.game.backKey.Exit(true);
  ASSERT_TRUE(test.Until([&] { return test.isHome(); }, 0.1));

  // One of the three was sent away. The guild is opened anew, so the number comes from a fresh
  // answer and not from the old screen.
  ASSERT_TRUE(test.OpenGuild("2/10"));
  ASSERT_TRUE(test.Tap("pen"));
  test.Type("不打烊");
  // Editing with the pen asks before it is done, so there are two messages; the notice below has
  // only the second.
  test.Hear();
  EXPECT_EQ(test.Hear(), test.text("editSuccessTip"));
  EXPECT_TRUE(test.Shows("不打烊"));
  ASSERT_TRUE(test.Tap("noticePen"));
  test.Type("<b>今晚八点</b>");
  EXPECT_EQ(test.Hear(), test.text("editSuccessTip"));
  // The tags are shown as they were typed and are not taken for markup.
  EXPECT_TRUE(test.Shows("<b>今晚八点</b>"));
  ASSERT_TRUE(test.Tap("refreshBt"));
  test.Hear();
  EXPECT_EQ(test.Hear(), test.text("editSuccessTip"));
  // More than the 2147483647 of a signed 32-bit number, so the question below shows whether the
  // sum survives on its way to the text.
  test.Update({"0|gameMoney|3000000000"});
  ASSERT_TRUE(test.Tap("refreshBt"));
  EXPECT_NE(test.Hear().find("你有3000000000金币"), std::string::npos);
  // The first refresh ended with the plain text; the second one of the day names its price of 500.
  EXPECT_EQ(test.Hear(), test.text("editSuccessTip") + ",花了500金币");
  ASSERT_TRUE(test.Tap("Btn_ganglvUp"));
  // A guild just founded has not gathered enough to rise, and the button answers with the reason.
  EXPECT_TRUE(test.Hear() == test.text("levelExpTip"));
  ASSERT_TRUE(test.Tap("Btn_welfare") && test.Await("btn_y"));
  test.Save("guild_welfare");
  test.Hear();
  EXPECT_EQ(test.Hear(), test.text("welfareSuccessTip"));

  ASSERT_TRUE(test.Tap("Btn_memberList") && test.Await("jobText"));
  test.TapMember(0);
  // On his own row the leader's right button dissolves the guild, where a plain member's leaves
  // it.
  ASSERT_TRUE(test.Tap("rightBtn"));
  test.Hear();
  EXPECT_EQ(test.Hear(), test.text("dissolveSuccessTip"));
  EXPECT_TRUE(test.Await("createGang"));
}

TEST(Guild, GiftsMakeItGrowUntilTheDayIsOver) {
  GuildGame test({.job = "100", .change = R"({"exp":490})"});
  ASSERT_TRUE(test.ComeHome() && test.OpenGuild("490/500"));
  ASSERT_TRUE(test.Tap("tab_off_活动") && test.Await("activeBasicInfo"));
  test.Save("guild_activities");
  ASSERT_TRUE(test.Tap("rightBtn") && test.Await("gift0"));
  test.Save("guild_gift");
  // Each of the three gifts is given once. Together they bring 60, which leads from 490 to the 550
  // seen below.
  for (int i = 0; i < 3; ++i) {
    ASSERT_TRUE(test.Tap("gift" + std::to_string(i))) << i;
    EXPECT_TRUE(test.Hear().starts_with("谢谢")) << i;
  }
  // The fourth is refused by the server's count of the day, although the gift box is still open.
  ASSERT_TRUE(test.Tap("gift0"));
  EXPECT_TRUE(test.Hear().starts_with("今天已经添过三份了"));
  EXPECT_EQ(test.Own("0.gameMoney").toInt(), 4500);
  // Of the 500 that kNamed gives him, 5 went into the gifts.
  EXPECT_EQ(test.Own("0.userMoney").toInt(), 495);
  test.Tap("stelvo_closeBut");
  test.Step(30);
  ASSERT_TRUE(test.isHome());

  // More than is needed does not raise the guild by itself; the leader has to do it.
  ASSERT_TRUE(test.OpenGuild("550/500"));
  test.Save("guild_full");
  ASSERT_TRUE(test.Tap("tab_off_活动") && test.Await("activeBasicInfo") && test.Tap("rightBtn"));
  // The limit outlives the closing of the guild: now the gift box does not even open.
  EXPECT_TRUE(test.Hear().starts_with("今天参加该活动的次数"));
  ASSERT_TRUE(test.Tap("tab_off_信息") && test.Tap("Btn_ganglvUp"));
  EXPECT_EQ(test.Hear(), test.text("levelUpTip"));
  // Rising uses up 500 of the 550, and the 50 left over count towards the next level, which needs
  // 1500.
  EXPECT_TRUE(test.Await("50/1500"));
}

// Who closes the question has not said no: it comes again.
TEST(Guild, ALeaderIsAskedWhetherOthersShallHearOfHisRank) {
  // The question needs all three: he leads the guild, the guild is the first of the ranks, and
  // isNews is set.
  GuildGame test({.job = "100", .change = R"({"isNews":1})", .isFamous = true});
  ASSERT_TRUE(test.ComeHome() && test.OpenGuild("noticeText"));
  // Goes to the list and tells whether a message came up there. It does not answer it, so the
  // caller decides how the question ends.
  const auto isAsked = [&] {
    EXPECT_TRUE(test.Tap("Btn_gangList") && test.Await("三碗面"));
    const bool asked = test.Until([&] { return !test.message().empty(); }, 0.05);
    test.Step(30);
    return asked;
  };
  // The back key may lead to his own guild or home, depending on where he stood. OpenGuild runs
  // only in the second case, so both end at the first screen.
  const auto leaveList = [&] {
    test.Step(30);
    test.game.backKey.Exit(true);
    test.Step(30);
    EXPECT_TRUE(!test.isHome() || test.OpenGuild("noticeText"));
  };
  ASSERT_TRUE(isAsked());
  test.Save("guild_famous");
  // Closes the question without an answer, which is why it must come again below.
  test.game.backKey.Exit(true);
  leaveList();
  ASSERT_TRUE(isAsked()) << "again";
  // A no is an answer as well, and it is remembered.
  ASSERT_TRUE(test.Tap("btn_r"));
  leaveList();
  EXPECT_FALSE(isAsked());
}

TEST(Guild, ANewcomerWhoAppliesHasWonNothingYet) {
  // The request is written into the server's file before the game starts. Its key is "u" and
  // kPlayer, so the leader looks at a request under his own id, and its message is empty.
  const char* change = R"({"apply":{"u10001":{"at":"2026-01-01 09:00:00","apMsg":""}}})";
  GuildGame test({.job = "100", .change = change});
  ASSERT_TRUE(test.ComeHome() && test.OpenGuild("noticeText"));
  ASSERT_TRUE(test.Tap("tab_off_消息") && test.Await("timeText"));
  ASSERT_TRUE(test.Tap("timeText") && test.Await("acceptBtn"));
  test.Save("guild_newcomer");
  EXPECT_TRUE(test.Shows(test.text("noRecord")));
}

// Before the first of these fights there is a parcel to fetch.
bool MayFight(GuildGame& test) {
  // The result is not needed: if neither button came, the last wait fails too.
  test.Until([&] { return test.Shows("btn_Down") || test.Shows("Btn_war"); });
  if (test.Shows("btn_Down")) {
    test.Step(20);
    if (!test.Tap("btn_Down") || !test.Await("btn_OK") || !test.Tap("btn_OK")) return false;
  }
  return test.Await("Btn_war");
}

TEST(Guild, FitsEveryScreen) {
  for (const platform::app::Size size : {platform::app::Size{1920, 1080}, {1024, 768}}) {
    GuildGame test({.job = "100"});
    // Comes before signing in, so that the screens are built at this size and not only moved to
    // it.
    test.driver.Resize(size);
    ASSERT_TRUE(test.ComeHome());
    const std::string name = "_" + std::to_string(int(size.width));
    test.game.SetState(core::STATE_GANG);
    ASSERT_TRUE(test.Await("noticeText"));
    test.Save("guild" + name);
    ASSERT_TRUE(test.Tap("tab_off_活动") && test.Await("activeBasicInfo"));
    test.Save("activities" + name);
    ASSERT_TRUE(test.Tap("tab_off_信息") && test.Tap("Btn_memberList") && test.Await("阿七"));
    // The leader's strip has both buttons here, because GuildHome made the others plain members.
    ASSERT_TRUE(test.Tap("阿七") && test.Tap("leftBtn"));
    EXPECT_EQ(test.Hear(), test.text("appointEldersSuccessTip"));
    test.Save("members" + name);
    test.game.SetState(core::STATE_HOUSE);
    test.Step(10);
    // Has to be set before the state changes: the guild then opens at the list of guilds and not
    // at its first screen.
    test.game.facade.GetStateItem<core::StateGang>().gangModuleIndex = 3;
    test.game.SetState(core::STATE_GANG);
    ASSERT_TRUE(test.Await("三碗面") && test.Tap("三碗面") && test.Await("joinBtn"));
    test.Save("card" + name);
    EXPECT_TRUE(test.Tap("joinBtn") && MayFight(test));
  }
}

// Both fights are stages that the map shows first; it leads back to the list.
TEST(Guild, FightsGoThroughTheMap) {
  GuildGame test({.job = "100"});
  ASSERT_TRUE(test.ComeHome() && test.OpenGuild("黑猫钟楼"));
  ASSERT_TRUE(test.Tap("Btn_gangList") && test.Await("三碗面"));
  test.Save("guilds_member");
  // The stage has an id of its own, and something to tell the server.
  Value stage = test.Table("gang")["tginstance"];
  // These changes are meant for the table that the game reads. The id differs from the level
  // "hall" expected below, so a mix-up of the two would show.
  stage.Set("id", "踢馆");
  stage.Set("upload", Value::Record({{"season", 3}}));
  const struct {
    const char *guild, *button, *message;  // its key; "": the map opens
  } kFights[] = {{"三碗面", "paimingTZBtn", "rankAboveTip"},
                 {"备用钥匙", "paimingTZBtn", "rankBelowTip"},
                 {"雨天不打烊", "paimingTZBtn", ""},
                 {"三碗面", "joinBtn", ""}};
  // The order matters for the first two: they are refused with a message and leave the list open
  // for the next one. The third is the first real fight and therefore meets the parcel.
  for (const auto& fight : kFights) {
    ASSERT_TRUE(test.Tap(fight.guild) && test.Await(fight.button)) << fight.guild;
    test.Save("guild_card_member");
    ASSERT_TRUE(test.Tap(fight.button)) << fight.guild;
    if (*fight.message) {
      EXPECT_EQ(test.Hear(), test.text(fight.message));
      test.CloseCard();
      // No map was opened, so there is nothing to fight or to come back from.
      continue;
    }
    ASSERT_TRUE(MayFight(test)) << fight.guild;
    test.Save(std::string("guild_fight_") + fight.button);
    ASSERT_TRUE(test.Tap("Btn_war")) << fight.guild;
    ASSERT_FALSE(test.requests.empty()) << test.message();
    const Value upload = test.requests.back().upload;
    // Only the fight by joinBtn tells the server which guild is attacked.
    EXPECT_EQ(upload.has("a_gang_id"), std::string(fight.button) == "joinBtn");
    // The 3 comes from the stage's own upload and has to stand beside the guild's id, not be
    // replaced by it. The ranking fight has no season, and a missing value reads as 0.
    EXPECT_EQ(upload["season"].toInt(), upload.has("a_gang_id") ? 3 : 0);
    EXPECT_EQ(test.requests.back().level, "hall");
    // Back as the finished fight leads.
    test.game.SetState(core::STATE_HOUSE);
    // The order noted by startFight carries its own way back. Calling it from the hub must open
    // the list again, which the next round needs.
    test.game.CallFun(test.requests.back().closeOpen);
    ASSERT_TRUE(test.Await("三碗面")) << fight.guild;
  }
}

// Its own fight stands among the activities, and leads back to them.
TEST(Guild, WhoFoughtInTheHallIsAmongTheActivitiesAgain) {
  // A plain member, so the fight in the hall does not depend on a higher job.
  GuildGame test({.job = "0"});
  ASSERT_TRUE(test.ComeHome() && test.OpenGuild("黑猫钟楼"));
  ASSERT_TRUE(test.Tap("tab_off_活动") && test.Await("activeBasicInfo"));
  // Several buttons share this name among the activities. Tap reached the gifts in
  // GiftsMakeItGrowUntilTheDayIsOver, while Front picks the one that belongs to the fight.
  ASSERT_TRUE(test.TapThere(test.where.Front("rightBtn")) && MayFight(test) && test.Tap("Btn_war"));
  ASSERT_FALSE(test.requests.empty()) << test.message();
  test.game.SetState(core::STATE_HOUSE);
  // Leads to the activities and not to the list, since that is where this fight was begun.
  test.game.CallFun(test.requests.back().closeOpen);
  EXPECT_TRUE(test.Await("activeBasicInfo"));
  test.Save("guild_after_hall");
}

}  // namespace
