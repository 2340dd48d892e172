// Receipts: what was bought is confirmed once, whoever plays and however the program ended.
#include "tests/channels/store_play.h"

namespace {

using base::Value;

struct Receipts : StorePlay {
  Receipts()
      : StorePlay("appstore", "com.oru.ane.appstore.Purchase",
                  {"com.oru.ane.appstore.PurchaseEvent", "com.oru.ane.appstore.Transaction"},
                  R"({"constants":{"UPDATED_TRANSACTIONS":"news","RESTORE_FAILED":"bad",
                      "RESTORE_COMPLETE":"all","REMOVED_TRANSACTIONS":"gone",
                      "TRANSACTION_STATE_FAILED":0,"TRANSACTION_STATE_PUCHASED":1,
                      "TRANSACTION_STATE_PUCHASING":2,"TRANSACTION_STATE_RESTORED":3}})") {
    config.Set("checkServerUrl", "https://check.test/r");
    SignIn("10001");
    Do("init");
  }
  void SignIn(const char* uid) { test.ground.cookie.setCurUsr(uid, "100"); }
  // The program has ended, and another one begins.
  void Restart() {
    Do("forget");
    api = base::MakeRef<channels::AneApi>(test.game);
    api->callbackHandler = {this, &Receipts::Hear};
    Do("init");
  }
  std::vector<std::string> keys() { return test.ground.cookie.userCookie()["pay"].keys(); }
  std::string Confirm(const std::string& key) {
    return Do("reply {\"returndata\":{\"payKey\":\"" + key + "\"}}");
  }
};

constexpr char kBought[] =
    R"(say news {"transactions":[{"state":1,"transactionIdentifier":"t1","receipt":"paper"}]})";

TEST(Receipts, APurchaseIsDoneWhenItsReceiptIsNamed) {
  Receipts store;
  EXPECT_EQ(store.Do("pay"), R"(startPayment("prop601",1))");
  const std::string asked = store.Do(kBought);
  ASSERT_EQ(store.keys().size(), 1u);
  const std::string key = store.keys()[0];
  EXPECT_EQ(asked, "? https://check.test/r uid=10001 date=paper payKey=" + key +
                       " transactionId=t1 downServerUrl=http://127.0.0.1/sendmoney.php serverID=100"
                       " serverName=1.本地 orusource=build maccode=mac");
  EXPECT_EQ(store.Do(kBought), "");  // told twice, it is still one
  const std::string done = store.Confirm(key);
  EXPECT_TRUE(done.starts_with("finishTransaction(\"t1\")\n-> PAY_SUCESS")) << done;
  EXPECT_EQ(store.Do(kBought), "");  // nor is it another one afterwards
  EXPECT_TRUE(store.keys().empty());
  EXPECT_EQ(store.Do(R"(say gone {"transactions":[{"transactionIdentifier":"t1"}]})"), "");
  EXPECT_EQ(store.Do(R"(say gone {"transactions":[{"transactionIdentifier":"t2"}]})"),
            "finishTransaction(\"t2\")\n-> PAY_FAIL");

  store.config.Set("outprops", Value::Record({{"prop602", "diamonds2"}}));
  store.Do("init");
  EXPECT_EQ(store.Do("pay"), R"(startPayment("1",1))");
  store.item.Set("propsid", "prop602");
  EXPECT_EQ(store.Do("pay"), R"(startPayment("diamonds2",1))");
}

TEST(Receipts, AnUnconfirmedOneWaitsForItsPlayer) {
  Receipts store;
  store.Do("pay");
  store.Do(kBought);
  const std::string key = store.keys().at(0);
  EXPECT_EQ(store.Do("reply <html>"), "-> PAY_FAIL");
  EXPECT_EQ(store.keys().size(), 1u);

  store.Restart();
  store.SignIn("10002");
  store.api->restoreVerification();
  EXPECT_EQ(store.Do(""), "");
  // The store tells of it once more: it stays the other player's.
  EXPECT_TRUE(
      store.Do(kBought).starts_with("finishTransaction(\"t1\")\n? https://check.test/r uid=10001"));
  store.Do("fail");
  EXPECT_TRUE(store.keys().empty());

  store.SignIn("10001");
  store.api->restoreVerification();
  EXPECT_TRUE(store.Do("").ends_with("maccode=mac"));
  EXPECT_EQ(store.Confirm(key), "");  // nobody waits for a message
  EXPECT_TRUE(store.keys().empty());
}

TEST(Receipts, SeveralAtOnceAreCheckedOneAfterAnother) {
  Receipts store;
  store.Do("pay");
  const std::string first = store.Do(
      R"(say news {"transactions":[{"state":1,"transactionIdentifier":"a","receipt":"ra"},)"
      R"({"state":2,"transactionIdentifier":"b"},{"state":0,"transactionIdentifier":"c"},)"
      R"({"state":3,"transactionIdentifier":"d","originalTransaction":{"state":1}},)"
      R"({"state":3,"transactionIdentifier":"e","originalTransaction":{"state":2}},)"
      R"({"state":1,"transactionIdentifier":"f","receipt":"rf"}]})");
  EXPECT_NE(first.find("-> PAY_FAIL\nfinishTransaction(\"c\")\nfinishTransaction(\"d\")"),
            first.npos)
      << first;
  EXPECT_EQ(first.find("date=rf"), first.npos);
  const auto keys = store.keys();
  ASSERT_EQ(keys.size(), 2u);
  EXPECT_NE(store.Confirm(keys[0]).find("date=rf"), std::string::npos);
  EXPECT_NE(store.Confirm(keys[1]).find("-> PAY_SUCESS"), std::string::npos);
  EXPECT_EQ(store.Do("say bad"), "-> PAY_FAIL");
}

}  // namespace
