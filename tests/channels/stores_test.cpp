// What each store offers, played word by word.
#include "core/module_parts.h"
#include "net/server_list.h"
#include "shell/account/proxy_user_account.h"
#include "tests/channels/store_play.h"

namespace {

using base::Value;
using Steps = std::vector<std::pair<const char*, const char*>>;

void Play(StorePlay& store, const Steps& steps) {
  for (const auto& [words, follows] : steps) EXPECT_EQ(store.Do(words), follows) << words;
}

TEST(Stores, Anzhi) {
  StorePlay store("anzhi", "com.oru.ane.anzhi.AnzhiExtension");
  store.config.Set("AppSecret", "S");
  Play(store, {{"init", R"(init("K","S","N",0,"Anzhi",false))"},
               {"say ininSdkCallcack", "-> INIT_SUCESS"},
               {"login", "login(true)"},
               {R"(say key_login_sucess {"uid":7})", R"(-> LOGIN_SUCESS {"uin":7})"},
               {"say key_login_sucess {}", R"(-> LOGIN_SUCESS {})"},
               {"say key_login_sucess x", "-> LOGIN_FAIL"},
               {"say key_login_failed", "-> LOGIN_FAIL"},
               {"center", "viewUserInfo()"},
               {"forum", "-> FORUMCENTER_NO"},
               {"exit", "-> EXIT_NO"},
               {"logout", "logout()"},
               {"say key_logout", "-> LOGINOUT"},
               {"say keybackCall", "-> UI_CLOSE"},
               {"say error", ""},
               {"pay", "? order"},
               {"reply order1", R"(pay("order1",6,"N"))"},
               {R"(say key_pay {"code":200})", "-> PAY_SUCESS"},
               {R"(say key_pay {"code":"201"})", "-> PAY_SUCESS"},
               {"say key_pay {}", "-> PAY_FAIL"},
               {"say key_pay x", "-> PAY_CLOSE"},
               {"life deactivate", "dismissFloaticon()"},
               {"life activate", "showFloaticon()"},
               {"life exiting", "destroyFloaticon()"}});
}

TEST(Stores, Pp) {
  StorePlay store("pp", "PPAne",
                  {"ppEvents.PPClosePageViewEvent", "ppEvents.PPLoginEvent", "PPAppConfig"},
                  R"({"constants":{"PP_LOGIN_EVENT":"in","PP_PAY_EVENT":"pay",
                      "PP_LOGOFF_EVENT":"off","PP_CLOSEPAGEVIEW_EVENT":"c1",
                      "PP_VERIFYINGUPDATEPASS_EVENT":"new","PPPayResultCodeSucceed":0}})");
  Play(store,
       {{"init",
         "initSDKPlatform(\"A\",\"K\",10,true,true,true,true,\"关闭充值提示语\",true,true,true,"
         "true)\n-> INIT_SUCESS"},
        {"login", "showLoginView()"},
        {"say in token", "getUserInfoSecurity()\n? https://check.test/u token_key=token"},
        {R"(reply {"status":0,"userid":"u"})", R"(-> LOGIN_SUCESS {"uin":"u","session":"token"})"},
        {"say in again", "getUserInfoSecurity()\n? https://check.test/u token_key=again"},
        {"reply {}", "-> LOGIN_FAIL"},  // a missing status is no good one
        {"say in", "getUserInfoSecurity()\n-> LOGIN_FAIL"},
        {"say new", "showLoginView()"},
        {"center", "showCenterView()"},
        {"forum", "showCenterView()"},
        {"logout", "logout(0)"},
        {"say off", "-> LOGINOUT"},
        {"say c1", "-> UI_CLOSE"},
        {"say ", ""},  // a constant that is missing is no empty code
        {"exit", "-> EXIT_NO"},
        {"pay", "? order"},
        {"reply order1", R"(exchangeGoods("6.00","order1","一把钻石","0","100"))"},
        {"say pay 0", "-> PAY_SUCESS"},
        {"say pay 1", "-> PAY_FAIL"},
        {"say pay no", "-> PAY_FAIL"},
        {"say pay", "-> PAY_FAIL"},
        {"life invoke", ""},
        {"life invoke url", R"(alixPayResult("url"))"}});
}

TEST(Stores, Kuaiyong) {
  StorePlay store("kuaiyong", "com.kuaiyong.sdk.KY_FlashSDK");
  Play(store, {{"init", "initSDK()\nsetDelegate()\nchangeLogOption(1)\n-> INIT_SUCESS"},
               {"login", "showUserView()"},
               {"say loginCallBack t1", "? https://check.test/u?k=# tokenKey=t1"},
               {"say userLoginWithserviceTokenKey t2", "? https://check.test/u?k=# tokenKey=t2"},
               {R"(reply {"code":"0","data":{"guid":"g"}})",
                R"(-> LOGIN_SUCESS {"uin":"g","session":"t2"})"},
               {"say quickLogCallBack t3", "? https://check.test/u?k=# tokenKey=t3"},
               {R"(reply {"code":0})", "-> LOGIN_FAIL"},
               {"say quickGameWithserviceTokenKey t4", "? https://check.test/u?k=# tokenKey=t4"},
               {R"(reply {"data":{"guid":"g"}})", "-> LOGIN_FAIL"},
               {"say gameLogBack x", ""},
               {"forum", "-> FORUMCENTER_NO"},
               {"center", "setUpUser()"},
               {"exit", "-> EXIT_NO"},
               {"logout", "userLogOut()"},
               {"say logOutCallBack x", "-> LOGINOUT"},
               {"say userLoginOut x", "-> LOGINOUT"},
               {"pay", "? order"},
               {"reply order1", R"(showPay("order1","6","A","","一把钻石","K","build"))"},
               {"say closePayCallback", "-> PAY_CLOSE"}});
  EXPECT_FALSE(store.test.http->asked[0]->active());  // a new token ends the older check
}

constexpr char kYijie[] = R"({"constants":{"CALLBACKTYPE_LoginSuccess":"in",
    "CALLBACKTYE_LoginFailed":"bad","CALLBACKTYPE_Logout":"out","CALLBACKTYE_PaySuccess":"paid",
    "CALLBACKTYPE_PayFailed":"unpaid","CALLBACKTYE_ExecuteHttpGet":"checked",
    "CALLBACKTYPE_Exit":"exit"}})";
constexpr char kYijieLogin[] = R"(say in {"data":{"userName":"n","channelId":"c",
"channelUserId":"@","token":"t+ &/","productCode":"p"}})";
std::string Login(const char* user) { return base::ReplaceFirst(kYijieLogin, "@", user); }

TEST(Stores, Yijie) {
  StorePlay store("yijie", "cn.snowfish.ganga.ane.SFOnlineHelper",
                  {"cn.snowfish.ganga.ane.Constants"}, kYijie);
  const std::string asks =
      "-> LOGIN_SUCESS_NOSIGN\n"
      R"(executeHttpGet("https://check.test/u?app=p&sdk=c&uin=u1&sess=t%2B%20%26/"))";
  Play(store, {{"init", "initSDK()\nonResume()\n-> INIT_SUCESS"}, {"login", R"(login("Login"))"}});
  EXPECT_EQ(store.Do(Login("u1")), asks);
  Play(store, {{R"(say checked {"data":"SUCCESS"})",
                R"(-> LOGIN_SUCESS {"uin":"u1","session":"t+ &/","userName":"n"})"},
               {R"(say checked {"data":"SUCCESS"})", ""},
               {R"(say bad {"data":"why"})", R"(-> LOGIN_FAIL {"msg":"why"})"}});
  EXPECT_EQ(store.Do(Login("u1")), asks);
  EXPECT_EQ(store.Do(R"(say checked {"data":"success"})"), "-> LOGIN_FAIL");

  // Another account: the answer to the older check says nothing of it.
  store.Do(Login("u1"));
  EXPECT_TRUE(store.Do(Login("u2")).starts_with("-> LOGINOUT\n-> LOGIN_SUCESS_NOSIGN\nexecute"));
  Play(store, {{R"(say checked {"data":"SUCCESS"})", ""},
               {R"(say checked {"data":"FAIL"})", "-> LOGIN_FAIL"},
               {R"(say in {"data":{"channelUserId":"u2","token":"t"}})",
                "-> LOGIN_SUCESS_NOSIGN\n-> LOGIN_FAIL"}});
  store.Do(Login("u2"));
  Play(store, {{R"(say in {"data":{"channelUserId":"u2","token":"t"}})",
                "-> LOGIN_SUCESS_NOSIGN\n-> LOGIN_FAIL"},
               {R"(say checked {"data":"SUCCESS"})", ""}});  // it was asked of the login before
  store.Do(Login("u2"));
  Play(store, {{"wait 10000", "-> LOGIN_FAIL"}, {R"(say checked {"data":"SUCCESS"})", ""}});
  store.Do(Login("u2"));
  Play(store, {{"forget", ""}, {R"(say checked {"data":"SUCCESS"})", ""}});

  store.item.Set("price", 19.99);
  EXPECT_EQ(store.Buy(), R"(pay(1999,"一把钻石",1,"order1","notify"))");
  Play(store, {{"say paid", "-> PAY_SUCESS"},
               {"say unpaid", "-> PAY_FAIL"},
               {"logout", "logout()"},
               {"say out", "-> LOGINOUT"},
               {"exit", "exitSDK()"},
               {R"(say exit {"data":"onNoExiterProvide"})", "-> EXIT_NO"},
               {"life activate", "onResume()"},
               {"life deactivate", "onPause()"}});
  EXPECT_FALSE(store.test.driver.app.lifecycle.exiting());
  store.Do(R"(say exit {"data":"onSDKExitSuccess"})");
  EXPECT_TRUE(store.test.driver.app.lifecycle.exiting());
}

TEST(Stores, YijieInBuildsOfTheirOwn) {
  StorePlay store("yijie", "cn.snowfish.ganga.ane.SFOnlineHelper",
                  {"cn.snowfish.ganga.ane.Constants"}, kYijie);
  store.config = base::ParseJson(R"({"payType":"1","outprops":{"prop601":"p9"},
      "getTradeIDURL":"order","notify_url":"notify"})");
  store.item.Set("orusource", "Oppo_tvqe_android");
  store.Do("init");
  EXPECT_EQ(store.Buy(), R"(payExtend(600,"钻石","p9","",1,"order1","notify"))");
  store.item.Set("propsid", "prop602");
  EXPECT_EQ(store.Buy(), R"(payExtend(600,"钻石","1","",1,"order1","notify"))");
  store.api->init({"yijie", store.config, Value::Record({{"VersionsID", "Pps_tvqe_android"}})});
  EXPECT_EQ(store.Do("logout"), "-> LOGINOUT");
}

TEST(Stores, Haima) {
  StorePlay store("haima", "com.oru.ane.haima.HaimaExtension");
  const auto init = [&](const char* system) {
    store.test.driver.app.device.facts.system = system;
    return store.Do("init");
  };
  for (const char* old : {"Phone OS 7.1.2", "Phone", "Phone OS beta"}) {
    EXPECT_EQ(init(old), "init(\"A\",\"K\",true)\n-> INIT_SUCESS") << old;
  }
  for (const char* modern : {"Phone OS 8.0", "Phone OS 10.3"}) {
    EXPECT_EQ(init(modern), "init(\"A\",\"K\",false)\n-> INIT_SUCESS") << modern;
  }
  Play(store, {{"login", "login()"},
               {"say IPAY_LOGIN_SUCCESS 77", R"(-> LOGIN_SUCESS {"uin":"77"})"},
               {"say IPAY_LOGIN_CANCEL", "-> LOGIN_FAIL"},
               {"forum", "-> FORUMCENTER_NO"},
               {"center", "-> USERCENTER_NO"},
               {"exit", "-> EXIT_NO"},
               {"logout", "-> LOGINOUT"},
               {"pay", "? order"},
               {"reply order1", R"(pay("order1",1,"notify",6,"一把钻石"))"},
               {"say IPAY_PAYMENT_SUCCESS", "-> PAY_SUCESS"},
               {"say IPAY_PAYMENT_CANCELED", "-> PAY_FAIL"},
               {"say OTHER", ""},
               {"life invoke", ""},
               {"life invoke url", R"(handlerOpenUrl("url"))"}});
  store.config.Set("outprops", Value::Record({{"prop601", "12"}}));
  store.Do("init");
  EXPECT_EQ(store.Buy(), R"(pay("order1",12,"notify",6,"一把钻石"))");
}

TEST(Stores, Itools) {
  StorePlay store("itools", "com.oru.ane.itools.ANESDK");
  Play(store, {{"init", "initSDK(\"A\",\"K\",true,true,true,true)\n-> INIT_SUCESS"},
               {"login", "login()"},
               {"say register 7//name//s 1", "? https://check.test/u?sessionid=s%201"},
               {"say login 7//name//s 1", ""},
               {R"(reply {"status":"success"})",
                R"(-> LOGIN_SUCESS {"uin":"7","session":"s 1","userName":"name"})"},
               {"logout", "logout(0)"},
               {"say logout", ""},
               {"say Logout", "-> LOGINOUT"},
               {"say login 7//name//s 1", "? https://check.test/u?sessionid=s%201"},
               {"reply <html>", "-> LOGIN_FAIL"},
               {"say login 7//name", ""},
               {"say login 7//name//", "-> LOGIN_FAIL"},
               {"say closed", "-> UI_CLOSE"},
               {"center", "showPlatform()"},
               {"forum", "-> FORUMCENTER_NO"},
               {"exit", "-> EXIT_NO"},
               {"pay", "? order"},
               {"reply order1", R"(pay("一把钻石",6,"order1"))"},
               {"say payClosed", "-> PAY_CLOSE"},
               {"say payFail", "-> PAY_FAIL"},
               {"life exiting", "logout()"}});
}

TEST(Stores, Xyzs) {
  StorePlay store("xyzs", "XYAirApi", {"XyApiEvent"},
                  R"({"functions":{"XYOpenUID":{"answer":"x7"}},"constants":{
                      "kXYPlatformInitDidFinishedNotification":"ready",
                      "kXYPlatformLoginNotification":"in","kXYPlatformLogoutNotification":"out",
                      "kXYPlatformLeavedNotification":"left","XYPaySuccessWithOrder":"paid",
                      "XYPayFailedWithOrder":"unpaid","XYPayDidCancelByUser":"no"}})");
  store.item.Set("price", 0.5);
  Play(store, {{"init", R"(initializeWithAppId("A","K",true))"},
               {"say ready",
                "setAppScheme(\"com.xy.sdk.alipay\")\nXYSetDebugModel(false)\n-> INIT_SUCESS"},
               {"login", "XYAutoLogin(0)"},
               {"say in", "XYShowToolBar(1,true)\nXYOpenUID()\n-> LOGIN_SUCESS {\"uin\":\"x7\"}"},
               {"forum", "XYEnterAppBBS(0)"},
               {"center", "XYEnterUserCenter(0)"},
               {"say left", "-> UI_CLOSE"},
               {"exit", "-> EXIT_NO"},
               {"pay", "? order"},
               {"reply order1", R"(XYPayWithAmount("0.50","100","order1"))"},
               {"say paid", "-> PAY_SUCESS"},
               {"say unpaid", "-> PAY_FAIL"},
               {"say no", "-> PAY_FAIL"},
               {"logout", "XYLogout(0)"},
               {"say out", "XYHideToolBar()\n-> LOGINOUT"},
               {"life invoke", ""},
               {"life invoke url", R"(XYHandleOpenURL("url"))"}});
}

TEST(Stores, Number91) {
  StorePlay store("m91", "com.nd.complatform.NdComPlatform",
                  {"com.nd.complatform.NdComPlatformEvents"},
                  R"({"functions":{"loginUin":{"answer":9},"sessionId":{"answer":"s"},
                      "nickName":{"answer":"n"}},"constants":{
                      "kNdCPInitDidFinishNotification":"ready","kNdCPLoginNotification":"in",
                      "kNdCPSessionInvalidNotification":"old","kNdCPLeavePlatformNotification":"left",
                      "kNdCPBuyResultNotification":"bought"}})");
  Play(
      store,
      {{"init", "NdInitSDK(\"A\",\"K\",1)\nNdSetScreenOrientation(4)\nNdSetAutoRotation(false)"},
       {"say ready", "-> INIT_SUCESS"},
       {"login", "NdLogin(0)"},
       {"say in <r><result>1</result><error>0</error></r>",
        "loginUin()\nsessionId()\nnickName()\n"
        R"(-> LOGIN_SUCESS {"uin":9,"session":"s","userName":"n"})"},
       {"say in <r><error>0</error></r>", "-> LOGIN_FAIL"},
       {"say in <r><result>true</result></r>", "-> LOGIN_FAIL"},
       {"say in <r><result>1</result><error>5</error></r>", "-> LOGIN_FAIL"},
       {"say in", "-> LOGIN_FAIL"},
       {"say left", "-> UI_CLOSE"},  // the page of the sign-in
       {"forum", "NdEnterAppBBS(0)"},
       {"center", "NdEnterPlatform(0)"},
       {"exit", "-> EXIT_NO"},
       {"pay", "? order"},
       {"reply order1",
        R"x(NdUniPayAsyn("order1",601,"一把钻石",6,6,1,"{\"uid\":10001,\"transactionId\":\"order1\",)x"
        R"x(\"downServerUrl\":\"http://127.0.0.1/sendmoney.php\",\"serverID\":\"100\",)x"
        R"x(\"serverName\":\"1.本地\",\"orusource\":\"build\"}"))x"},
       {"say bought <r><result>true</result></r>", "-> PAY_SUCESS"},
       {"say bought <r><result>0</result></r>", "-> PAY_FAIL"},
       {"logout", "NdLogout(0)"},
       {"say old", "-> LOGINOUT"},
       {"say left", "-> LOGINOUT"},
       {"life activate", "NdPause()"},
       {"life exiting", "NdLogout()"}});
}

TEST(Stores, Qihoo) {
  StorePlay store(
      "qihoo", "com.oru.ane.qihoosocial.QihooSocialANE", {"com.oru.ane.qihoosocial.QihooConstants"},
      R"({"constants":{"LOGIN_SUCESS_TOKEN":"token","LOGIN_SUCESS":"in","LOGIN_FAIL":"bad",
                      "EXIT_OK":"bye","EXIT_ERROR":"stay","EXIT_CLOSEUI":"closed",
                      "LOGOUT_RESULT":"out","PAY_SUCESS":"paid","PAY_FAILED":"unpaid",
                      "WEIXIN_SHARE":"shared"}})");
  const std::string asks =
      "-> LOGIN_SUCESS_NOSIGN\n"
      "? https://check.test/u?act=get_user&app_key=K&token=a%23b&k=#";
  Play(store,
       {{"init", "init()\n-> INIT_SUCESS"},
        {"login", R"(login(true,false,true,true,"","",false,true,false,false))"},
        {R"(say token {"data":{"access_token":"a#b"}})", asks.c_str()},
        {R"(reply {"id":"5","name":"n"})", R"x(setUserInfo("{\"id\":\"5\",\"name\":\"n\"}"))x"},
        {"say in", R"(-> LOGIN_SUCESS {"uin":"5","name":"n","session":"a#b"})"},
        {R"(say token {"data":{"access_token":"a#b"}})", asks.c_str()},
        {"reply {}", "setUserInfo(\"{}\")\n-> LOGIN_FAIL"},
        {"say in", R"(-> LOGIN_SUCESS {"uin":"","name":"","session":"a#b"})"},
        {"say token x", "-> LOGIN_SUCESS_NOSIGN\n-> LOGIN_FAIL"},
        {"forum", "-> FORUMCENTER_NO"},
        {"center", "-> USERCENTER_NO"},
        {"logout", "logout()"},
        {"say out {}", "-> LOGINOUT"},
        {R"(say out {"erron":3})", ""},
        {"say out x", ""},
        {"pay", "? order"},
        {"reply order1",
         R"(pay(600,"order1","notify","一把钻石","prop601",true,true,"10","N","阿七",)"
         R"("10001","order1","order1"))"},
        {"say paid", "-> PAY_SUCESS"},
        {"say unpaid", "-> PAY_FAIL"},
        {R"(say shared {"errno":1})", "-> SHARE_SUCESS"},
        {R"(say shared {"errno":0})", "-> SHARE_FAIL"},
        {"exit", "exit()"},
        {"say stay", ""},
        {"say closed", "-> UI_CLOSE"}});
  EXPECT_FALSE(store.test.driver.app.lifecycle.exiting());
  EXPECT_EQ(store.Do("say bye"), "destroy()");
  EXPECT_TRUE(store.test.driver.app.lifecycle.exiting());
}

TEST(Stores, Uc) {
  StorePlay store("uc", "cn.uc.gamesdk.ane.UCGameSDK",
                  {"cn.uc.gamesdk.ane.Constants", "cn.uc.gamesdk.ane.StatusCode"},
                  R"({"functions":{"getSid":{"answer":"sid"}},"constants":{"LOGLEVEL_DEBUG":3,
                      "ORIENTATION_LANDSCAPE":1,"UCLOGIN_FACETYPE_USE_WIDGET":2,
                      "CALLBACKTYE_InitSDK":"i","CALLBACKTYE_Login":"l","CALLBACKTYE_Logout":"o",
                      "CALLBACKTYE_Pay":"p","CALLBACKTYE_ExitSDK":"e","SUCCESS":0,"FAIL":-2,
                      "LOGIN_EXIT":-600,"PAY_USER_EXIT":-500,"SDK_EXIT":-702,
                      "LOGIN_GAME_USER_AUTH_FAIL":-201}})");
  store.config = base::ParseJson(R"({"gameId":1,"cpId":2,"serverid":3,"servername":"s",
      "userURL":"https://check.test/u","getTradeIDURL":"order","notify_url":"notify",
      "gameUserSid":"player"})");
  Play(store,
       {{"init",
         "setLogLevel(3)\nsetOrientation(1)\nsetLoginUISwitch(2)\n"
         "initSDK(false,3,1,2,3,\"s\",true,false)"},
        {R"(say i {"code":0})", "-> INIT_SUCESS"},
        {"say i {}", "-> INIT_FAIL"},
        {"login", R"(login(false,""))"},
        {R"(say l {"code":0})",
         "-> LOGIN_SUCESS_NOSIGN\ngetSid()\ncreateFloatButton()\n"
         "? https://check.test/u?k=# data=sid isDebug=0"},
        {R"(reply {"ucid":"u7"})", "-> LOGIN_SUCESS {\"uin\":\"u7\"}\nshowFloatButton(0,0,true)"},
        {R"(say l {"code":-600})", "-> UI_CLOSE"},
        {"say l {}", "-> LOGIN_FAIL"},
        {"forum", R"(enterUI("bbs"))"},
        {"center", "enterUserCenter()"},
        {"pay", "? order"},
        {"reply order1", R"(pay(true,6,"0","10001","阿七","grade","order1","notify","order1"))"},
        {R"(say p {"code":0})", "-> PAY_SUCESS"},
        {R"(say p {"code":-500})", "-> PAY_CLOSE"},
        {R"(say p {"code":-2})", "-> PAY_FAIL"},
        {R"(say p {"code":5})", ""},
        {"logout", "logout()"},
        {"say o", "hideFloatButton()\n-> LOGINOUT"},
        {"exit", "exitSDK()"},
        {R"(say e {"code":-703})", ""}});
  store.Do(R"(say l {"code":0})");
  EXPECT_EQ(store.Do(R"(reply {"ucid":""})"), "-> LOGIN_FAIL");

  // The store waits to hear whether an account of the game is good.
  store.test.game.Module(core::ModuleConfige::userAccount)
      .Proxy<shell::ProxyUserAccount>(core::ConstUserAccount::proxyUserAccount);
  const char* asks = R"(say process {"account":"a@b.cc","password":"abc123"})";
  EXPECT_EQ(store.Do(asks), R"(processResult(-201,""))");  // there is no server to ask
  net::ServerList& servers = store.test.ground.servers;
  servers.SetUrlArr({"https://game.test/servers"});
  servers.refreshList([](bool) {});
  store.Do(
      R"(reply {"servernum":1,"serverid0":["100"],"getsession0":"https://game.test/session"})");
  servers.SetSltServer(servers.GetServerById("100"));
  for (const auto& [login, answer] : {std::pair{"ok", R"(processResult(0,"player"))"},
                                      std::pair{"err", R"(processResult(-201,""))"}}) {
    EXPECT_TRUE(store.Do(asks).starts_with("? https://game.test/session"));
    base::Bytes reply("{\"login\":\"" + std::string(login) + "\"}");
    base::Deflate(reply);
    store.test.http->last().Reply(reply.view());
    store.test.driver.time.workers.Settle();
    EXPECT_EQ(store.Do("wait 100"), answer);
  }
  EXPECT_EQ(store.test.game.session.uid, "");
  EXPECT_EQ(store.Do(R"(say e {"code":-702})"), "dealloc()");
  EXPECT_TRUE(store.test.driver.app.lifecycle.exiting());
}

TEST(Stores, Wallet) {
  StorePlay store("oruzfb", "com.oru.ane.zfb.AlipayANE");
  store.config.Set("partner", "P");
  const char* pays = R"(AlipayPay("order1","一把钻石","info",6,"P","","","","notify"))";
  const std::string first = std::string("AlipayInit()\n") + pays;
  Play(store, {{"init", "-> INIT_SUCESS"},
               {"login", "-> LOGIN_NO"},
               {"forum", "-> FORUMCENTER_NO"},
               {"center", "-> USERCENTER_NO"},
               {"logout", "-> LOGINOUT"},
               {"exit", "-> EXIT_NO"},
               {"pay", "? order"},
               {"reply order1", first.c_str()},
               {R"(say alipay {"resultStatus":9000})", "-> PAY_SUCESS"},
               {R"(say alipay {"resultStatus":"6001"})", "-> PAY_FAIL"},
               {"say alipay", "-> PAY_FAIL"},
               {"say alipay {", ""},
               {"say other {}", ""},
               {"pay", "? order"},
               {"reply order1", pays},
               {"life invoke", ""},
               {"life invoke url", R"(AlipayURLHandle_JustIOS("url"))"}});

  // On the desktop a page takes the order, which may have been asked something already.
  std::string page;
  const std::string web =
      std::string(core::ModuleConfige::web) + std::string(core::ConstRunWeb::cmdRunWeb);
  store.test.game.notice.addEventListener(
      web, {&store, [&](core::NoticeEvent& event) { page = event.body["url"].toText(); }});
  store.config.Set("buyURL", "pay?lang=cn");
  store.item.Set("isClient", false);
  Play(store, {{"init", "-> INIT_SUCESS"}, {"pay", ""}});
  EXPECT_TRUE(page.starts_with("http://127.0.0.1/pay?lang=cn&propsid=prop601&")) << page;
}

// ---- What all of them share

TEST(Stores, AnOrderIdThatIsNoneIsAFailedPayment) {
  StorePlay store("haima", "com.oru.ane.haima.HaimaExtension");
  store.Do("init");
  store.item.Set("serverName", "1.本 地");
  store.Do("pay");
  const auto& request = store.test.http->last().request;
  EXPECT_EQ(request.totalMs, 10'000);
  EXPECT_EQ(request.form, (std::vector<std::pair<std::string, std::string>>{
                              {"propsid", "prop601"},
                              {"num", "1"},
                              {"uid", "10001"},
                              {"downServerUrl", "http://127.0.0.1/sendmoney.php"},
                              {"serverID", "100"},
                              {"serverName", "1.%E6%9C%AC%20%E5%9C%B0"},
                              {"orusource", "build"}}));
  EXPECT_EQ(store.Do("fail"), "-> PAY_FAIL");
  for (const std::string& bad : {std::string(), std::string("<html>"), std::string(257, '1')}) {
    EXPECT_EQ(store.Buy(bad), "-> PAY_FAIL") << bad;
  }

  // A second tap, another item: only the last order is paid, by its own price.
  store.Do("pay");
  const auto first = store.test.http->asked.back();
  store.item = store.item.Clone();
  store.item.Set("price", 30);
  store.Do("pay");
  first->Reply("order1");
  EXPECT_EQ(store.Do("reply order2"), R"(pay("order2",1,"notify",30,"一把钻石"))");
  // The player has signed out meanwhile.
  store.Do("pay");
  store.Do("forget");
  EXPECT_EQ(store.Do("reply order3"), "");

  store.item.Set("domainURL", "http://far.test/");
  EXPECT_EQ(store.Do("pay"), "-> PAY_FAIL");  // no order id goes there unencrypted
}

TEST(Stores, AFailedCallIsAnsweredAndTellsNoSecret) {
  StorePlay store("haima", "com.oru.ane.haima.HaimaExtension", {},
                  R"({"functions":{"login":{"error":"secret"},"pay":{"error":"secret"}}})");
  store.Do("init");
  const ReportedErrors errors;
  EXPECT_EQ(store.Do("login"), "login()\n-> LOGIN_FAIL");
  EXPECT_TRUE(store.Buy().ends_with("-> PAY_FAIL"));
  ASSERT_EQ(errors.texts.size(), 2u);
  for (const std::string& text : errors.texts) EXPECT_EQ(text.find("secret"), text.npos) << text;
}

TEST(Stores, WithoutAStoreThereIsAWayOut) {
  for (const char* type : {"haima", "unknown"}) {  // its extension is not here; nobody knows it
    StorePlay store(type, "none");
    Play(store, {{"exit", "-> EXIT_NO"},
                 {"logout", "-> LOGINOUT"},
                 {"init", "-> INIT_FAIL"},
                 {"exit", "-> EXIT_NO"},
                 {"logout", "-> LOGINOUT"}});
  }
}

}  // namespace
