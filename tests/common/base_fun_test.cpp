#include "common/base_fun.h"

#include <cmath>

namespace common {
namespace {

using base::Bytes;

TEST(BaseFun, ComparesVersions) {
  const struct {
    std::string_view a, b;
    int order;
  } cases[] = {{"1.10", "1.9", 1}, {"1.2", "1.2.0", 0}, {"1.2", "1.2.1", -1},
               {"", "1", 0},       {"1.a", "1.0", 0},   {"01.2", "1.3", -1}};
  for (const auto& c : cases) EXPECT_EQ(JudgeVer(c.a, c.b), c.order) << c.a << " " << c.b;
}

TEST(BaseFun, DrawsSmallRatiosLonger) {
  EXPECT_EQ(recalculateRatioVal(-3), 0.12);
  EXPECT_EQ(recalculateRatioVal(2), 1);
  EXPECT_NEAR(recalculateRatioVal(0.1), 0.65, 0.005);
  EXPECT_LT(recalculateRatioVal(0.27), 1);
  EXPECT_EQ(recalculateRatioVal(0.271), 1);
  EXPECT_TRUE(std::isnan(recalculateRatioVal(std::nan(""))));
}

TEST(Rules, JudgeDemandsAgainstData) {
  const Value data = JsonParse(
      R"({"0":{"money":0,"name":"abc","n":12},"1":{"a":4,"b":2},"heroes":{"r0":{"lv":5},"r1":{"lv":9}},"none":[]})");
  const struct {
    std::string_view what, demand;
    bool met;
  } cases[] = {
      {"no groups", "[]", true},
      {"a condition without group", R"([{"type":"exists","path":"0"}])", false},
      {"an empty group", "[[]]", false},
      {"the second group", R"([[],[true,null]])", true},
      {"0 exists", R"([[{"type":"exists","file":"0","path":"money","value":true}]])", true},
      {"nothing exists", R"([[{"type":"exists","path":"0.x"}]])", true},
      {"number", R"([[{"type":"cmpNum","path":"0.n","relation":">=","value":"12"}]])", true},
      {"missing number", R"([[{"type":"cmpNum","path":"0.x","relation":"!=","value":1}]])", false},
      {"no number", R"([[{"type":"cmpNum","path":"0.name","relation":">=","value":1}]])", false},
      {"no number differs", R"([[{"type":"cmpNum","path":"0.name","relation":"!=","value":1}]])",
       true},
      {"missing text", R"([[{"type":"cmpStr","path":"0.x","relation":"==","value":null}]])", true},
      {"unknown relation", R"([[{"type":"cmpStr","path":"0.x","relation":"=","value":null}]])",
       false},
      {"sum",
       R"([[{"type":"cmpSumNum","file":1,"pathArr":["a","b","c"],"relation":">","value":5}]])",
       true},
      {"one hero",
       R"([[{"type":"foreachHas","path":"heroes","demand":[[{"type":"cmpNum","path":"lv","relation":">","value":8}]]}]])",
       true},
      {"all heroes",
       R"([[{"type":"foreachAll","path":"heroes","demand":[[{"type":"cmpNum","path":"lv","relation":">","value":8}]]}]])",
       false},
      {"all of none", R"([[{"type":"foreachAll","path":"none","demand":[[true]]}]])", false},
      {"unknown type", R"([[{"type":"x"}]])", false},
  };
  for (const auto& c : cases) EXPECT_EQ(LogicJudge(data, JsonParse(c.demand)), c.met) << c.what;
  EXPECT_TRUE(LogicJudge(nullptr, nullptr));
  EXPECT_FALSE(LogicJudge(nullptr, JsonParse("[[true]]")));
}

TEST(Rules, TellWhatFailsAndHowFarItIs) {
  const Value data = JsonParse(R"({"a":1,"b":"7"})");
  const Value demand = JsonParse(
      R"([[{"type":"exists","path":"a","value":true}],[{"type":"exists","path":"x","value":true},{"type":"cmpNum","path":"b","relation":">","value":9}]])");
  EXPECT_EQ(JsonStringify(LogicGetJudgeObj(data, demand)).text(), R"(["x","b"])");
  EXPECT_TRUE(LogicGetJudgeObj(data, nullptr).isNull());
  EXPECT_EQ(LogicGetJudgeNum(data, demand), 7);
  EXPECT_EQ(LogicGetJudgeNum(nullptr, demand), 0);
}

TEST(Encoding, SignsPayloadsAndReadsReplies) {
  for (const auto& [payload, info] :
       {std::pair("{}", "cd924318ff680b378733d842fa81aaf2Ztg~"),
        std::pair(R"({"ne":1})", "09cf0b178d21000f23583c06f2cd3c59ZCyIlhP4_Ng~"),
        std::pair(R"({"p":["language|"]})",
                  "e4903951bf3c91722d5bc07614255bf5ZCyRPJwpPiQMpiKLaSKrsmyKsk~~")}) {
    EXPECT_EQ(PhpStringify(JsonParse(payload)), info);
  }
  EXPECT_EQ(Base64Encode("text", ""), "");
  Bytes reply(std::string_view(R"({"msg":"ok"})"));
  EXPECT_TRUE(PhpParse(reply).isNull()) << "plain JSON is no reply";
  base::Deflate(reply);
  EXPECT_EQ(PhpParse(reply)["msg"].text(), "ok");
  EXPECT_EQ(reply.size(), 0u);
  Bytes marked(std::string_view("\xEF\xBB\xBF\xEF\xBB\xBF{"));
  KillBom(marked);
  EXPECT_EQ(marked.view(), "{");
}

}  // namespace
}  // namespace common
