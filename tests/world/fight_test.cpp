// Blows: who is hit, what it costs him, and how it ends.
#include <gtest/gtest.h>

#include "base/codec/json.h"
#include "tests/support/errors.h"
#include "tests/support/fight/world.h"
#include "world/objects/things/bullet.h"
#include "world/objects/things/gold.h"

namespace {

using base::MakeRef;
using world::WorldEvent;

// The test world stands first because the two fighters are made from it. The hero is at 0 and the
// grunt 50 to his right, within reach of a blow at angle 0.
struct Duel {
  TestWorld test;
  base::Ref<world::Master> hero = test.Add<world::Master>("hero", "master", {});
  base::Ref<world::Monster> grunt = test.Add<world::Monster>("grunt", "monster", {50, 0, 0});

  // The action is forced, so that a second strike starts anew even while the first is still being
  // played.
  void Strike(int ticks = 4) {
    hero->PlayAction("attack0", {.angle = 0, .force = true, .times = 0});
    test.Tick(ticks);
  }
};

TEST(Blows, CostLifePushAndMakeHimFlinch) {
  Duel duel;
  int hits = 0;
  // The hit is reported to the one who strikes; the report names the one who was struck.
  const auto listening = duel.hero->Listen(WorldEvent::HIT, [&](base::Event& event) {
    const auto& report = static_cast<world::HitReport&>(event);
    EXPECT_EQ(&report.defencer, duel.grunt.get());
    EXPECT_NEAR(report.blow.attackPos->y, 50, 1);
    ++hits;
  });
  duel.Strike();
  EXPECT_EQ(hits, 1);
  EXPECT_EQ(duel.grunt->action(), "hit");
  // He is turned to face the hero, and the push takes him the other way, from 50 to beyond 55.
  EXPECT_EQ(duel.grunt->angle(), 180);
  EXPECT_GT(duel.grunt->x(), 55);
  const double lost = 100 - duel.grunt->life();
  // The damage varies a little, so a range is checked here, and the score is compared with what
  // was really lost.
  EXPECT_GE(lost, 20);
  EXPECT_LE(lost, 22);
  EXPECT_EQ(duel.hero->score(), lost);
  EXPECT_EQ(duel.hero->hitTimes(), 1);
  EXPECT_EQ(duel.hero->GetWuShuangScale(), 2.0 / 30);
  EXPECT_EQ(duel.grunt->hitedTimes, 1);
}

TEST(Blows, SpareFriendsTheFallenAndThoseOutOfReach) {
  struct Case {
    const char* name;
    void (*change)(Duel&);
  };
  // Each case changes one thing about a duel that would otherwise end in a hit. The one behind
  // stands only 60 away, so it is the direction that spares him.
  const Case cases[] = {
      {"friend", [](Duel& d) { d.grunt->SetGroupID("master"); }},
      {"spared", [](Duel& d) { d.hero->noAttackGroupID = {"monster"}; }},
      {"far", [](Duel& d) { d.grunt->SetPosition({400, 0, 0}); }},
      {"behind", [](Duel& d) { d.grunt->SetPosition({-60, 0, 0}); }},
      {"invulnerable", [](Duel& d) { d.grunt->isBeAttacked = 0; }},
      {"no boxes", [](Duel& d) { d.grunt->defenceAreaFactor = 0; }},
      {"hidden", [](Duel& d) { d.grunt->SetVisible(false); }},
  };
  for (const Case& one : cases) {
    // A new duel for each case, so that no change carries over into the next.
    Duel duel;
    one.change(duel);
    duel.Strike();
    EXPECT_EQ(duel.grunt->life(), 100) << one.name;
  }
}

TEST(Blows, KillOnceAndTheLastPoseIsReported) {
  Duel duel;
  duel.grunt->SetLife(5);
  int dead = 0, unmarked = 0;
  const auto listening = duel.grunt->Listen(WorldEvent::DIE, [&](base::Event&) { ++dead; });
  const auto marks = duel.grunt->Listen(WorldEvent::HIDE_ATTACK_ARRANGE,
                                        [&](base::Event&) { ++unmarked; });
  duel.grunt->ShowAttackRange(2, "attack0");
  duel.Strike();
  EXPECT_EQ(duel.grunt->life(), 0);
  EXPECT_EQ(unmarked, 1) << "the blow that he had announced does not come";
  // The score is the 5 life he had left, not the full force of the blow, and 100 for the kill.
  EXPECT_EQ(duel.hero->score(), 105);
  // His input is switched off as soon as he is struck down, before the fall is over.
  EXPECT_FALSE(duel.grunt->input()->isActive());
  duel.test.Tick(5);
  EXPECT_EQ(dead, 1);
  EXPECT_EQ(duel.grunt->action(), "lie");
  // A blow at one who already lies there brings neither life nor a second kill.
  duel.Strike();
  EXPECT_EQ(duel.hero->score(), 105);
}

// Dying ends the way he was on: the 500 he was sent to must not draw him further while he falls.
TEST(Blows, WhoDiesWhileHeRunsFallsWhereHeIs) {
  Duel duel;
  duel.hero->MoveTo({500, 0, 0});
  duel.test.Tick(2);
  const double x = duel.hero->x();
  EXPECT_GT(x, 0);
  duel.hero->SetDie();
  duel.test.Tick(2);
  EXPECT_EQ(duel.hero->x(), x);
}

TEST(Blows, WhoHasNoWayToFallIsReportedAtOnce) {
  TestWorld test;
  // This role has no action for dying, so there is no last frame that could report the death.
  // SetDie must do it itself, which is why no tick follows.
  test.Role("statue", R"({"readySide":{"frames":2}})");
  const auto statue = test.Add("statue", "monster", {}, "statue");
  int dead = 0;
  const auto listening = statue->Listen(WorldEvent::DIE, [&](base::Event&) { ++dead; });
  statue->SetDie();
  EXPECT_EQ(dead, 1);
}

TEST(Blows, WhoIsFrozenInAPoseDiesAllTheSame) {
  Duel duel;
  // The same first and last frame make a pose that does not run on by itself.
  duel.grunt->PlayAction("hit", {.beginFrame = 2, .endFrame = 2});
  // The factor applies to the original speed. Multiplying the current one would leave it at 0 for
  // good.
  duel.grunt->SetSpeedFactor(0);
  duel.grunt->SetSpeedFactor(1);
  EXPECT_EQ(duel.grunt->speed, duel.grunt->maxSpeedOrg);
  int dead = 0;
  const auto listening = duel.grunt->Listen(WorldEvent::DIE, [&](base::Event&) { ++dead; });
  duel.grunt->SetDie();
  duel.test.Tick(1);
  // A second order to die during the fall must neither begin it again nor report it twice.
  duel.grunt->SetDie();
  duel.test.Tick(3);
  EXPECT_EQ(dead, 1);
}

TEST(Blows, WhoFallsDoesItToTheEndWhateverHeIsTold) {
  // Each entry is something that could break off the fall or stretch it out. It is told to him one
  // tick after his life has gone to 0.
  const struct {
    const char* what;
    void (*tell)(world::Monster&);
  } cases[] = {
      {"another action", [](world::Monster& m) { m.PlayAction("attack0", {.force = true}); }},
      {"the same one, for ever",
       [](world::Monster& m) { m.PlayAction("die", {.beginFrame = -1}); }},
      {"a pose", [](world::Monster& m) { m.PlayAction("die", {.beginFrame = 1, .endFrame = 1}); }},
      {"a jump", [](world::Monster& m) { m.FrameJump({{.action = "hit"}}); }},
      {"that he is well", [](world::Monster& m) { m.ChangeLife(100); }},
      {"the way to go",
       [](world::Monster& m) {
         m.MoveTo({900, 0, 0}, {.forceAction = true});
       }},
      {"the last action of a buffer", [](world::Monster& m) {
         // Taking this buffer away would play its closing action, which must not replace the fall.
         auto buffer = MakeRef<world::Buffer>();
         buffer->id = "stun";
         buffer->effect = base::ParseJson(R"({"overAction":"readySide"})");
         m.AddBuffer(buffer);
         m.DelBuffer("stun");
       }}};
  for (const auto& [what, tell] : cases) {
    Duel duel;
    int dead = 0;
    const auto listening = duel.grunt->Listen(WorldEvent::DIE, [&](base::Event&) { ++dead; });
    duel.grunt->ChangeLife(0);
    duel.test.Tick(1);
    tell(*duel.grunt);
    EXPECT_EQ(duel.grunt->action(), "die") << what;
    duel.test.Tick(10);
    EXPECT_EQ(dead, 1) << what;
    // ChangeLife does not heal one who is falling; only SetLife, further down, brings him back.
    EXPECT_EQ(duel.grunt->life(), 0) << what;
    EXPECT_EQ(duel.grunt->x(), 50) << what;
    duel.grunt->SetLife(100);  // he is brought back
    // After that he obeys again, so the lock on his actions has to go with the death.
    EXPECT_TRUE(duel.grunt->PlayAction("attack0", {.force = true})) << what;
  }
}

TEST(Blows, TheSameSeedGivesTheSameFight) {
  std::vector<double> lives[2];
  for (auto& life : lives) {
    // A new world for each round starts the random numbers over. Critical hits at 50 make the
    // outcome depend on them.
    Duel duel;
    duel.hero->crit = 50;
    duel.hero->critFactor = 1.5;
    for (int i = 0; i < 4; ++i) {
      // Each blow pushes him away, so he is put back within reach for the next one.
      duel.grunt->SetPosition({50, 0, 0});
      duel.Strike(8);
      life.push_back(duel.grunt->life());
    }
  }
  EXPECT_EQ(lives[0], lives[1]);
}

// Carrier and carried point at each other, and both links must go together. The test sets the
// hero's side by hand, and BeCatch sets the other.
TEST(Catching, HeIsCarriedUntilTheCarrierIsHit) {
  Duel duel;
  duel.hero->catchSlave = duel.grunt.get();
  duel.grunt->BeCatch(*duel.hero, {30, 20, 0});
  duel.test.Tick(2);
  EXPECT_EQ(duel.grunt->place(), (common::Vector{30, 20, 0}));
  // Harm that comes from a buffer does not loosen the grip; an ordinary hit of the same size does.
  duel.hero->Hited({.life = 1, .buffer = true});
  EXPECT_TRUE(duel.hero->catchSlave);
  duel.hero->Hited({.life = 1});
  EXPECT_FALSE(duel.hero->catchSlave);
  EXPECT_FALSE(duel.grunt->catchMaster);
  duel.test.Tick(8);
  // Let go at a height of 20, he has come down to the ground within 8 ticks.
  EXPECT_EQ(duel.grunt->y(), 0);
}

TEST(Catching, ABlowTakesHimAndHeFallsWhenTheCarrierGoes) {
  TestWorld test;
  // The grab has its area at frame 1, reaching from 0 to 90, so the hero at 50 is inside it.
  test.Role("wrestler", R"({"readySide":{"frames":4},"catchReadySide":{"frames":4},
      "grab":{"frames":4,"catch":1,"at":{"1":{"catchOffsetX":30,"catchOffsetY":40,
          "attack_area":[{"x":0,"y":0,"z":-40,"width":90,"height":80,"depth":80}]}}}})");
  const auto hero = test.Add<world::Master>("hero", "master", {50, 0, 0});
  const auto wrestler = test.Add<world::Monster>("wrestler", "monster", {}, "wrestler");
  wrestler->PlayAction("grab", {.angle = 0, .times = 0});
  test.Tick(2);
  // Being caught costs no life. It moves him from 50 to the offsets of the frame, 30 along and 40
  // up, and takes his input away.
  EXPECT_EQ(hero->life(), 100);
  ASSERT_EQ(wrestler->catchSlave.get(), hero.get());
  EXPECT_EQ(hero->place(), (common::Vector{30, 40, 0}));
  EXPECT_FALSE(hero->input()->isActive());
  // The carrier leaves the scene without letting go. The one he carried must still be freed, fall
  // and get his input back, or he would hang in the air for good.
  test.world.scene.RemoveObject("wrestler");
  test.Tick(8);
  EXPECT_EQ(hero->y(), 0);
  EXPECT_TRUE(hero->input()->isActive());
}

TEST(Catching, TheFirstWithinReachWhoCanBeCaughtIsCaught) {
  const struct {
    const char* who;
    double firstX;
    int firstCan;
    // The area ends at 90, so the second at 50 and the third at 60 are always within reach, and
    // what changes is whether the first can be taken at all.
    const char* caught;
  } cases[] = {{"one far away cannot be caught", 900, 0, "second"},
               {"the first cannot be caught", 40, 0, "second"},
               {"another stands behind the caught one", 40, 1, "first"}};
  for (const auto& [who, firstX, firstCan, caught] : cases) {
    TestWorld test;
    test.Role("wrestler", R"({"readySide":{"frames":4},"catchReadySide":{"frames":4},
        "grab":{"frames":4,"catch":1,"at":{"1":{
            "attack_area":[{"x":0,"y":0,"z":-40,"width":90,"height":80,"depth":80}]}}}})");
    const auto wrestler = test.Add<world::Master>("wrestler", "master", {}, "wrestler");
    test.Add<world::Monster>("first", "monster", {firstX, 0, 0})->isBeCatch = firstCan;
    test.Add<world::Monster>("second", "monster", {50, 0, 0});
    test.Add<world::Monster>("third", "monster", {60, 0, 0});
    wrestler->PlayAction("grab", {.angle = 0, .times = 0});
    test.Tick(2);
    ASSERT_TRUE(wrestler->catchSlave) << who;
    EXPECT_EQ(wrestler->catchSlave->id, caught) << who;
    // One grab takes one man: the others in the area are not counted as hits.
    EXPECT_EQ(wrestler->hitTimes(), 1) << who;
    EXPECT_TRUE(wrestler->input().as<HandDriver>()->hasHit) << who;
  }
}

TEST(Projectiles, AreGoneAfterTheirFirstHit) {
  // The second shooter is not in the scene. His bullet must hit and vanish all the same, without
  // anyone to credit.
  for (const char* shooter : {"hero", "nobody"}) {
    Duel duel;
    const auto bullet = duel.test.Add<world::Bullet>("bullet", "master", {10, 0, 0});
    bullet->masterID = shooter;
    bullet->PlayAction("attack0", {.angle = 0, .times = 0});
    duel.grunt->SetLife(1);
    duel.test.Tick(4);
    EXPECT_FALSE(bullet->valid()) << shooter;
    EXPECT_EQ(duel.grunt->life(), 0) << shooter;
    const bool isHis = shooter == duel.hero->id;
    EXPECT_EQ(duel.hero->hitTimes(), isHis ? 1 : 0);
    // The grunt had 1 life left, so it is 1 for the hit and 100 for the kill.
    EXPECT_EQ(duel.hero->score(), isHis ? 101 : 0) << "for the hit and the kill";
  }
}

TEST(Buffers, ChangeStrengthWhileTheyAreHeld) {
  Duel duel;
  // The time is given in ticks, and 0 means without end. For a periodic buffer it is the length of
  // one period, and periods says how many there are.
  const auto make = [](const char* id, world::Buffer::Mode mode, const char* attri, char op,
                       double value, int frames, int periods = 0) {
    auto buffer = MakeRef<world::Buffer>();
    buffer->id = id;
    buffer->mode = mode;
    buffer->action = {{attri, op, value}};
    buffer->leftTime = buffer->leftTimeOrg = frames;
    buffer->leftNum = periods;
    return buffer;
  };
  duel.hero->AddBuffer(make("rage", world::Buffer::kStats, "attack", '*', 0.5, 3));
  // The factor is a share to be added: 30 + 30 * 0.5 = 45.
  EXPECT_EQ(duel.hero->attack, 45);
  duel.test.Tick(3);
  EXPECT_EQ(duel.hero->attack, 30);

  const auto poison = make("poison", world::Buffer::kPeriodic, "life", '+', -60, 2, 3);
  // This takes the place of the usual 100 for a kill.
  poison->killScore = 7;
  poison->attacker = duel.hero.get();
  duel.grunt->AddBuffer(poison);
  duel.test.Tick(2);
  // One period of 2 ticks has passed: 100 - 60 = 40. The second period kills him, and the third
  // finds him dead.
  EXPECT_EQ(duel.grunt->life(), 40);
  duel.test.Tick(6);
  EXPECT_EQ(duel.grunt->life(), 0);
  EXPECT_EQ(duel.hero->score(), 7);  // once, though the poison goes on

  // Of two by one name each ends in its own time.
  duel.hero->AddBuffer(make("sting", world::Buffer::kPeriodic, "life", '+', -1, 3, 2));
  duel.hero->AddBuffer(make("sting", world::Buffer::kPeriodic, "life", '+', -10, 1, 2));
  duel.test.Tick(50);
  // The first takes 1 twice and the second 10 twice, 22 in all. Had the second replaced the first,
  // it would be 20.
  EXPECT_EQ(duel.hero->life(), duel.hero->maxLife() - 22);
  EXPECT_EQ(duel.hero->buffers().size(), 0u);

  auto antidote = make("antidote", world::Buffer::kStats, "defence", '+', 1, 0);
  // The new buffer drives out those it names, so the endless rage added next is gone and just one
  // buffer is left.
  antidote->cover = {"rage"};
  duel.hero->AddBuffer(make("rage", world::Buffer::kStats, "attack", '+', 5, 0));
  duel.hero->AddBuffer(antidote);
  duel.test.Tick(50);
  EXPECT_EQ(duel.hero->buffers().size(), 1u);  // without a length it stays
  EXPECT_EQ(duel.hero->defence, 11);
}

TEST(Buffers, OfTheTableAreWorthTheSameWhenALevelGivesThem) {
  Duel duel;
  duel.test.world.fight.SetBufferConfig(base::ParseJson(R"({"rage":{"id":"rage","mode":1,"time":3,
      "target":"attack","action":[{"attri":"attack","op":"+","value":"attack.attack+defence.defence"}]}})"));
  duel.test.world.fight.GiveBuffer("rage", *duel.hero);
  // The value is worked out from his own figures, 30 + 10 = 40, and added to his attack of 30.
  EXPECT_EQ(duel.hero->attack, 70);
  // The table has no such buffer, so nothing may happen and nothing may be thrown.
  duel.test.world.fight.GiveBuffer("calm", *duel.hero);
  duel.test.Tick(3);
  EXPECT_EQ(duel.hero->attack, 30);
}

TEST(SpecialMode, RaisesHimForAWhileAndLeavesNothingBehind) {
  Duel duel;
  world::Master& hero = *duel.hero;
  hero.wushuangTime = 10;
  hero.AddWuShuangValue(100);
  EXPECT_EQ(hero.GetWuShuangScale(), 1);
  hero.SetWushuang(1);
  // Entering the mode uses up the whole gauge.
  EXPECT_EQ(hero.GetWuShuangScale(), 0);
  EXPECT_EQ(hero.attack, 45);
  EXPECT_EQ(hero.defence, 10);  // the table says nothing of it
  EXPECT_EQ(hero.frameRate, 2);
  auto buffer = MakeRef<world::Buffer>();
  buffer->mode = world::Buffer::kStats;
  buffer->leftTimeOrg = buffer->leftTime = 2;
  hero.AddBuffer(buffer);
  // Adding a buffer works out his strength again. The bonus must be in it exactly once: 45,
  // neither 30 nor 67.5.
  EXPECT_EQ(hero.attack, 45);  // what he is worth was worked out anew
  EXPECT_EQ(hero.defence, 10);
  // One tick more than the mode lasts. The buffer ran out on the way, so strength was worked out
  // again in between, and still the old values come back.
  duel.test.Tick(11);
  EXPECT_EQ(hero.wushuang(), 0);
  EXPECT_EQ(hero.attack, 30);
  EXPECT_EQ(hero.defence, 10);
  EXPECT_EQ(hero.frameRate, 1);
  EXPECT_EQ(hero.playAttacked, 1);
}

TEST(Coins, ArePickedUpWhereHeWalks) {
  Duel duel;
  duel.test.Role("coin", R"({"readySide":{"frames":2},"die":{"frames":2}})");
  const auto coin = duel.test.Add<world::Gold>("coin", "coin", {400, 0, 0}, "coin");
  coin->SetScore(50);
  duel.test.Tick(2);
  EXPECT_GT(coin->life(), 0);
  // Only 10 away from the coin. Nobody strikes it; being near is enough to take it and its score.
  duel.hero->SetPosition({390, 0, 0});
  duel.test.Tick(2);
  EXPECT_EQ(coin->life(), 0);
  EXPECT_EQ(duel.hero->score(), 50);

  world::CoinChime chime;
  // The arguments are the time, the longest gap and the number of sounds. With two sounds the
  // index runs 0, 1 and begins again at 0.
  EXPECT_EQ(chime.Next(1000, 500, 2), 0);
  EXPECT_EQ(chime.Next(1100, 500, 2), 1);
  EXPECT_EQ(chime.Next(1200, 500, 2), 0);
  EXPECT_EQ(chime.Next(1300, 500, 2), 1);
  EXPECT_EQ(chime.Next(2000, 500, 2), 0);
}

TEST(Fights, TheirTableLeavesWhatItLacksToItsReaders) {
  TestWorld test(60);
  test.world.fight.SetFightConfig(base::ParseJson(R"({"attackPeriod": 8})"));
  const base::Value& config = test.world.fight.fightConfig();
  // A world made with 60 doubles the 8 of the table, so that the period lasts as long as before.
  EXPECT_EQ(config["attackPeriod"].toInt(), 16);
  // What the table lacks is not filled in, so each reader gets the default it passes itself.
  EXPECT_EQ(config["skillWaitFrame"].numberOr(7), 7);
}

}  // namespace
