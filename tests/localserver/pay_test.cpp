// Buying diamonds: the page of an order, a store's order, and the payment.
#include <regex>

#include "tests/localserver/server_fixture.h"
#include "tests/support/full_disk.h"

namespace localserver {
namespace {

// Buys diamonds over HTTP, as a browser or a store would. Get() opens /pay or /order with a
// Wish(), which enters an order and grants nothing; its number, 32 hex digits, goes back through
// Pay(), and only then are the diamonds added. diamonds() reads them from the record, News() as
// the client hears of them. The uid in a Wish() is that of the last Login(), so a login has to
// come first.
struct PayTest : ServerTest {
  PayTest() {
    content.Write("tables/propsCon.json",
                  R"({"prop1":{"id":"prop1","name":"面","price":20,"buyPrice":5},
                      "prop601":{"id":"prop601","name":"一把<钻石>","price":6,"userMoney":60}})");
    content.Write("tables/pubinfo.json", R"({"vip":{"paid":[0,6,20],"maxTl":[60,70,80]}})");
    Start();
    Login({{"maccode", "m1"}});
  }
  struct Page {
    // Stays 0 when no answer came, which no expected status matches.
    int status = 0;
    std::string text;
    std::string order() const {
      std::smatch found;
      // When nothing matches, found[1] is an unmatched group and gives an empty text; the refused
      // orders are tested by that.
      std::regex_search(text, found, std::regex("value=\"([0-9a-f]{32})\""));
      return found[1];
    }
    bool says(const char* what) const { return text.find(what) != text.npos; }
  };
  Page Get(const std::string& path, const httplib::Params& query) {
    return From(Client().Get(path, query, httplib::Headers()));
  }
  Page Pay(const std::string& order) {
    return From(Client().Post("/pay", httplib::Params{{"order", order}}));
  }
  httplib::Params Wish(const std::string& item = "prop601", const std::string& number = "1") {
    return {
        {"propsid", item}, {"num", number}, {"uid", uid}, {"serverName", "1.%E6%9C%AC%E5%9C%B0"}};
  }
  int diamonds() {
    return Call(1, R"({"p":["0|userMoney"]})")["returndata"]["0"]["userMoney"].toInt();
  }
  // What the next heartbeat tells of the diamonds, or of something else that he has.
  std::string News(const std::string& what = "userMoney") {
    const Value reply = Call(4, "{}");
    for (const Value& update : reply["update"].items()) {
      if (update.text().starts_with("0|" + what)) return update.toText();
    }
    return "";
  }

 private:
  httplib::Client Client() {
    // httplib wants scheme, host and port alone, so the last character of the address is cut off.
    return httplib::Client(server->address().substr(0, server->address().size() - 1));
  }
  static Page From(const httplib::Result& result) {
    return result ? Page{result->status, result->body} : Page();
  }
};

TEST_F(PayTest, AnOrderIsPaidOnce) {
  const int before = diamonds();
  const Page page = Get("/pay", Wish("prop601", "2"));
  EXPECT_EQ(page.status, 200);
  EXPECT_TRUE(page.says("1.本地")) << page.text;
  // Two packs at 6 make 12, and 2 times 60 the 120 diamonds expected below.
  EXPECT_TRUE(page.says("¥12")) << page.text;
  EXPECT_TRUE(page.says("2 × 一把&lt;钻石&gt;")) << page.text;
  EXPECT_EQ(diamonds(), before);
  EXPECT_EQ(News(), "");

  EXPECT_TRUE(Pay(page.order()).says("付好了"));
  EXPECT_TRUE(Pay(page.order()).says("已经付过了"));
  EXPECT_EQ(diamonds(), before + 120);
  // Each heartbeat tells of it, since an answer may be lost; a refused call changes nothing.
  const std::string news = "0|userMoney|" + std::to_string(before + 120);
  EXPECT_EQ(News(), news);
  EXPECT_EQ(Call(1314, R"({"id":"prop601","num":1})")["msg"].text(), "err");
  EXPECT_EQ(News(), news);
  Login({{"maccode", "m1"}});
  EXPECT_EQ(News(), "");

  const Page order = Get("/order", Wish());
  EXPECT_EQ(order.text.size(), 32u);
  Start();
  // An order not yet paid is gone after a restart, while the diamonds already paid for stay.
  EXPECT_TRUE(Pay(order.text).says("不在了"));
  EXPECT_EQ(diamonds(), before + 120);
}

TEST_F(PayTest, WhatHePaysInAllMakesHimAMember) {
  // At 6 a pack the sums run 6, 12, 30 and 84; against 0, 6, 20 that is level 1, 1, 2 and 2, and
  // the last order finds him at the top already.
  const struct {
    const char *number, *level, *stamina;
  } kOrders[] = {{"1", "1", "70"}, {"1", "1", "70"}, {"3", "2", "80"}, {"9", "2", "80"}};
  for (const auto& [number, level, stamina] : kOrders) {
    EXPECT_EQ(Pay(Get("/order", Wish("prop601", number)).text).status, 200);
    EXPECT_EQ(News("vipLevel"), std::string("0|vipLevel|") + level);
    EXPECT_EQ(News("maxTl"), std::string("0|maxTl|") + stamina);
  }
  // With other lists he keeps what he has, and is given what is better.
  content.Write("tables/pubinfo.json", R"({"vip":{"paid":[0,6,999],"maxTl":[60,70,90]}})");
  Start();
  Login({{"maccode", "m1"}});
  const Value own = Call(1, R"({"p":["0|"]})")["returndata"]["0"];
  // By the new list 84 falls short of 999 and would mean level 1; he keeps 2, for which maxTl is
  // now 90.
  EXPECT_EQ(own["vipLevel"].toInt(), 2);
  EXPECT_EQ(own["maxTl"].toInt(), 90);
}

TEST_F(PayTest, BadOrdersAreRefusedInPlainWords) {
  const int before = diamonds();
  const auto with = [&](const char* field, const char* value) {
    httplib::Params wish = Wish();
    // Params is a multimap: without the erase the good value would stay beside the bad one.
    wish.erase(field);
    wish.emplace(field, value);
    return wish;
  };
  // prop1 brings no diamonds and prop9 is not in the table; the last is a wish with no fields.
  const httplib::Params bad[] = {with("propsid", "prop1"), with("propsid", "prop9"),
                                 with("num", "0"),         with("num", "-1"),
                                 with("num", "1000000"),   with("num", "1e1"),
                                 with("num", ""),          with("uid", "../accounts"),
                                 with("uid", "99999"),     {}};
  for (const httplib::Params& wish : bad) {
    const std::string what = httplib::detail::params_to_query_str(wish);
    const Page page = Get("/pay", wish);
    EXPECT_EQ(page.status, 400) << what;
    EXPECT_TRUE(page.says("没有付款")) << what;
    EXPECT_EQ(page.order(), "") << what;
    EXPECT_EQ(Get("/order", wish).status, 400) << what;
  }
  // The name is sent both plain and percent-encoded, so escaping has to come after decoding.
  EXPECT_FALSE(Get("/pay", with("serverName", "<script>%3Cscript%3E")).says("<script"));
  for (const char* order : {"", "x", "00000000000000000000000000000000"}) {
    EXPECT_EQ(Pay(order).status, 400);
  }
  EXPECT_EQ(diamonds(), before);
}

TEST_F(PayTest, WhatCannotBeSavedIsNotPaid) {
  const std::string much(FullDisk::kRoom, 'x');  // or his record finds room after all
  Call(1001, ("{\"vi\":9,\"vk\":\"cookie\",\"vv\":{\"a\":\"" + much + "\"}}").c_str());
  const int before = diamonds();
  const std::string order = Get("/order", Wish()).text;
  {
    const FullDisk full;
    EXPECT_EQ(Pay(order).status, 400);
  }
  // The refused payment left nothing in memory either, and the order is still open: with room
  // again it is paid.
  EXPECT_EQ(diamonds(), before);
  EXPECT_EQ(Pay(order).status, 200);
  EXPECT_EQ(diamonds(), before + 60);
}

}  // namespace
}  // namespace localserver
