// Fights, sweeps and gifts as a client meets them.
#include "localserver/players/fights.h"
#include "tests/localserver/server_fixture.h"

namespace localserver {
namespace {

class FightTest : public ServerTest {
 protected:
  FightTest() {
    content.Write("tables/pubinfo.json", R"({"levelExp":[0,100,250],"loseStr":"再来",
        "relifeCost":{"prop":"prop535","userMoney":1},"yuanZhuCost":{"prop":"prop536","userMoney":1},
        "vip":{"yuanZhuFree":[1],"sdtag":[4],"sdcool":[300]}})");
    content.Write(
        "tables/roleCon.json",
        R"({"role0":{"id":"0","lifeArr":[200],"atkArr":[20],"defArr":[10],"critArr":[5]}})");
    content.Write("tables/propsExCon.json", R"({"fas0_0":{"atk":0}})");
    content.Write("tables/propsCon.json", R"({"prop1":{"buff":{"atk":50}},"prop9":{"price":5},
        "prop535":{"buyPrice":20,"buyMoney":1},"prop536":{"buyPrice":300,"buyMoney":0}})");
    const std::string stage = R"({"costLife":2,"relifeCost":[1,2],
        "reword":[[{"type":"0","num":100},{"type":"2","num":120},{"type":"4","num":1}],
                  [{"type":"3","id":"prop9","num":2}]]})";
    content.Write("tables/instance.json", R"({"num":2,"group0":{"num":2,"instance":{"instance0":)" +
                                              stage + R"(,"instance1":)" + stage +
                                              R"(}},"group1":{"num":1,"instance":{"instance0":)" +
                                              stage + "}}}");
    content.Write("tables/activityInstance.json",
                  R"({"num":1,"maxTimes":1,"maxTimesLimit":{"0":{"type":0,"st":0,"et":86399}},
                      "buyTimesCost":[10],"instance0":{"type":0,"cost":[[{"type":"0","num":50}]],
                      "joinTime":[{"type":0,"st":0,"et":86399}],"reword":[[{"type":"1","num":7}]]}})");
    content.Write("res/world/gamelevel/level1/data", "{}");
    Start();
    Login({{"maccode", "m"}});
  }
  // The report of a fight whose ticket was given, signed as the client signs it.
  std::string Report(const std::string& upload, int isWin, const char* more = "") {
    const std::string secret = Part("7")["war"]["now_s_rand"].textOr("");
    return "{" + upload + R"(,"ctime":10000,"combo":20,"score":500,"isWin":)" +
           std::to_string(isWin) + more + R"(,"now_s_rand_md5":")" + base::Md5(secret + "10000") +
           "\"}";
  }
  Value Ask(int request, const std::string& payload) { return Call(request, payload.c_str()); }
  Value Part(const std::string& path) {
    return Ask(1, R"({"p":[")" + path + R"(|"]})")["returndata"][path.substr(0, 1)];
  }
  const std::string first = R"("gameType":0,"roleid":"role0","gr_id":"0","in_id":"0")";
  const std::string second = R"("gameType":0,"roleid":"role0","gr_id":"0","in_id":"1")";
};

TEST_F(FightTest, AWinIsPaidForRewardedAndOpensTheNextStageOnce) {
  EXPECT_EQ(Ask(44444, "{" + second + "}")["msg"].text(), "err");  // still closed
  EXPECT_EQ(Ask(44445, Report(first, 1))["msg"].text(), "err");    // no ticket
  const Value ticket = Ask(44444, "{" + first + R"(,"propAddArr":["prop1","prop1"]})");
  EXPECT_EQ(ticket["msg"].text(), "ok");
  EXPECT_EQ(Part("7")["war"]["r0"]["atk"].toInt(), 36);  // (20 + 4) and a half more

  const std::string report = Report(first, 1);
  EXPECT_EQ(Ask(44445, "{" + first + R"(,"isWin":1,"ctime":1,"now_s_rand_md5":"x"})")["msg"].text(),
            "err");
  for (int i = 0; i < 2; ++i) {  // the client asks again when the first answer is lost
    const Value reply = Ask(44445, report);
    const Value& result = reply["returndata"];
    EXPECT_EQ(result["nowRate"].toInt(), 1);
    EXPECT_EQ(result["nowScoce"].toInt(), 500 + 1500 + 1000 + 1000 + 2000 + 1000);
    EXPECT_EQ(result["gens"]["role0"]["exp"].toInt(), 120);
    EXPECT_EQ(result["props"]["prop9"]["num"].toInt(), 2);
    EXPECT_GT(reply["update"].size(), 0u);
  }
  EXPECT_EQ(Part("0")["gameMoney"].toInt(), 5100);
  EXPECT_EQ(Part("0")["tl"].toInt(), 58);
  EXPECT_EQ(Part("1")["roles"]["role0"]["level"].toInt(), 1);
  EXPECT_EQ(Part("2")["props"]["p1"]["num"].toInt(), 2);  // one was taken along
  EXPECT_EQ(Part("6")["story"]["g0_i0"]["bastJudge"].text(), "1");
  EXPECT_EQ(Part("7")["war"]["now_i"].text(), "0");
  EXPECT_EQ(Ask(44444, "{" + second + "}")["msg"].text(), "ok");
}

TEST_F(FightTest, AResultIsSignedAsItsTicketWantsIt) {
  content.Write("server/Sign.as", "class Sign { }");
  const Value ticket = Ask(44444, "{" + first + "}")["returndata"];
  EXPECT_EQ(ticket["algorithmName"].text(), "Sign");
  const std::string secret = Part("7")["war"]["now_s_rand"].textOr("");
  const std::string proof = base::Md5(secret + "10000");
  const std::string sign = base::Md5(proof + ticket["algorithmParam"].toText());
  for (const std::string& algorithm : {std::string("x"), proof, sign}) {
    const Value reply =
        Ask(44445, Report(first, 1, (R"(,"algorithm":")" + algorithm + '"').c_str()));
    EXPECT_EQ(reply["msg"].text(), algorithm == sign ? "ok" : "err") << algorithm;
  }
}

TEST_F(FightTest, ALossCostsNothing) {
  Ask(44444, "{" + first + "}");
  const Value result = Ask(44445, Report(first, 0))["returndata"];
  EXPECT_EQ(result["nowRate"].toInt(), 0);
  EXPECT_EQ(result["msg"].text(), "再来");
  EXPECT_FALSE(result.has("gameMoney"));
  EXPECT_EQ(Part("0")["tl"].toInt(), 60);
  EXPECT_FALSE(Part("6")["story"]["g0_i0"].has("bastJudge"));
  EXPECT_EQ(Ask(44444, "{" + second + "}")["msg"].text(), "err");
}

TEST_F(FightTest, GradesTellWhoFightsWellAndWhatTheNextOneWants) {
  // Seconds, the longest row, blows taken, calls for help.
  const struct {
    const char* report;
    Fight::Kind kind;
    int rate, total;
    const char* wish;
  } cases[] = {
      {R"({"isWin":1,"ctime":60000,"combo":20,"hitTimes":2,"score":500})", Fight::Story, 1, 6300,
       ""},
      {R"({"isWin":1,"ctime":60000,"combo":20,"hitTimes":3})", Fight::Story, 2, 5700,
       "少挨 1 下，就是S"},
      {R"({"isWin":1,"ctime":20000,"combo":7,"hitTimes":7})", Fight::Story, 3, 5050,
       "少挨 4 下，就是A"},
      {R"({"isWin":1,"ctime":60000,"hitTimes":3,"deathTimes":1,"yhSkill":2})", Fight::Story, 4,
       3600, "少倒 1 次，就是B"},
      {R"({"isWin":1,"ctime":60000,"hitTimes":30})", Fight::Story, 4, 4000, "多连 8 下，就是B"},
      {R"({"isWin":1,"ctime":200000,"hitTimes":30})", Fight::Story, 4, 3000,
       "少挨打，多连击，就是B"},
      {R"({"isWin":1,"ctime":60000,"hitTimes":2})", Fight::Activity, 2, 4800, "少挨 2 下，就是S"},
      {R"({"isWin":0,"ctime":10000})", Fight::Story, 0, 0, ""},
      {R"({"isWin":0,"ctime":10000,"combo":9,"score":130})", Fight::Activity, 0, 130, ""}};
  for (const auto& [text, kind, rate, total, wish] : cases) {
    const Value report = base::ParseJson(text);
    const Judgement judged = Judge(report, kind);
    EXPECT_EQ(judged.rate, rate) << text;
    EXPECT_EQ(judged.total, total) << text;
    EXPECT_EQ(WishFor(report, kind), wish) << text;
  }
}

TEST_F(FightTest, RevivalsAndAssistsCostWhatTheStageSays) {
  EXPECT_EQ(Ask(1110, R"({"actType":0})")["msg"].text(), "err");  // no fight
  Ask(44444, "{" + first + "}");
  const auto owned = [&] {
    return std::array{Part("2")["props"]["p2"]["num"].toInt(), Part("0")["userMoney"].toInt(),
                      Part("0")["gameMoney"].toInt()};
  };
  const struct {
    const char* ask;
    std::array<int, 3> left;                          // coins, diamonds, gold
  } cases[] = {{R"({"actType":0})", {1, 100, 5000}},  // one coin
               {R"({"actType":0})", {1, 60, 5000}},   // two are wanted: all in diamonds
               {R"({"actType":1})", {1, 60, 5000}},   // the first assist is free
               {R"({"actType":1})", {1, 60, 4700}}};
  for (const auto& [ask, left] : cases) {
    EXPECT_EQ(Ask(1110, ask)["msg"].text(), "ok");
    EXPECT_EQ(owned(), left);
  }
}

TEST_F(FightTest, SweepsGiftsAndRankings) {
  const std::string sweep = R"({"roleid":"role0","gr_id":"0","in_id":"0"})";
  EXPECT_EQ(Ask(447, sweep)["msg"].text(), "err");  // never won
  for (const std::string& stage : {first, second}) {
    EXPECT_EQ(Ask(451, R"({"gr_id":"0"})")["msg"].text(), "err");
    Ask(44444, "{" + stage + "}");
    Ask(44445, Report(stage, 1));
  }
  EXPECT_EQ(Ask(447, sweep)["returndataNew"]["gens"][0]["exp"].toInt(), 120);
  EXPECT_EQ(Ask(447, sweep)["msg"].text(), "err");  // still cooling down
  now += 301'000;
  EXPECT_EQ(Ask(447, sweep)["msg"].text(), "ok");
  for (const int gift : {451, 446}) {
    EXPECT_EQ(Ask(gift, R"({"gr_id":"0"})")["msg"].text(), "ok") << gift;
    EXPECT_EQ(Ask(gift, R"({"gr_id":"0"})")["msg"].text(), "err") << gift;
  }
  EXPECT_EQ(Part("0")["userMoney"].toInt(), 170);
  const Value ranking = Ask(43210, R"({"groupid":"0","page":"0"})")["returndata"];
  EXPECT_EQ(ranking["rank_list_0"][0][2].text(), uid);
  EXPECT_EQ(ranking["selfIndex"][1].toInt(), 1);

  // Another player finds him there, also after a start, and comes behind him with a single stage.
  const std::string best = uid;
  Start();
  Login({{"maccode", "n"}});
  const auto listed = [&] { return Ask(43210, R"({"groupid":"0","page":"0"})")["returndata"]; };
  EXPECT_EQ(listed()["rank_list_0"][0][2].text(), best);
  EXPECT_EQ(listed()["selfIndex"][0].toInt(), 0) << "who has won nothing";
  Ask(44444, "{" + first + "}");
  Ask(44445, Report(first, 1));
  EXPECT_EQ(listed()["rank_list_0"].size(), 2u);
  EXPECT_EQ(listed()["selfIndex"][1].toInt(), 2);
}

TEST_F(FightTest, ActivitiesAreCountedAndCanBeBought) {
  const std::string activity = R"("gameType":1,"roleid":"role0","actid":"0")";
  const auto play = [&] {
    const Value ticket = Ask(44444, "{" + activity + "}");
    if (ticket["msg"].text() == "ok") Ask(44445, Report(activity, 1));
    return ticket["msg"].textOr("");
  };
  EXPECT_EQ(play(), "ok");
  EXPECT_EQ(Part("0")["gameMoney"].toInt(), 4950);
  EXPECT_EQ(play(), "err");
  EXPECT_EQ(Ask(449, "{}")["msg"].text(), "ok");
  EXPECT_EQ(play(), "ok");
  EXPECT_EQ(Part("0")["userMoney"].toInt(), 100 + 2 * 7 - 10);
  now += 24 * 3'600'000;
  EXPECT_EQ(play(), "ok");
}

TEST_F(FightTest, CommentsKeepOnlyWhatReadersKnow) {
  const auto send = [&](const char* level, const char* comment) {
    const Value payload =
        Value::Record({{"actType", 2}, {"level", level}, {"size", 0}, {"subtitle", comment}});
    return Ask(1108, *base::WriteJson(payload))["msg"].textOr("");
  };
  EXPECT_EQ(send("level1", R"({"text":"阿七 : 冲啊","userIP":"10.0.0.1","masterPosX":5})"), "ok");
  EXPECT_EQ(send("level1", R"({"text":""})"), "err");
  EXPECT_EQ(send("level1", R"({"text":"a","speedX":-1})"), "err");
  EXPECT_EQ(send("level1", R"({"text":"a","fontSize":900})"), "err");
  EXPECT_EQ(send("../level1", R"({"text":"a"})"), "err");
  EXPECT_EQ(Part("0")["gameMoney"].toInt(), 5000 - 98);
  const Value lines = Ask(1109, R"({"level":"level1","num":20})")["returndata"]["getsubtitle"];
  const Value comment = base::ParseJson(lines.text());
  EXPECT_EQ(comment["masterPosX"].toInt(), 5);
  EXPECT_FALSE(comment.has("userIP"));
}

TEST_F(FightTest, APracticeFightGrantsNothing) {
  EXPECT_TRUE(Ask(337, R"({"roleid":"role0"})")["returndata"]["combineObject"].isRecord());
  EXPECT_EQ(Part("7")["war"]["roleidArr"][0].text(), "role0");
  const Value result = Ask(44445, R"({"gameType":10,"isWin":1,"ctime":9000})")["returndata"];
  EXPECT_EQ(result["nowRate"].toInt() + result["noRate"].toInt(), 2);
  EXPECT_EQ(Ask(44445, R"({"gameType":10,"ctime":9000})")["msg"].text(), "ok");
  EXPECT_EQ(Part("0")["gameMoney"].toInt(), 5000);
}

}  // namespace
}  // namespace localserver
