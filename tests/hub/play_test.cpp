// The hub as it is played, against a real server.
#include "tests/hub/hub_game.h"

#include "base/codec/json.h"
#include "core/module_parts.h"
#include "hub/data/stamina.h"
#include "net/loads/texture_restore.h"

namespace {

using base::Value;
using core::ModuleConfige::map;

// Plays the hub through a HubGame: a test signs in, taps, swipes or feeds updates as the server
// would send them, lets steps pass, and then reads the hero's clip, the texts on screen, the
// message and the state of the facade. Changes to a table are followed by Rebuild where the hub
// has to be set up anew from them. Until waits for something that takes an unknown number of
// steps, while Step marks a moment at which a thing must or must not have happened. Empty adds
// nothing to BaseUi and stands in as the screen of the map where a test goes there.
struct Empty : core::BaseUi {
  using BaseUi::BaseUi;
};

TEST(Hub, HeroesAnswerGetBoredAndChange) {
  HubGame test({.newcomer = HubGame::kTwoHeroes});
  ASSERT_TRUE(test.ComeHome());
  test.Step(60);
  test.Save("hub");
  EXPECT_TRUE(test.Shows("5000"));

  test.TapHero();
  EXPECT_EQ(test.Clip(), "touch1");
  ASSERT_TRUE(test.Until([&] { return test.Stands(); }));
  // Thirty steps make a second, so this is five seconds and five steps to spare, counted from the
  // moment he stands again after the touch.
  test.Step(5 * 30 + 5);
  EXPECT_EQ(test.Clip(), "idle1");

  // While he does something a swipe waits; the last one counts, and none during a run.
  const HubGame::Mesh* first = test.Hero();
  test.SwipeHero();
  EXPECT_EQ(test.Clip(), "idle1");
  ASSERT_TRUE(test.Until([&] { return test.Clip() == "runLeft"; }));
  // Collects where the hero is after each step. A swipe back goes before every one of these steps,
  // so a run that listened to them would not end on the expected positions.
  std::vector<int> way;
  while (!test.Stands() && way.size() < 300) {
    test.SwipeHero(HubGame::kBack);
    test.Step();
    // There may be no hero at a given moment, hence the check. Positions are cut to whole numbers
    // and a repeated one is kept once, so the list holds movement and not time.
    if (test.Hero() && (way.empty() || way.back() != int(test.Hero()->x))) {
      way.push_back(int(test.Hero()->x));
    }
  }
  // Only the addresses are compared. The first hero may be gone by now, so his pointer is not to
  // be followed.
  EXPECT_NE(test.Hero(), first);
  // The newcomer slows down as he arrives: his steps shrink from 31 (122 to 91) through 25, 20 and
  // 16 down to 2 (-17 to -19), and a last one of 11 sets him at -30.
  const std::vector<int> in = {122, 91, 66, 46, 30, 18, 8, 0, -6, -10, -14, -17, -19, -30};
  // This has to stop the test, since the next line goes 14 entries back from the end and would
  // leave a shorter list.
  ASSERT_GT(way.size(), in.size());
  EXPECT_EQ(std::vector<int>(way.end() - int(in.size()), way.end()), in);
  test.Save("second");
}

TEST(Hub, ArrowsBesideTheHeroTurnToTheNextOneOfTheirSide) {
  // The hero runs away from the arrow that was tapped: the left one sends him right, the right one
  // left.
  const std::pair<std::string_view, const char*> sides[] = {{SfConfig::HERO_LEFT, "runRight"},
                                                            {SfConfig::HERO_RIGHT, "runLeft"}};
  for (const auto& [arrow, runs] : sides) {
    // A new game for each arrow, so that the second is not tried on a hub that the first has
    // already changed.
    HubGame test({.newcomer = HubGame::kTwoHeroes});
    ASSERT_TRUE(test.ComeHome());
    test.Save("arrows");
    test.TapButton(arrow);
    EXPECT_TRUE(test.Until([&] { return test.Clip() == runs; }, 0.1)) << arrow;
    ASSERT_TRUE(test.Until([&] { return test.Stands(); }));
    test.TapButton(arrow);  // it has gone
    test.Step(10);
    EXPECT_NE(test.Clip(), runs) << arrow;
  }
}

TEST(Hub, EachDoorLeadsSomewhereOrSaysWhen) {
  HubGame test;
  // The card in front leads to the map, which needs some screen to open; an empty one is enough to
  // see the state change.
  test.game.Module(map).Ui<Empty>();
  ASSERT_TRUE(test.ComeHome());
  const std::string soon = test.game.configuration.text("house", "soon");
  const struct {
    std::string_view button;
    const char* text;  // of the section "house"
  } kLocked[] = {{SfConfig::HEAD, "soon"},
                 {SfConfig::BAG_BTN, "soon"},
                 {SfConfig::BAOXIANG_BTN, "soon"},
                 {SfConfig::GAME_MONEY, "gameMoneyTip"},
                 {SfConfig::LIFE, "lifeFillAllTip"}};
  // A locked door does two things that are checked together: it gives its own text, and it leaves
  // the player in the house.
  for (const auto& door : kLocked) {
    test.TapButton(door.button);
    EXPECT_EQ(test.Read(), test.game.configuration.text("house", door.text)) << door.button;
    EXPECT_EQ(test.game.facade.curState(), core::STATE_HOUSE);
  }
  test.TapButton(kFrontCard);  // the card in front
  EXPECT_EQ(test.game.facade.curState(), core::STATE_MAP);
  // The view with the hero is switched off under the map and must be on again after the return,
  // with the hero standing in it.
  EXPECT_FALSE(test.ground.device.layers.view->enabled);
  test.TapButton(kFrontCard);
  test.game.SetState(core::STATE_HOUSE);
  test.Step(3);
  EXPECT_TRUE(test.ground.device.layers.view->enabled);
  EXPECT_TRUE(test.Stands());
  // The two states follow each other without a step between them, so what the first one does to
  // the view must not outlast the second.
  for (const int state : {core::STATE_MAIL, core::STATE_DAYMISSION}) test.game.SetState(state);
  EXPECT_TRUE(test.ground.device.layers.view->enabled) << "he stands beside the missions";
}

// It hangs over the lower edge of the bar.
TEST(Hub, TheGreenPlusOpensWhatItStandsAt) {
  HubGame test;
  ASSERT_TRUE(test.ComeHome());
  // An update reads record, path and value, parted by bars: here record 0, field tl, value 10. The
  // panel then shows it as 10/60.
  test.Update({"0|tl|10"});
  // Two things on the screen are called plus. Front finds the one at the hearts, and Is, further
  // down, the one at the diamonds.
  ASSERT_TRUE(test.TapThere(test.where.Front("plus")));
  EXPECT_TRUE(test.Until([&] { return test.Shows("10/60"); }, 0.1)) << "the hearts'";
  // The first panel has to be gone before the second plus is tried, or the tap would land on the
  // panel.
  test.game.backKey.Exit(true);
  test.Step(15);
  ASSERT_TRUE(test.TapThere(test.where.Is("plus")));
  EXPECT_TRUE(test.Until([&] { return test.Shows("¥6"); }, 0.2)) << "the diamonds'";
}

// The own house has no room behind five of its doors; another server's may have.
TEST(Hub, DoorsWithoutRoomsAreNotThere) {
  HubGame test;
  ASSERT_TRUE(test.ComeHome());
  // Not a snapshot: the changes made through this value further down have to reach the table that
  // the hub reads when it is rebuilt.
  const Value doors = test.Table("localPubinfo")["houseBtnOpen"];
  constexpr std::string_view kButtons[] = {SfConfig::MOVIE_BTN, SfConfig::COLLECT_BTN};
  const std::string gifts = test.game.configuration.text("house", "gameMoneyTip");
  // Brings five cards to the front in turn and tells whether one of them gave the activity's text.
  // Read is called for each card, even after a hit, because |= does not cut the evaluation short;
  // so no message is carried over to the next card.
  const auto hasActivities = [&] {
    bool has = false;
    for (int card = 0; card < 5; ++card) {
      test.SwipeCards();
      test.Step(40);
      if (test.message().empty()) test.TapButton(kFrontCard);  // so short a swipe is a tap, too
      has |= test.Read() == gifts;
    }
    return has;
  };
  // A button that cannot be tapped counts as no answer, and then no message is read.
  const auto answers = [&](std::string_view button) {
    return test.TapButton(button) && !test.Read().empty();
  };
  EXPECT_FALSE(answers(SfConfig::TIME_ACTIVITY));
  EXPECT_FALSE(hasActivities());
  test.TapButton(SfConfig::MORE_BTN);
  test.Step(10);
  for (const auto button : kButtons) {
    EXPECT_FALSE(test.Shows(button) || answers(button)) << button;
  }

  // Opens every door of the table. The value is wrapped anew because doors is const, while Set
  // needs one that can be changed.
  for (const std::string& key : doors.keys()) Value(doors[key]).Set("hidden", 0);
  // Replaces the whole entry. With a condition of the type "later" the activity stays locked and
  // answers with the text named in msg, which is how hasActivities recognises its card.
  Value(doors).Set("ACTIVITY",
                   base::ParseJson(R"({"condition": [{"type": "later"}], "msg": "gameMoneyTip"})"));
  test.Rebuild();
  EXPECT_TRUE(answers(SfConfig::TIME_ACTIVITY));
  EXPECT_TRUE(hasActivities());
  test.TapButton(SfConfig::MORE_BTN);
  test.Step(10);
  for (const auto button : kButtons) EXPECT_TRUE(test.Shows(button)) << button;

  // Leaves one card: the fight gets hidden 0 and each other card of the list hidden 1. The row
  // then has to put that one in front without a neighbour to turn to.
  for (const auto& card : SfConfig::scrollBtnConfig) {
    const bool isAlone = card.key == SfConfig::FIGHT_BTN;
    Value(doors).Set(card.key, Value::Record({{"hidden", isAlone ? 0 : 1}}));
  }
  test.Rebuild();
  test.TapButton(kFrontCard);
  EXPECT_NE(test.Read(), "") << "a single card is in front";
}

// His record may change while the card is on its way.
TEST(Hub, TheTutorialPointsAtACardThatIsInFront) {
  HubGame test({.newcomer = HubGame::kTwoHeroes});
  ASSERT_TRUE(test.ComeHome());
  test.Step(200);  // the cards are dim, and lie lower
  Value shown;
  // Keeps a copy of the step as it was when the mask was asked for. As long as it is none, nothing
  // has been pointed at.
  test.game.slots.guide.ShowMask = [&](const Value& step) { shown = step.Clone(); };
  test.game.facade.GetStateItem<core::StateSafeHouse>().guideCfg =
      base::ParseJson(R"({"list": {"cardNowShow": {"showNum": 2}}})");
  test.house().refresh();
  test.Step(2);
  // This update comes two steps after the refresh, while the card still moves. It must neither
  // bring the mask early nor keep it from coming, which the next two checks tell apart.
  test.Update({"0|gameMoney|7"});
  EXPECT_TRUE(shown.isNone());
  ASSERT_TRUE(test.Until([&] { return !shown.isNone(); }));
  const Value& card = shown["list"]["cardNowShow"]["rect"];
  EXPECT_GT(card["width"].toNumber(), 100);
  EXPECT_GT(card["height"].toNumber(), 100);
  // Had the mask been placed while the card was still rising, the card would have moved on in
  // these steps and the two heights would differ.
  test.Step(20);
  EXPECT_EQ(card["y"].toNumber(), test.house().PlaceOf(kFrontCard)->y);
}

// They sink back when nobody uses them, but not from below a guide's arrow.
TEST(Hub, TheCardsStayBrightWhileAGuidePoints) {
  HubGame test({.newcomer = HubGame::kTwoHeroes});
  ASSERT_TRUE(test.ComeHome());
  bool isLed = true;
  // The guide asks this anew each time, so setting isLed to false below ends the guidance without
  // another call.
  test.game.slots.guide.isShown = [&] { return isLed; };
  const auto top = [&] { return HubButton(test.game, kFrontCard)->y; };
  const double bright = top();
  test.Step(400);
  EXPECT_EQ(top(), bright);
  isLed = false;
  // Larger y lies lower on the screen, so the cards have sunk once the front one is more than 5
  // below its bright place.
  EXPECT_TRUE(test.Until([&] { return top() > bright + 5; }, 0.2));
}

TEST(Hub, WhoLeftHisFirstLessonIsToldOnceWhereAllAre) {
  // The record of a player who began the first lesson and left it: both marks are set before he
  // comes home for the first time.
  HubGame test({.newcomer = R"({"0":{"guideRemember":{"first":1,"guideLeft":1}}})"});
  ASSERT_TRUE(test.ComeHome());
  const auto isTold = [&] { return test.Shows(test.game.configuration.text("house", "bookTip")); };
  ASSERT_TRUE(test.Until(isTold, 0.2));
  test.Save("book_tip");
  test.driver.Tap({900, 200});
  test.Step(2);
  EXPECT_FALSE(isTold());
  // A rebuilt hub is the occasion on which a tip that was not remembered would appear again.
  test.Rebuild();
  EXPECT_FALSE(test.Until(isTold, 0.2));
}

// A hero who has come before the step, and a button of the closed menu.
TEST(Hub, TheTutorialPointsAtWhatStandsThereAlready) {
  HubGame test({.newcomer = HubGame::kTwoHeroes});
  ASSERT_TRUE(test.ComeHome());
  test.Step(90);
  Value shown;
  test.game.slots.guide.ShowMask = [&](const Value& step) { shown = step.Clone(); };
  constexpr std::string_view kTargets[] = {SfConfig::CLICK_AREA, "model_next", SfConfig::EMAIL_BTN};
  for (const auto key : kTargets) {
    // Without this the mask of the former target would satisfy the wait for the next one.
    shown = {};
    test.game.facade.GetStateItem<core::StateSafeHouse>().guideCfg =
        Value::Record({{"list", Value::Record({{key, Value::Record()}})}});
    test.house().refresh();
    EXPECT_TRUE(test.Until([&] { return !shown.isNone(); }, 0.05)) << key;
  }
  // The mail button was the last target. In a closed menu it would lie with the menu's own button,
  // so a distance of more than 50 shows that the menu has opened for the guide.
  const auto letters = HubButton(test.game, SfConfig::EMAIL_BTN).value();
  const auto more = HubButton(test.game, SfConfig::MORE_BTN).value();
  EXPECT_GT(std::hypot(letters.x - more.x, letters.y - more.y), 50) << "it has left the menu";
}

TEST(Hub, TheBookAnswersWhereItIsSeen) {
  HubGame test;
  ASSERT_TRUE(test.ComeHome());
  test.Step(60);
  // The first two points lie 67 apart on one vertical line and both must answer. The last one is
  // about as high as the upper edge but 44 further right, and must not.
  const struct {
    HubGame::Place at;
    bool answers;
  } kPlaces[] = {{{366, 494}, true},   // its upper edge
                 {{366, 561}, true},   // and its lower one
                 {{420, 530}, false},  // the floor beside it
                 {{410, 490}, false}};
  for (const auto& place : kPlaces) {
    test.TapAt(place.at);
    EXPECT_EQ(!test.Read().empty(), place.answers) << place.at.x << ", " << place.at.y;
  }
  // Who sleeps has none beside her.
  test.SwipeHero();
  // The percentage is the sign of a sleeper. The point tapped next is the one at the lower edge
  // that has just answered beside the other hero.
  ASSERT_TRUE(test.Until([&] { return test.Shows("0%"); }, 0.2));
  test.TapAt(kPlaces[1].at);
  EXPECT_EQ(test.Read(), "");
}

// The answers for his fight come too late.
TEST(Hub, WhoSignsOutBeforeAPracticeFightCanComeBack) {
  HubGame test;
  // Signs out at once and after one, two and four frames, to meet the start of the fight at
  // different stages. The same game goes through all rounds, so each ComeHome also proves that the
  // sign-out before it left a usable login.
  for (const int frames : {0, 1, 2, 4}) {
    ASSERT_TRUE(test.ComeHome()) << frames;
    test.Step(60);
    test.driver.Tap(HubButton(test.game, SfConfig::XSC_Btn).value());  // the book
    for (int i = 0; i < frames; ++i) test.driver.Step();
    test.game.RestartGame();
    ASSERT_TRUE(test.Until([&] { return test.Shows(HubGame::kQuickStart); })) << frames;
    // Time for late answers to arrive. They must neither leave the loading sign up nor pull the
    // player out of the login.
    test.Step(30);
    EXPECT_FALSE(test.game.loadingTip.isShow()) << frames;
    EXPECT_EQ(test.game.facade.curState(), core::STATE_LOGIN) << frames;
  }
}

// The strip with the chat's last line would run across their panels; its bubble stays.
TEST(Hub, TheChatsLineMakesRoomForOtherScreens) {
  HubGame test;
  ASSERT_TRUE(test.ComeHome());
  const auto shows = [&] { return test.Shows("在这里可以看到聊天室里其他玩家的发言哦~"); };
  ASSERT_TRUE(test.Until(shows));
  test.game.SetState(core::STATE_SHOP);
  test.Step(3);
  EXPECT_FALSE(shows());
  EXPECT_TRUE(test.Shows("chatSpr"));
  test.game.SetState(core::STATE_HOUSE);
  test.Step(3);
  EXPECT_TRUE(shows());
}

TEST(Hub, TheMenuFliesOutAndHome) {
  HubGame test;
  ASSERT_TRUE(test.ComeHome());
  test.TapButton(SfConfig::MORE_BTN);
  test.TapButton(SfConfig::MORE_BTN);  // not heard: they still fly
  test.Step(10);
  EXPECT_EQ(test.message(), "");
  test.Save("menu");
  test.TapButton(SfConfig::SET_BTN);
  EXPECT_EQ(test.game.facade.curState(), core::STATE_GAMESET);
  test.game.SetState(core::STATE_HOUSE);
  test.Step(10);
  test.TapButton(SfConfig::MORE_BTN);
  test.Step(10);
  // With the menu open this tap only closes it. Heard by the card as well, it would have changed
  // the state or left a message.
  test.TapButton(kFrontCard);  // beside: the card behind it is not touched
  test.Step(10);
  EXPECT_EQ(test.game.facade.curState(), core::STATE_HOUSE);
  EXPECT_EQ(test.message(), "");
  test.TapButton(SfConfig::SET_BTN);
  EXPECT_EQ(test.game.facade.curState(), core::STATE_HOUSE) << "it is closed";

  test.TapButton(SfConfig::MORE_BTN);
  test.Step(10);
  // With a menu open the back key is used up by closing it; the tap on the settings afterwards
  // confirms that they are out of reach.
  test.game.backKey.Exit(true);
  test.Step(10);
  EXPECT_EQ(test.message(), "") << "nobody is asked whether he wants to leave the game";
  test.TapButton(SfConfig::SET_BTN);
  EXPECT_EQ(test.game.facade.curState(), core::STATE_HOUSE) << "the key has closed it";

  // The menu takes the place of the chat's line; touching the hero brings it back as well.
  const char* line = "在这里可以看到聊天室里其他玩家的发言哦~";
  test.TapButton(SfConfig::MORE_BTN);
  EXPECT_FALSE(test.Shows(line));
  test.Step(10);
  test.TapHero();
  EXPECT_TRUE(test.Shows(line));
}

// Nothing of an earlier one shows through: neither a hero who has left nor his shadow.
TEST(Hub, NewsThatCameWhileAMessageStoodIsSeenBelowIt) {
  HubGame test;
  ASSERT_TRUE(test.Start() && test.Tap(WholeGame::kQuickStart));
  // The condition also acts: whenever no message stands it adds one, so that the player reaches
  // the house with a message in front of it.
  ASSERT_TRUE(test.Until([&] {
    if (test.message().empty()) test.game.AddMsg("look");
    return test.game.facade.curState() == core::STATE_HOUSE;
  }));
  test.Step(90);
  // Takes the message away. The hub below must by now show what arrived in the meantime, here the
  // mail button in its place outside of the menu.
  test.Read();
  test.Step(30);
  test.TapButton(SfConfig::EMAIL_BTN);
  EXPECT_NE(test.message(), "") << "it stands outside of the menu, and says that nobody is there";
}

TEST(Hub, EachPictureBeginsAnew) {
  HubGame test;
  ASSERT_TRUE(test.ComeHome());
  // The second picture is compared with the fourth. No step passes between them, so nothing has
  // moved and any difference would be a remnant of the picture before.
  test.driver.Picture();
  const auto first = test.driver.Picture();
  test.driver.Picture();
  EXPECT_TRUE(first.rgba == test.driver.Picture().rgba);
}

// The server dresses the next one while the former one still runs out.
TEST(Hub, AnotherDressDuringARunEndsWell) {
  HubGame test({.newcomer = HubGame::kTwoHeroes});
  ASSERT_TRUE(test.ComeHome());
  test.SwipeHero();
  ASSERT_TRUE(test.Until([&] { return test.Clip() == "runLeft"; }));
  // Record 1 holds the roles. The new dress arrives in the middle of the run, when two heroes are
  // on their way.
  test.Update({"1|roles.role1.dress.dress0.id|fas0"});
  test.Step(60);
  ASSERT_TRUE(test.Until([&] { return test.Stands(); }, 0.2));
  // Only a hero who has finished his run and is the one that the hub listens to answers a touch.
  test.TapHero();
  EXPECT_EQ(test.Clip(), "touch1");
}

TEST(Hub, StaminaComesBackAndIsBought) {
  HubGame test;
  ASSERT_TRUE(test.ComeHome());
  Value(test.Table("pubinfo")).Set("intavalTime", 360);
  // The game's clock counts milliseconds, so the seconds are multiplied by 1000 before the moment
  // is written as a date.
  const auto at = [&](double secondsAgo) {
    return "0|lastaddTime|" +
           hub::CreateDateString(test.game.clock.GetTime() - std::int64_t(secondsAgo * 1000));
  };
  // A point comes every 360 seconds and the last came 357 ago, so the next is due in three. After
  // 15 steps, half a second, the panel still reads 58; the 4 * 30 steps below pass the mark and it
  // reads 59.
  test.Update({"0|tl|58", at(357)});
  test.TapButton(SfConfig::LIFE);
  test.Step(15);
  test.Save("stamina");
  EXPECT_TRUE(test.Shows("58/60"));
  test.Step(4 * 30);
  EXPECT_EQ(test.Own("0.tl").toInt(), 59) << "a point fell due";
  EXPECT_TRUE(test.Shows("59/60"));

  test.game.backKey.Exit(true);
  EXPECT_FALSE(test.Shows("59/60"));
  // A tap beside it closes it, and nothing below hears of that.
  for (const std::string_view key :
       {SfConfig::XSC_Btn, SfConfig::CHANGE_ARROW, SfConfig::TASK_BTN, SfConfig::EMAIL_BTN,
        SfConfig::BAG_BTN, SfConfig::HEAD, SfConfig::MORE_BTN}) {
    const auto* hero = test.Hero();
    test.TapButton(SfConfig::LIFE);
    test.Step(15);
    EXPECT_TRUE(test.Shows("59/60")) << key;
    test.TapButton(key);
    test.Step(15);
    EXPECT_FALSE(test.Shows("59/60")) << key;
    const bool isTouched = test.Clip().starts_with("touch");
    EXPECT_TRUE(!isTouched && test.message().empty() && test.Hero() == hero) << key;
  }
  test.TapButton(SfConfig::LIFE);
  test.Step(15);
  ASSERT_TRUE(test.Tap("chatSpr"));
  test.Step(30);
  EXPECT_FALSE(test.Shows("59/60"));
  EXPECT_EQ(test.game.facade.curState(), core::STATE_HOUSE) << "the chat stays shut";
  test.TapButton(SfConfig::LIFE);
  test.Step(15);

  // A refill: asked for, and refused by the server, which knows of no lack.
  test.Tap("FILL_LIFE");
  test.Step(20);
  // The question names the price, 20 diamonds. Nothing is bought until it is answered with yes.
  EXPECT_NE(test.message().find("花20颗钻石"), std::string::npos) << test.message();
  ASSERT_TRUE(test.Tap("btn_y"));
  ASSERT_TRUE(test.Until([&] { return test.message() == "体力已满。"; }));
  test.Read();
  EXPECT_FALSE(test.Shows("59/60"));
  test.TapHero();
  EXPECT_EQ(test.Clip(), "touch1") << "the hub can be used";

  // A member of the highest level reads the true number of his refills before the last one, too.
  const std::string today = hub::CreateDateString(std::int64_t(test.game.clock.GetTime()), true);
  // The count of refills goes with the day in tltime, so it is set together with today's date by
  // the game's clock. Five used at this level leave one, and the question says five of six.
  test.Update({"0|tl|10", "0|vipLevel|3", "0|analytics.tl|5", "0|analytics.tltime|" + today});
  test.TapButton(SfConfig::LIFE);
  test.Tap("FILL_LIFE");
  EXPECT_NE(test.Read().find("今天已补5次，最多6次"), std::string::npos);

  // Five diamonds are fewer than the 20 asked for above, so the tap leads to the refusal and not
  // to the question.
  test.Update({"0|userMoney|5"});
  test.Tap("FILL_LIFE");
  EXPECT_EQ(test.Read(), test.game.configuration.text("house", "lifeUserMoneyNo"));
}

TEST(Hub, AChestWaitsOnTheNextDayAndThenTheBook) {
  Temporary folder;
  std::int64_t now = 1'767'225'600'000;
  // Reads now by reference: moving the variable moves the clock of a game that is already given
  // this function.
  const auto clock = [&now] { return now; };
  {
    // The first day is played in a block of its own, so that this game is closed before another
    // one opens the same folder.
    HubGame test({.epochMs = clock}, folder.path("home"));
    ASSERT_TRUE(test.ComeHome());
  }
  now += 24 * 3600'000;
  HubGame test({.epochMs = clock}, folder.path("home"));
  ASSERT_TRUE(test.ComeHome());
  test.Step(60);
  test.Save("chest");
  // Noted before the touches, since the chest is known to be open by the gold rising above it.
  const int gold = test.Own("0.gameMoney").toInt();
  test.SwipeHero();  // on the hero: the chest takes it
  test.TapHero();
  ASSERT_TRUE(test.Until([&] { return test.Own("0.gameMoney").toInt() > gold; }, 0.2));
  test.Step(60);
  test.Save("book");
  EXPECT_TRUE(test.Shows("5500"));
  test.TapHero();
  EXPECT_EQ(test.Clip(), "touch1");
}

TEST(Hub, LeavesNothingBehind) {
  HubGame test;
  test.game.Module(map).Ui<Empty>();
  ASSERT_TRUE(test.ComeHome());
  const auto& layers = test.ground.device.layers;
  // What could pile up with each visit: children of two layers and of the scene, textures held,
  // and bytes on the card.
  const auto count = [&] {
    return std::vector<std::size_t>{
        std::size_t(layers.houseTopLayer->count()), std::size_t(layers.houseStelvoContain->count()),
        layers.view->scene->children().size(), std::size_t(test.ground.textures.count()),
        platform::draw2d::Texture::bytesOnCard()};
  };
  std::vector<std::size_t> first;
  for (int i = 0; i < 20; ++i) {
    test.game.SetState(core::STATE_MAP);
    test.Step(i);  // in every moment of the opening
    test.game.SetState(core::STATE_IDLE);
    test.Step();
    test.game.SetState(core::STATE_HOUSE);
    ASSERT_TRUE(test.Until([&] { return test.Stands(); }, 0.2)) << i;
    test.Step(30);
    test.driver.Picture();
    // The second round is the measure, not the first, so what is loaded once and kept does not
    // count as a leak. After twenty rounds the numbers must be the same, not just close.
    if (i == 1) first = count();
  }
  EXPECT_EQ(count(), first);
}

// The awaken screen wakes him while the hub stands behind it.
TEST(Hub, WhoSleepsIsWokenUp) {
  HubGame test;
  ASSERT_TRUE(test.ComeHome());
  test.Update({"1|roles.role1.grow|60"});
  test.Rebuild();
  ASSERT_TRUE(test.Until([&] { return test.Stands(); }));
  test.SwipeHero();
  ASSERT_TRUE(test.Until([&] { return test.Shows("60%"); }, 0.2));
  test.Step(20);
  test.Save("asleep");
  // Both screens cover the hub, and the percentage must go with it and come back with it.
  for (const int covering : {core::STAGE_BAG, core::STATE_GAMESET}) {
    test.game.SetState(covering);
    test.Step(3);
    EXPECT_FALSE(test.Shows("60%")) << covering;
    test.game.SetState(core::STATE_HOUSE);
    test.Step(20);
    EXPECT_TRUE(test.Shows("60%")) << covering;
  }
  test.TapHero();
  EXPECT_EQ(test.Read(), test.game.configuration.text("house", "soon"));
  // No Rebuild here, unlike above: the percentage has to follow the record while the hub stands.
  test.Update({"1|roles.role1.grow|63"});
  ASSERT_TRUE(test.Until([&] { return test.Shows("63%"); }, 0.1));
  // State 1 is what wakes him. His growth stays at 63, so the percentage goes because of the state
  // and not of the number.
  test.Update({"1|roles.role1.state|1"});
  ASSERT_TRUE(test.Until([&] { return test.Stands(); }, 0.2));
  EXPECT_FALSE(test.Shows("63%"));
  test.Save("awake");
  test.TapHero();
  EXPECT_EQ(test.Clip(), "touch1");
}

// What happened to him while another one stood under the lamp shows when he comes.
TEST(Hub, WhoWasWokenOutOfSightRunsIn) {
  HubGame test;
  ASSERT_TRUE(test.ComeHome());
  test.Update({"1|roles.role1.state|1"});
  const HubGame::Mesh* first = test.Hero();
  test.SwipeHero();
  // Both conditions are needed: right after the swipe the first hero may still stand, and that
  // alone would end the wait too early.
  ASSERT_TRUE(test.Until([&] { return test.Stands() && test.Hero() != first; }, 0.3));
  test.TapHero();
  EXPECT_EQ(test.Clip(), "touch1");
}

}  // namespace
