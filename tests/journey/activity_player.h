// activity_player.h
// A player who has finished the third stage and plays one of the activities: by the hub's card, the
// card of the activity and its panel.
//
//   ActivityPlayer player(Activity::Mole, Hero::Xiaoju);
//   ASSERT_TRUE(player.Enter());
//   … plays …
//   ASSERT_TRUE(player.GoHome());
#pragma once

#include "tests/journey/road_player.h"

enum class Activity { Roofs, Mole, Supper };  // in the order of their cards
enum class Hero { Xiaobai, Xiaoju };

class ActivityPlayer : public RoadPlayer {
 public:
  explicit ActivityPlayer(Activity activity, Hero hero = Hero::Xiaobai,
                          platform::app::Size screen = {1136, 640})
      : RoadPlayer(kRecord, screen), activity_(activity), hero_(hero) {}

  // True when the fight has begun.
  bool Enter() { return Begin() && OpenList() && Choose() && Tap("Btn_war") && AwaitFight(); }

 private:
  static constexpr char kRecord[] = R"({"0":{"guideRemember":{"first":1}},
      "1":{"roles":{"role1":{"state":1}}},
      "6":{"story":{"g0_i0":{"bastJudge":"1"},"g0_i1":{"bastJudge":"1"},"g0_i2":{"bastJudge":"1"}}},
      "7":{"war":{"now_g":"0","now_i":"2"}}})";

  bool OpenList() {
    constexpr platform::app::SurfacePoint kCard{870, 390}, kInFront{695, 440};
    Pause();
    driver.Tap(kCard);  // turns the ring
    Pause();
    driver.Tap(kInFront);
    return AwaitState(core::STATE_MAP) && Await([this] { return Shows("fbSp"); });
  }
  bool Choose() {
    constexpr double kFirstCard = 190, kStep = 250;
    constexpr platform::app::SurfacePoint kXiaoju{522, 196};
    Pause();
    Save("activities");
    driver.Tap({kFirstCard + kStep * int(activity_), 330});
    if (!Await([this] { return Shows("Btn_war"); })) return false;
    Pause(30);
    if (hero_ == Hero::Xiaoju) driver.Tap(kXiaoju);
    Pause(10);
    Save("activity");
    return true;
  }

  const Activity activity_;
  const Hero hero_;
};
