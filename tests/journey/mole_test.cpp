#include <gtest/gtest.h>

#include "tests/journey/activity_player.h"

namespace {

TEST(Mole, IsEnteredByItsCard) {
  for (const Hero hero : {Hero::Xiaobai, Hero::Xiaoju}) {
    ActivityPlayer player(Activity::Mole, hero);
    ASSERT_TRUE(player.Enter());
    player.Pause(90);
    player.Save("mole" + std::to_string(int(hero)));
  }
}

}  // namespace
