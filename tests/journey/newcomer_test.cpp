// The first evening of a stranger: a film, five lessons, his reward at home, and no lesson ever after.
#include <gtest/gtest.h>

#include "control/game_user_input_device.h"
#include "tests/journey/players/road_player.h"

namespace {

using base::Value;
using control::GameUserInputDevice;

// Does what each lesson asks for, and fights in between. Nothing else is told to him.
class Pupil {
 public:
  explicit Pupil(RoadPlayer& player) : player_(player) {}
  virtual ~Pupil() = default;

  // True when he wins.
  bool Fight() {
    // Held for the whole fight, so that its outcome can still be read after the loop.
    const auto stage = player_.program.fights.currentGame();
    // At most 5400 frames, so a pupil who gets stuck loses instead of hanging the test.
    for (int frames = 0; frames < 30 * 180 && !stage->isOver(); ++frames) {
      const std::string tip = hand().tip();
      if (tip != tip_) Turn(tip);
      // Patience counts the frames for which one tip has stood. At 40 a picture is taken, up to 44
      // he waits, and from 45 on he obeys in every frame until the tip changes.
      if (!tip_.empty() && ++patience_ == 40) player_.Save(name_ + "_" + tip_);
      tip_.empty() || patience_ < 45 ? Act(!tip_.empty()) : Obey(tip_);
      player_.driver.Step();
      // Lets background work finish before the next frame, so that a run doesn't depend on how
      // fast the workers are.
      player_.driver.time.workers.Settle();
      if (frames % 100 == 0) player_.Save(name_ + std::to_string(1000 + frames));
    }
    Rest();
    return stage->isOver() && stage->win;
  }
  std::vector<std::string> lessons;

 protected:
  virtual void Act(bool waits) = 0;
  virtual void Obey(const std::string& tip) = 0;
  virtual void Rest() = 0;
  GameUserInputDevice& hand() const {
    return *player_.program.fights.world.master->input().as<GameUserInputDevice>();
  }

  RoadPlayer& player_;
  std::string name_;

 private:
  void Turn(const std::string& tip) {
    // When a lesson ends he lets go of everything, so that no key or finger from it runs on into
    // the fight. A tip that follows another directly is just noted.
    if (tip.empty()) Rest();
    tip_ = tip;
    patience_ = 0;
    if (!tip.empty()) lessons.push_back(tip);
  }
  std::string tip_;
  int patience_ = 0;
};

class ByKeys : public Pupil {
 public:
  explicit ByKeys(RoadPlayer& player) : Pupil(player) { name_ = "keys"; }

 private:
  void Act(bool waits) override { waits ? beginner_.Rest() : beginner_.Act(); }
  void Obey(const std::string& tip) override {
    constexpr std::pair<std::string_view, int> kKeys[] = {
        {"joystick", 'D'}, {"attack", 'I'}, {"jump", ' '}, {"attackK0", 'U'}, {"wushuang", '7'}};
    const auto key = std::ranges::find(kKeys, tip, &std::pair<std::string_view, int>::first);
    // ASSERT leaves this function alone; the fight goes on, but the test has failed.
    ASSERT_NE(key, std::end(kKeys)) << tip;
    // Down and up within one frame, and again in the next as long as the tip stands.
    for (const bool down : {true, false}) {
      platform::app::KeyEvent event(key->second, down);
      player_.driver.app.keys.Send(event);
    }
  }
  void Rest() override { beginner_.Rest(); }
  Beginner beginner_{player_.driver, player_.program.fights.world};
};

// One thumb on the stick, the other on the buttons.
class ByFingers : public Pupil {
 public:
  explicit ByFingers(RoadPlayer& player) : Pupil(player) { name_ = "fingers"; }

 private:
  enum Thumb { kLeft, kRight };
  void Act(bool waits) override {
    if (waits) return;  // he reads with his thumb on the stick
    const auto hero = player_.program.fights.world.master.Lock();
    const world::SceneObject* enemy = control::NearestEnemy(*hero);
    // With nobody near he heads right, towards whoever comes next.
    const double x = enemy ? enemy->x() - hero->x() : 500, z = enemy ? enemy->z() - hero->z() : 0;
    // Near enough to strike: less than 170 along the street and 60 across it. An enemy on the very
    // same spot ends here too, so Push() isn't called with a way of zero.
    if (enemy && std::abs(x) < 170 && std::abs(z) < 60) return Tap("attack");
    Push(x, -z);
  }
  void Obey(const std::string& tip) override {
    if (tip == GameUserInputDevice::kStick) return Push(1, 0);
    const std::string action = player_.program.fights.world.master->action();
    // The lessons for the buttons must stop the hero, or he would run past the enemies he is to
    // practise on.
    EXPECT_FALSE(action == "run" || action == "fastRun") << tip << ": past those who wait";
    Tap(tip);
  }
  void Rest() override {
    for (const Thumb thumb : {kLeft, kRight}) player_.driver.Release(At("attack"), thumb);
  }

  platform::app::SurfacePoint At(const std::string& what) const {
    const auto middle = hand().AreaOf(what).center();
    return {std::floor(middle.x), std::floor(middle.y)};
  }
  // Puts the thumb down in the middle of the stick if it isn't down yet, then moves it 60 from
  // there in the wanted direction. For 30 and 40 the way is 50, so it lands 36 and 48 from the
  // middle.
  void Push(double x, double y) {
    constexpr double kFar = 60;
    const double way = std::hypot(x, y);
    auto at = At(GameUserInputDevice::kStick);
    if (!player_.driver.app.pointers.down(kLeft)) player_.driver.Press(at, kLeft);
    at.x += std::floor(kFar * x / way);
    at.y += std::floor(kFar * y / way);
    player_.driver.Move(at, kLeft);
  }
  void Tap(const std::string& what) {
    // Off the stick first, so that the hero stands while he strikes.
    if (player_.driver.app.pointers.down(kLeft)) player_.driver.Release(At("attack"), kLeft);
    // A rhythm of eight calls: pressed at the 8th, let go at the 11th, pressed again at the 16th.
    // Holding on would be one press and not many.
    if (++frame_ % 8 == 0) player_.driver.Press(At(what), kRight);
    if (frame_ % 8 == 3) player_.driver.Release(At(what), kRight);
  }
  int frame_ = 0;
};

template <class T>
void LearnToFight() {
  RoadPlayer player("{}", {1136, 640}, {.firstFight = true});
  ASSERT_TRUE(player.SignIn());
  ASSERT_TRUE(player.Await([&] { return player.program.films.playing() != nullptr; }));
  EXPECT_FALSE(player.program.fights.currentGame()) << "the film comes first";
  // A longer limit than usual, as the film has to play to its end first.
  ASSERT_TRUE(player.Await([&] { return player.program.fights.currentGame().get() != nullptr; }, 60 * 30));
  ASSERT_TRUE(player.AwaitFight());
  T pupil(player);
  EXPECT_TRUE(pupil.Fight());
  EXPECT_EQ(pupil.lessons,
            (std::vector<std::string>{"joystick", "attack", "jump", "attackK0", "wushuang"}));
  ASSERT_TRUE(player.GoHome(core::STATE_HOUSE));
  player.Pause(90);
  player.Save("home");
  // Whoever leaves the lesson early is found with 5000 coins in the next test, so 110 of these are
  // the reward.
  const std::pair<const char*, int> reward[] = {
      {"0.gameMoney", 5110}, {"1.roles.role0.exp", 100}, {"1.roles.role0.dress.dress0.soul", 1}};
  for (const auto& [what, number] : reward) EXPECT_EQ(player.Own(what).toInt(), number) << what;

  // Signing in again must lead straight to the house, since the lesson is now remembered.
  player.program.game.RestartGame();
  ASSERT_TRUE(player.SignIn());
  EXPECT_TRUE(player.AwaitState(core::STATE_HOUSE)) << "he has learnt it";
}

TEST(Newcomer, LearnsFiveThingsByKeysAlone) { LearnToFight<ByKeys>(); }
TEST(Newcomer, LearnsFiveThingsByFingersAlone) { LearnToFight<ByFingers>(); }

TEST(Newcomer, MayLeaveTheLessonAndIsNotAskedAgain) {
  RoadPlayer player("{}", {1136, 640}, {.firstFight = true});
  ASSERT_TRUE(player.SignIn());
  ASSERT_TRUE(player.Await([&] { return player.program.fights.currentGame().get() != nullptr; }, 60 * 30));
  ASSERT_TRUE(player.AwaitFight());
  player.Pause();
  player.program.fights.currentGame()->BackKeyStop();
  player.Pause();
  player.Save("paused");
  ASSERT_TRUE(player.Tap("withdraw"));
  ASSERT_TRUE(player.AwaitState(core::STATE_HOUSE));
  EXPECT_EQ(player.Own("0.gameMoney").toInt(), 5000) << "nothing was shown";
  player.program.game.RestartGame();
  ASSERT_TRUE(player.SignIn());
  EXPECT_TRUE(player.AwaitState(core::STATE_HOUSE));
}

TEST(Newcomer, IsNobodyWhoPlayedBeforeThereWereLessons) {
  const Temporary home;
  {
    // The inner block ends the first player before the second one opens the same folder.
    RoadPlayer before("{}", {1136, 640}, {.home = home.path("")});
    ASSERT_TRUE(before.Begin());
  }
  // Lessons are switched on here, yet Begin() must reach home as it does for an old player.
  RoadPlayer now("{}", {1136, 640}, {.firstFight = true, .home = home.path("")});
  EXPECT_TRUE(now.Begin());
}

// With the hero who stands beside it, and for nothing but practice.
TEST(Newcomer, FindsTheLessonAgainInTheBook) {
  const struct {
    const char* record;
    bool swipes;  // to the second hero, who has not learnt to jump
    std::vector<std::string> lessons;
  } kHeroes[] = {
      {R"({"0":{"guideRemember":{"first":1}}})", false,
       {"joystick", "attack", "jump", "attackK0", "wushuang"}},
      {R"({"0":{"guideRemember":{"first":1}},"1":{"roles":{"role1":{"state":1}}}})", true,
       {"joystick", "attack", "attackK0", "wushuang"}},
  };
  for (const auto& [record, swipes, lessons] : kHeroes) {
    RoadPlayer player(record);
    ASSERT_TRUE(player.Begin());
    player.Pause(90);
    if (swipes) {
      // A swipe of 100 to the left over the hero turns to the next one. His lessons are four,
      // without the jump.
      const auto hero = HubButton(player.program.game, hub::SfConfig::CLICK_AREA).value();
      player.driver.Press(hero);
      player.driver.Move({hero.x - 100, hero.y});
      player.driver.Release({hero.x - 100, hero.y});
      player.Pause(90);
    }
    const double gold = player.Own("0.gameMoney").toNumber();
    const auto isTold = [&] { return player.Shows("拳法课\n从走路到无双，想练几遍就练几遍。"); };
    ASSERT_TRUE(player.TapButton(hub::SfConfig::XSC_Btn));
    ASSERT_TRUE(player.Await(isTold));
    // Waits on and looks again, as a notice that flashed by would have satisfied the line above.
    player.Pause(30);
    EXPECT_TRUE(isTold()) << "for as long as it takes to read";
    ASSERT_TRUE(player.AwaitFight());
    ByKeys pupil(player);
    EXPECT_TRUE(pupil.Fight()) << swipes;
    EXPECT_EQ(pupil.lessons, lessons);
    ASSERT_TRUE(player.GoHome(core::STATE_HOUSE));
    // Practice is won like the first lesson but must leave the coins as they were.
    EXPECT_EQ(player.Own("0.gameMoney").toNumber(), gold);
  }
}

}  // namespace
