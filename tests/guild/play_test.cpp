// Guilds as they are played, from the hub on, against a real server.
#include "tests/guild/guild_game.h"

namespace {

TEST(Guild, WhoHasNoneLooksRoundAsksAndIsLetIn) {
  GuildGame test(true);
  ASSERT_TRUE(test.ComeHome());
  test.Save("hub");
  const bool opened = test.OpenGuild();
  test.Save("guilds");
  ASSERT_TRUE(opened) << test.message();
  ASSERT_TRUE(test.Tap("黑猫钟楼") && test.Await("joinBtn"));
  test.Save("guild_card");
  ASSERT_TRUE(test.Tap("joinBtn"));
  test.Step(5);
  test.Save("guild_ask");
  ASSERT_TRUE(test.Tap("sure"));
  EXPECT_EQ(test.Hear(), test.text("requstSuccessTip"));
  EXPECT_TRUE(test.Shows("markApplied"));
  test.Save("guilds_applied");

  // Their leader reads it with the next heartbeat, and the own guild opens by itself.
  ASSERT_TRUE(test.Until([&] { return test.Shows("noticeText"); }, 3));
  test.Step(20);
  test.Save("guild_member");
  EXPECT_EQ(test.Own("0.gang.id").toText(), "4");
  ASSERT_TRUE(test.Tap("消息"));
  EXPECT_TRUE(test.Await("夜 住进来了"));
  test.Save("guild_news");
}

}  // namespace
