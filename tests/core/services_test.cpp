// The small services behind the facade.
#include <gtest/gtest.h>

#include <cmath>

#include "base/properties/properties_builder.h"
#include "core/actions/call_registry.h"
#include "core/module_parts.h"
#include "core/overlay/loading_tip.h"
#include "core/patterns/base_ui.h"
#include "core/player/local_settings.h"
#include "core/player/menu_badges.h"
#include "core/player/visited_stages.h"
#include "core/server/error_log.h"
#include "core/server/statistics.h"
#include "device/device.h"
#include "tests/support/errors.h"
#include "tests/support/game.h"

namespace core {
namespace {

using base::Value;
using Log = std::vector<std::string>;

struct ServicesTest : testing::Test {
  TestGame test;
  GameManager& game = test.game;
  Log log;

  // Writes the notices into the log as name and JSON body, in the order they come. Call it before
  // the step whose notices count, since earlier ones are missed.
  void Hear(Text module, Text name) {
    game.facade.AddEventListener(module, name, [this, name](NoticeEvent& event) {
      log.push_back(std::string(name) + base::WriteJson(event.body).value_or(""));
    });
  }
  void SignIn() { game.SetCurUsr("7", "token", false, "a@b.cc", "secret"); }
  // The list is asked for first and answered afterwards, because last() is the newest request. Its
  // one server then becomes the default and is selected.
  void SelectServer() {
    test.ground.servers.SetUrlArr({"http://list"});
    test.ground.servers.refreshList([](bool) {});
    test.http->last().Reply(
        R"({"servernum":1,"server0":"http://s/","serverid0":["3"],"servername0":"S"})");
    test.ground.servers.SetSltServer(test.ground.servers.GetDefaultServer());
  }
};

TEST_F(ServicesTest, SigningInIsRememberedAndFinishesTheStep) {
  Hear(ModuleConfige::shell, ConstShell::cmdAct);
  SelectServer();
  SignIn();
  // The log holds exactly one entry, so selecting a server alone finishes no step.
  EXPECT_EQ(log, Log{R"(cmdAct{"type":"finishStep","stepName":"login"})"});
  EXPECT_EQ(test.ground.cookie.getLastLoginInfo()["uid"].text(), "7");
  EXPECT_EQ(test.ground.cookie.getUsrPwd("7"), "secret");
  EXPECT_EQ(game.settings.GetNoClickLogin(), 1);
}

TEST_F(ServicesTest, BadgesCountWhatThePlayerHasNotSeen) {
  SelectServer();
  SignIn();
  Hear(ModuleConfige::shell, ConstShell::menuNumTipChange);
  MenuBadges& badges = game.badges;
  // The badge is what has come since the last save. Three mails are seen, then 5 + 1 = 6 arrive,
  // which leaves 3; after the next save, 5 against 6 seen gives 0 and not -1.
  badges.RefreshMailNum(3, 0);
  badges.SaveMenuTipNum(ConstShell::menuTypeMail);
  badges.RefreshMailNum(5, 1);
  EXPECT_EQ(badges.GetMenuTipNum(ConstShell::menuTypeMail), 3);
  badges.SaveMenuTipNum(ConstShell::menuTypeMail);
  badges.RefreshMailNum(5, 1);
  badges.RefreshMailNum(5, 0);
  // The same goods in another order are no news, and the three lists together lead to one
  // announcement.
  for (const char* goods : {"[1,2]", "[2,1]", "[1,3]"}) badges.SetPlist(base::ParseJson(goods));
  // An empty value does not wipe the goods, so two remain.
  badges.SetPlist({});
  EXPECT_EQ(badges.plist().size(), 2u);
  EXPECT_EQ(badges.GetMenuTipNum(ConstShell::menuTypeShop), 1);
  badges.SaveMenuTipNum(ConstShell::menuTypeShop);
  EXPECT_EQ(badges.GetMenuTipNum(ConstShell::menuTypeShop), 0);
  EXPECT_EQ(badges.GetMenuTipNum("nonsense"), 0);
  Log numbers;
  // Keeps what follows the last "Type" in a line, such as Mail","num":3}, so the rest of the
  // notice does not matter here.
  for (const std::string& line : log) numbers.push_back(line.substr(line.rfind("Type") + 4));
  // The shop's save above adds no line, while its badge did fall to 0.
  EXPECT_EQ(numbers, (Log{R"(Mail","num":3})", R"(Mail","num":0})", R"(Mail","num":3})",
                          R"(Mail","num":0})", R"(Mail","num":0})", R"(Shop","num":1})"}));
}

TEST_F(ServicesTest, SettingsAndStagesStayOnTheDevice) {
  EXPECT_EQ(game.settings.ReadGameCfg(LocalSettings::GAME_CFG_BTN), 0.75);
  game.settings.SaveGameCfg(LocalSettings::GAME_CFG_BTN, 0.5);
  EXPECT_EQ(game.settings.ReadGameCfg(LocalSettings::GAME_CFG_BTN), 0.5);
  // An unknown name yields NaN, which equals nothing, itself included, hence isnan.
  EXPECT_TRUE(std::isnan(game.settings.ReadGameCfg("nonsense")));

  const Value table = base::ParseJson(R"({"num":2,
      "group0":{"num":2,"instance":{"instance0":{},"instance1":{"lock":0}}},
      "group1":{"num":1,"instance":{"instance0":{"lock":1}}}})");
  EXPECT_EQ(game.visited.GetCurInstance(table).sltInstance, "instance0");  // nobody to remember it
  SelectServer();
  SignIn();
  // With a player signed in, the choice passes over instance0, which has no "lock", to instance1,
  // whose "lock" is 0.
  EXPECT_EQ(game.visited.GetCurInstance(table).sltInstance, "instance1");
  game.visited.SetInstanceState("group0", "instance1");
  EXPECT_EQ(game.visited.GetCurInstance(table).sltGroup, "group1");  // all is visited: the last one
}

TEST_F(ServicesTest, TheServersTimeOutlivesAHeartbeatWithoutIt) {
  const std::int64_t now = test.driver.clock.epochMs();
  Hear(ModuleConfige::shell, ConstShell::timeChange);
  game.clock.SetTimestamp(now + 5000);
  // Undefined, null and NaN stand for an answer without a time: they leave the clock as it was and
  // announce nothing.
  for (const Value& nothing : {Value(), Value(nullptr), Value(NAN)})
    game.clock.SetTimestamp(nothing);
  EXPECT_EQ(game.clock.GetTime(), now + 5000);
  // Zero is a real value, unlike the three above: it brings the clock back to the device's own
  // time and is announced, which makes two notices in total.
  game.clock.SetTimestamp(0);
  EXPECT_EQ(game.clock.GetTime(), now);
  EXPECT_EQ(log.size(), 2u);
}

TEST_F(ServicesTest, ErrorsAreReportedOnceAndWithoutSecrets) {
  // Without a host there is nowhere to send to, so no request may go out.
  game.errorLog.PushErrMsg("nowhere to go");
  EXPECT_TRUE(test.http->asked.empty());
  game.errorLog.host = game.statistics.host = "http://log/";
  game.session.session = "token";
  game.errorLog.PushErrMsg("oh");
  // The same message again is swallowed, which leaves one request.
  game.errorLog.PushErrMsg("oh");
  ASSERT_EQ(test.http->asked.size(), 1u);
  const auto& request = test.http->last().request;
  EXPECT_TRUE(request.address.starts_with("http://log/edlog/l.php?k="));
  EXPECT_EQ(TestGame::FieldOf(request, "msg"), "||1.0.0||null||0|oh");
  // The session is "token", and no field of the form may contain it, not even as part of a longer
  // value.
  for (const auto& [name, value] : request.form) EXPECT_EQ(value.find("token"), std::string::npos);
}

TEST_F(ServicesTest, FirstStepsCountOnceAndOnlyInTheFirstRun) {
  game.statistics.host = "http://count/";
  // Two different numbers make two requests; the repeated 560 adds none.
  for (const int id : {560, 560, 561}) game.statistics.AddNewPlayerCount(id);
  EXPECT_EQ(test.http->asked.size(), 2u);
  // Nobody has signed in yet, so the user is sent as the word null.
  EXPECT_EQ(TestGame::FieldOf(test.http->last().request, "uid"), "null");
  // A second game on the same ground acts as a later start of the program. Even a number not yet
  // counted, 562, is then not sent.
  GameManager later(test.ground);
  later.statistics.host = "http://count/";
  later.statistics.AddNewPlayerCount(562);
  EXPECT_EQ(test.http->asked.size(), 2u);
}

// A UI with two methods, of which its table names one. Data can reach Open through the table;
// Secret is left out on purpose and would show itself as -1.
struct Shop : BaseUi {
  explicit Shop(GameManager& game) : BaseUi(game) {}
  void Open(int tab) { opened = tab; }
  void Secret() { opened = -1; }
  const base::PropertyTable& properties() const override {
    // Built at the first call and shared by the instances of Shop, as it describes the class and
    // not an object.
    static const base::PropertyTable table =
        base::PropertyTable::Of<Shop>("Shop").Method<&Shop::Open>("Open", base::kData);
    return table;
  }
  int opened = 0;
};

TEST_F(ServicesTest, DataCallsOnlyWhatItMay) {
  const auto shop = base::MakeRef<Shop>(game);
  // The getter is allowed as a pair of class and function name. A call has to name both, and then
  // a method from the table of the object that comes back.
  game.calls.Allow("Shop", "getInstance", [&] { return shop; });
  const auto call = [&](const char* text) { game.CallFun(base::ParseJson(text)); };
  call(R"({"handlerClass":"Shop","handlerGetFun":"getInstance","fun":"Open","param":[2]})");
  call(R"({"handlerClass":"Shop","handlerGetFun":"getInstance","fun":"Secret"})");
  // Without the getter's name the object is not found, so 3 must not arrive.
  call(R"({"handlerClass":"Shop","fun":"Open","param":[3]})");
  EXPECT_EQ(shop->opened, 2);

  // This Shop belongs to the module and is another object than the one above. It is reached by the
  // module's name and "shellGetUi", without an Allow.
  game.Module(ModuleConfige::shop).Ui<Shop>();
  call(R"({"handlerClass":"shop","handlerGetFun":"shellGetUi","fun":"Open","param":[4]})");
  EXPECT_EQ(game.facade.retrieveUi("shop")->ui.as<Shop>()->opened, 4);

  // Takes the place of whatever creates panels, so that opening help leaves a line in the log.
  game.slots.panels.CallCbCreateUI = [&](const std::string& name, const Value& parameters,
                                         base::Callback<>) {
    log.push_back(name + base::WriteJson(parameters).value());
  };
  call(R"({"handlerClass":"this","fun":"ShowHelp","param":[31]})");
  // "type" is a property of the shop's state and becomes 2; "unheard" is none and must not disturb
  // the rest.
  call(R"({"fun":"OpenModule","param":[{"moduleName":"shop","param":{"type":2,"unheard":1}}]})");
  // This call and the next one, which names no function, must leave neither a line in the log nor
  // another state.
  call(R"({"fun":"RestartGame"})");
  call(R"({"handlerClass":"this"})");
  EXPECT_EQ(log, Log{R"(help{"cbType":2345,"param":{"ct":31}})"});
  EXPECT_EQ(game.facade.curState(), STATE_SHOP);
  EXPECT_EQ(game.facade.GetStateItem(STATE_SHOP)->GetProperty("type").toInt(), 2);
}

TEST_F(ServicesTest, TablesComeThroughTheShell) {
  // Nobody listens to the shell yet, so the callback runs with no tables, which gives "early0".
  // The listener must therefore be added after this call.
  game.GetConData({"early"}, [&](const Value& names, const Value& tables) {
    log.push_back(names[0].toText() + std::to_string(tables.size()));
  });
  game.facade.AddEventListener(ModuleConfige::shell, ConstShell::cmdData, [](NoticeEvent& event) {
    const Value body = event.body;
    // Answers as a provider of tables would, through the function carried in the body, and returns
    // the kind of question as the only table.
    body["callBackFun"]({body["nameArr"], Value::List({body["type"]})});
  });
  game.GetConData({"language"}, [&](const Value& names, const Value& tables) {
    log.push_back(names[0].toText() + " " + tables[0].toText());
  });
  game.GetUsrData({"0.tl"},
                  [&](const Value&, const Value& values) { log.push_back(values[0].toText()); });
  EXPECT_EQ(log, (Log{"early0", "language getConData", "getUsrData"}));
}

TEST_F(ServicesTest, OneChannelShowsTextsOfItsOwn) {
  const char* table = R"({"base":{"net_err":"x"},"useraccount":{},"movie":{}})";
  game.configuration.SetProperty("lanCon", base::ParseJson(table));
  EXPECT_EQ(game.configuration.text("base", "net_err"), "x");
  // The channel must be known before the table is set: its own wording goes in at that moment,
  // over the "x" of the table.
  game.configuration.verConData = Value::Record({{"VersionsID", "Uc_tvqe_android"}});
  game.configuration.SetProperty("lanCon", base::ParseJson(table));
  EXPECT_EQ(game.configuration.text("base", "net_err"), "网络连接不给力，稍后再试吧~");
  // Under this second name the table is taken as it is, also for that channel.
  game.configuration.SetProperty("lanConData", base::ParseJson(table));
  EXPECT_EQ(game.configuration.text("base", "net_err"), "x");
}

TEST_F(ServicesTest, TheBusySignFreesOnlyItsOwnLock) {
  test.Start();
  auto& main = *test.ground.device.layers.stelvo;
  auto tutorial = main.LockTouches("tutorial");
  game.ShowLoadTip("please wait");
  EXPECT_EQ(test.driver.Find("please wait").size(), 1u);
  // The sign holds a lock of its own, so the end of the tutorial's does not make the layer
  // touchable.
  tutorial.Cancel();
  EXPECT_FALSE(main.touchable());
  // The last argument lets touches through while the sign is up, so the sign gives back its lock.
  game.ShowLoadTip("go on", 0, true);
  EXPECT_TRUE(main.touchable());
  // Assigned anew after the sign has let go; hiding the sign must leave this lock in place.
  tutorial = main.LockTouches("tutorial");
  game.HideLoadTip();
  EXPECT_FALSE(main.touchable());
  EXPECT_TRUE(test.driver.Find("go on").empty());
}

TEST_F(ServicesTest, TheBusySignGoesWithTheLastWhoWaits) {
  test.Start();
  auto& main = *test.ground.device.layers.stelvo;
  // Two wait for one sign. It stays until the second has cancelled, whatever their texts.
  auto first = game.HoldLoadTip("letters"), second = game.HoldLoadTip("talks");
  first.Cancel();
  EXPECT_FALSE(main.touchable());
  second.Cancel();
  EXPECT_TRUE(main.touchable() && !game.loadingTip.isShow());

  // Hidden for all, as at a sign-out: an old answer frees nobody's later one.
  first = game.HoldLoadTip();
  game.HideLoadTip();
  EXPECT_TRUE(main.touchable() && !game.loadingTip.isShow());
  second = game.HoldLoadTip();
  // This handle is from before the sign was hidden for all; cancelling it must not count against
  // the second.
  first.Cancel();
  EXPECT_FALSE(main.touchable());
  // Asks for a sign that lets touches through, but a holder's lock outranks that wish.
  game.ShowLoadTip("data", 0, true);
  EXPECT_FALSE(main.touchable()) << "somebody still waits";
  second.Cancel();
  // The sign shown by ShowLoadTip belongs to no holder and so outlives the last of them.
  EXPECT_TRUE(game.loadingTip.isShow());
}

}  // namespace
}  // namespace core
