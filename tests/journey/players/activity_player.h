// activity_player.h
// A player who has finished the third stage and plays one of the activities: by the hub's card, the
// card of the activity and its panel.
//
//   ActivityPlayer player(Activity::Mole, Hero::Xiaoju);
//   ASSERT_TRUE(player.Enter());
//   const auto outcome = player.PlayOut(Gunner(player.driver, player.world()));
//   EXPECT_TRUE(outcome.isWon);
//
// What holds for each of them: ExpectWins<Gunner>(Activity::Mole, kA); ExpectLoss(Activity::Mole);
#pragma once

#include <gtest/gtest.h>

#include "tests/journey/players/road_player.h"

enum class Activity { Roofs, Mole, Supper };  // in the order of their cards
enum class Hero { Xiaobai, Xiaoju };

constexpr int kA = 4000, kS = 5000;  // the least quality for the letter

class ActivityPlayer : public RoadPlayer {
 public:
  explicit ActivityPlayer(Activity activity, Hero hero = Hero::Xiaobai,
                          platform::app::Size screen = {1136, 640})
      : RoadPlayer(kRecord, screen), activity_(activity), hero_(hero) {}

  // True when the fight has begun.
  bool Enter() { return Begin() && OpenList() && Choose() && Tap("Btn_war") && AwaitFight(); }

  world::World& world() { return program.fights.world; }
  stage::GameCopyBase& stage() { return *program.fights.currentGame(); }

  struct Idle {
    void Act() {}
    void Rest() {}
  };
  // With these hands until it came about, which is the answer; then they rest. `pictures` names
  // those of every second.
  template <class Hands>
  bool PlayWith(Hands&& hands, const std::function<bool()>& there,
                const std::string& pictures = "") {
    constexpr int kSecond = 30, kMost = 120 * kSecond;
    for (int tick = 0; tick < kMost && !there(); ++tick) {
      if (!pictures.empty() && tick % kSecond == 0) {
        Save(pictures + std::to_string(1000 + tick / kSecond));
      }
      hands.Act();
      driver.Step();
      driver.time.workers.Settle();
    }
    hands.Rest();
    return there();
  }

  struct Outcome {
    bool isHome = false, isWon = false;
    int wins = 0;             // that the server knows
    int quality = 0;          // of his play, without what he gathered
    int gold = 0, items = 0;  // that it brought
    int promised = 0;         // coins, on the card
  };
  // To the end and home.
  template <class Hands>
  Outcome PlayOut(Hands&& hands, const std::string& pictures = "") {
    const int gold = Own("0.gameMoney").toInt(), items = CountItems();
    const base::Ref<stage::GameCopyBase> fight(&stage());
    Outcome outcome;
    PlayWith(
        hands, [&] { return fight->isOver(); }, pictures);
    outcome.isWon = fight->isOver() && fight->win;
    const int score = fight->hero()->score();
    outcome.isHome = GoHome();
    const std::string row = std::to_string(kRows[int(activity_)]);
    const base::Value played = Own("6.actwar.a" + row);
    outcome.wins = played["lastTimes"].toInt();
    outcome.quality = played["nowScoce"].toInt() - score;
    outcome.gold = Own("0.gameMoney").toInt() - gold;
    outcome.items = CountItems() - items;
    const base::Value& card = program.game.tables["activityInstance"]["instance" + row];
    outcome.promised = card["reword"][0][0]["num"].toInt();
    return outcome;
  }

 private:
  static constexpr int kRows[] = {0, 4, 1};  // of the cards, in their table
  static constexpr char kRecord[] = R"({"0":{"guideRemember":{"first":1}},
      "1":{"roles":{"role1":{"state":1}}},
      "6":{"story":{"g0_i0":{"bastJudge":"1"},"g0_i1":{"bastJudge":"1"},"g0_i2":{"bastJudge":"1"}}},
      "7":{"war":{"now_g":"0","now_i":"2"}}})";

  int CountItems() {
    int count = 0;
    for (const auto& [place, item] : Own("2.props").entries()) count += item["num"].toInt();
    return count;
  }
  bool OpenList() {
    Pause();
    if (!Tap(hub::SfConfig::FUBEN_BTN)) return false;  // turns the ring
    Pause();
    if (!TapButton(kFrontCard)) return false;
    return AwaitState(core::STATE_MAP) && Await([this] { return Shows("fbSp"); });
  }
  bool Choose() {
    Pause();
    Save("activities");
    if (!Tap("instance" + std::to_string(kRows[int(activity_)]))) return false;
    if (!Await([this] { return Shows("Btn_war"); })) return false;
    Pause(30);
    if (hero_ == Hero::Xiaoju && !Tap("role1")) return false;
    Pause(10);
    Save("activity");
    return true;
  }

  const Activity activity_;
  const Hero hero_;
};

// With either hero these hands win, and the server knows it and pays what was promised.
template <class Hands>
void ExpectWins(Activity activity, int quality) {
  for (const Hero hero : {Hero::Xiaobai, Hero::Xiaoju}) {
    SCOPED_TRACE(int(hero));
    ActivityPlayer player(activity, hero);
    ASSERT_TRUE(player.Enter());
    const std::string pictures = "play" + std::to_string(int(activity)) + std::to_string(int(hero));
    const auto outcome = player.PlayOut(Hands(player.driver, player.world()), pictures);
    EXPECT_TRUE(outcome.isHome && outcome.isWon);
    EXPECT_EQ(outcome.wins, 1);
    EXPECT_GE(outcome.quality, quality);
    EXPECT_EQ(outcome.gold, outcome.promised);
    EXPECT_GT(outcome.items, 0);
  }
}

// With idle hands.
inline void ExpectLoss(Activity activity) {
  ActivityPlayer player(activity);
  ASSERT_TRUE(player.Enter());
  const auto outcome = player.PlayOut(ActivityPlayer::Idle());
  EXPECT_TRUE(outcome.isHome && !outcome.isWon);
  EXPECT_EQ(outcome.wins, 0);
}
