// The hub when files are missing or broken, when the server errs, and when it ends in the middle.
#include "tests/hub/hub_game.h"

#include <filesystem>

#include "net/packs/res_loader.h"

namespace {

using base::Value;

// What is missing is missed, and nothing else.
TEST(Hub, EndsWellWhateverIsMissing) {
  // Each case takes one row out of the live tables, builds the hub anew and puts the row back, so
  // that the next case misses its own row and no other.
  HubGame test;
  ASSERT_TRUE(test.ComeHome());
  const Value roles = test.Table("roleCon"), models = test.Table("modelCon"),
              clothes = test.Table("propsConFas"), own = test.Own("1.roles");
  const struct {
    const char* what;
    Value table;
    const char* key;
    bool isHere;  // a hero is shown
  } kCases[] = {{"a hero without a row in the table", roles, "role1", true},
                {"models", models, "m1", false},
                {"clothes", clothes, "fas0", false},
                {"the player's hero", own, "role1", true}};
  for (const auto& each : kCases) {
    const Value kept = each.table[each.key];
    // The table in the case is const, so the row is removed through a Value made from it, which
    // refers to the same record.
    Value(each.table).Remove(each.key);
    test.Rebuild();
    while (!test.message().empty()) test.Read();
    EXPECT_EQ(test.Stands(), each.isHere) << each.what;
    EXPECT_FALSE(test.Shows("loading")) << each.what;
    // Turning must not change the outcome either: after two swipes a hero stands there again, or
    // there is still none.
    test.SwipeHero();
    test.Step(90);
    test.SwipeHero();
    test.Step(90);
    EXPECT_EQ(test.Until([&] { return test.Stands(); }, 0.1), each.isHere) << each.what;
    // A button that still gives its usual message shows that the rest of the hub works.
    test.TapButton(SfConfig::GAME_MONEY);
    EXPECT_EQ(test.Read(), test.game.configuration.text("house", "gameMoneyTip")) << each.what;
    Value(each.table).Set(each.key, kept);
  }
}

// His files are to be downloaded, and the player does not want to wait.
TEST(Hub, GoesOnWithoutAHeroAndAsksForHimAgainAtHome) {
  HubGame test;
  ASSERT_TRUE(test.ComeHome());
  const std::string dress = test.Own("1.roles.role0.dress.dress0.id").toText();
  const std::string model = test.Table("propsConFas")[dress]["id"].toText();
  // The list of files that his model needs in the hub, by path.
  const base::Value files = test.Table("house_m" + model + "_res");
  for (const auto& [path, file] : files.entries()) {
    if (!file.isRecord()) continue;
    // A copy of a real entry under a path that does not exist makes his files incomplete. It is
    // cloned so that the two paths do not share one record.
    base::Value(files).Set("res/missing.awp", file.Clone());
    // One such file is enough, and the record that is being walked has just grown, so the loop
    // must end here.
    break;
  }
  int asked = 0;
  // The question is counted instead of shown, and the test gives the player's answer itself
  // through OnPanel.
  test.ground.resources.slots.ShowPanel = [&](const auto&) { ++asked; };
  test.Rebuild();
  ASSERT_EQ(asked, 1);
  test.ground.resources.OnPanel("close");
  // This leaves time enough for a second question, which would be wrong as long as he stays in the
  // hub.
  test.Step(100);
  EXPECT_EQ(asked, 1) << "it comes back at once";
  EXPECT_TRUE(test.Shows("MORE_BTN"));
  EXPECT_FALSE(test.Hero());
  // Leaving for the shop and coming back is what allows the second question.
  test.game.SetState(core::STATE_SHOP);
  test.Step(10);
  test.game.SetState(core::STATE_HOUSE);
  test.Step(30);
  EXPECT_EQ(asked, 2);
}

// The row of his model speaks of another one.
TEST(Hub, AModelThatBringsSomebodyElseIsLoadedOnce) {
  HubGame test;
  ASSERT_TRUE(test.ComeHome());
  const std::string dress = test.Own("1.roles.role0.dress.dress0.id").toText();
  const std::string model = test.Table("propsConFas")[dress]["id"].toText();
  // The files load well, but the hero is not found under the id that the row names. The hub has to
  // give up on him and take the loading sign away.
  base::Value(test.Table("modelCon")["m" + model]).Set("id", "somebody");
  test.Rebuild();
  test.Step(60);
  EXPECT_FALSE(test.Hero());
  EXPECT_FALSE(test.Shows("loading")) << "it is loaded again and again";
}

// Those of heroes are fetched anew.
TEST(Hub, BrokenFilesAreMissedAndNothingElse) {
  HubGame test;
  ASSERT_TRUE(test.ComeHome());
  // It gathers errors while it exists, so it is made before the first file is broken.
  const ReportedErrors errors;
  for (const std::string file :
       {"platformRes/PMK/m1.ad3", "platformRes/PMK/m1.atf", "platformRes/PMK/shadow.atf",
        "platformRes/PMK/book.ad3", "platformRes/PMK/book.atf", "nomalRes/atlas/0.png"}) {
    const std::string path = test.home + "/res/" + file;
    std::filesystem::create_directories(std::filesystem::path(path).parent_path());
    // The stream is a temporary and closes at the end of this statement, so the whole text is on
    // the disk before the hub reads it.
    std::ofstream(path) << "no such thing";
    test.Rebuild();
    test.Step(30);
    EXPECT_TRUE(test.Stands()) << file;
    EXPECT_FALSE(test.Shows("loading")) << file;
    test.TapButton(SfConfig::GAME_MONEY);
    EXPECT_EQ(test.Read(), test.game.configuration.text("house", "gameMoneyTip")) << file;
    // Without this the next round would have two broken files.
    std::filesystem::remove(path);
  }
  // Six files are broken in turn and three reports come. Both files of m1 and the atlas picture
  // add none.
  EXPECT_EQ(errors.texts.size(), 3u) << "the shadow and both of the book";
}

TEST(Hub, ABadServerTakesNothingFromThePlayer) {
  using Failure = localserver::LocalServer::Failure;
  HubGame test;
  ASSERT_TRUE(test.ComeHome());
  for (const Failure kind : {Failure::Refuse, Failure::Silent, Failure::CutOff, Failure::NotJson}) {
    // This is sent again in each round, before the hub is built, so that every kind of failure
    // meets the same beginning.
    test.Update({"0|lxjl|1"});
    test.Rebuild();
    ASSERT_TRUE(test.Until([&] { return test.Stands(); }));
    // The failure is meant for the next call 7, so it is set before the tap that makes this call.
    test.server.FailNext("7", kind);
    test.TapHero();
    ASSERT_TRUE(test.Until([&] { return !test.message().empty(); })) << int(kind);
    test.Read();
    // The first tap ended in a message. The second one must make him move as usual, which shows
    // that the failure left nothing stuck.
    test.TapHero();
    EXPECT_EQ(test.Clip(), "touch1") << int(kind);
  }
}

TEST(Hub, StandsOnEveryScreenAndEndsInEveryMoment) {
  for (const platform::app::Size size : {platform::app::Size{1920, 1080}, {1024, 768}}) {
    HubGame test;
    // The size is set before signing in, so the hub is laid out for it from the start: once 16:9,
    // once 4:3.
    test.driver.Resize(size);
    ASSERT_TRUE(test.ComeHome()) << size.width;
    test.Step(40);
    test.Save("hub" + std::to_string(int(size.width)));
    test.TapHero();
    EXPECT_EQ(test.Clip(), "touch1") << size.width;
    test.SwipeHero();
    // Waiting for the running clip makes sure that the restart comes in the middle of his
    // movement.
    ASSERT_TRUE(test.Until([&] { return test.Clip() == "runLeft"; }));
    test.game.RestartGame();  // signs out while he runs
    ASSERT_TRUE(test.Until([&] { return test.Shows(WholeGame::kQuickStart); })) << size.width;
    EXPECT_EQ(test.Hero(), nullptr);
  }
}

}  // namespace
