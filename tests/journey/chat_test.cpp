// The whole program: from the hub's ticker into the chat, on to the settings and back, and letters.
#include <gtest/gtest.h>

#include "tests/journey/players/road_player.h"

namespace {

constexpr const char* kRecord =
    R"({"0":{"guideRemember":{"first":1},"userMoney":500},"4":{"nickName":"5aSc"}})";

TEST(Chat, OneTalksLooksAtOneselfAndWritesALetter) {
  RoadPlayer player(kRecord);
  ASSERT_TRUE(player.Begin());
  auto& chat = player.program.social.chat;
  ASSERT_TRUE(player.Await([&] { return chat.stream.IsActive(); }));
  ASSERT_TRUE(player.Tap("chatSpr") && player.Tap("input"));
  player.driver.Type("有人在吗/wx");
  player.driver.Key(platform::app::key::kEnter);
  const auto hasSpoken = [&] { return player.Shows("[世界] 夜: 有人在吗\uFFFC"); };
  ASSERT_TRUE(player.Await(hasSpoken));
  player.Save("chat");

  // What lies on top of others of its name.
  const auto tapTop = [&](const char* name) {
    if (!player.Await([&] { return player.Shows(name); })) return false;
    player.driver.Tap(player.where.Front(name).value());
    player.Pause();
    return true;
  };

  // One's own card leads to the settings, and they lead back.
  chat.record.OnLink("event:" + player.program.game.session.uid + "|夜", {});
  ASSERT_TRUE(player.Tap("64") && player.AwaitState(core::STATE_GAMESET));
  player.Pause();
  player.Save("chat_settings");
  player.program.game.facade.DispatchEvent(
      core::ModuleConfige::gameSet, core::ConstGameSet::cmdGameSet,
      base::Value::Record({{"type", core::ConstGameSet::cmdTypeClose}}));
  ASSERT_TRUE(player.AwaitState(core::STATE_CHARROOM) && player.Await(hasSpoken));

  // A neighbour gets a letter.
  chat.record.OnLink("event:114|糖葫芦", {});
  ASSERT_TRUE(player.Tap("ID：114"));
  player.Save("chat_card");
  ASSERT_TRUE(tapTop("1"));
  ASSERT_TRUE(player.Tap("text"));
  player.driver.Type("周五见！");
  player.Save("chat_letter");
  ASSERT_TRUE(tapTop("send"));
  player.Pause();
  player.TapAnywhere();  // it is on its way
  player.program.game.SetState(core::STATE_MAIL);
  ASSERT_TRUE(player.Tap("tab_off_朋友"));
  EXPECT_TRUE(player.Await([&] { return player.Shows("糖葫芦的邮件"); }));
  player.Save("chat_mail");

  // So does a guild, from its own screen.
  player.program.game.SetState(core::STATE_GANG);
  player.Pause();
  std::string written;
  player.program.guild.writeLetter(
      "全体成员", "", {&player.program.game, [&](const std::string& text) { written = text; }});
  ASSERT_TRUE(player.Tap("text"));
  player.driver.Type("今晚踢馆");
  ASSERT_TRUE(tapTop("send"));
  EXPECT_EQ(written, "今晚踢馆");
}

}  // namespace
