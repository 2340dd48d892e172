// Stick, keys and pads on one hero, and all the ways in which a hand can let go.
#include <gtest/gtest.h>

#include <cmath>

#include "camera/camera.h"
#include "control/special/game_user_input_catch.h"
#include "control/special/game_user_input_device_parkour.h"
#include "control/special/game_user_input_device_shoot.h"
#include "platform/native/scripted_extension.h"
#include "tests/support/errors.h"
#include "tests/support/fight/hands.h"
#include "writing/level/controls.h"

namespace {

using base::Value;
using platform::app::SurfacePoint;
using world::WorldEvent;

SurfacePoint Stick(TestHands& hands, double x, double y) {
  const auto& stick = *hands.device().joystick;
  return {stick.x() + x, stick.y() + y};
}

TEST(Stick, ForgivesTheThumb) {
  struct Case {
    double x, y, power;
  };
  const Case cases[] = {{3, 0, 0.2}, {20, 0, 0.5}, {60, 0, 1}, {0, 120, 1}, {0, 160, 0}};
  for (const auto& [x, y, power] : cases) {
    TestHands hands;
    hands.game.driver.Press(Stick(hands, x, y));
    EXPECT_NEAR(hands.device().power(), power, 0.03) << x << " " << y;
  }
}

TEST(Stick, MovesTheHeroAtThreePaces) {
  struct Case {
    double x, y;
    const char* action;
    double angle;
  };
  const Case cases[] = {{40, 0, "fastRun", 0},
                        {0, -40, "fastRun", 270},  // up the screen is into the depth
                        {-20, 0, "run", 180},
                        {0, 20, "run", 90}};
  for (const auto& [x, y, action, angle] : cases) {
    TestHands hands;
    hands.game.driver.Press(Stick(hands, x, y));
    hands.Tick(3);
    EXPECT_EQ(hands.hero->action(), action);
    const double aside = std::abs(hands.hero->actionAngle() - angle);
    EXPECT_LT(std::min(aside, 360 - aside), 3) << angle;
  }
}

TEST(Stick, PushesOnForAMomentWhenTheThumbSlipsOffTheEdge) {
  TestHands hands;
  hands.game.driver.Press(Stick(hands, -30, 0));
  hands.game.driver.Release({5, 500});
  hands.Tick(13);
  EXPECT_TRUE(hands.device().isDown());
  hands.Tick(3);
  EXPECT_FALSE(hands.device().isDown());
  EXPECT_FALSE(hands.hero->IsMoving());
}

// What the thumb finds under it is what it does: the painted middle stands, wherever it has gone.
TEST(Stick, FloatsToTheThumbAndHome) {
  TestHands hands;
  hands.Take(TestHands::kBrawler, {}, {}, control::Joystick::MODE_FLOAT);
  const SurfacePoint home = Stick(hands, 0, 0);
  const auto lesson = hands.device().AreaOf("joystick");
  hands.game.driver.Press({home.x + 50, home.y - 20}, 0);
  EXPECT_EQ(hands.device().power(), 0);
  hands.game.driver.Move(Stick(hands, 30, 0), 0);
  hands.Tick(3);
  EXPECT_EQ(hands.hero->action(), "fastRun");
  hands.game.driver.Move(Stick(hands, 0, 0), 0);
  hands.Tick(3);
  EXPECT_EQ(hands.hero->action(), "readySide");
  EXPECT_EQ(hands.device().AreaOf("joystick").x, lesson.x) << "lessons point at its home";
  hands.game.driver.Release({home.x + 50, home.y - 20}, 0);
  EXPECT_EQ(hands.device().joystick->x(), home.x);
}

// One that rests in the corner doesn't keep the stick; one that comes while the thumb runs gets
// none.
TEST(Stick, BelongsToTheThumbAndNotToAPalm) {
  constexpr int kPalm = 0, kThumb = 1;
  for (const auto mode : {control::Joystick::MODE_FIX, control::Joystick::MODE_FLOAT}) {
    for (const auto& [palmIsFirst, between] : {std::pair(true, 20), {true, 3}, {false, 20}}) {
      TestHands hands;
      hands.Take(TestHands::kBrawler, {}, {}, mode);
      platform::app::Driver& driver = hands.game.driver;
      const SurfacePoint home = Stick(hands, 0, 0), corner{home.x - 60, home.y + 60};
      const auto thumb = [&] {
        driver.Press(home, kThumb);
        driver.Move({home.x + 40, home.y}, kThumb);
      };
      const auto palm = [&] { driver.Press(corner, kPalm); };
      palmIsFirst ? palm() : thumb();
      driver.Step(between);
      palmIsFirst ? thumb() : palm();
      driver.Step(20);
      driver.Move({corner.x + 1, corner.y}, kPalm);  // it trembles
      hands.Tick(3);
      EXPECT_EQ(hands.hero->action(), "fastRun") << mode << palmIsFirst;
      EXPECT_GT(hands.hero->x(), 0) << mode << palmIsFirst;
    }
  }
}

// Wherever he has stopped: far out while he runs, or back in the middle.
TEST(Stick, StaysWithAThumbThatHasSteered) {
  constexpr int kThumb = 0, kOther = 1;
  for (const auto mode : {control::Joystick::MODE_FIX, control::Joystick::MODE_FLOAT}) {
    for (const double way : {0, 120}) {
      for (const double other : {-60, 30}) {
        TestHands hands;
        hands.Take(TestHands::kBrawler, {}, {}, mode);
        platform::app::Driver& driver = hands.game.driver;
        const SurfacePoint home = Stick(hands, 0, 0);
        driver.Press(home, kThumb);
        driver.Move({home.x + 40, home.y}, kThumb);
        driver.Move({home.x + way, home.y}, kThumb);
        driver.Step(20);
        driver.Press({home.x + other, home.y - other}, kOther);
        driver.Move({home.x + 40, home.y}, kThumb);
        hands.Tick(3);
        EXPECT_EQ(hands.hero->action(), "fastRun") << mode << way << " " << other;
        EXPECT_NEAR(std::remainder(hands.hero->actionAngle(), 360), 0, 3)
            << mode << way << " " << other;
      }
    }
  }
}

TEST(Stick, KeepsItsMiddleThroughAPause) {
  for (const bool isLifted : {false, true}) {
    TestHands hands;
    hands.Take(TestHands::kBrawler, {}, {}, control::Joystick::MODE_FLOAT);
    platform::app::Driver& driver = hands.game.driver;
    const SurfacePoint home = Stick(hands, 0, 0), right{home.x + 40, home.y};
    driver.Press(home, 0);
    driver.Move(right, 0);
    hands.device().SetVisible(false);
    if (isLifted) {
      driver.Release(right, 0);
      driver.Press(right, 0);
    }
    hands.device().SetVisible(true);
    driver.Move({right.x - 1, right.y}, 0);  // no thumb lies quite still
    driver.Move({right.x - 2, right.y}, 0);
    hands.Tick(3);
    const double angle = hands.hero->actionAngle();
    EXPECT_EQ(std::cos(angle * std::numbers::pi / 180) > 0, !isLifted) << angle;
  }
}

TEST(Hands, RunAndStrikeAtOnce) {
  TestHands hands;
  hands.game.driver.Press(Stick(hands, 40, 0), 0);
  hands.Tick(2);
  hands.Press("attack", 1);
  EXPECT_EQ(hands.hero->action(), "attack0");
  hands.Release(1);
  hands.Tick(18);
  EXPECT_EQ(hands.hero->action(), "fastRun");  // the stick was held all the time
}

// However the hand goes, he stands and nothing is stuck.
TEST(Hands, LetGoInEveryWay) {
  struct Case {
    const char* how;
    void (*hold)(TestHands&);
    void (*letGo)(TestHands&);
  };
  const auto touch = [](TestHands& hands) { hands.game.driver.Press(Stick(hands, 40, 0), 0); };
  const auto keys = [](TestHands& hands) {
    hands.Key('D', true);
    hands.Key('I', true);
  };
  const Case cases[] = {
      {"the window loses the focus", touch,
       [](TestHands& hands) { hands.game.driver.app.pointers.CancelAll(); }},
      {"the pad is unplugged",
       [](TestHands& hands) {
         hands.game.driver.app.pads.SetStick(1, 0);
         hands.game.driver.app.pads.SetButton(5, 1);
       },
       [](TestHands& hands) { hands.game.driver.app.pads.Clear(); }},
      {"the controls are hidden", keys, [](TestHands& hands) { hands.device().SetVisible(false); }},
      {"a cut-scene stops and starts them", keys,
       [](TestHands& hands) {
         hands.device().Stop();
         hands.device().Start();
       }},
      {"the AI has played", touch,
       [](TestHands& hands) {
         hands.world.monsterCharCfg.Set("charMaster", base::Value::Record());
         hands.hero->SetAutoFight(true);
         control::KeyBoardCtrl record;
         record.right.Set(1);
         record.Press("a", 1);
         hands.device().ActiveOneAiCtrl(record);
         hands.Tick(3);
         hands.hero->SetAutoFight(false);
       }},
  };
  for (const auto& [how, hold, letGo] : cases) {
    TestHands hands;
    hands.device().ChangeButtonPeriod("attack", 3);
    hold(hands);
    hands.Tick(3);
    letGo(hands);
    hands.Tick(15);
    const double x = hands.hero->x();
    hands.Tick(10);
    EXPECT_EQ(hands.hero->action(), "readySide") << how;
    EXPECT_EQ(hands.hero->x(), x) << how;
  }
}

TEST(Hands, JumpByAnyDevice) {
  constexpr int kRightShoulder = 9;
  void (*const presses[])(TestHands&) = {
      [](TestHands& hands) { hands.Press("jump"); }, [](TestHands& hands) { hands.Key(' ', true); },
      [](TestHands& hands) { hands.game.driver.app.pads.SetButton(kRightShoulder, 1); }};
  for (const auto press : presses) {
    TestHands hands;
    hands.device().ShowButtonTip("jump");
    press(hands);
    EXPECT_EQ(hands.hero->action(), "jump");
    EXPECT_EQ(hands.device().tip(), "") << "he has learnt it";
  }
}

TEST(Hands, WearTheirKeysWhereThereAreSome) {
  TestHands hands;
  EXPECT_EQ(hands.device().KeysOf("attack"), std::vector<std::string_view>{"key_I"});
  EXPECT_EQ(hands.device().KeysOf("jump"), std::vector<std::string_view>{"key_space"});
  EXPECT_EQ(hands.device().KeysOf("joystick").size(), 4u);
  hands.game.driver.app.device.facts.platform = "android";
  hands.Take(TestHands::kBrawler);
  for (const char* what : {"attack", "joystick"}) EXPECT_TRUE(hands.device().KeysOf(what).empty());
}

TEST(Hands, StayOffWhatLiesUnderADialog) {
  TestHands hands;
  const auto dialog =
      base::MakeRef<platform::draw2d::Image>(platform::draw2d::Texture::OfColour(0xFF000000));
  dialog->SetWidth(1136);
  dialog->SetHeight(640);
  hands.game.ground.device.layers.stelvoContain->Add(dialog);
  hands.Press("attack");
  hands.game.driver.Press(Stick(hands, 40, 0), 0);
  EXPECT_EQ(hands.hero->action(), "readySide");
}

TEST(Hands, MayBeReplacedByTheirOwnPress) {
  TestHands hands;
  hands.device().Listen(WorldEvent::COMBINE_KEY,
                        [&](base::Event&) { hands.Take("GameUserInputDevicePoint"); });
  hands.Press("attack");
  hands.Tick(5);
  hands.Key('D', true);  // the new device hears the keys although the old one went after it came
  hands.Tick(15);
  EXPECT_EQ(hands.world.master.get(), hands.hero.get());
  EXPECT_GT(hands.hero->x(), 0);
}

TEST(Hands, AnEnabledButtonGoesWithItsTime) {
  TestHands hands;
  hands.device().DisableButton("jump");
  hands.device().EnableButton("jump", 10);
  hands.Tick(5);
  hands.device().EnableButton("jump", 10);
  hands.Tick(8);
  hands.Press("jump");
  EXPECT_EQ(hands.hero->action(), "jump");
  hands.Tick(2);
  EXPECT_FALSE(hands.game.driver.Find("jump").front().visible);
}

// ---- Other stages

TEST(Runner, JumpsHigherTheLongerHeHolds) {
  const auto heightOf = [](int ticks) {
    TestHands hands("GameUserInputDeviceParkour");
    hands.Tick(3);
    EXPECT_EQ(hands.hero->action(), "fastRun");
    EXPECT_EQ(hands.hero->speed, 7);
    hands.Key('U', true);
    double top = 0;
    for (int i = 0; i < 40; ++i) {
      if (i == ticks) hands.Key('U', false);
      hands.Tick();
      top = std::max(top, hands.hero->y());
    }
    return top;
  };
  constexpr int kHeld[] = {0, 2, 5, 30};
  for (std::size_t i = 0; i < std::size(kHeld); ++i) {
    EXPECT_GT(heightOf(kHeld[i]), i == 0 ? 0 : heightOf(kHeld[i - 1])) << kHeld[i];
  }
}

TEST(Runner, KeysStandAtTheirButtons) {
  TestHands hands("GameUserInputDeviceParkour");
  for (const std::string id : {"attack", "jump"}) {
    const auto button = hands.game.driver.Find(id).front().area;
    const auto key = hands.game.driver.Find("key of " + id).front().area;
    EXPECT_LT(std::abs(key.x - button.x), button.width / 2) << id;
  }
}

TEST(Runner, TurnsAndRisesAnewInTheAir) {
  TestHands hands("GameUserInputDeviceParkour");
  hands.device<control::GameUserInputDeviceParkour>().SetParam({.jumpTotleTime = 2});
  hands.Press("jump");
  hands.Tick(11);
  hands.Release();
  EXPECT_LT(hands.hero->speedY(), 0);
  hands.Press("jump");
  EXPECT_EQ(hands.hero->currentFrame(), 0);
  EXPECT_EQ(hands.hero->speedY(), 16);
  hands.Release();
  hands.Tick(2);
  hands.Press("jump");
  EXPECT_GT(hands.hero->currentFrame(), 0) << "he may not jump again";
}

TEST(Shooter, GoesAheadAndFiresThePresentShell) {
  TestHands hands("GameUserInputDeviceShoot");
  hands.Role("shells/big", R"({"readySide":{"frames":4,"playerMove":1}})");
  camera::AddCameras(hands.world);  // a shell that leaves the picture is gone
  hands.world.scene.SetCamera("CameraFight", {});
  hands.world.scene.camera()->SetTarget(hands.hero.get());
  hands.Tick(10);
  EXPECT_GT(hands.hero->z(), 20);
  EXPECT_EQ(hands.hero->actionAngle(), 270);
  hands.device<control::GameUserInputDeviceShoot>().ChangeZiDan(
      base::ParseJson(R"({"url":"shells/big","speed":50,"attack":7})"));
  hands.Press("attack");
  base::Ref<world::SceneObject> bullet;
  hands.world.scene.Each([&](world::DisplayObject& object) {
    if (object.id == "bullet_0") bullet = base::Ref(object.AsSceneObject());
    return true;
  });
  ASSERT_TRUE(bullet);
  EXPECT_EQ(bullet->attack, 7);
  const double ahead = bullet->z() - hands.hero->z();
  hands.Tick(5);
  EXPECT_GT(bullet->z() - hands.hero->z(), ahead + 100);

  hands.hero->PlayAction("hit", {.force = true});
  hands.Tick(2);
  const double hit = hands.hero->z();
  hands.Tick(2);
  EXPECT_EQ(hands.hero->z(), hit) << "who staggers doesn't run on";
}

TEST(Shooter, StandsWhenTheCameraStopsUnlessHeRunsAside) {
  const std::pair<const char*, bool> cases[] = {{"GameUserInputDeviceShoot", false},
                                                {"GameUserInputDeviceShoot1", true}};
  for (const auto& [name, runsOn] : cases) {
    TestHands hands(name);
    hands.device<control::GameUserInputDeviceShoot>().ShootStop();
    hands.Tick(10);
    EXPECT_EQ(hands.hero->x() > 10, runsOn) << name;
    EXPECT_EQ(hands.hero->action(), runsOn ? "run" : "readySide") << name;
  }
}

// Who aims with one thumb doesn't look at the other.
TEST(Shooter, FiresWhileTheThumbIsNearItsButtonAndWhenItComesBack) {
  TestHands hands("GameUserInputDeviceShoot");
  hands.Role("shells/big", R"({"readySide":{"frames":4,"playerMove":1}})");
  auto& device = hands.device<control::GameUserInputDeviceShoot>();
  device.ChangeZiDan(base::ParseJson(R"({"url":"shells/big","speed":50,"attack":7})"));
  device.ChangeButtonPeriod("attack", 6);
  const auto gun = hands.game.driver.Find("attack").front().area;
  const auto beside = [&](double widths) {
    return SurfacePoint{gun.x - widths * gun.width, gun.y + gun.height / 2};
  };
  const auto shots = [&] {
    int count = 0;
    hands.world.scene.Each([&](world::DisplayObject& object) {
      count += object.id.starts_with("bullet_");
      return true;
    });
    return count;
  };
  const auto fires = [&] {
    const int before = shots();
    hands.Tick(20);
    return shots() > before;
  };
  hands.Press("attack");
  EXPECT_TRUE(fires());
  const std::pair<double, bool> ways[] = {{0.4, true}, {0.7, false}, {0.4, true}, {3, false}};
  for (const auto& [widths, isHeld] : ways) {
    hands.game.driver.Move(beside(widths), 1);
    EXPECT_EQ(fires(), isHeld) << widths;
  }
  device.SetVisible(false);  // a pause
  device.SetVisible(true);
  hands.game.driver.Move(beside(-0.5), 1);
  EXPECT_TRUE(fires());
  hands.game.driver.Release(beside(-0.5), 1);
  hands.game.driver.Press(beside(3), 1);
  hands.game.driver.Move(beside(-0.5), 1);
  EXPECT_FALSE(fires()) << "another touch";
}

// Of whom the hero has just caught and thrown, as he lands.
base::Ref<world::SceneObject> CatchAndThrow(TestHands& hands, const char* id) {
  const auto enemy = hands.Add<world::Monster>(id, "monster", {50, 0, 0});
  hands.Press("attack");
  hands.Tick(6);
  EXPECT_EQ(hands.hero->catchSlave.get(), enemy.get());
  hands.Release();
  hands.Press("attack");
  hands.Tick(4);
  EXPECT_TRUE(enemy->beThrow);
  while (enemy->beThrow) hands.Tick();
  hands.Release();
  return enemy;
}

TEST(Catch, WhoLandsInAJailStaysThere) {
  TestHands hands("GameUserInputCatch", {}, base::ParseJson(R"({"prisons":[[10,200,-90,90]]})"));
  const auto& device = hands.device<control::GameUserInputCatch>();
  EXPECT_TRUE(device.checkin(11, 0));
  EXPECT_FALSE(device.checkin(10.9, 0));
  const auto enemy = CatchAndThrow(hands, "m1");
  const double landed = enemy->x();
  EXPECT_GT(landed, 40);
  hands.Tick(20);
  EXPECT_EQ(enemy->x(), landed);
  EXPECT_EQ(enemy->isBeAttacked, 0);
  const world::Condition sits[] = {{"jailed", world::Operator::Equal, 1}};
  EXPECT_TRUE(enemy->input()->Check(sits));
  EXPECT_EQ(hands.hero->score(), 100);

  const auto next = CatchAndThrow(hands, "m2");
  hands.Tick(20);
  const auto between = next->place() - enemy->place();
  EXPECT_GT(std::hypot(between.x, between.z), 50) << "on his lap";
  EXPECT_TRUE(device.checkin(next->x(), next->z()));
}

TEST(Catch, WhoLandsOnTheRimRollsIntoTheJail) {
  constexpr double kRim = 40, kBody = 40;
  TestHands hands("GameUserInputCatch", {}, base::ParseJson(R"({"prisons":[[40,260,-90,90]]})"));
  const auto enemy = CatchAndThrow(hands, "m1");
  EXPECT_LT(enemy->x(), kRim + kBody);
  hands.Tick(20);
  EXPECT_GT(enemy->x(), kRim + kBody);
}

TEST(Catch, OnAWetStreetHeSlidesUnlessHeCarriesSomebody) {
  for (const bool carries : {false, true}) {
    TestHands hands("GameUserInputCatch");
    hands.device().SetSlide(true);
    const auto enemy = hands.Add<world::Monster>("m1", "monster", {900, 0, 0});
    if (carries) {
      hands.hero->catchSlave = enemy.get();
      enemy->BeCatch(*hands.hero, {});
    }
    hands.game.driver.Press(Stick(hands, 40, 0), 0);
    hands.Tick(3);
    hands.Release(0);
    EXPECT_EQ(hands.hero->action(), carries ? "catchReadySide" : "skating");
    if (carries) continue;
    hands.Tick(6);
    EXPECT_EQ(hands.hero->action(), "skated");
    hands.game.driver.Press(Stick(hands, -40, 0), 0);
    EXPECT_EQ(hands.hero->action(), "fastRun");
  }
}

// Scripts hear of all that he does, and may send him away at once.
TEST(Hands, MayLoseTheirHeroWithEachKey) {
  const struct {
    const char *keys, *action;
  } cases[] = {{"D", "fastRun"}, {"I", "attack0"}, {"U", "K1"}, {"UU", "gather"}, {"O", "K0"}};
  for (const auto& [keys, action] : cases) {
    TestHands hands;
    const auto listening =
        hands.hero->Listen(WorldEvent::CHANGE_ACTION, [&, action = action](base::Event& event) {
          if (event.data["newAction"].text() == action) hands.world.scene.RemoveObject("hero");
        });
    for (const char* key = keys; *key; ++key) {
      hands.Key(*key, false);
      hands.Tick();
      hands.Key(*key, true);
      hands.Tick(40);
    }
    EXPECT_FALSE(hands.hero->valid()) << action;
  }
}

// A phone's pad tells nothing but that it is there.
TEST(Hands, HoldAPhonesPad) {
  TestHands hands;
  const auto pad = base::MakeRef<platform::native::ScriptedExtension>(
      hands.game.driver.time.timers,
      base::ParseJson(R"({"functions":{"IsSupport":{"answer":true}}})"));
  double held[9] = {};
  const auto answer = Value::FunctionOf([&held](auto keys) { return held[keys[0].toInt()]; });
  Value(pad->script["functions"]).Set("getValueByKey", Value::Record({{"answer", answer}}));
  hands.game.ground.extensions.Add("com.oru.gameInputIos", pad);
  hands.game.driver.app.device.facts.platform = "ios";
  hands.Take(TestHands::kBrawler);
  const auto presses = [&](int key, double value) {
    held[key] = value;
    hands.game.driver.Step();
    return hands.hero->action() == "attack0";
  };
  constexpr int kB = 6;
  EXPECT_FALSE(presses(kB, 0.4)) << "before it is connected";
  pad->Status("yes", "connect");
  EXPECT_FALSE(presses(kB, -1));
  EXPECT_TRUE(presses(kB, 0.4));
  pad->TakeCalls();
  pad->Status("no", "connect");
  hands.game.driver.Step();
  EXPECT_TRUE(pad->TakeCalls().empty());
}

}  // namespace
