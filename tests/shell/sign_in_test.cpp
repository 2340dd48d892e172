// Title, accounts and servers, as players use them, against the real server.
#include <gtest/gtest.h>

#include <filesystem>

#include "base/codec/json.h"
#include "core/overlay/loading_tip.h"
#include "core/server/error_log.h"
#include "tests/support/errors.h"
#include "tests/support/whole_game.h"

namespace {

using base::Value;
using localserver::LocalServer;
namespace key = platform::app::key;

struct SignIn : testing::Test {
  static constexpr const char *kName = "xiaoju@home.cn", *kPassword = "juzi2026";

  // Into a field, which shows this tip while it is empty.
  static void Fill(WholeGame& test, const std::string& tip, const std::string& text) {
    ASSERT_TRUE(test.Tap(tip)) << tip;
    test.driver.Type(text);
    test.driver.Key(key::kEnter);
    test.Step(2);
  }
  static void Press(WholeGame& test, const char* item) {
    ASSERT_TRUE(test.Until([&] { return test.Shows(item) && test.Tap(item); })) << item;
    test.Step(30);  // until what it opens or closes has come to rest
  }
  static bool AtHome(WholeGame& test) {
    return test.Until([&] { return test.game.facade.curState() == core::STATE_HOUSE; });
  }
  static bool Tells(WholeGame& test, const char* key) {
    const std::string text = test.game.configuration.text("useraccount", key);
    return test.Until([&] { return test.Shows("msgBox") && test.message() == text; }, 1);
  }
  static void Register(WholeGame& test) {
    Press(test, WholeGame::kMyAccount);
    Press(test, "zhuce");
    Fill(test, "这就是你的账号", kName);
    Fill(test, "password", kPassword);
    Press(test, "zhuce");
  }
};

TEST_F(SignIn, AGuestComesBackAsTheSameGuest) {
  Temporary folder;
  std::string uid;
  for (int start = 0; start < 2; ++start) {
    WholeGame test({}, folder.path("home"));
    ASSERT_TRUE(test.SignIn());
    EXPECT_TRUE(test.game.session.isLogin);
    if (start == 0) uid = test.game.session.uid;
    EXPECT_EQ(test.game.session.uid, uid);
  }
}

TEST_F(SignIn, ANewAccountSignsInAndIsKnownFromThenOn) {
  WholeGame test;
  ASSERT_TRUE(test.Start());
  Register(test);
  ASSERT_TRUE(AtHome(test));
  const std::string uid = test.game.session.uid;

  test.game.RestartGame();
  Press(test, WholeGame::kQuickStart);
  ASSERT_TRUE(AtHome(test));
  EXPECT_EQ(test.game.session.uid, uid);

  // Without the tick the account stays, and its password goes.
  test.game.RestartGame();
  Press(test, WholeGame::kMyAccount);
  EXPECT_TRUE(test.Shows("●●●●●●●●"));
  Press(test, "jizhu");
  Press(test, "denglu");
  ASSERT_TRUE(AtHome(test));
  EXPECT_EQ(test.ground.cookie.getUsrPwd(uid), std::nullopt);
  test.game.RestartGame();
  Press(test, WholeGame::kQuickStart);
  EXPECT_TRUE(test.Shows(kName)) << "the dialog opens, and asks for the password";
  EXPECT_FALSE(test.game.loadingTip.isShow());
}

// Neither on the device, nor in the copy that the server keeps, nor in what is reported.
TEST_F(SignIn, NobodyFindsThePasswordInAFile) {
  Temporary folder;
  {
    WholeGame test({}, folder.path("home"));
    ASSERT_TRUE(test.Start());
    Register(test);
    ASSERT_TRUE(AtHome(test));
    test.game.errorLog.PushErrMsg("an error");
    test.Step(30);
  }
  int files = 0;
  for (const auto& entry : std::filesystem::recursive_directory_iterator(folder.path(""))) {
    if (!entry.is_regular_file()) continue;
    std::ifstream file(entry.path(), std::ios::binary);
    const std::string text(std::istreambuf_iterator<char>(file), {});
    EXPECT_EQ(text.find(kPassword), text.npos) << entry.path();
    ++files;
  }
  EXPECT_GT(files, 10);
}

TEST_F(SignIn, WhatIsWrongIsToldAndTheDialogComesBack) {
  WholeGame test;
  ASSERT_TRUE(test.Start());
  Press(test, WholeGame::kMyAccount);
  Press(test, "denglu");
  EXPECT_TRUE(Tells(test, "loginMissAccount"));
  Press(test, "btn_y");
  Fill(test, "4到20个字母或数字", "ab");
  Press(test, "zhuce");
  Fill(test, "这就是你的账号", "nobody");
  Press(test, "zhuce");
  EXPECT_TRUE(Tells(test, "loginEmailErr"));
  Press(test, "btn_y");
  EXPECT_TRUE(test.Shows("nobody"));
  Press(test, "quxiao");
  EXPECT_TRUE(test.Shows("denglu"));
}

TEST_F(SignIn, ChoosesAServer) {
  WholeGame test({.listed = 4});
  ASSERT_TRUE(test.Start());
  Press(test, WholeGame::kMyAccount);
  Press(test, "server");
  Press(test, "serverIcon_2");
  Press(test, "queding");
  EXPECT_TRUE(test.Shows("3.本地"));
  EXPECT_EQ(test.ground.servers.sltServer()->id(), "102");
}

}  // namespace
