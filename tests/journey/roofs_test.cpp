#include <gtest/gtest.h>

#include "tests/journey/activity_player.h"

namespace {

TEST(Roofs, IsEnteredByItsCard) {
  for (const Hero hero : {Hero::Xiaobai, Hero::Xiaoju}) {
    ActivityPlayer player(Activity::Roofs, hero);
    ASSERT_TRUE(player.Enter());
    player.Pause(90);
    player.Save("roofs" + std::to_string(int(hero)));
  }
}

}  // namespace
