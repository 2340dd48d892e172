// Who hears what a store says: sign-in, purchase and the ways out, as screens ask for them.
#include "channels/login_and_pay.h"
#include "core/overlay/loading_tip.h"
#include "device/device.h"
#include "device/sharing/we_chat_share.h"
#include "net/server_list.h"
#include "tests/channels/store_play.h"

namespace {

using base::Value;
using channels::LoginAndPay;
using shell::ChannelAnswer;

struct StoreGame : StorePlay {
  explicit StoreGame(const char* type = "haima",
                     const char* extension = "com.oru.ane.haima.HaimaExtension")
      : StorePlay(type, extension) {
    test.Start();
    test.game.SetState(core::STATE_LOGIN);
    test.game.notice.addEventListener("shellcmdAct", {this, [this](core::NoticeEvent& event) {
                                                        told.push_back(event.body["type"].toText());
                                                      }});
    test.game.slots.Heartbeat = [this] { told.push_back("heartbeat"); };
    const auto server = base::MakeRef<net::ServerItem>();
    server->idArr = {"100"};
    test.ground.servers.SetSltServer(server);
    server->sltLine = "http://127.0.0.1/";
    Value platforms = Value::Record({{"haima", config}, {"itools", config}});
    const Value operators = Value::Record({{"build", Value::Record({{"platFormType", type},
                                                                    {"loginType", "store"},
                                                                    {"suffix", "@shop.test"}})}});
    const Value versions = Value::Record({{"VersionsID", "build"}});
    test.game.configuration.verConData = versions;
    slots.channel.SetPlatFormCfg(versions, operators, platforms);
    slots.channel.propCfg(base::ParseJson(R"({"prop601":{"name":"n","info":"i","price":6}})"));
  }
  void Login() {
    slots.channel.Login({this, [this](const ChannelAnswer& answer) {
                           told.push_back("login " + std::to_string(answer.code) + " " +
                                          answer.account + " " + answer.password);
                         }});
  }
  void Pay(const char* item = "prop601") {
    slots.channel.Pay(item, 1, {this, [this](const ChannelAnswer& answer) {
                                  told.push_back("pay " + std::to_string(answer.code));
                                }});
  }
  void EnterHub() {
    test.game.SetState(core::STATE_HOUSE);
    test.game.session.isLogin = true;
    test.game.session.uid = "10001";
  }
  // What was told since the last time.
  std::string Told() { return base::Join(std::exchange(told, {}), ", "); }
  bool busy() { return test.game.loadingTip.isShow(); }

  shell::Slots slots;
  std::vector<std::string> told;
  LoginAndPay store{test.game, slots};
};

TEST(LoginAndPay, ASignInGivesTheAccountThatBelongsToTheStore) {
  StoreGame game;
  EXPECT_EQ(game.store.Login({}), LoginAndPay::Err_miss_param);
  game.Login();
  EXPECT_TRUE(game.busy());
  game.Do("say IPAY_LOGIN_SUCCESS a@b@c.d.e");
  const std::string account = "ab@cd.e@shop.test", password = LoginAndPay::MakePassword(account);
  EXPECT_EQ(game.Told(), "login 0 " + account + " " + password);
  EXPECT_TRUE(std::regex_match(password, std::regex("[0-9a-f]{10}")));
  EXPECT_NE(password, LoginAndPay::MakePassword("ab"));

  game.Do("say IPAY_LOGIN_FAIL");
  EXPECT_EQ(game.Told(), "login 5  ");
  game.Do("say IPAY_LOGIN_SUCCESS");
  EXPECT_EQ(game.Told(), "login 7  ");

  // Nobody speaks: the sign goes by itself.
  game.Login();
  EXPECT_TRUE(game.busy());
  game.Do("wait 10050");
  EXPECT_FALSE(game.busy());
}

TEST(LoginAndPay, AnotherAccountChosenInsideTheStore) {
  StoreGame game;
  game.Login();
  game.Do("say IPAY_LOGIN_SUCCESS 1");
  game.EnterHub();
  game.Told();
  // In the middle of the game a login changes nothing, and is no payment.
  game.Pay();
  game.Do("say IPAY_LOGIN_SUCCESS 2");
  EXPECT_EQ(game.Told(), "");
  game.test.game.SetState(core::STATE_LOGIN);
  game.Do("say IPAY_LOGIN_SUCCESS 2");
  EXPECT_TRUE(game.Told().starts_with("login 0 2@shop.test"));
}

TEST(LoginAndPay, APurchaseIsAnsweredOnce) {
  StoreGame game;
  game.EnterHub();
  game.Pay("prop9");
  EXPECT_EQ(game.Told(), "pay 3");
  game.Pay();
  game.test.http->last().Reply("order1");
  game.Do("say IPAY_PAYMENT_SUCCESS");
  EXPECT_EQ(game.Told(), "pay 0");
  game.Do("say IPAY_PAYMENT_FAILED");
  EXPECT_EQ(game.Told(), "");
  game.Do("say IPAY_PAYMENT_SUCCESS");
  EXPECT_EQ(game.Told(), "heartbeat");  // nobody waits, but something may have come

  // Whoever has signed out hears nothing more, and nothing is paid for him.
  game.Pay();
  game.test.game.RestartGame();
  EXPECT_EQ(game.Told(), "relogin");
  game.Do("");
  EXPECT_EQ(game.Do("reply order2"), "");
  game.test.ground.servers.sltServer()->sltLine.clear();
  game.Pay();
  EXPECT_EQ(game.Told(), "pay 8");
}

TEST(LoginAndPay, ASilentStoreKeepsNobody) {
  StoreGame game("itools", "com.oru.ane.itools.ANESDK");
  game.Login();
  game.EnterHub();
  game.test.game.RestartGame();
  game.test.game.RestartGame();  // a second tap
  EXPECT_EQ(base::Join(game.sdk->TakeCalls(), " "),
            R"(initSDK("A","K",true,true,true,true) login() logout(0))");
  EXPECT_EQ(game.Told(), "");
  game.Do("wait 10050");
  EXPECT_EQ(game.Told(), "relogin");

  game.Do("say payClosed");
  EXPECT_EQ(game.Told(), "heartbeat");  // something may have been paid
}

TEST(LoginAndPay, AStoreThatIsNotHere) {
  StoreGame game("unknown");
  game.Login();
  EXPECT_EQ(game.Told(), "login 2  ");
  game.Pay();
  EXPECT_EQ(game.Told(), "pay 2");

  StoreGame missing;
  missing.test.ground.extensions = {};
  missing.Login();
  EXPECT_EQ(missing.Told(), "login 4  ");
  missing.Pay();
  EXPECT_EQ(missing.Told(), "pay 4");
  missing.slots.channel.EnterUserCenter();
  EXPECT_EQ(missing.Told(), "");
  missing.test.game.RestartGame();
  EXPECT_EQ(missing.Told(), "relogin");
}

TEST(LoginAndPay, AShareIsAlwaysAnswered) {
  for (const bool here : {true, false}) {
    StoreGame game;
    const char* build = "Qihoo360_tvqe_android_1";
    game.slots.channel.SetPlatFormCfg(
        Value::Record({{"VersionsID", build}}),
        Value::Record({{build, Value::Record({{"platFormType", "haima"}})}}),
        Value::Record({{"haima", game.config}}));
    if (!here) game.test.ground.extensions = {};
    game.test.ground.device.share.shareByChannel(
        "title", "text", {&game, [&](bool good) { game.told.push_back(good ? "shared" : "not"); }});
    EXPECT_EQ(game.Told(), here ? "" : "not");
    game.Do("say IPAY_LOGIN_FAIL");
    EXPECT_EQ(game.Told(), here ? "not" : "");
  }
}

}  // namespace
