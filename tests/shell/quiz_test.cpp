// The panel among the samples for who writes scripts.
#include <gtest/gtest.h>

#include "platform/storage/files.h"
#include "tests/support/errors.h"
#include "tests/support/fight/samples.h"
#include "tests/support/whole_game.h"
#include "ui/panels/sl_control_module.h"

namespace {

// Three of the five answers are right: push and fall leave the sum where it was, while rest, earn
// and run add one.
TEST(Samples, TheQuizCountsAndGrowsItsVine) {
  WholeGame game;
  ASSERT_TRUE(game.SignIn());
  for (const std::string name : {"Quiz.as", "quiz.json"}) {
    // Both files must lie in the storage before CreateUI is given the path of the panel.
    ASSERT_TRUE(game.ground.files.storage().Write("script/" + name, Sample(name)));
  }
  // Looks the item up anew at each call, since closing the panel ends the one from the round
  // before.
  const auto vine = [&] { return bool(game.maker.GetItemByKey("quiz", "vine")); };
  // Who closes it may try again.
  for (int round = 0; round < 2; ++round) {
    game.maker.control.CreateUI("quiz", "script/quiz.json");
    ASSERT_TRUE(game.Until([&] { return game.Shows("rest"); }));
    game.Step(2);
    const std::pair<const char*, const char*> answers[] = {{"push", "0 / 3"},
                                                           {"rest", "1 / 3"},
                                                           {"earn", "2 / 3"},
                                                           {"fall", "2 / 3"},
                                                           {"run", "3 / 3"}};
    for (const auto& [answer, sum] : answers) {
      // Asked before each tap, the last included, so the vine may come only with the third right
      // answer. In the second round this also shows that neither sum nor vine outlived the
      // closing.
      EXPECT_FALSE(vine());
      game.Tap(answer);
      EXPECT_TRUE(game.Shows(sum)) << answer;
    }
    EXPECT_TRUE(vine());
    game.Save("quiz");
    ASSERT_TRUE(game.Tap(ui::SLUIMaker::CloseButtonKey));
  }
}

}  // namespace
