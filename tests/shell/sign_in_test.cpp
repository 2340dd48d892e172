// Title, accounts and servers, as players use them, against the real server.
#include <gtest/gtest.h>

#include <filesystem>

#include "base/codec/json.h"
#include "core/actions/back_key.h"
#include "core/overlay/loading_tip.h"
#include "core/server/error_log.h"
#include "device/device.h"
#include "shell/account/sl_server_icon.h"
#include "tests/support/errors.h"
#include "tests/support/net/reply.h"
#include "tests/support/ui.h"
#include "tests/support/whole_game.h"

namespace {

using base::Value;
using localserver::LocalServer;
namespace key = platform::app::key;

// Holds no game of its own. Each test makes one, so that it can start several in turn on the same
// folder, change the replies before the start, or list other servers.
struct SignIn : testing::Test {
  static constexpr const char *kName = "xiaoju@home.cn", *kPassword = "juzi2026";

  // Into a field, which shows this tip while it is empty.
  static void Fill(WholeGame& test, const std::string& tip, const std::string& text) {
    // The field is found by its tip, so this works while nothing has been typed into it. The
    // password fields are named by their item instead.
    ASSERT_TRUE(test.Tap(tip)) << tip;
    test.driver.Type(text);
    test.driver.Key(key::kEnter);
    test.Step(2);
  }
  static void Press(WholeGame& test, const char* item) {
    // Shows alone would not do, since an item can be in sight and not yet take a tap. Both are
    // tried until one tap succeeds.
    ASSERT_TRUE(test.Until([&] { return test.Shows(item) && test.Tap(item); })) << item;
    test.Step(30);  // until what it opens or closes has come to rest
  }
  // Gives the answer back instead of asserting, so that the test itself stops when the house is
  // not reached.
  static bool AtHome(WholeGame& test) {
    return test.Until([&] { return test.game.facade.curState() == core::STATE_HOUSE; });
  }
  // Waits until the box stands and its text is the one kept under this key, since the message of
  // an earlier step could still be there.
  static bool Tells(WholeGame& test, const char* key) {
    const std::string text = test.game.configuration.text("useraccount", key);
    return test.Until([&] { return test.Shows("msgBox") && test.message() == text; }, 1);
  }
  // The first zhuce opens the form and the second sends it. What comes then is left to the caller:
  // from a fresh title it is the house, but after a guest's game there is first the question
  // whether it comes along.
  static void Register(WholeGame& test, const char* name = kName) {
    Press(test, WholeGame::kMyAccount);
    Press(test, "zhuce");
    Fill(test, "这就是你的账号", name);
    Fill(test, "password", kPassword);
    Press(test, "zhuce");
  }
};

// Beside a stranger, who stands first the second time.
TEST_F(SignIn, OfSeveralPlayersOfAnAccountTheLastOneComesBack) {
  Temporary folder;
  std::string uid;
  for (int start = 0; start < 2; ++start) {
    WholeGame test({}, folder.path("home"));
    test.http->onReply = [start](const auto& request, platform::net::Response& response) {
      // Other replies pass unchanged; only the one with the sessions gets a second player.
      if (request.address.find("getsession") == std::string::npos) return;
      ChangeReply(response, [start](Value& reply) {
        for (const char* list : {"uid", "session"}) {
          const Value own = reply[list][0];
          // Both lists are turned in the same way, so that uid and session at one place still
          // belong together. On the first start the own player stands before 7, on the second
          // behind it; whoever simply took the first would come back as 7.
          reply.Set(list, start == 0 ? Value::List({own, "7"}) : Value::List({"7", own}));
        }
      });
    };
    ASSERT_TRUE(test.SignIn()) << test.message();
    if (start == 0) uid = test.game.session.uid;
    EXPECT_EQ(test.game.session.uid, uid);
  }
}

TEST_F(SignIn, AServerWithoutHttpsIsToldApartFromASilentOne) {
  const ReportedErrors errors;
  WholeGame test;
  test.http->onReply = [](const auto& request, platform::net::Response& response) {
    if (request.address.find(protocol::kServerList) == std::string::npos) return;
    // One entry of an otherwise good list loses its https. The server is thus reachable by name
    // but may not be used, and that has a message of its own and is reported once.
    ChangeReply(response, [](Value& list) { list.Set("getsession0", "http://far.test/in.php"); });
  };
  ASSERT_TRUE(test.Start());
  Press(test, WholeGame::kQuickStart);
  EXPECT_TRUE(Tells(test, "httpsErr"));
  EXPECT_EQ(errors.texts.size(), 1u);
}

TEST_F(SignIn, AGuestComesBackAsTheSameGuest) {
  Temporary folder;
  std::string uid;
  for (int start = 0; start < 2; ++start) {
    // Each round ends its game before the next begins, so the uid can come back only by way of the
    // folder.
    WholeGame test({}, folder.path("home"));
    ASSERT_TRUE(test.SignIn());
    EXPECT_TRUE(test.game.session.isLogin);
    if (start == 0) uid = test.game.session.uid;
    EXPECT_EQ(test.game.session.uid, uid);
  }
}

TEST_F(SignIn, ANewAccountSignsInAndIsKnownFromThenOn) {
  WholeGame test;
  ASSERT_TRUE(test.Start());
  Register(test);
  ASSERT_TRUE(AtHome(test));
  const std::string uid = test.game.session.uid;

  test.game.RestartGame();
  // The account was typed in by hand once, and from then on the quick start needs no dialog.
  Press(test, WholeGame::kQuickStart);
  ASSERT_TRUE(AtHome(test));
  EXPECT_EQ(test.game.session.uid, uid);

  // Without the tick the account stays, and its password goes.
  test.game.RestartGame();
  Press(test, WholeGame::kMyAccount);
  // Eight dots for the eight characters of juzi2026: the remembered password fills the field
  // without being readable.
  EXPECT_TRUE(test.Shows("●●●●●●●●"));
  // Takes the tick away. This sign-in still works with the password in the field, and only
  // afterwards is it gone from the device.
  Press(test, "jizhu");
  Press(test, "denglu");
  ASSERT_TRUE(AtHome(test));
  EXPECT_EQ(test.ground.cookie.getUsrPwd(uid), std::nullopt);
  test.game.RestartGame();
  Press(test, WholeGame::kQuickStart);
  EXPECT_TRUE(test.Shows(kName)) << "the dialog opens, and asks for the password";
  // A loading tip left standing would cover the dialog he now has to use.
  EXPECT_FALSE(test.game.loadingTip.isShow());
}

// As when he changed it elsewhere, or the answer to a change was lost.
TEST_F(SignIn, WhosePasswordHoldsNoMoreTypesIt) {
  WholeGame test;
  ASSERT_TRUE(test.Start());
  Register(test);
  ASSERT_TRUE(AtHome(test));
  // The device now remembers another password than the server knows, so the quick start sends one
  // that is refused.
  test.game.ChangeAccountInfo(kName, "before1");
  test.game.RestartGame();
  Press(test, WholeGame::kQuickStart);
  ASSERT_TRUE(test.Until([&] { return !test.message().empty(); }));
  EXPECT_EQ(test.message(), "账号或密码不对。");
  test.Save("refused");
  Press(test, "btn_y");
  test.Save("types");
  // After the message he is led to the dialog with his name filled in, and does not stand before a
  // button that would fail the same way again.
  EXPECT_TRUE(test.Shows(kName) && test.Shows("denglu"));
}

// ---- A guest's game

struct Guests : SignIn {
  // From the hub, by the player's card.
  static void LogOut(WholeGame& test) {
    // Ends with the press on logout_user. An account is signed out by that, while a guest is asked
    // first, so the caller has to answer with btn_r in his case.
    test.game.facade.GetStateItem<core::StateSet>().type = 1;
    test.game.SetState(core::STATE_GAMESET);
    ASSERT_TRUE(test.Until([&] { return test.Shows("logout_user"); }));
    test.Step(20);
    Press(test, "logout_user");
  }
  static double Gold(WholeGame& test) {
    double gold = 0;
    test.game.GetUsrData({"0.gameMoney"},
                         [&gold](const Value&, const Value& parts) { gold = parts[0].toNumber(); });
    return gold;
  }
};

TEST_F(Guests, OneGameWaitsWhileAnotherIsPlayed) {
  WholeGame test;
  ASSERT_TRUE(test.SignIn());
  const std::string guest = test.game.session.uid;
  LogOut(test);
  EXPECT_EQ(test.message(), test.game.configuration.text("gameSet", "guestLeaves"));
  test.Save("guest");
  Press(test, "btn_r");

  Register(test);
  // The answer decides whose game goes on: btn_r starts a new one for the account, and btn_y takes
  // the guest's game into it.
  EXPECT_EQ(test.message(), test.game.configuration.text("useraccount", "takeAlong"));
  test.Save("take_along");
  Press(test, "btn_r");  // from the beginning
  ASSERT_TRUE(AtHome(test));
  const std::string account = test.game.session.uid;
  EXPECT_NE(account, guest);

  for (const char* whose : {"guest", "account", "guest"}) {
    // Read before LogOut, since it tells who is leaving and whether the question for guests will
    // come.
    const bool isGuest = test.game.session.uid == guest;
    LogOut(test);
    if (isGuest) Press(test, "btn_r");
    Press(test, WholeGame::kQuickStart);
    test.Save("whose_game");
    // With a guest and an account both known, the quick start asks whose game is meant. The rounds
    // go from the account to the guest, to the account and to the guest again.
    Press(test, whose);
    ASSERT_TRUE(AtHome(test)) << whose;
    // The names are plain pointers to characters, so one side becomes a string to compare the text
    // and not the address.
    EXPECT_EQ(test.game.session.uid, whose == std::string("guest") ? guest : account);
  }
  // Nobody has signed out: he who played last goes on.
  test.game.RestartGame();
  Press(test, WholeGame::kQuickStart);
  ASSERT_TRUE(AtHome(test));
  EXPECT_EQ(test.game.session.uid, guest);
}

TEST_F(Guests, AGameMovesIntoANewAccount) {
  Temporary folder;
  {
    WholeGame other({}, folder.path("home"));
    ASSERT_TRUE(other.Start());
    Register(other);  // the address is taken now
    ASSERT_TRUE(AtHome(other));
    // The server keeps the account, and the device forgets it. The next start in this home is
    // therefore a new guest, for whom the address is already taken.
    other.ground.cookie.ClearCookies();
  }
  WholeGame test({}, folder.path("home"));
  ASSERT_TRUE(test.SignIn());
  const std::string guest = test.game.session.uid;
  // The first address is taken, the second is free. In both rounds the uid must stay the guest's:
  // a refusal costs him the account but not his game.
  for (const char* address : {kName, "aqi@home.cn"}) {
    LogOut(test);
    Press(test, "btn_r");
    Register(test, address);
    Press(test, "btn_y");  // his game comes along
    ASSERT_TRUE(AtHome(test)) << test.message();
    EXPECT_EQ(test.game.session.uid, guest);
    // Compares the pointers, which is enough here because the first entry of the list is kName
    // itself.
    const bool refused = address == kName;
    EXPECT_EQ(test.game.session.account, refused ? "" : address);
    EXPECT_EQ(test.message().empty(), !refused) << "he reads why";
    test.Save("refused");
    if (refused) Press(test, "btn_y");
  }
  LogOut(test);
  // The guest has become the account, so there is no second game to choose from, and the house
  // comes without a question.
  Press(test, WholeGame::kQuickStart);
  ASSERT_TRUE(AtHome(test));
  EXPECT_EQ(test.game.session.uid, guest);
}

TEST_F(Guests, AnAccountIsForgottenOnlyByAYes) {
  WholeGame test;
  ASSERT_TRUE(test.Start());
  Register(test);
  ASSERT_TRUE(AtHome(test));
  const std::string account = test.game.session.uid;
  test.game.RestartGame();
  Press(test, WholeGame::kMyAccount);
  // No comes first and must leave everything in place, the password too. Only then does yes remove
  // the account from the device and from the dialog.
  for (const char* answer : {"btn_r", "btn_y"}) {
    Press(test, "selectArrow");
    Press(test, "deleteBut_0");
    test.Save("forget");
    EXPECT_TRUE(test.message().starts_with(kName));
    Press(test, answer);
    const bool stays = answer == std::string("btn_r");
    EXPECT_EQ(test.ground.cookie.getUsrPwd(account).has_value(), stays);
    EXPECT_EQ(test.Shows(kName), stays);
    // The next round opens the list by the same arrow, so it must not be open still.
    test.TapBeside();  // the list closes
    test.Step(20);
  }
  // It was the last one; now a guest begins.
  test.TapBeside();
  test.Step(20);
  Press(test, WholeGame::kQuickStart);
  ASSERT_TRUE(AtHome(test));
  // Forgetting leaves nothing to come back to: the guest who begins here has a uid of his own.
  EXPECT_NE(test.game.session.uid, account);
}

// Three show at once, and the others are flicked into sight.
TEST_F(Guests, EveryKnownAccountIsInTheList) {
  WholeGame test;
  ASSERT_TRUE(test.Start());
  constexpr int kAccounts = 6;
  for (int i = 0; i < kAccounts; ++i) {
    const std::string number = std::to_string(i);
    // Written straight into the cookie, as the list needs no sign-in. The server knows none of the
    // six.
    test.ground.cookie.setCurUsr("u" + number, "100", "home" + number + "@home.cn", "pw" + number);
  }
  Press(test, WholeGame::kMyAccount);
  Press(test, "selectArrow");
  test.Save("accounts");
  // A copy of the place, because the entry itself moves away under the finger.
  const auto third = *test.where.Is("forSelect_2");
  test.driver.Press(third);
  test.Step(3);
  test.driver.Move({third.x, third.y - 400});
  // The finger rests before it is lifted, and after the release the list gets time to settle.
  // Pressed sooner, the entry could still be moving.
  test.Step(20);
  test.driver.Release({third.x, third.y - 400});
  test.Step(60);
  test.Save("accounts_end");
  Press(test, "forSelect_5");
  test.Save("accounts_chosen");
  EXPECT_FALSE(test.Shows("forSelect_5"));
  // The last one used stands first: u0 was set before the others and so lies at the end, as entry
  // 5.
  EXPECT_TRUE(test.Shows("home0@home.cn"));
}

// Neither on the device, nor in the copy that the server keeps, nor in what is reported.
TEST_F(SignIn, NobodyFindsThePasswordInAFile) {
  Temporary folder;
  {
    WholeGame test({}, folder.path("home"));
    ASSERT_TRUE(test.Start());
    Register(test);
    ASSERT_TRUE(AtHome(test));
    // An error is pushed after the sign-in, so that the report too is among what is searched. The
    // steps give it time to go out.
    test.game.errorLog.PushErrMsg("an error");
    test.Step(30);
  }
  int files = 0;
  // The search begins after the game has ended, when nothing writes to the folder any more. It
  // reads the bytes of each file, whatever its kind.
  for (const auto& entry : std::filesystem::recursive_directory_iterator(folder.path(""))) {
    if (!entry.is_regular_file()) continue;
    std::ifstream file(entry.path(), std::ios::binary);
    const std::string text(std::istreambuf_iterator<char>(file), {});
    EXPECT_EQ(text.find(kPassword), text.npos) << entry.path();
    ++files;
  }
  // A search through an empty folder would find no password either. This makes sure that there was
  // something to read.
  EXPECT_GT(files, 10);
}

TEST_F(SignIn, WhatIsWrongIsToldAndTheDialogComesBack) {
  WholeGame test;
  ASSERT_TRUE(test.Start());
  Press(test, WholeGame::kMyAccount);
  Press(test, "denglu");
  EXPECT_TRUE(Tells(test, "loginMissAccount"));
  Press(test, "btn_y");
  // What he typed here does not follow him into the form for a new account: its first field is
  // found by its tip, which shows only while it is empty.
  Fill(test, "4到20个字母或数字", "ab");
  Press(test, "zhuce");
  Fill(test, "这就是你的账号", "nobody");
  Press(test, "zhuce");
  EXPECT_TRUE(Tells(test, "loginEmailErr"));
  Press(test, "btn_y");
  // The message closes, and the form still holds his entry, so that he can correct it. From there
  // quxiao leads back to the sign-in dialog and not to the bare title.
  EXPECT_TRUE(test.Shows("nobody"));
  Press(test, "quxiao");
  EXPECT_TRUE(test.Shows("denglu"));
}

// ---- Whatever closes a message, the title can be used

TEST_F(SignIn, TheTitleComesBackHoweverAMessageCloses) {
  WholeGame test;
  ASSERT_TRUE(test.Start());
  Press(test, WholeGame::kMyAccount);
  Press(test, "denglu");
  // The key closes the message without pressing its button. The dialog has to come back all the
  // same, or the title would be left with nothing to tap.
  test.game.backKey.Exit(true);
  test.Step(30);
  EXPECT_TRUE(test.Shows("denglu"));
  Press(test, "zhuce");
  // The first press opened the form, and this one sends it empty, which brings up the message that
  // the key then closes.
  Press(test, "zhuce");
  test.game.backKey.Exit(true);
  test.Step(30);
  EXPECT_TRUE(test.Shows("这就是你的账号"));
}

// As in maintenance: the list has no server, and later it has one again.
TEST_F(SignIn, ATapFindsTheServerThatIsBack) {
  WholeGame test;
  // A second server with data of its own and an empty list. It runs beside the real one, so
  // switching between them takes no more than another address.
  const localserver::LocalServer closed(
      {.data = test.temporary.path("closed"), .content = test.places.application, .listed = 0});
  const auto listAt = [&](const localserver::LocalServer& server) {
    test.ground.servers.SetUrlArr({server.address() + std::string(protocol::kServerList)});
  };
  ASSERT_TRUE(test.SignIn());
  listAt(closed);
  test.game.RestartGame();
  Press(test, WholeGame::kQuickStart);
  EXPECT_TRUE(Tells(test, "refreshServerListErr"));
  // The list is good again before the message is answered, so its button alone must fetch it and
  // go on to the house. No second quick start is pressed.
  listAt(test.server);
  Press(test, "btn_y");
  EXPECT_TRUE(AtHome(test)) << "it goes on with what was wanted";
}

// Many stand in a row that is flicked.
TEST_F(SignIn, ChoosesAServer) {
  // Four and twelve tiles: the same steps must work for a short row and for one that has to be
  // moved far.
  for (const int count : {4, 12}) {
    WholeGame test({.listed = count});
    ASSERT_TRUE(test.Start());
    Press(test, WholeGame::kMyAccount);
    // First the last tile and then one near the beginning, so that the row has to be moved in both
    // directions.
    for (const int chosen : {count - 1, 2}) {
      Press(test, "server");
      test.Save("servers" + std::to_string(count) + "_" + std::to_string(chosen));
      const std::string tile = "serverIcon_" + std::to_string(chosen);
      const auto window = test.driver.Find("panel").at(0).area;
      const double middle = window.x + window.width / 2;
      // Flicks until the tile lies within a third of the window's width from the middle, where it
      // can be tapped. The place is read anew each time because the row has moved, and five
      // attempts keep a stuck row from holding the test forever.
      for (int i = 0; i < 5 && std::abs(test.where.Is(tile)->x - middle) > window.width / 3; ++i) {
        // The finger goes against the tile: one on the right is fetched by moving 300 to the left.
        const double way = test.where.Is(tile)->x > middle ? -300 : 300;
        test.driver.Press({middle, window.y + 200});
        test.Step(3);
        test.driver.Move({middle + way, window.y + 200});
        test.Step(20);
        test.driver.Release({middle + way, window.y + 200});
        test.Step(30);
      }
      Press(test, tile.c_str());
      test.Save("servers_chosen");
      Press(test, "queding");
      // The names count from 1 and the ids from 100: tile 3 reads 4.本地 and has the id 103.
      EXPECT_TRUE(test.Shows(std::to_string(chosen + 1) + ".本地"));
      EXPECT_EQ(test.ground.servers.sltServer()->id(), std::to_string(100 + chosen));
    }
  }
}

TEST(ServerIcon, HasEachCharacterOfTheNameOnItsOwn) {
  TestUi test;
  const auto icon = base::MakeRef<shell::SLServerIcon>(test.maker, "12.夜🎉市", 0, false);
  test.ground.device.layers.stelvoContain->Add(icon);
  // The number with its point stays in one piece, while what follows is split by characters and
  // not by bytes. The emoji takes four bytes in UTF-8 and must still come out whole, and once.
  for (const char* text : {"12.", "夜", "🎉", "市"})
    EXPECT_EQ(test.driver.Find(text).size(), 1u) << text;
}

}  // namespace
