// The help panel, from the game server to the player's finger.
#include <gtest/gtest.h>
#include <httplib.h>

#include "core/actions/back_key.h"
#include "localserver/local_server.h"
#include "net/loads/texture_restore.h"
#include "tests/support/errors.h"
#include "tests/support/panel_acts.h"
#include "tests/support/temporary.h"
#include "tests/support/ui.h"
#include "ui/modules/modules.h"
#include "ui/widgets/texts/sl_textfield.h"
#include "ui/widgets/widgets.h"

namespace {

using localserver::LocalServer;

// Takes the help panel through its whole round with a `LocalServer`. The constructor signs in a
// guest, for the game's calls need his uid and session. `Ask` then lets the game make its call,
// posts that call's form to the server and gives the reply back to the call.
struct Help : testing::Test, TestUi {
  Help() {
    ui::RegisterWidgets(maker);
    HandOverPanelActs(maker);
    game.SetState(core::STATE_HOUSE);
    base::Bytes guest(Post("/getsession.php", {{"maccode", "m"}})->body);
    base::Inflate(guest);
    const base::Value session = base::ParseJson(guest.view());
    game.session.uid = session["uid"][0].textOr("");
    game.session.session = session["session"][0].textOr("");
  }

  httplib::Result Post(const std::string& path, const httplib::Params& form) {
    // The last character of the address is cut off, since every path given here begins with its
    // own slash.
    httplib::Client client(server.address().substr(0, server.address().size() - 1));
    return client.Post(path, form);
  }
  // Asks for a topic, and carries the call to the server and its answer back.
  void Ask(int topic) {
    game.ShowHelp(topic);
    const auto call = calls().at(0);
    const auto reply = Post("/" + std::string(protocol::phpLogic),
                            {call->request.form.begin(), call->request.form.end()});
    // A `Result` without a response is false and must be tested before its status is read. Any
    // reply with status 200 goes to the game as it came, even a spoilt one, so the game itself has
    // to notice that.
    if (reply && reply->status == 200) {
      call->Reply(reply->body);
    } else {
      call->Fail("gone");
    }
    driver.Advance(500);
  }
  // Gives "" also when the panel or its text is not there, which is how the tests see that nothing
  // opened.
  std::string Text() const {
    const auto info = maker.GetItemByKey<ui::SLTextfield>("help", "info");
    return info ? info->text() : "";
  }

  Temporary folder;
  LocalServer server{{.data = folder.path("data"), .content = "content/src/files"}};
};

// Closes once by the button and once by the back key; the second topic also shows that the first
// closing left the panel able to open.
TEST_F(Help, OpensAndClosesAgainAndAgain) {
  Ask(4);
  EXPECT_NE(Text().find("摇杆"), std::string::npos) << Text();
  const ui::Rect close = maker.GetItemArea("help", ui::SLUIMaker::CloseButtonKey, -1, true);
  driver.Tap({close.center().x, close.center().y});
  EXPECT_EQ(maker.GetModuleState("help"), 0);
  Ask(77);
  EXPECT_NE(Text().find("问号"), std::string::npos) << Text();
  game.backKey.Exit(true);
  EXPECT_EQ(maker.GetModuleState("help"), 0);
  EXPECT_FALSE(game.facade.hasBase());
}

TEST_F(Help, ATopicMayHaveAButtonThatLeadsOn) {
  Ask(109);
  const ui::Rect button = maker.GetItemArea("help", "stronger", -1, true);
  driver.Tap({button.center().x, button.center().y});
  EXPECT_EQ(maker.GetModuleState("help"), 0);
  EXPECT_EQ(game.facade.curState(), core::STATE_ROLE);
}

TEST_F(Help, SurvivesABadServer) {
  using enum LocalServer::Failure;
  int messages = 0;
  game.facade.AddEventListener(core::ModuleConfige::msgbox, core::ConstMsgBox::cmdMsg,
                               {&maker, [&](core::NoticeEvent&) { ++messages; }});
  for (const auto failure : {Refuse, CutOff, NotZlib, NotJson, Error}) {
    server.FailNext("2345", failure);
    Ask(4);
    // The exchange sets the counter back, so each failure must bring exactly one message of its
    // own. It also leaves 0 for the check at the end.
    EXPECT_EQ(std::exchange(messages, 0), 1) << int(failure);
    EXPECT_FALSE(game.loadingTip.isShow());
    EXPECT_EQ(Text(), "");
  }
  Ask(4);
  EXPECT_NE(Text(), "");
  game.backKey.Exit(true);
  // Once it has been there, it comes also without a server: as it was last.
  server.FailNext("2345", CutOff);
  Ask(4);
  EXPECT_NE(Text(), "");
  EXPECT_EQ(messages, 0);
}

// Compares counts of nodes, textures, bytes on the card, modules and timers after 3 rounds and
// after 1000 more. The first 3 already use each of the waits 0, 150 and 300, so whatever is kept
// once is in both counts, and only growth makes them differ.
TEST_F(Help, LeavesNothingBehind) {
  Ask(4);
  const auto openAndClose = [&](int times) {
    for (int i = 0; i < times; ++i) {
      maker.control.LoadConfigCall("help", {});  // as it was last
      driver.Advance(i % 3 * 150);               // before it moves, while it does, and after
      game.backKey.Exit(true);
    }
    // Lets the last closing come to its end before anything is counted.
    driver.Advance(500);
    return std::vector<std::size_t>{driver.Find("").size(), std::size_t(ground.textures.count()),
                                    platform::draw2d::Texture::bytesOnCard(),
                                    maker.modules.all().size(),
                                    std::size_t(driver.time.timers.count())};
  };
  const auto first = openAndClose(3);
  EXPECT_EQ(openAndClose(1000), first);
}

}  // namespace
