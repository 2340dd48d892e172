// Diamonds and the ways out, as they are played in the hub against a real server.
#include <regex>

#include "base/codec/json.h"
#include "channels/login_and_pay.h"
#include "core/server/game_server.h"
#include "platform/app/browser.h"
#include "platform/native/scripted_extension.h"
#include "protocol/request.h"
#include "tests/hub/hub_game.h"
#include "tests/support/errors.h"

namespace {

using platform::net::Method;

// The test stands where the browser would.
struct ShopGame : HubGame {
  channels::LoginAndPay store{game, shell.slots};
  std::vector<std::string> pages;

  ShopGame() {
    platform::app::SetBrowser([this](const std::string& address) {
      pages.push_back(address);
      return true;
    });
  }
  ~ShopGame() { platform::app::SetBrowser(); }

  int diamonds() { return Own("0.userMoney").toInt(); }
  std::string Visit(platform::net::Request request) {
    std::string page = "none";
    const base::Handle<> visit = http->Fetch(
        std::move(request),
        [&](const platform::net::Response& response) { page = response.bytes->view(); }, {});
    while (visit.active()) Step();
    return page;
  }
  static std::string OrderOn(const std::string& page) {
    std::smatch found;
    std::regex_search(page, found, std::regex("value=\"([0-9a-f]{32})\""));
    return found[1];
  }
  std::string Pay(const std::string& order) {
    return Visit(
        {.address = server.address() + "pay", .method = Method::Post, .form = {{"order", order}}});
  }
  void ComeBack() {
    driver.app.lifecycle.SetMinimised(true);
    Step(10);
    driver.app.lifecycle.SetMinimised(false);
    Step(10);
  }
  // The title of a build for this store, which shall sign its players in.
  bool StartFor(const char* type) {
    if (!Start()) return false;
    core::Configuration& build = game.configuration;
    const base::Value row = base::Value::Record(
        {{"platFormType", type}, {"loginType", type}, {"suffix", "@shop.test"}});
    build.platformOperatorsCon = base::Value::Record({{"local_pc", row}});
    build.platFormCon = base::Value::Record({{type, base::Value::Record()}});
    store.SetPlatFormCfg(build.verConData, build.platformOperatorsCon, build.platFormCon);
    game.facade.DispatchEvent(core::ModuleConfige::shell, core::ConstShell::cmdAct,
                              base::Value::Record({{"type", "relogin"}}));
    return Until([this] { return Shows(kQuickStart); });
  }
  // Opens the panel by the plus beside the diamonds, and buys the first pack.
  std::string BuyPack() {
    const std::size_t before = pages.size();
    if (!Shows("¥6")) TapButton(SfConfig::USER_MONEY);
    Until([this] { return Shows("¥6"); }, 0.2);
    Step(30);
    const std::size_t asked = http->addresses.size();
    Tap("¥6");
    if (pages.size() != before + 1) return "";
    EXPECT_EQ(http->addresses.size(), asked);  // the page has all it needs
    Step(10);
    return pages.back();
  }
};

TEST(Channels, APackIsPaidInTheBrowser) {
  ShopGame test;
  const auto wallet = base::MakeRef<platform::native::ScriptedExtension>(test.driver.time.timers);
  test.ground.extensions.Add("com.oru.ane.zfb.AlipayANE", wallet);
  ASSERT_TRUE(test.ComeHome());
  EXPECT_FALSE(wallet->hasListener("status"));  // no store is looked for before somebody pays
  const int before = test.diamonds();
  const std::string address = test.BuyPack();
  test.Save("diamonds");
  ASSERT_TRUE(address.starts_with(test.server.address() + "pay?propsid=prop601&num=1&uid="))
      << address;

  // Closed without paying, it changes nothing.
  const std::string page = test.Visit({.address = address});
  test.ComeBack();
  EXPECT_EQ(test.diamonds(), before);

  EXPECT_NE(test.Pay(ShopGame::OrderOn(page)).find("付好了"), std::string::npos);
  test.ComeBack();
  EXPECT_EQ(test.diamonds(), before + 60);
  EXPECT_TRUE(test.Shows(std::to_string(before + 60)));
  EXPECT_EQ(test.Own("0.maxTl").toInt(), 70) << "it has made him a member";
  test.Save("diamonds_paid");
  EXPECT_EQ(test.message(), "");

  // Again, and the answer that would tell of it is lost, and then a call is refused.
  const std::string order = ShopGame::OrderOn(test.Visit({.address = test.BuyPack()}));
  test.Pay(order);
  test.Pay(order);
  test.server.FailNext("4", localserver::LocalServer::Failure::CutOff);
  test.ComeBack();
  EXPECT_EQ(test.diamonds(), before + 60);
  // Packs are for money alone.
  test.game.server.CallCB(core::Request::BUY_NORMAL_PROP,
                          base::Value::Record({{"id", "prop601"}, {"num", 1}}));
  test.Step(10);
  test.ComeBack();
  EXPECT_EQ(test.diamonds(), before + 120);
}

// He can still open it elsewhere.
TEST(Channels, WithoutABrowserThePlayerGetsTheAddress) {
  ShopGame test;
  ASSERT_TRUE(test.ComeHome());
  std::string page;
  platform::app::SetBrowser([&page](const std::string& address) {
    page = address;
    return false;
  });
  test.TapButton(SfConfig::VIP);  // the badge opens the same panel
  EXPECT_TRUE(test.Until([&] { return test.Shows("¥6"); }, 0.2));
  test.BuyPack();
  test.Step(10);
  EXPECT_TRUE(test.message().starts_with(test.game.configuration.text("base", "noBrowser")));
  EXPECT_EQ(test.driver.app.device.clipboard(), page);
  EXPECT_NE(page, "");
}

TEST(Channels, EscapeAsksAndSigningOutLeadsToTheTitle) {
  ShopGame test;
  ASSERT_TRUE(test.ComeHome());
  const std::string question = test.game.configuration.text("base", "exit_game");
  test.driver.app.lifecycle.Back();
  test.Step(20);
  EXPECT_EQ(test.message(), question);
  EXPECT_TRUE(test.Tap("btn_r"));
  test.Step(20);
  EXPECT_FALSE(test.game.session.isExiting);
  EXPECT_FALSE(test.driver.app.lifecycle.exiting());

  test.game.RestartGame();
  ASSERT_TRUE(test.Until([&] { return test.Shows(ShopGame::kQuickStart); }));
  test.Tap(ShopGame::kQuickStart);
  ASSERT_TRUE(test.Until([&] { return test.game.facade.curState() == core::STATE_HOUSE; }));
  test.driver.app.lifecycle.Back();
  test.Step(20);
  EXPECT_TRUE(test.Tap("btn_y"));
  EXPECT_TRUE(test.driver.app.lifecycle.exiting());
}

// A store on a phone pays the order that the trade server gave it.
TEST(Channels, AStorePaysAnOrderOfTheTradeServer) {
  using Failure = localserver::LocalServer::Failure;
  ShopGame test;
  ASSERT_TRUE(test.ComeHome());
  const auto sdk = base::MakeRef<platform::native::ScriptedExtension>(test.ground.app.time.timers);
  test.ground.extensions.Add("com.oru.ane.haima.HaimaExtension", sdk);
  test.driver.app.device.facts.platform = "android";
  test.store.SetPlatFormCfg(test.game.configuration.verConData,
                            base::ParseJson(R"({"local_pc":{"platFormType":"haima"}})"),
                            base::ParseJson(R"({"haima":{"getTradeIDURL":"order"}})"));
  const auto buy = [&] {
    sdk->TakeCalls();
    test.game.facade.DispatchEvent(core::ModuleConfige::shell, core::ConstShell::buyMoney,
                                   "prop602");
    test.Step(10);
  };
  const int before = test.diamonds();
  const std::string failed = test.game.configuration.text("base", "payErr") + "6";
  for (const Failure failure : {Failure::Refuse, Failure::CutOff, Failure::Silent}) {
    test.server.FailNext("/order", failure);
    buy();
    ASSERT_TRUE(test.Until([&] { return test.message() == failed; }, 0.5)) << int(failure);
    test.Read();
  }
  buy();
  buy();  // a second tap
  const auto calls = sdk->TakeCalls();
  ASSERT_EQ(calls.size(), 1u);
  std::smatch order;
  ASSERT_TRUE(std::regex_search(calls[0], order, std::regex("^pay\\(\"([0-9a-f]{32})\"")));
  test.Pay(order[1]);
  sdk->Status("IPAY_PAYMENT_SUCCESS", "");
  EXPECT_TRUE(test.Until([&] { return test.diamonds() == before + 330; }, 0.1));
  EXPECT_EQ(test.message(), "");
}

// The title of a build for a store, and a player who changes accounts inside the store's pages.
TEST(Channels, AStoreSignsInWhoeverIsSignedInThere) {
  ShopGame test;
  const auto sdk = base::MakeRef<platform::native::ScriptedExtension>(
      test.ground.app.time.timers,
      base::ParseJson(R"({"functions":{"init":{"status":[["ininSdkCallcack",""]]},
                          "login":{"status":[["key_login_sucess","{\"uid\":\"7\"}"]]}}})"));
  test.ground.extensions.Add("com.oru.ane.anzhi.AnzhiExtension", sdk);
  const auto atHome = [&] { return test.game.facade.curState() == core::STATE_HOUSE; };
  ASSERT_TRUE(test.StartFor("anzhi"));
  test.Tap(ShopGame::kQuickStart);
  ASSERT_TRUE(test.Until(atHome)) << test.message();
  EXPECT_EQ(test.game.session.account, "7@shop.test");
  const std::string first = test.game.session.uid;

  sdk->Status("key_logout", "");
  sdk->Status("key_login_sucess", R"({"uid":"8"})");
  ASSERT_TRUE(test.Until(atHome)) << test.message();
  EXPECT_EQ(test.game.session.account, "8@shop.test");
  EXPECT_NE(test.game.session.uid, first);
  EXPECT_FALSE(test.game.loadingTip.isShow());
}

TEST(Channels, WhereTheStoreSignsNobodyInTheGameDoes) {
  const ReportedErrors errors;
  ShopGame test;
  ASSERT_TRUE(test.StartFor("oruzfb") && test.Tap(ShopGame::kQuickStart));
  EXPECT_TRUE(test.Until([&] { return test.game.facade.curState() == core::STATE_HOUSE; }));
  EXPECT_EQ(errors.texts.size(), 1u);
}

}  // namespace
