#include <gtest/gtest.h>

#include "tests/journey/activity_player.h"

namespace {

TEST(Supper, IsEnteredByItsCard) {
  for (const Hero hero : {Hero::Xiaobai, Hero::Xiaoju}) {
    ActivityPlayer player(Activity::Supper, hero);
    ASSERT_TRUE(player.Enter());
    player.Pause(90);
    player.Save("supper" + std::to_string(int(hero)));
  }
}

}  // namespace
