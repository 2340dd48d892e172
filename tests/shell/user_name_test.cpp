// The first nickname.
#include <gtest/gtest.h>

#include "base/codec/codec.h"
#include "core/actions/back_key.h"
#include "tests/support/errors.h"
#include "tests/support/whole_game.h"

namespace {

TEST(UserName, IsProposedChangedAndTaken) {
  WholeGame test;
  ASSERT_TRUE(test.SignIn());
  // Names are stored in Base64. The name can be returned directly only because the answer has been
  // given by the time GetUsrData returns.
  const auto known = [&test] {
    std::string name;
    test.game.GetUsrData({"4.nickName"}, [&name](const base::Value&, const base::Value& values) {
      name = base::DecodeBase64(values[0].textOr(""));
    });
    return name;
  };
  EXPECT_EQ(known(), "");
  int goesOn = 0;  // to what he had tapped
  // Asked for twice while one panel is open. Only one of the two callbacks may run in the end,
  // hence the 1 below.
  for (int i = 0; i < 2; ++i) test.shell.setUserName->init([&goesOn] { ++goesOn; });
  ASSERT_TRUE(test.Until([&] { return test.Shows("queding"); }));
  test.Step(30);
  test.Save("nickname");
  EXPECT_TRUE(test.game.facade.hasBase());
  EXPECT_TRUE(test.Shows("password"));
  ASSERT_TRUE(test.Tap("password"));
  // Marks the proposed name, so that what is typed takes its place. The blank and the exclamation
  // mark are dropped from it.
  test.driver.Key('A', true);
  test.driver.Type("夜归 的猫!");
  test.driver.Key(platform::app::key::kEnter);
  test.Step(2);
  ASSERT_TRUE(test.Tap("queding"));
  ASSERT_TRUE(test.Until([&] { return !test.shell.setUserName->hasInit(); }));
  EXPECT_EQ(known(), "夜归的猫");
  EXPECT_FALSE(test.game.facade.hasBase());
  EXPECT_EQ(goesOn, 1);

  // The back key closes it, after a message that lies above.
  test.shell.setUserName->init([&goesOn] { ++goesOn; });
  // The message takes the first back key and the panel the second. Closed this way the panel does
  // not call back, so goesOn stays at 1.
  test.game.AddMsg("above");
  test.game.backKey.Exit(true);
  EXPECT_EQ(test.message(), "");
  EXPECT_TRUE(test.shell.setUserName->hasInit());
  test.game.backKey.Exit(true);
  EXPECT_FALSE(test.shell.setUserName->hasInit());
  EXPECT_EQ(goesOn, 1);
}

}  // namespace
