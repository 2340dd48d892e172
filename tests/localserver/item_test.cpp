// Bag, shop and wardrobe as a hostile or confused client meets them: paid once or not at all.
#include "tests/localserver/server_fixture.h"

namespace localserver {
namespace {

struct ItemTest : ServerTest {
  ItemTest() {
    content.Write("tables/propsCon.json", R"({
        "prop1":{"type":1,"buyPrice":400,"buyMoney":0,"price":20,"use":{"tl":30}},
        "prop4":{"type":2,"buyPrice":600,"buyMoney":0},
        "prop5":{"type":2,"buyPrice":800,"buyMoney":0,"onSale":0}})");
    content.Write(
        "tables/propsConFas.json",
        R"({"fas0":{"maxLevel":3},"fas1":{"maxLevel":3},"fas2":{"maxLevel":3,"buyPrice":100},
                      "fas3":{"maxLevel":3,"chapter":0},"fas4":{"maxLevel":3,"chapter":1}})");
    content.Write("tables/propsExCon.json", R"({
        "fas2_0":{"addExp":10,"maxExp":10,"cost":[{"type":0,"num":50}]},
        "fas2_1":{"fixAtk":2,"addExp":10,"maxExp":20,"cost":[{"type":4,"num":1}]}})");
    content.Write("tables/roleCon.json",
                  R"({"role0":{"id":"0","defaultDress":"fas0","dress":["fas0","fas2"]},
                      "role1":{"id":"1","defaultDress":"fas1","dress":["fas1"]},
                      "role2":{"id":"2","growMax":30,"growProp":[{"id":"prop4","num":1}],
                               "unlockProp":[{"id":"prop5","num":1}],"jumpSkillProp":[{"num":30}]}})");
    Start();
    Login({{"maccode", "m"}});
  }
  Value Record(const std::string& part) {
    return Call(1, ("{\"p\":[\"" + part + "|\"]}").c_str())["returndata"][part];
  }
};

TEST_F(ItemTest, WhatIsNotThereIsRefusedAndCostsNothing) {
  const struct {
    int request;
    const char* payload;
  } kCases[] = {{1314, R"({"id":"prop1","num":0})"},
                {1314, R"({"id":"prop1","num":-1})"},
                {1314, R"({"id":"prop1","num":100})"},
                {1314, R"({"id":"prop1","num":1.5})"},
                {1314, R"({"id":"prop1","num":99})"},
                {1314, R"({"id":"prop5","num":1})"},
                {1314, R"({"id":"prop99","num":1})"},
                {213, R"({"id":"p1","num":4})"},
                {213, R"({"id":"p1.num","num":1})"},
                {213, R"({"id":"","num":1})"},
                {214, R"({"id":"p9","num":1})"},
                {214, R"({"id":"p1","num":-3})"},
                {1302, R"({"id":"fas0","num":1})"},
                {1302, R"({"id":"fas9","num":1})"},
                {1303, R"({"roleid":"role0","propsid":"f1"})"},
                {1304, R"({"roleid":"role9","dress":"dress0"})"},
                {1304, R"({"roleid":"role0","dress":"dress0.id"})"},
                {244, R"({"roleid":"role0","ski":"atk"})"}};
  const Value money = Record("0")["gameMoney"];
  for (const auto& [request, payload] : kCases) {
    const Value reply = Call(request, payload);
    EXPECT_EQ(reply["msg"].text(), "err") << request << payload;
    EXPECT_EQ(reply["act"][0].toText(), "msg|" + reply["error"].toText()) << request << payload;
  }
  EXPECT_EQ(Record("0")["gameMoney"].toInt(), money.toInt());
  EXPECT_EQ(Record("2")["props"]["p1"]["num"].toInt(), 3);
}

// Older programs could write them so.
TEST_F(ItemTest, TwoThingsInOnePlaceAreBothFound) {
  server.reset();
  data.Write("players/" + uid + ".json", R"({"0":{},"1":{},"2":{"props":{
      "p1":{"id":"prop1","num":1},"p9":{"id":"prop4","num":2},"p9":{"id":"prop5","num":3},
      "p2":{"id":"prop6","num":4},"p9":{"id":"prop7","num":5}},"fas":{
      "f1":{"id":"fas1"},"f1":{"id":"fas2"}}},"3":{"none":1},"9":{"p9":1,"p9":2}})");
  Start();
  Login({{"maccode", "m"}});
  const auto found = base::WriteJson(Record("2"));
  EXPECT_NE(
      found->find(R"("p1":{"id":"prop1","num":1},"p9":{"id":"prop4","num":2},)"
                  R"("p3":{"id":"prop5","num":3},"p2":{"id":"prop6","num":4},)"
                  R"("p4":{"id":"prop7","num":5}},"fas":{"f1":{"id":"fas1"},"f2":{"id":"fas2"}})"),
      std::string::npos)
      << *found;
}

TEST_F(ItemTest, WhoHasOpenedAChestBeforeFindsItsClothing) {
  server.reset();
  data.Write("players/" + uid + ".json", R"({"6":{"story":{"g0s":"1"}}})");
  for (int day = 0; day < 2; ++day) {
    Start();
    Login({{"maccode", "m"}});
    const Value hung = Record("2")["fas"];
    EXPECT_EQ(hung.size(), 1u);
    EXPECT_EQ(hung["f1"]["id"].text(), "fas3");
  }
}

TEST_F(ItemTest, WhatAClothingGivesForGoodComesOnce) {
  const int atk = Record("1")["roles"]["role0"]["atk"].toInt();
  EXPECT_EQ(Call(1302, R"({"id":"fas2","num":1})")["msg"].text(), "ok");
  EXPECT_EQ(Call(1302, R"({"id":"fas2","num":1})")["msg"].text(), "err") << "he has it";
  // He has it on at once. Hung up again and forged there, it gives nothing yet.
  EXPECT_EQ(Record("1")["roles"]["role0"]["dress"]["dress0"]["id"].text(), "fas2");
  EXPECT_EQ(Call(1303, R"({"roleid":"role0","propsid":"f1"})")["msg"].text(), "ok");
  EXPECT_EQ(Call(1304, R"({"roleid":"role0","propsid":"f1"})")["returndata"]["upprop"].toInt(), 1);
  EXPECT_EQ(Record("2")["fas"]["f1"]["existFixProperty"].toInt(), 1);
  EXPECT_EQ(Record("1")["roles"]["role0"]["atk"].toInt(), atk);
  EXPECT_EQ(Call(1303, R"({"roleid":"role1","propsid":"f1"})")["msg"].text(), "err") << "not hers";
  EXPECT_EQ(Call(1303, R"({"roleid":"role0","propsid":"f1"})")["msg"].text(), "ok");
  for (int i = 0; i < 2; ++i) Call(1305, R"({"roleid":"role0","dress":"dress0"})");
  const Value hero = Record("1")["roles"]["role0"];
  EXPECT_EQ(hero["atk"].toInt(), atk + 2);
  EXPECT_EQ(hero["dress"]["dress0"]["existFixProperty"].toInt(), 0);
  EXPECT_EQ(hero["dress"]["dress0"]["level"].toInt(), 1);
  EXPECT_EQ(Call(1304, R"({"roleid":"role0","dress":"dress0"})")["msg"].text(), "err") << "no soul";
}

// Each step is paid, none twice, and no shorter way leads to him.
TEST_F(ItemTest, WhoSleepsIsWokenStepByStep) {
  const auto hero = [&] { return Record("1")["roles"]["role2"]; };
  const char *one = R"({"roleid":"role2"})", *byNumber = R"({"roleid":"","id":"2"})";
  const Value refused = Call(333, one);
  EXPECT_FALSE(refused.has("error")) << "or nobody adds the hint";
  EXPECT_NE(refused["act"][0].toText().find("缺少"), std::string::npos);
  for (int i = 0; i < 3; ++i) Call(1314, R"({"id":"prop4","num":1})");
  EXPECT_EQ(Call(334, one)["msg"].text(), "err");
  EXPECT_EQ(Call(336, one)["msg"].text(), "err") << "he sleeps";
  EXPECT_EQ(Call(333, one)["msg"].text(), "ok");
  EXPECT_EQ(Call(333, byNumber)["msg"].text(), "ok");
  EXPECT_EQ(Call(333, one)["msg"].text(), "err") << "he is through";
  EXPECT_EQ(hero()["grow"].toInt(), 30);
  EXPECT_EQ(Call(334, one)["msg"].text(), "err") << "no bell";
  EXPECT_EQ(hero()["state"].toInt(), 0);
  EXPECT_EQ(Call(333, R"({"roleid":"role9"})")["msg"].text(), "err");
  EXPECT_EQ(Call(333, R"({"roleid":"role1"})")["msg"].text(), "err") << "she is awake";
}

}  // namespace
}  // namespace localserver
