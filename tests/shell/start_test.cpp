// The way from the logo to the hub on bad days: servers that do not answer, players who sign out in
// the middle of it, and devices that have lost what they knew.
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "base/codec/object_codec.h"
#include "core/overlay/loading_tip.h"
#include "core/server/configuration.h"
#include "device/device.h"
#include "device/system/equipment.h"
#include "shell/data/table_store.h"
#include "tests/support/errors.h"
#include "tests/support/full_disk.h"
#include "tests/support/hand_time.h"
#include "tests/support/whole_game.h"
#include "ui/panels/sl_control_module.h"

namespace {

namespace fs = std::filesystem;
using localserver::LocalServer;

// Closes what the game tells and taps on, as somebody does who only wants to play.
struct Patient : WholeGame {
  using WholeGame::WholeGame;

  // Holds the texts that CloseMessage read before its tap, oldest first. A box that goes away by
  // other means leaves no entry here.
  std::vector<std::string> told;

  // The text is read before the tap, since the tap takes the box away. The frames before it keep
  // the tap from meeting a box that has appeared in this very frame.
  void CloseMessage() {
    constexpr platform::app::SurfacePoint kSure{880, 538};  // of both kinds of box
    told.push_back(message());
    Step(25);
    driver.Tap(kSure);
    Step(25);
  }
  // Looks again and again until the hub is reached, closing boxes and tapping the start button on
  // the way, so that one refused sign-in leads to another try. The result is that of Until.
  bool Play() {
    return Until([this] {
      // Comes before the look at messages: a box that stands in the hub is neither closed nor
      // noted in told.
      if (game.facade.curState() == core::STATE_HOUSE) return true;
      if (!message().empty()) CloseMessage();
      // A base or a loading tip means that something is still under way. Tapping then would ask
      // for a second sign-in on top of the first.
      if (Shows(kQuickStart) && !game.facade.hasBase() && !game.loadingTip.isShow()) {
        Tap(kQuickStart);
      }
      return false;
    });
  }
  // How often this was asked for so far.
  int Asked(const std::string& address) const {
    // Any address that contains the text counts, so a short piece such as "/getsession.php" finds
    // its calls whatever stands before or after it.
    return int(std::count_if(http->addresses.begin(), http->addresses.end(),
                             [&](const auto& each) { return each.find(address) != each.npos; }));
  }
};

// A server whose tables are others than those that come with the program.
struct OtherTables {
  // Copies the shipped tables and the server's own folder to a place of its own, then changes each
  // table there. The shipped files stay as they are for the other tests.
  OtherTables() {
    const std::string shipped = platform::storage::Files::UsualPlaces().application;
    for (const char* part : {"tables", "server"}) {
      fs::copy(fs::path(shipped) / part, fs::path(folder.path(part)), fs::copy_options::recursive);
    }
    for (const auto& table : fs::directory_iterator(folder.path("tables"))) {
      // One more line break is enough to make the bytes differ, while what stands before it stays
      // the same. The stream is a temporary, so the file is closed again at the end of the
      // statement.
      std::ofstream(table.path(), std::ios::app) << "\n";
    }
  }
  // The server reads from this folder, so an OtherTables has to outlive every game that is started
  // with these options.
  LocalServer::Options options() const { return {.content = folder.path("")}; }

  // Although it stands below the constructor, it is built before the constructor's body runs, so
  // the paths used there are valid.
  Temporary folder;
};

// One call that goes wrong and the message it should lead to. The last two members are the keys
// under which the configuration keeps the text, not the text itself.
struct Trouble {
  const char* call;  // by its number or address
  LocalServer::Failure kind;
  const char *section, *text;  // what the player reads
};
struct StartTrouble : testing::TestWithParam<Trouble> {};

// The failure is set before init, because the first calls go out during the start. Just one is
// set, so the next try gets through, and exactly one message may have been told.
TEST_P(StartTrouble, IsToldAndLeadsOn) {
  Patient player;
  player.server.FailNext(GetParam().call, GetParam().kind);
  player.game.init();
  ASSERT_TRUE(player.Play());
  ASSERT_EQ(player.told.size(), 1u);
  const std::string text = player.game.configuration.text(GetParam().section, GetParam().text);
  // Compared by its beginning only, as the box may add something behind the configured text.
  EXPECT_TRUE(player.told[0].starts_with(text)) << player.told[0];
  // Either of these left over would hold up the next tap on the start button, as Play shows.
  EXPECT_FALSE(player.game.loadingTip.isShow());
  EXPECT_FALSE(player.game.facade.hasBase());
}

// Each call stands here with two kinds of failure and the same text for both: which call failed
// decides what the player reads, not how it failed. Call "2" cut off and call "2" silent both give
// loadConDataVerErr.
INSTANTIATE_TEST_SUITE_P(
    Calls, StartTrouble,
    testing::Values(
        Trouble{"/getsession.php", LocalServer::Failure::Refuse, "useraccount", "loginErr"},
        Trouble{"/getsession.php", LocalServer::Failure::NotJson, "useraccount", "loginErr"},
        Trouble{"2", LocalServer::Failure::CutOff, "shell", "loadConDataVerErr"},
        Trouble{"0", LocalServer::Failure::NotZlib, "shell", "loadConDataErr"},
        Trouble{"1", LocalServer::Failure::Silent, "shell", "loadUsrDataErr"},
        Trouble{"2", LocalServer::Failure::Silent, "shell", "loadConDataVerErr"},
        Trouble{"0", LocalServer::Failure::CutOff, "shell", "loadConDataErr"},
        Trouble{"1", LocalServer::Failure::NotJson, "shell", "loadUsrDataErr"}));

// One game goes through all five rounds, so an answer that was asked for in one round may still
// arrive in a later one and must do no harm there.
TEST(Start, LeadsOnAfterSigningOutAtAnyStep) {
  Patient player;
  player.game.init();
  for (int frames : {0, 1, 3, 8, 20}) {
    ASSERT_TRUE(player.Until([&] { return player.Shows(WholeGame::kQuickStart); })) << frames;
    player.Step(20);
    player.Tap(WholeGame::kQuickStart);
    // The frames are counted from the moment the login state is left. With 0 the restart follows
    // at once, with 20 the loading has had some time to get on.
    ASSERT_TRUE(player.Until([&] { return player.game.facade.curState() != core::STATE_LOGIN; }));
    for (int i = 0; i < frames; ++i) player.driver.Step();  // whatever is on its way stays there
    player.game.RestartGame();
  }
  // Only this last way to the hub closes boxes, so told would hold whatever an interrupted round
  // had left standing.
  EXPECT_TRUE(player.Play());
  EXPECT_EQ(player.told.size(), 0u);
  EXPECT_TRUE(player.game.session.isLogin);
}

TEST(Start, ASignInElsewhereEndsThisOneOnce) {
  Patient player;
  player.game.init();
  // Two different ways to learn that the mark is no longer valid: the regular heartbeat and a
  // request for a table.
  const std::function<void()> kAsks[] = {
      [&] { player.game.Heartbeat(); },
      [&] { player.game.tables.Fetch({"level3_res"}, [](const auto&) {}); }};
  for (const auto& ask : kAsks) {
    ASSERT_TRUE(player.Play());
    // The second round would otherwise still hold the message of the first, and the comparison
    // below is with the whole list.
    player.told.clear();
    player.game.session.session = "old";  // as if the server had given out another mark since
    ask();
    // Asked again without a frame in between, so the second call is on its way before the first
    // refusal has been dealt with.
    ask();
    ASSERT_TRUE(player.Until([&] { return !player.message().empty(); }));
    player.CloseMessage();
    ASSERT_TRUE(player.Until([&] { return player.game.facade.curState() == core::STATE_LOGIN; }));
    EXPECT_EQ(player.told, std::vector{player.game.configuration.text("base", "relogin")});
  }
  EXPECT_TRUE(player.Play());
}

TEST(Start, APanelThatStillLoadsDoesNotOutliveTheSignIn) {
  Patient player;
  ASSERT_TRUE(player.SignIn());
  // No frame passes between this call and the restart, so the panel cannot be finished when the
  // sign-in ends.
  player.maker.control.CreateUI("late", "res/cfg/configRevive.cfg");
  player.game.RestartGame();
  ASSERT_TRUE(player.Until([&] { return player.Shows(WholeGame::kQuickStart); }));
  // Gives a panel that arrives late the time to show itself before the check.
  player.Step(20);
  EXPECT_FALSE(player.maker.control.IsModuleRun());
  EXPECT_TRUE(player.Play());
}

TEST(Start, FetchesOnlyWhatIsNewOrBroken) {
  Temporary folder;
  const OtherTables other;
  // Every use is a start of its own: a new game on the given folder, so that only what lies on the
  // disk carries over. The result is the number of calls to the game's logic.
  const auto callsOf = [&folder](const LocalServer::Options& options, const char* home) {
    Patient player(options, folder.path(home));
    // EXPECT and not ASSERT, since ASSERT returns without a value and cannot stand in a function
    // that gives one back.
    EXPECT_TRUE(player.SignIn());
    player.Step(10);
    return player.Asked(std::string(protocol::phpLogic));
  };
  const auto calls = [&] { return callsOf(other.options(), "home"); };
  // The order matters and is certain: first is worked out before second, so the second start finds
  // what the first one has stored.
  const int first = calls(), second = calls();
  EXPECT_GT(first, second + 5) << "each table has cost a call";
  // With the usual content the server's tables are those of the program, so even an empty folder
  // costs at most one call more than a start that has everything.
  EXPECT_LE(callsOf({}, "new"), second + 1) << "but those that came with the program";
  platform::storage::Folder home(folder.path("home"));
  ASSERT_TRUE(home.Write("res/cfg/roleCon.cfg", "torn"));
  ASSERT_TRUE(home.Write("res/cfg/language.cfg", "torn"));
  {
    // Only the start that meets the torn files runs under this collector. Two torn tables cost two
    // calls more, one for each.
    const ReportedErrors errors;
    EXPECT_EQ(calls(), second + 2);
  }
  // The fetched tables were stored again, so the torn ones cost nothing a second time.
  EXPECT_EQ(calls(), second);
  // This file lists which version of each table the device holds. Without it the stored tables
  // count for nothing, and the start costs as much as the very first.
  ASSERT_TRUE(home.Write("res/cfg/cfgVer.cfg", "torn"));
  const ReportedErrors errors;
  EXPECT_EQ(calls(), first);
}

// What is needed before anybody can sign in comes from the package then; no later download could
// mend it, since the start would end before.
TEST(Start, ADamagedDownloadKeepsNobodyOut) {
  using Folder = platform::storage::Folder;
  // Four ways to spoil a file: nothing in it, bytes that are of no known form, readable JSON of
  // the wrong shape, and a folder where the file should be.
  constexpr auto kEmpty = [](Folder& home, const std::string& path) { home.Write(path, ""); };
  constexpr auto kTorn = [](Folder& home, const std::string& path) { home.Write(path, "\n\v{<"); };
  constexpr auto kList = [](Folder& home, const std::string& path) { home.Write(path, "[1]"); };
  constexpr auto kFolder = [](Folder& home, const std::string& path) {
    // Writing a file below the path makes the path itself a folder, as in "res/cfg/language.cfg/in
    // the way".
    home.Write(path + "/in the way", "");
  };
  const std::pair<const char*, std::function<void(Folder&, const std::string&)>> kHarms[] = {
      {"res/font/white.fnt", kEmpty},       {"res/font/large.png", kTorn},
      {"res/font/bmfont.fnt", kFolder},     {"res/cfg/uiProgressbar.cfg", kEmpty},
      {"res/cfg/language.cfg", kFolder},    {"res/cfg/version.cfg", kTorn},
      {"res/cfg/operators.cfg", kList},     {"res/ui/common.atf", kTorn},
      {"res/progress/loading.atf", kEmpty}, {"res/library/symbols.json", kTorn}};
  for (const auto& [path, Harm] : kHarms) {
    // A new folder for each harm, so that one damaged file cannot hide what another does.
    Temporary folder;
    Folder home(folder.path("home"));
    // Has to happen before the game is built and started, since these files are read on the way to
    // the title.
    Harm(home, path);
    const ReportedErrors errors;
    Patient player({}, home.place());
    EXPECT_TRUE(player.Start()) << path;
    // ASSERT, because the next line reads the first entry. One damaged file may be reported once,
    // not at every use.
    ASSERT_EQ(errors.texts.size(), 1u) << path;
    EXPECT_NE(errors.texts[0].find(path), std::string::npos) << "the log names it";
    // The damaged file is set aside under a new name, white.fnt as white.fnt.damaged, so the next
    // start does not stumble over it and it can still be looked at. This holds for a folder, too.
    EXPECT_FALSE(home.Exists(path));
    EXPECT_TRUE(home.Exists(std::string(path) + ".damaged"));
  }
}

// Flipped bits in the list of this device, or a table that the server has no more.
TEST(Start, ATableThatNobodyHasKeepsNobodyOut) {
  Temporary folder;
  const auto lists = [&folder](const char* table) {
    // The list maps a table's name to its version, here a single entry such as roleCon with 7,
    // while the folder holds no such table.
    const base::Ref<base::Bytes> list = base::WriteObject(base::Value::Record({{table, 7}}));
    platform::storage::Folder(folder.path("home")).Write("res/cfg/cfgVer.cfg", list->span());
  };
  // The first name is "language" with the lowest bit of its first g flipped: 0x67 has become 0x66,
  // an f.
  for (const char* table : {"lanfuage", "roleCon"}) {
    lists(table);
    Patient player({}, folder.path("home"));
    EXPECT_TRUE(player.SignIn()) << table;
    EXPECT_EQ(player.told.size(), 0u);
  }
}

TEST(Start, KeepsNewerTablesButNoOthersDescriptions) {
  Temporary folder;
  HandTime time;
  platform::storage::Files files(time, {folder.path("shipped"), folder.path("home")});
  platform::storage::Folder shipped(folder.path("shipped"));
  const auto table = [](int version) { return base::Value::Record({{"ver", version}}); };
  shipped.Write("res/cfg/propsCon.cfg", base::WriteObject(table(1))->span());
  // Here the shipped file has a mainContent, unlike propsCon, and that is what keeps the store
  // from putting another one over it.
  shipped.Write("res/cfg/configBag.cfg", R"({"mainContent": {}})");
  const auto store = base::MakeRef<shell::TableStore>(files, time.workers);
  for (const char* name : {"propsCon", "configBag"}) store->Write(name, table(2));
  // The store was given these workers, so they have to finish before the disk is looked at.
  time.workers.Settle();
  // Zero stands for "not read yet". The versions in use are 1 and 2, so the wait below cannot
  // mistake a result for it.
  int version = 0;
  store->Read("propsCon", [&](const base::Value& read) { version = read["ver"].toInt(); });
  ASSERT_TRUE(time.Until([&] { return version != 0; }));
  EXPECT_EQ(version, 2);
  EXPECT_FALSE(files.storage().Exists("res/cfg/configBag.cfg"));
}

// The larger tables cannot be kept then; the next start fetches them again, and the one after it no
// more.
TEST(Start, LeadsToTheHubOnAFullDisk) {
  Temporary folder;
  const OtherTables other;
  const auto calls = [&](bool full) {
    Patient player(other.options(), folder.path("home"));
    // The disk is full only from here on, after the game has been built, and has room again once
    // this lambda ends.
    std::optional<FullDisk> disk;
    if (full) disk.emplace();
    EXPECT_TRUE(player.SignIn());
    player.Step(10);
    return player.Asked(std::string(protocol::phpLogic));
  };
  EXPECT_GT(calls(true), 10);
  // Kept in a variable so that it surely runs before the call below. The order of two calls within
  // one EXPECT_GT would be open.
  const int second = calls(false);
  EXPECT_GT(second, calls(false));
}

// There are no stages yet, and no maker of the user interface.
TEST(Start, TellsOfADeviceThatIsTooWeak) {
  Patient player;
  // Set before init, since the start itself judges the device.
  player.ground.device.equipment.SetPerformance(device::DEVICE_NONSUPPORT);
  player.game.init();
  ASSERT_TRUE(player.Until([&] { return !player.message().empty(); }));
  EXPECT_EQ(player.message(), player.game.configuration.text("base", "nonsupport"));
  player.CloseMessage();
  // Closing the box leads nowhere: afterwards there is still no logo and no layer to put one on.
  EXPECT_EQ(player.message(), "");
  EXPECT_FALSE(player.ground.device.equipment.hasLogo());
  EXPECT_FALSE(player.ground.device.layers.stelvo);
}

TEST(Start, AnErrorInAStepIsToldAndLeadsOn) {
  const ReportedErrors errors;
  Patient player;
  int tries = 0;
  player.game.slots.StartReminders = [&] {
    // Throws at the first try only. The second start runs through the same step and reaches the
    // hub, with one message told and one line in the log.
    if (++tries == 1) throw std::runtime_error("oh");
  };
  player.game.init();
  EXPECT_TRUE(player.Play());
  EXPECT_EQ(player.told, std::vector{player.game.configuration.text("shell", "startErr")});
  EXPECT_EQ(errors.texts, std::vector<std::string>{"start: oh"});
}

// Of every shape: no strip stays free, the name of the game is whole, and nothing hides the hero.
TEST(Start, TheTitleFillsEveryScreen) {
  // From 1.25 to about 2.37 times as wide as high. Each size gets a game of its own and is set
  // before the start, so the title is laid out for it at once.
  for (const platform::app::Size size :
       {platform::app::Size{1000, 800}, {1024, 768}, {1136, 640}, {1600, 720}, {2560, 1080}}) {
    WholeGame test;
    test.driver.Resize(size);
    ASSERT_TRUE(test.Start());
    test.Step(30);
    const std::string shape = std::to_string(int(size.width));
    test.Save("title" + shape);
    const auto place = [&](const char* name) {
      const auto area = test.driver.Find(name).front().area;
      return platform::draw2d::Rect{area.x, area.y, area.width, area.height};
    };
    const auto back = place("jiazai"), logo = place("logo2"), start = place(WholeGame::kQuickStart);
    // Half a unit is allowed at the right and bottom edges for rounding; the left and top edges
    // have to be covered in full.
    EXPECT_TRUE(back.x <= 0 && back.y <= 0 && back.right() >= size.width - 0.5 &&
                back.bottom() >= size.height - 0.5)
        << shape;
    EXPECT_TRUE(logo.x >= 0 && logo.y >= 0 && logo.right() <= size.width) << shape;
    // Carries a column of the 1280 wide picture over to the screen. With back.x at -80 and a width
    // of 1440 it is 467 * 1.125 - 80, about 445, and the start button must not begin left of that.
    const double hero = back.x + 467.0 / 1280 * back.width;  // his right hand in the picture
    EXPECT_GE(start.x, hero) << shape;
    EXPECT_LE(place(WholeGame::kMyAccount).bottom(), size.height) << shape;
  }
}

TEST(Start, TheLoadingBarLeavesRoomForTheMakersMark) {
  // The wider screens of the title test are left out: the narrower the screen, the closer the mark
  // and the bar come to each other.
  for (const platform::app::Size size :
       {platform::app::Size{1000, 800}, {1024, 768}, {1136, 640}}) {
    WholeGame test;
    test.driver.Resize(size);
    ASSERT_TRUE(test.Start());
    test.game.ShowPct({.percent = 60, .seconds = 0, .picture = 0});
    test.Step(30);
    const auto mark = test.driver.Find("oru").back().area,
               bar = test.driver.Find("tiao1").back().area;
    EXPECT_LE(mark.x + mark.width, bar.x) << size.width;
  }
}

TEST(Start, FindsTheServerAsSoonAsThereIsOne) {
  Patient player;
  const std::string list = player.server.address() + std::string(protocol::kServerList);
  // Nobody answers at this address. It replaces the list before init, while the true one is kept
  // above for later.
  player.ground.servers.SetUrlArr({"http://127.0.0.1:9/nobody"});
  player.game.init();
  ASSERT_TRUE(player.Until([&] { return !player.message().empty(); }));
  // The start button has to come although the box is still open, so this wait stands before the
  // box is closed.
  EXPECT_TRUE(player.Until([&] { return player.Shows(WholeGame::kQuickStart); }));
  player.CloseMessage();
  player.ground.servers.SetUrlArr({list});
  ASSERT_TRUE(player.Play());
  // How many boxes there were is left open, as the list may have been asked for more than once.
  // Each has to be about the list of servers.
  for (const std::string& text : player.told) {
    EXPECT_EQ(text, player.game.configuration.text("useraccount", "refreshServerListErr"));
  }
}

}  // namespace
