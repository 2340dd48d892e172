// One hero's screen, as it is played from the hub.
#include "base/codec/json.h"
#include "tests/heroes/heroes_game.h"

namespace {

// A new player has 5000 gold and a stroke costs 100, so his gold goes to 4900, 4800 and 4700.
// Waiting for the exact sum makes sure that one stroke is paid before the next is tapped. The
// third one completes the level: the stored level becomes 1 and the experience starts again at 0.
TEST(Role, ThreeStrokesRaiseAClothing) {
  HeroesGame test;
  ASSERT_TRUE(test.ComeHome());
  ASSERT_TRUE(test.Open(SfConfig::HEAD, core::STATE_ROLE));
  test.Save("role");
  const std::string worn = test.Own("1.roles.role0.dress.dress0.id").toText();
  ASSERT_TRUE(test.Tap("btn_improve"));
  test.Step(20);
  test.Save("forge");
  for (int stroke = 1; stroke <= 3; ++stroke) {
    ASSERT_TRUE(test.Tap("sureBtn")) << stroke;
    ASSERT_TRUE(test.Until([&] { return test.Gold() == 5000 - 100 * stroke; }, 0.2)) << stroke;
    test.Step(12);
    if (stroke == 1) test.Save("forging");
  }
  EXPECT_EQ(test.Own("1.roles.role0.dress.dress0.level").toInt(), 1);
  EXPECT_EQ(test.Own("1.roles.role0.dress.dress0.exp").toInt(), 0);
  test.Step(10);
  test.Save("levelup");
  EXPECT_TRUE(test.Shows("clothesLevelup") || test.Shows("+10"));
  // He has read it, and the bars climb.
  EXPECT_TRUE(test.Shows("260"));
  // This tap answers the news of the new level and is no fourth stroke.
  ASSERT_TRUE(test.Tap("sureBtn"));
  test.Step(12);
  test.Save("climbing");
  test.Step(40);
  EXPECT_FALSE(test.Shows("sureBtn"));
  // The level is stored as 1 and goes with LV2 on the screen.
  EXPECT_TRUE(test.Shows("LV2") && test.Shows("+10"));
}

TEST(Role, AnOutfitIsTriedOnBoughtAndWorn) {
  HeroesGame test({.newcomer = R"({"0":{"gameMoney":9000,"guideRemember":{"first":1}}})"});
  ASSERT_TRUE(test.ComeHome());
  ASSERT_TRUE(test.Open(SfConfig::HEAD, core::STATE_ROLE));
  // A tap on a clothing shows it on him, and what he owns stays as it was until he pays.
  ASSERT_TRUE(test.Tap("dress1"));
  test.Step(60);
  test.Save("outfit");
  ASSERT_TRUE(test.Tap("btn_buy"));
  // The outfit costs 6000: of 9000 gold 3000 is left.
  ASSERT_TRUE(test.Until([&] { return test.Gold() == 3000; }, 0.2));
  EXPECT_TRUE(test.HearsThatHeBought());
  test.Step(5);
  EXPECT_TRUE(test.Shows("btn_improve"));
  // He goes in what he has on, and his old clothing hangs in the wardrobe.
  test.Tap("close");
  const auto worn = [&] { return test.Own("1.roles.role0.dress.dress0.id").toText(); };
  // Buying alone does not dress him. Closing the screen sends the change, so the test has to wait
  // for it in the player's data.
  ASSERT_TRUE(test.Until([&] { return worn() == "fas2"; }, 0.2));
  // The two have changed places: fas2 is in dress0, and fas0 lies in slot f1 of the wardrobe.
  EXPECT_EQ(test.Own("2.fas.f1.id").toText(), "fas0");
  ASSERT_TRUE(test.Until([&] { return test.game.facade.curState() == core::STATE_HOUSE; }, 0.2));
  EXPECT_TRUE(test.Until([&] { return test.Stands(); }, 0.2));

  // The other outfit costs diamonds, which he lacks.
  ASSERT_TRUE(test.Open(SfConfig::HEAD, core::STATE_ROLE));
  ASSERT_TRUE(test.Tap("dress2"));
  ASSERT_TRUE(test.Tap("btn_buy"));
  ASSERT_TRUE(test.Until([&] { return !test.message().empty(); }, 0.2));
  // Just the word for diamonds is looked for, so the rest of the sentence may change.
  EXPECT_NE(test.Read().find("钻石"), std::string::npos);
}

// The text says that the chest of the first chapter holds the clothing. Neither a price nor a
// button may stand beside it. Going back to dress1 then shows that the hint goes away and the
// button to buy returns.
TEST(Role, WhatIsNotSoldSaysWhereItLies) {
  HeroesGame test({.newcomer = R"({"0":{"guideRemember":{"first":1}}})"});
  ASSERT_TRUE(test.ComeHome());
  ASSERT_TRUE(test.Open(SfConfig::HEAD, core::STATE_ROLE));
  ASSERT_TRUE(test.Tap("dress3"));
  test.Step(60);
  test.Save("chest");
  EXPECT_TRUE(test.Shows("第一章的宝箱里有它"));
  EXPECT_FALSE(test.Shows("btn_buy") || test.Shows("moneyVal") || test.Shows("btn_improve"));
  ASSERT_TRUE(test.Tap("dress1"));
  EXPECT_TRUE(test.Shows("btn_buy"));
  EXPECT_FALSE(test.Shows("chestName"));
}

// What is shown pays, and therefore is put on.
TEST(Role, EachClothingHasSoulsOfItsOwn) {
  // The worn fas0 has 1 soul and fas2 in the wardrobe has 5, while the first level of the skill
  // costs 3. So fas0 cannot pay, but fas2 can and keeps 5 - 3 = 2. Fas0 takes its place in f1 with
  // its 1 soul untouched.
  HeroesGame test({.newcomer = R"({"0":{"guideRemember":{"first":1}},
      "1":{"roles":{"role0":{"dress":{"dress0":{"soul":1}}}}},
      "2":{"fas":{"f1":{"id":"fas2","soul":5}}}})"});
  ASSERT_TRUE(test.ComeHome());
  ASSERT_TRUE(test.Open(SfConfig::HEAD, core::STATE_ROLE));
  ASSERT_TRUE(test.Tap("btnHelpJueji"));
  test.Step(20);
  test.Save("no_souls");
  EXPECT_TRUE(test.Shows("不足"));
  const auto lacking = test.where.Is("frame_0");
  ASSERT_TRUE(lacking);
  // The hint is looked at while the finger is still down, so press and release are separate here.
  // The release has to come before the next tap.
  test.driver.Press(*lacking);
  test.Step(15);
  test.Save("where_souls_are");
  EXPECT_TRUE(test.Shows("战魂X3\n关卡"));
  test.driver.Release(*lacking);
  ASSERT_TRUE(test.Tap("cancelBtn"));
  test.Step(20);
  // The same box now reckons with the souls of the clothing that is shown, not of the one he
  // wears.
  ASSERT_TRUE(test.Tap("dress1") && test.Tap("btnHelpJueji"));
  test.Step(20);
  test.Save("souls");
  EXPECT_FALSE(test.Shows("不足"));
  ASSERT_TRUE(test.Tap("sureBtn"));
  ASSERT_TRUE(test.Until([&] { return test.Own("1.roles.role0.ssL").toInt() == 1; }, 0.2));
  const base::Value worn = test.Own("1.roles.role0.dress.dress0");
  EXPECT_EQ(worn["id"].toText() + " " + worn["soul"].toText(), "fas2 2");
  EXPECT_EQ(test.Own("2.fas.f1.soul").toInt(), 1);
}

TEST(Role, ASkillIsPaidWithTheSoulsOfWhatHeWears) {
  HeroesGame test({.newcomer = R"({"0":{"guideRemember":{"first":1}},
      "1":{"roles":{"role0":{"wsL":4,"dress":{"dress0":{"soul":3}}}}}})"});
  ASSERT_TRUE(test.ComeHome());
  // A table with half seconds, a gap, and a fifth cost, which has no place in the box.
  const base::Value skill = test.Table("roleCon")["role0"]["skillLevelUpCon"]["ssL"];
  // A Value made from another one refers to the same record, so setting through the temporary
  // changes the game's own table. This has to happen before the screen opens and reads it.
  base::Value(skill["levelSection"]).Set("0", 7.5);
  base::Value(skill["n0"]["need"]).Push("");
  for (int more = 0; more < 3; ++more) {
    base::Value(skill["n0"]["need"]).Push(base::ParseJson(R"({"type":0,"num":1})"));
  }
  // This cost asks for 1000000, and yet the skill is learnt below.
  base::Value(skill["n0"]["need"]).Push(base::ParseJson(R"({"type":0,"num":1000000})"));
  ASSERT_TRUE(test.Open(SfConfig::HEAD, core::STATE_ROLE));
  EXPECT_TRUE(test.Shows("7.5秒"));
  EXPECT_FALSE(test.Shows("arrow0")) << "nothing above the last level";
  ASSERT_TRUE(test.Tap("dress1")) << "he only tries it on";
  ASSERT_TRUE(test.Tap("btnHelpJueji"));
  test.Step(20);
  // The empty entry among the costs must not turn up as a 0.
  EXPECT_FALSE(test.Shows("0"));
  ASSERT_TRUE(test.Tap("sureBtn"));
  ASSERT_TRUE(test.Until([&] { return test.Own("1.roles.role0.ssL").toInt() == 1; }, 0.2));
  // He does not own the dress1 that he tries on, so the worn clothing pays: 3 - 3 = 0.
  EXPECT_EQ(test.Own("1.roles.role0.dress.dress0.soul").toInt(), 0);
  EXPECT_TRUE(test.Shows("arrow1"));
}

// On a server that gives it away, and has fewer clothes.
TEST(Role, WhatCostsNothingIsForgedAndLearntToo) {
  // Empty cost lists must not be taken for something that cannot be bought. The test looks at the
  // requests that go out, not at what the server makes of them.
  HeroesGame test;
  ASSERT_TRUE(test.ComeHome());
  base::Value(test.Table("propsExCon")["dress0_0"]).Set("cost", base::Value::List());
  base::Value(test.Table("roleCon")["role0"]["skillLevelUpCon"]["ssL"]["n0"])
      .Set("need", base::Value::List());
  // With two clothes in the list the place dress3 has nothing in it, and a tap on it brings a
  // message instead.
  base::Value(test.Table("roleCon")["role0"]).Set("dress", base::ParseJson(R"(["fas0","fas2"])"));
  std::set<std::string> asked;
  test.http->onFetch = [&](const platform::net::Request& request) {
    // The first field of the form carries the number of the call. Requests without a form are
    // passed over, since front() needs at least one field.
    if (!request.form.empty()) asked.insert(request.form.front().second);
  };
  ASSERT_TRUE(test.Open(SfConfig::HEAD, core::STATE_ROLE));
  ASSERT_TRUE(test.Tap("dress3"));
  EXPECT_EQ(test.Read(), test.game.configuration.text("role", "emptyPlace"));
  for (const auto& [button, call] : {std::pair("btn_improve", "1304"), {"btnHelpJueji", "244"}}) {
    ASSERT_TRUE(test.Tap(button)) << button;
    test.Step(20);
    ASSERT_TRUE(test.Tap("sureBtn")) << button;
    EXPECT_TRUE(test.Until([&] { return asked.contains(call); }, 0.1)) << button;
    // An answer may bring a message, which has to be closed before the box beneath it can be
    // cancelled.
    test.Read();
    test.Tap("cancelBtn");
    test.Step(20);
  }
}

// Where a tutorial may lead after a fight: the hub is built anew behind the screen.
TEST(Role, WaitsForTheHub) {
  HeroesGame test;
  ASSERT_TRUE(test.ComeHome());
  for (const int before : {core::STATE_GAME, core::STATE_MAP}) {
    // The idle state takes the hub down, so that the hero's screen is asked for before a hub
    // stands ready.
    test.game.SetState(core::STATE_IDLE);
    test.Step(2);
    test.game.SetState(before);
    test.Step(2);
    test.game.SetState(core::STATE_ROLE);
    EXPECT_TRUE(test.Until([&] { return test.Shows("btn_improve"); }, 0.1)) << before;
    EXPECT_EQ(test.message(), "");
    test.Step(30);
    test.Save("role_after_" + std::to_string(before));
  }
}

// What he forges in the wardrobe makes him stronger for good, once he wears it.
TEST(Role, WhatIsForgedInTheWardrobeIsPutOnForItsGain) {
  HeroesGame test({.newcomer = R"({"0":{"guideRemember":{"first":1}},
      "2":{"fas":{"f1":{"id":"fas2"}}}})"});
  ASSERT_TRUE(test.ComeHome());
  ASSERT_TRUE(test.Open(SfConfig::HEAD, core::STATE_ROLE));
  const int before = test.Own("1.roles.role0.atk").toInt();
  ASSERT_TRUE(test.Tap("dress1"));
  ASSERT_TRUE(test.Tap("btn_improve"));
  test.Step(20);
  for (int stroke = 1; stroke <= 3; ++stroke) {
    ASSERT_TRUE(test.Tap("sureBtn")) << stroke;
    ASSERT_TRUE(test.Until([&] { return test.Gold() == 5000 - 100 * stroke; }, 0.2)) << stroke;
    test.Step(12);
  }
  // Nobody taps close here: the gain in attack arrives because the third stroke also puts the
  // clothing on him.
  ASSERT_TRUE(test.Until([&] { return test.Own("1.roles.role0.atk").toInt() > before; }, 0.2));
  const base::Value worn = test.Own("1.roles.role0.dress.dress0");
  EXPECT_EQ(worn["id"].toText(), "fas2");
  EXPECT_EQ(worn["existFixProperty"].toInt(), 0);
  EXPECT_TRUE(test.message().empty());
}

}  // namespace
