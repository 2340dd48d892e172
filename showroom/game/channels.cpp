// A build made for a store, for each of the twelve: choose one, press a button, and read what is
// asked of the store, what it answers, and what the game makes of that. The stores are played by
// scripts; nothing here is sold.
//
//   showroom channels                           buttons to press
//   showroom channels yijie login pay --picture channels.png
#include "base/codec/json.h"
#include "base/text/text.h"
#include "channels/login_and_pay.h"
#include "core/ground.h"
#include "core/ground_options.h"
#include "net/server_list.h"
#include "platform/draw2d/text/text_field.h"
#include "platform/draw2d/tree/image.h"
#include "platform/draw2d/tree/touch.h"
#include "platform/media/mixer.h"
#include "platform/native/scripted_extension.h"
#include "showroom/sheet.h"
#include "tests/support/temporary.h"

namespace showroom {
namespace {

using base::Value;
using channels::LoginAndPay;
using platform::draw2d::TextField;
using shell::ChannelAnswer;

// The colour of a line tells who speaks: the game asking a store or a server, the store telling,
// the game making something of it. Cream is for names.
constexpr std::uint32_t kCream = 0xFFF3DC, kAsked = 0x86B4E8, kTold = 0xFFB545, kMade = 0x6CC644;

struct Shop {
  // Also the label of its button, the word for the command line, and the key under which `Choose`
  // files its settings.
  const char* type;
  std::vector<const char*> classes;  // the main one first
  // JSON: the name of a function, and the list of events it sets off, each a code and a text that
  // goes with it.
  const char* script;
  const char* checked = "";  // what its own server says of a login
};

// Each says yes to everything. Constants have their own names as values.
const std::vector<Shop>& Shops() {
  // Built once and kept. The order is that of the buttons, and the constructor opens with number
  // 2, "anzhi", so a new row above that one changes the first choice.
  static const std::vector<Shop> shops = {
      {"oruzfb",
       {"com.oru.ane.zfb.AlipayANE"},
       R"({"AlipayPay": [["alipay", "{\"resultStatus\":9000}"]]})"},
      {"appstore",
       {"com.oru.ane.appstore.Purchase", "com.oru.ane.appstore.PurchaseEvent",
        "com.oru.ane.appstore.Transaction"},
       R"({"startPayment": [["UPDATED_TRANSACTIONS", "{\"transactions\":[{\"state\":\"TRANSACTION_STATE_PUCHASED\",\"transactionIdentifier\":\"t1\",\"receipt\":\"paper\"}]}"]]})"},
      {"anzhi",
       {"com.oru.ane.anzhi.AnzhiExtension"},
       R"({"init": [["ininSdkCallcack", ""]], "login": [["key_login_sucess", "{\"uid\":\"7\"}"]],
           "pay": [["key_pay", "{\"code\":200}"]], "logout": [["key_logout", ""]]})"},
      {"haima",
       {"com.oru.ane.haima.HaimaExtension"},
       R"({"login": [["IPAY_LOGIN_SUCCESS", "7"]], "pay": [["IPAY_PAYMENT_SUCCESS", ""]]})"},
      {"itools",
       {"com.oru.ane.itools.ANESDK"},
       R"({"login": [["login", "7//name//session"]], "pay": [["payClosed", ""]],
           "logout": [["Logout", ""]]})",
       R"({"status":"success"})"},
      {"kuaiyong",
       {"com.kuaiyong.sdk.KY_FlashSDK"},
       R"({"showUserView": [["loginCallBack", "token"]], "showPay": [["closePayCallback", ""]],
           "userLogOut": [["logOutCallBack", ""]]})",
       R"({"code":0,"data":{"guid":"7"}})"},
      {"m91",
       {"com.nd.complatform.NdComPlatform", "com.nd.complatform.NdComPlatformEvents"},
       R"({"NdSetAutoRotation": [["kNdCPInitDidFinishNotification", ""]],
           "NdLogin": [["kNdCPLoginNotification", "<r><result>1</result><error>0</error></r>"]],
           "NdUniPayAsyn": [["kNdCPBuyResultNotification", "<r><result>1</result></r>"]],
           "NdLogout": [["kNdCPSessionInvalidNotification", ""]]})"},
      {"pp",
       {"PPAne", "PPAppConfig"},
       R"({"showLoginView": [["PP_LOGIN_EVENT", "token"]], "exchangeGoods": [["PP_PAY_EVENT", "0"]],
           "logout": [["PP_LOGOFF_EVENT", ""]]})",
       R"({"status":0,"userid":"7"})"},
      {"qihoo",
       {"com.oru.ane.qihoosocial.QihooSocialANE", "com.oru.ane.qihoosocial.QihooConstants"},
       R"({"login": [["LOGIN_SUCESS_TOKEN", "{\"data\":{\"access_token\":\"token\"}}"]],
           "setUserInfo": [["LOGIN_SUCESS", ""]], "pay": [["PAY_SUCESS", ""]],
           "logout": [["LOGOUT_RESULT", "{}"]], "exit": [["EXIT_CLOSEUI", ""]]})",
       R"({"id":"7","name":"name"})"},
      {"uc",
       {"cn.uc.gamesdk.ane.UCGameSDK", "cn.uc.gamesdk.ane.Constants",
        "cn.uc.gamesdk.ane.StatusCode"},
       R"({"initSDK": [["CALLBACKTYE_InitSDK", "{\"code\":\"SUCCESS\"}"]],
           "login": [["CALLBACKTYE_Login", "{\"code\":\"SUCCESS\"}"]],
           "pay": [["CALLBACKTYE_Pay", "{\"code\":\"SUCCESS\"}"]], "logout": [["CALLBACKTYE_Logout", ""]],
           "exitSDK": [["CALLBACKTYE_ExitSDK", "{\"code\":\"SDK_EXIT_CONTINUE\"}"]]})",
       R"({"ucid":"7"})"},
      {"xyzs",
       {"XYAirApi", "XyApiEvent"},
       R"({"initializeWithAppId": [["kXYPlatformInitDidFinishedNotification", ""]],
           "XYAutoLogin": [["kXYPlatformLoginNotification", ""]],
           "XYPayWithAmount": [["XYPaySuccessWithOrder", ""]],
           "XYLogout": [["kXYPlatformLogoutNotification", ""]]})"},
      {"yijie",
       {"cn.snowfish.ganga.ane.SFOnlineHelper", "cn.snowfish.ganga.ane.Constants"},
       R"({"login": [["CALLBACKTYPE_LoginSuccess", "{\"data\":{\"channelId\":\"3\",\"channelUserId\":\"7\",\"token\":\"token\"}}"]],
           "executeHttpGet": [["CALLBACKTYPE_ExecuteHttpGet", "{\"data\":\"SUCCESS\"}"]],
           "pay": [["CALLBACKTYPE_PaySuccess", ""]], "logout": [["CALLBACKTYPE_Logout", ""]],
           "exitSDK": [["CALLBACKTYPE_Exit", "{\"data\":\"onNoExiterProvide\"}"]]})"},
  };
  return shops;
}

// Tells what it hears, and has every constant: its own name, a number where one is wanted.
class PlayedStore : public platform::native::ScriptedExtension {
 public:
  PlayedStore(base::Timers& timers, const char* answers)
      : ScriptedExtension(timers, ScriptOf(base::ParseJson(answers))) {}

  base::Value constant(std::string_view name) const override {
    // A wrapper that compares an event with a constant gets the very word the script sends, so the
    // two match without the real values. The exception is compared as a number: "pp" answers its
    // payment with "0".
    return name == "PPPayResultCodeSucceed" ? Value(0) : Value(name);
  }

 private:
  static Value ScriptOf(const Value& answers) {
    // These have to return something at once, so they carry an "answer"; the functions of the
    // script tell their result later, by a "status" event.
    Value functions = Value::Record({{"loginUin", Value::Record({{"answer", "7"}})},
                                     {"XYOpenUID", Value::Record({{"answer", "7"}})},
                                     {"getSid", Value::Record({{"answer", "session"}})}});
    for (const auto& [name, status] : answers.entries()) {
      // For "haima", `[["IPAY_LOGIN_SUCCESS", "7"]]` under "login" becomes the status list of the
      // function "login".
      functions.Set(name, Value::Record({{"status", status}}));
    }
    return Value::Record({{"functions", functions}});
  }
};

// The trade server and the stores' own ones, which answer a little later.
class PlayedNet : public platform::net::Http {
 public:
  explicit PlayedNet(base::Timers& timers) : timers_(timers) {}
  base::Handle<> Fetch(platform::net::Request request, Answer answer, Progress) override {
    // Empty while the ground is being built, since the page sets it only afterwards.
    if (asked) asked(request.address);
    const bool receipt = request.address.ends_with("/receipt");
    // Told apart by the end of the address, which comes from the settings in `Choose`: "order"
    // gets a trade number, "receipt" the reply below, and anything else counts as the check of a
    // login.
    std::string reply = request.address.ends_with("/order") ? "order-1" : checked;
    // The receipt has to name the payment it belongs to, so the third field of the form is sent
    // back as the key. Whoever changes the order of those fields must change the index too.
    if (receipt) reply = R"({"returndata":{"payKey":")" + request.form[2].second + "\"}}";
    // The reply is captured by value, for `Fetch` has long returned when it is sent. The wait is
    // well below the 1000 that the page lets pass after each word.
    return timers_.After(200, [answer, reply] {
      answer({.ok = true, .status = 200, .bytes = base::MakeRef<base::Bytes>(reply)});
    });
  }
  std::function<void(const std::string& address)> asked;
  std::string checked;

 private:
  base::Timers& timers_;
};

// A log on the right, buttons on the left. `Choose` puts a played store and a fresh wrapper in
// place, the buttons call the game as a player would, and calls, events, requests and results all
// end in `Write`. Words from the command line go through `Press` like clicks do, so a picture
// shows what a hand would have brought about.
class Channels : public Sheet {
 public:
  explicit Channels(platform::app::Application& app)
      : Sheet(app),
        net_(new PlayedNet(app.time.timers)),
        ground_(app, {.places = {.application = platform::storage::Files::UsualPlaces().application,
                                 .storage = folder_.path("player")},
                      .http = std::unique_ptr<platform::net::Http>(net_),
                      .sound = platform::media::Mixer::Output::Clock}),
        game_(ground_) {
    app.device.facts.platform = "android";
    net_->asked = [this](const std::string& address) { Note(address, kAsked); };
    const auto server = base::MakeRef<net::ServerItem>();
    server->idArr = {"100"};
    server->name = "1.本地";
    ground_.servers.SetSltServer(server);
    server->sltLine = "http://127.0.0.1/";
    ground_.cookie.setCurUsr("10001", "100");
    game_.slots.Heartbeat = [this] { Note("asks the server for news", kMade); };
    const auto hear = [this](const char* notice, const char* part) {
      game_.notice.addEventListener(
          notice, {this, [this, part](core::NoticeEvent& event) {
                     // The part is either a message item, of which the text is shown, or a plain
                     // value, which is written as it is.
                     const auto message = event.body[part].hostAs<core::MsgItem>();
                     Note(message ? "says: " + message->info : event.body[part].toText(), kMade);
                   }});
    };
    hear("shellcmdAct", "type");
    hear("msgboxcmdMsg", "msgItem");
    scope.Own(app.time.frames.EveryFrame({this, &Channels::NoteCalls}));
    game_.configuration.lanConData =
        base::ParseJson(R"({"base":{"exit_game":"要离开安全屋吗？"}})");
    AddButtons();
    // `NoteCalls` reads `sdk_`, so a store has to be chosen before the first frame or word.
    Choose(Shops()[2]);
    for (const std::string& word : app.device.facts.arguments) {
      Press(word);
      // Under a clock moved by hand, time passes only here. Without it "login pay" would ask for
      // payment before the answer to the login had come.
      if (auto* clock = dynamic_cast<base::ManualClock*>(&app.time.clock)) clock->Advance(1000);
    }
  }

 private:
  struct Button {
    const char* name;
    void (Channels::*press)();
  };
  // Defined below the class, where the methods it points to are known.
  static const Button kButtons[6];

  void Choose(const Shop& shop) {
    // The old wrapper has to be gone, not merely released, before the next one fills the same
    // slots; emptying them later, it would take away what the new one had put there.
    store_.reset();
    base::Graveyard::Drain();  // it empties its slots as it goes
    ground_.extensions = {};
    net_->checked = shop.checked;
    const auto played = base::MakeRef<PlayedStore>(ground_.app.time.timers, shop.script);
    // One object under every class name, so that its constants and functions are found whichever
    // class the wrapper asks, and its calls gather in one list.
    for (const char* name : shop.classes) ground_.extensions.Add(name, played);
    // Before the wrapper hears it.
    played->Listen("status", {this, [this](base::Event& event) {
                                const auto& told =
                                    static_cast<platform::native::StatusEvent&>(event);
                                Note(told.code + " " + told.level, kTold);
                              }});
    sdk_ = played;
    // Only now, as the extensions it looks for must be in place.
    store_ = base::MakeRef<LoginAndPay>(game_, slots_);
    const Value versions = Value::Record({{"VersionsID", "build"}});
    game_.configuration.verConData = versions;
    // The settings lead from one to the next: the version "build" names the record that holds the
    // type, and the type names the record with the addresses. "order" and "receipt" are the
    // endings `PlayedNet::Fetch` looks for.
    slots_.channel.SetPlatFormCfg(
        versions,
        Value::Record({{"build", Value::Record({{"platFormType", shop.type},
                                                {"loginType", "store"},
                                                {"suffix", "@shop.test"}})}}),
        Value::Record({{shop.type, Value::Record({{"getTradeIDURL", "order"},
                                                  {"checkServerUrl", "receipt"},
                                                  {"userURL", "https://check.test/"}})}}));
    // The one thing on sale; `Pay` asks for it by this name.
    slots_.channel.propCfg(
        base::ParseJson(R"({"prop601":{"name":"一把钻石","info":"60","price":6}})"));
    // What was said of the store before is dropped, and the name of the new one is noted. `Note`
    // brings calls still waiting in `sdk_` first, so these may stand above the name.
    log_.clear();
    Note(shop.type, kCream);
  }

  void NoteCalls() {
    // By `Write`, since `Note` would lead straight back here.
    for (const std::string& call : sdk_->TakeCalls()) Write(call, kAsked);
  }
  void Login() {
    game_.SetState(core::STATE_LOGIN);
    slots_.channel.Login({this, [this](const ChannelAnswer& answer) {
                            game_.HideLoadTip();
                            Note("login " + std::to_string(answer.code) + " " + answer.account,
                                 kMade);
                          }});
  }
  void Pay() {
    slots_.channel.Pay("prop601", 1, {this, [this](const ChannelAnswer& answer) {
                                        Note("payment " + std::to_string(answer.code), kMade);
                                      }});
  }
  void UserCenter() { slots_.channel.EnterUserCenter(); }
  // The forum and the exit are reached through the slots of the game itself, while login, payment
  // and user centre use those of the shell. The wrapper was given both.
  void Forum() { game_.slots.channel.EnterForumCenter(); }
  void LogOut() { game_.RestartGame(); }
  void Exit() { game_.slots.channel.exit(); }

  // Names of stores and of buttons share one space, so a new one must differ from all the others.
  // A word that fits neither does nothing.
  void Press(std::string_view name) {
    for (const Shop& shop : Shops()) {
      if (name == shop.type) Choose(shop);
    }
    for (const Button& button : kButtons) {
      if (name == button.name) (this->*button.press)();
    }
  }

  void AddButtons() {
    const auto common = OpenAtlas(ground_.files, "res/ui/common");
    const auto add = [&](const std::string& name, const char* plate, double x, double y) {
      const auto button = base::MakeRef<platform::draw2d::Image>(common->Get(plate));
      button->SetWidth(170);
      button->SetHeight(58);
      button->Listen(platform::draw2d::event::kClick,
                     {this, [this, name](base::Event&) { Press(name); }});
      Add(button, x, y);
      const auto label = base::MakeRef<TextField>(170, 50, name, "", 22, kCream, true);
      // It lies on top of the button and would otherwise catch the click.
      label->touchable = false;
      Add(label, x, y);
    };
    Title(24, 20, "Stores");
    for (std::size_t i = 0; i < Shops().size(); ++i) {
      // Two columns, filled row by row: number 11 stands at x = 204 and y = 60 + 62 * 5 = 370.
      // With a height of 58 the last row ends at 428, just above the green buttons at 444. A
      // thirteenth store would run into them.
      add(Shops()[i].type, "CPublic_btn_blue", 24 + 180 * double(i % 2), 60 + 62 * double(i / 2));
    }
    for (std::size_t i = 0; i < std::size(kButtons); ++i) {
      add(kButtons[i].name, "CPublic_btn_green", 24 + 180 * double(i % 2),
          444 + 62 * double(i / 2));
    }
    Panel({400, 16, 720, 608});
    Add(list_, 416, 24);
  }

  void Note(const std::string& text, std::uint32_t colour) {
    NoteCalls();  // they came before
    Write(text, colour);
  }
  void Write(const std::string& text, std::uint32_t colour) {
    constexpr std::size_t kRows = 22;
    // Cut before it is stored; a line is neither wrapped nor allowed beyond its 690 points, so a
    // long script stays on its row.
    log_.emplace_back(base::Utf16(text).sub(0, 88), colour);
    // One line is added at a time, so dropping the oldest one is enough. The last of 22 rows
    // begins at 24 + 21 * 27 = 591 and ends at 617, within the panel, which ends at 624.
    if (log_.size() > kRows) log_.erase(log_.begin());
    while (list_->count() > 0) list_->at(0)->Dispose();
    for (std::size_t i = 0; i < log_.size(); ++i) {
      const auto line = base::MakeRef<TextField>(690, 26, log_[i].first, "", 16, log_[i].second);
      line->SetAlign(platform::draw2d::HAlign::Left);
      line->SetWordWrap(false);
      line->SetClip(platform::draw2d::Rect{0, 0, 690, 26});
      line->SetY(27 * double(i));
      list_->Add(line);
    }
  }

  // The order of these members counts. The folder must exist before the ground, which keeps the
  // player's files in it, and outlive it; the wrapper comes after the game and the slots it works
  // on, and so goes before them.
  const Temporary folder_;
  PlayedNet* const net_;  // belongs to the ground
  core::Ground ground_;
  core::GameManager game_;
  shell::Slots slots_;
  base::Ref<PlayedStore> sdk_;
  base::Ref<LoginAndPay> store_;
  const base::Ref<platform::draw2d::Container> list_ = base::MakeRef<platform::draw2d::Container>();
  std::vector<std::pair<std::string, std::uint32_t>> log_;
};

// The order is that of the buttons on the page. The number stands in the declaration as well, so a
// seventh needs both changed.
constexpr Channels::Button Channels::kButtons[6] = {
    {"login", &Channels::Login}, {"pay", &Channels::Pay},       {"center", &Channels::UserCenter},
    {"forum", &Channels::Forum}, {"logout", &Channels::LogOut}, {"exit", &Channels::Exit},
};

const Page page("channels", "Sign-in and payment through each store, with all that is said",
                [](platform::app::Application& app) { return base::MakeRef<Channels>(app); });

}  // namespace
}  // namespace showroom
