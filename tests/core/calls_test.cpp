// Calls to the game server: what is sent, in which order, and what becomes of the replies.
#include <gtest/gtest.h>

#include "core/module_parts.h"
#include "core/overlay/loading_tip.h"
#include "core/patterns/base_command.h"
#include "core/player/player.h"
#include "core/server/ask.h"
#include "core/server/configuration.h"
#include "core/server/game_server.h"
#include "localserver/local_server.h"
#include "net/server_list.h"
#include "protocol/request.h"
#include "tests/support/game.h"
#include "tests/support/hand_time.h"
#include "tests/support/temporary.h"

namespace core {
namespace {

using base::Value;
using Log = std::vector<std::string>;

Log heard;  // what came to the shell and to the message box

std::string TextOf(const Value& value) { return base::WriteJson(value).value(); }

struct Shell : BaseCommand {
  using BaseCommand::BaseCommand;
  void execute(NoticeEvent& event) override {
    heard.push_back(event.type.substr(5) + " " + TextOf(event.body));
  }
};
struct MessageBox : BaseCommand {
  using BaseCommand::BaseCommand;
  void execute(NoticeEvent& event) override {
    heard.push_back("message " + event.body["msgItem"].hostAs<MsgItem>()->info);
  }
};

void AddListeners(GameManager& game) {
  heard.clear();
  game.Module(ModuleConfige::shell).Command<Shell>(ConstShell::cmdReturnAct);
  game.player.Merge(Value::Record(), true);
  game.player.Listen(~0, [] { heard.push_back("record"); });
  game.Module(ModuleConfige::msgbox).Command<MessageBox>(ConstMsgBox::cmdMsg);
  game.configuration.lanConData =
      base::ParseJson(R"({"base":{"net_err":"no net","net_return_err":"damaged"}})");
}

struct CallsTest : testing::Test {
  TestGame test;
  GameManager& game = test.game;

  CallsTest() { AddListeners(game); }
  auto Note(std::string text) {
    return [text](const Reply& reply) { heard.push_back(text + TextOf(reply.data)); };
  }
};

TEST_F(CallsTest, SendsASignedForm) {
  test.ground.net.SetDomainUrl("http://line/");
  game.session.uid = "10001";
  game.session.session = "token";
  game.configuration.verConData = Value::Record({{"VersionsID", "local"}});
  game.Ask(Request::SWEEP, Value::Record({{"gr_id", 3}}), Note(""));
  const auto& request = test.calls().at(0)->request;
  EXPECT_TRUE(request.address.starts_with("http://line/logic.php?k=0."));
  const std::string info = TestGame::FieldOf(request, "info");
  EXPECT_EQ(info.substr(0, 32),
            base::Md5(info.substr(32) + std::string(protocol::MD5_CHARS_Encode)));
  EXPECT_EQ(TextOf(test.payload()), R"({"gr_id":3})");
  const Log fields = {"type", "uid", "orusource", "mark", "version", "newcompress", "performance"};
  const Log values = {"447", "10001", "local", "token", "1.0.0", "1", "2"};
  for (std::size_t i = 0; i < fields.size(); ++i) {
    EXPECT_EQ(TestGame::FieldOf(request, fields[i]), values[i]);
  }
}

TEST_F(CallsTest, MayBeTakenByRulesOfOnesOwn) {
  const auto call = [&] {
    game.server.Call(Request::USE_PROP, Value::Record(),
                     [](const Value& reply) { heard.push_back(TextOf(reply)); });
  };
  const std::string refused = R"({"msg":"err","error":"no","act":["msg|no"]})";
  for (const std::string& reply : {refused, std::string("damaged")}) {
    call();
    test.Answer(reply);
  }
  call();
  test.calls().at(0)->Fail("no net");
  EXPECT_EQ(heard, (Log{refused, "null", "null"}));
  EXPECT_EQ(game.server.ServerInterface(Request::SWEEP, {}, {}, {}), -1);
  EXPECT_EQ(game.server.ServerInterface(Request::SWEEP, Value::Record(), {}, {}), 0);
}

TEST_F(CallsTest, GoOneByOneAndCarryOutWhatTheReplySays) {
  game.Ask(Request::SWEEP, Value::Record(), Note("first "), {.busy = "wait"});
  game.Ask(Request::SHARE_REWARD, Value::Record(), Note("second "));
  ASSERT_EQ(test.calls().size(), 1u);
  EXPECT_TRUE(game.loadingTip.isShow());
  test.Answer(R"({"msg":"ok","update":["2|p1|3"],"act":["msg|hi"],"returndata":{"a":1}})");
  EXPECT_FALSE(game.loadingTip.isShow());
  EXPECT_EQ(heard, (Log{"record", R"(returnAct ["msg|hi"])", R"(first {"a":1})"}));
  EXPECT_EQ(TestGame::FieldOf(test.calls().at(0)->request, "type"), "450");
  test.Answer(R"({"msg":"ok","returndata":{}})");
  EXPECT_EQ(heard.back(), "second {}");
  EXPECT_EQ(heard.size(), 4u);
}

// Servers differ in how they say yes, and none says no without a word.
TEST_F(CallsTest, SucceedWithoutWordsAndAreRefusedWithSome) {
  const struct {
    const char* reply;
    bool done, doneWhereOkIsWanted;
    const char* told;
  } kCases[] = {
      {R"({"msg":"ok"})", true, true, ""},
      {"{}", true, false, ""},
      {"[]", true, false, ""},
      {R"({"msg":"","error":""})", true, false, ""},
      {R"({"error":"tired"})", false, false, "message tired"},
      {R"({"msg":"err","error":"tired"})", false, false, "message tired"},
      {R"({"msg":"err"})", false, false, "message damaged"},
  };
  for (const auto& [reply, done, doneWhereOkIsWanted, told] : kCases) {
    for (const bool wantsOk : {true, false}) {
      heard.clear();
      std::optional<bool> found;
      game.Ask(Request::SWEEP, Value::Record(), [&](const Reply& answer) { found = answer.done(); },
               {.wantsOk = wantsOk});
      test.Answer(reply);
      EXPECT_EQ(found, wantsOk ? doneWhereOkIsWanted : done) << reply;
      if (!wantsOk) {
        EXPECT_EQ(heard, *told ? Log{told} : Log{}) << reply;
      }
    }
  }
}

// Who asks for the same again waits for the record, which may itself get lost.
TEST_F(CallsTest, WhatWasDoneWithoutAnAnswerIsNotDoneAgain) {
  std::vector<base::Callback<bool>> renewals;
  game.server.doubt.renewRecord = [&](auto done) { renewals.push_back(done); };
  const auto sweep = [&] { game.Ask(Request::SWEEP, Value::Record(), Note("swept")); };
  const auto renew = [&](bool come, const char* update = "") {
    game.player.Apply(Value::List({update}));
    std::exchange(renewals, {}).at(0)(come);
  };
  game.player.Apply(Value::List({"0|gameMoney|7"}));
  const struct {
    const char* update;  // what the record says then
    bool sendsAgain;
  } kCases[] = {{"0|gameMoney|9", false}, {"0|tl|5", true}, {"4|todayMiss.miss2.who|role0", true}};
  for (const auto& [update, sendsAgain] : kCases) {
    sweep();
    test.calls().at(0)->Fail("no net");
    EXPECT_TRUE(renewals.empty()) << "nobody answers yet";
    sweep();
    renew(false);
    EXPECT_TRUE(test.calls().empty());
    heard.clear();
    sweep();
    EXPECT_TRUE(test.calls().empty());
    renew(true, update);
    EXPECT_EQ(test.calls().size(), sendsAgain ? 1u : 0u) << update;
    if (sendsAgain) test.Answer(R"({"msg":"ok"})");
    EXPECT_TRUE(heard.back().starts_with("swept")) << update;
  }
  EXPECT_TRUE(renewals.empty());

  sweep();
  test.calls().at(0)->Fail("no net");
  game.Ask(Request::BUY_PLAYS, Value::Record(), Note("bought"));
  test.Answer(R"({"msg":"ok"})");
  renew(true, "0|gameMoney|3");
  heard.clear();
  sweep();
  renew(true);
  EXPECT_TRUE(test.calls().empty());
  EXPECT_NE(heard.at(0).find("也许"), std::string::npos) << "or the other one has changed it";
}

// Each call would wait behind a server that keeps silent about the record.
TEST_F(CallsTest, ARecordThatDidNotComeIsAskedForWithTheHeartbeat) {
  std::vector<base::Callback<bool>> renewals;
  game.server.doubt.renewRecord = [&](auto done) { renewals.push_back(done); };
  game.player.Apply(Value::List({"0|gameMoney|7"}));
  game.Ask(Request::SWEEP, Value::Record(), Note(""));
  test.calls().at(0)->Fail("no net");
  const auto asksAfter = [&](Request type) {
    game.Ask(type, Value::Record(), Note(""));
    test.Answer(R"({"msg":"ok"})");
    return renewals.size() == 1;
  };
  EXPECT_TRUE(asksAfter(Request::GUILD_LIST));
  for (const bool comes : {false, true}) {
    std::exchange(renewals, {}).at(0)(false);
    EXPECT_FALSE(asksAfter(Request::GUILD_LIST));
    EXPECT_TRUE(asksAfter(Request::HEARTBEAT));
    if (comes) std::exchange(renewals, {}).at(0)(true);
  }
  EXPECT_FALSE(asksAfter(Request::HEARTBEAT)) << "nothing is in doubt";
}

TEST_F(CallsTest, PanelsHearOfTheirOwnCalls) {
  game.slots.panels.CallCBResult = [](bool ok) { heard.push_back(ok ? "panel" : "no panel"); };
  game.server.CallCB(Request::ACTIVITY_PANEL, Value::Record());
  EXPECT_EQ(TestGame::FieldOf(test.calls().at(0)->request, "client_createUICall"), "true");
  test.Answer(R"({"msg":"err","act":["crateUI|x"]})");
  game.server.CallCB(Request::ACTIVITY_PANEL, Value::Record(), {}, {}, false);
  test.Answer(R"({"msg":"ok"})");
  game.server.CallCB(Request::ACTIVITY_PANEL, Value::Record());
  test.calls().at(0)->Fail("gone");
  EXPECT_EQ(heard, (Log{R"(returnAct ["crateUI|x"])", "no panel", "no panel"}));
  game.server.CallCB(Request(-1), Value::Record());
  EXPECT_TRUE(test.calls().empty());
  EXPECT_ANY_THROW(
      game.server.CallCB(Request::GETINFO_CFG, base::ParseJson(R"({"p":["propsCon|"]})")));
}

TEST(LocalServerTest, SignedCallsOfTheGameAreUnderstood) {
  const Temporary folder;
  localserver::LocalServer server({.data = folder.path("data"), .content = folder.path("content")});
  HandTime time;
  platform::app::Application app(time, {.window = false});
  Ground ground(app, {.sound = platform::media::Mixer::Output::Clock});
  GameManager game(ground);
  AddListeners(game);

  std::optional<bool> found;
  ground.servers.SetUrlArr({server.address() + std::string(protocol::kServerList)});
  ground.servers.refreshList([&](bool) {
    ground.servers.SetSltServer(ground.servers.GetDefaultServer());
    ground.servers.SltLine([&](bool ok) { found = ok; });
  });
  ASSERT_TRUE(time.Until([&] { return found.has_value(); }));

  ground.net.LoadURL(
      {.address = ground.servers.sltServer()->getSessionUrl,
       .method = platform::net::Method::Post,
       .form = {{"maccode", "m"}}},
      net::TYPE_BINARY,
      [&](const Value& raw, const net::Request&) {
        const Value reply = GameServer::PhpParse(raw);
        game.SetCurUsr(reply["uid"][0].textOr(""), reply["session"][0].textOr(""));
      },
      [](const std::string& text, const net::Request&) { FAIL() << text; });
  ASSERT_TRUE(time.Until([&] { return !game.session.uid.empty(); }));

  Value record;
  game.Ask(Request::GETINFO_USER, base::ParseJson(R"({"p":["0|"]})"),
           [&](const Reply& reply) { record = reply.data["0"]; });
  ASSERT_TRUE(time.Until([&] { return !record.isNothing(); }));
  EXPECT_EQ(record["gameMoney"].toInt(), 5000);

  heard.clear();
  game.server.CallCB(Request::SAVE_RECORD_VALUE,
                     base::ParseJson(R"({"vi":0,"vk":"guideRemember.a","vv":1})"));
  ASSERT_TRUE(time.Until([&] { return !heard.empty(); }));
  EXPECT_TRUE(game.player.account.knowsGuide("a"));

  heard.clear();
  game.session.session = "old";
  game.server.CallCB(Request::HEARTBEAT, Value::Record());
  ASSERT_TRUE(time.Until([&] { return !heard.empty(); }));
  EXPECT_EQ(heard, Log{R"(returnAct ["relogin"])"});
  ground.records.Clear();
}

}  // namespace
}  // namespace core
