// Guilds as several clients meet them.
#include "tests/localserver/server_fixture.h"

namespace localserver {
namespace {

class GuildTest : public ServerTest {
 protected:
  struct Client {
    std::string uid, mark;
  };
  GuildTest() {
    content.Write("tables/gang.json", R"({"makeNeed":[{"type":1,"num":50}],"maxGangPicNum":12,
        "maxGangName":8,"expArr":[10,500,1500],"totleNum":[2,5,8],"changeNameCost":[0,50],
        "changeNameCostType":1,"TmemberNeed":[{"type":0,"num":100}],"tgneednum":1,
        "tgneed0":[{"type":1,"num":5}],"pwsTimes":[1,1],"pwsNeed":[{"type":1,"num":10}],
        "tginstance":{"reword":[[{"type":"0","num":300}]]},"pwsinstance":{"reword":[]}})");
    Start();
  }
  Client Enter(const char* device) {
    Login({{"maccode", device}});
    return {uid, mark};
  }
  Value Ask(const Client& who, int request, const std::string& payload) {
    uid = who.uid;
    mark = who.mark;
    return Call(request, payload.c_str());
  }
  std::string Says(const Client& who, int request, const std::string& payload) {
    const Value reply = Ask(who, request, payload);
    return reply["msg"].text() == "ok" ? "ok" : reply["error"].textOr("?");
  }
  Value Account(const Client& who) { return Ask(who, 1, R"({"p":["0|"]})")["returndata"]["0"]; }
  // The guild with this name, as everybody sees it.
  Value Listed(const Client& who, const char* name) {
    const Value guilds = Ask(who, 470, "{}")["returndata"]["list_gang"]["gang"];
    for (const Value& guild : guilds.items()) {
      if (guild["name"].text() == name) return guild;
    }
    return {};
  }
  // Plays and wins; the reply to its ticket says whether it began.
  Value Win(const Client& who, const std::string& upload) {
    const Value ticket = Ask(who, 44444, "{" + upload + "}");
    if (ticket["msg"].text() != "ok") return ticket;
    const Value war = Ask(who, 1, R"({"p":["7|"]})")["returndata"]["7"]["war"];
    const std::string proof = base::Md5(war["now_s_rand"].textOr("") + "10000");
    return Ask(who, 44445, "{" + upload + R"(,"isWin":1,"ctime":10000,"now_s_rand_md5":")" + proof + "\"}");
  }
};

TEST_F(GuildTest, OneIsFoundedJoinedRunAndLeft) {
  const Client leader = Enter("a"), guest = Enter("b"), late = Enter("c");
  EXPECT_NE(Says(leader, 472, R"({"name":"<b>","pic":"1"})"), "ok");
  EXPECT_EQ(Account(leader)["userMoney"].toInt(), 100);
  const Value founded = Ask(leader, 472, R"({"name":"面馆","pic":"1"})");
  EXPECT_EQ(founded["update"].size(), 2u);  // the money, and where he belongs
  EXPECT_EQ(Account(leader)["userMoney"].toInt(), 50);
  EXPECT_NE(Says(guest, 472, R"({"name":"面馆","pic":"2"})"), "ok") << "taken";

  const std::string id = Listed(guest, "面馆")["id"].toText();
  const std::string ask = R"({"gang_id":")" + id + R"(","apMsg":"<font size='99'>|"})";
  EXPECT_EQ(Says(guest, 474, ask), "ok");
  EXPECT_EQ(Says(late, 474, ask), "ok");
  const auto answer = [&](const Client& who) { return R"({"auid":")" + who.uid + R"(","dt":"0"})"; };
  EXPECT_NE(Says(guest, 475, answer(guest)), "ok") << "nobody lets himself in";
  EXPECT_EQ(Ask(leader, 475, answer(guest))["returndata"]["bang_obj"]["all"]["num"].toInt(), 2);
  EXPECT_NE(Says(leader, 475, answer(late)), "ok") << "it is full";

  // He learns it with his next call whose answer clients read for news; also with a refused one,
  // which says why in a message.
  const std::pair<int, const char*> kUnread[] = {
      {0, R"({"p":["language|"]})"},   {1, R"({"p":["4|"]})"},
      {1, R"({"p":["x"],"uid":"0"})"}, {2, "{}"},
      {3, R"({"uidArr":["101"]})"},    {1001, R"({"vi":9,"vk":"cookie","vv":{"a":1}})"},
      {1002, R"({"tjid":572})"}};
  for (const auto& [request, payload] : kUnread) {
    EXPECT_FALSE(Ask(guest, request, payload).has("update")) << request << payload;
  }
  const Value refused = Ask(guest, 478, "{}");
  EXPECT_EQ(refused["msg"].text(), "err");
  EXPECT_TRUE(refused["update"][0].text().starts_with("0|gang"));
  EXPECT_TRUE(refused["act"][0].text().starts_with("msg|"));
  EXPECT_EQ(Account(guest)["gang"]["id"].toText(), id);

  EXPECT_EQ(Says(leader, 473, R"({"uid":")" + guest.uid + R"(","job":"10"})"), "ok");
  EXPECT_EQ(Says(guest, 480, R"({"ekey":"sel","kt":"tip","info":"<b>灯</b>|"})"), "ok");
  EXPECT_NE(Says(guest, 480, R"({"ekey":"all","kt":"level","info":"9"})"), "ok");
  const Value seen = Ask(leader, 471, R"({"gang_id":")" + id + "\"}")["returndata"]["list_man"];
  EXPECT_EQ(seen["sel"]["tip"].text(), "<b>灯</b>|");
  EXPECT_FALSE(Ask(late, 471, R"({"gang_id":")" + id + "\"}")["returndata"]["list_man"].has("apply"));

  // A letter lies in everybody's post.
  EXPECT_EQ(Says(guest, 1414, R"({"ht":0,"msg":"今晚八点"})"), "ok");
  const Value post = Ask(leader, 1203, R"({"pageIndex":50})");
  EXPECT_NE(base::WriteJson(post).value().find("今晚八点"), std::string::npos);

  // Dissolved while he looks on: an act takes it from him.
  Start();  // what was said is on the disk
  Login({{"maccode", "a"}});
  const Client again{uid, mark};
  EXPECT_EQ(Says(again, 478, "{}"), "ok");
  Login({{"maccode", "b"}});
  const Client left{uid, mark};
  EXPECT_TRUE(Account(left)["gang"]["id"].isNothing());
  EXPECT_TRUE(Listed(left, "面馆").isNothing());
}

TEST_F(GuildTest, FightsMoveMembersAndRanks) {
  const Client first = Enter("a"), second = Enter("b");
  Ask(first, 472, R"({"name":"一号","pic":"1"})");
  Ask(second, 472, R"({"name":"二号","pic":"2"})");
  const std::string one = Listed(first, "一号")["id"].toText(), two = Listed(first, "二号")["id"].toText();

  const std::string hall = R"("gameType":2,"roleid":"role0","a_gang_id":")" + one + "\"";
  EXPECT_EQ(Win(second, hall)["returndata"]["gangexp"].toInt(), 20);
  EXPECT_EQ(Account(second)["userMoney"].toInt(), 50) << "given back";
  EXPECT_EQ(Account(second)["gameMoney"].toInt(), 5300);
  EXPECT_EQ(Win(second, hall)["msg"].text(), "err") << "one a day";

  const std::string place = R"("gameType":2,"ht":4,"roleid":"role0","a_uid":")";
  EXPECT_EQ(Win(first, place + two + "\"")["msg"].text(), "err") << "he stands below";
  EXPECT_EQ(Win(second, place + one + "\"")["msg"].text(), "ok");
  EXPECT_EQ(Account(second)["userMoney"].toInt(), 40);
  EXPECT_EQ(Ask(first, 470, "{}")["returndata"]["list_pws"][0][1].toText(), two);

  EXPECT_EQ(Says(second, 1414, R"({"ht":23})"), "ok");
  const Value guild = Ask(second, 471, R"({"gang_id":")" + two + "\"}")["returndata"]["list_man"];
  EXPECT_EQ(guild["all"]["level"].toInt(), 1);
  EXPECT_EQ(guild["sel"]["exp"].toInt(), 60);
  EXPECT_EQ(guild["man"]["u" + second.uid]["ctbt"].toInt(), 30);
}

TEST_F(GuildTest, OnlyWithoutAWholeBookTheyBeginAnew) {
  const Client who = Enter("a");
  EXPECT_EQ(Says(who, 472, R"({"name":"面馆","pic":"1"})"), "ok");
  const std::string id = Listed(who, "面馆")["id"].toText();
  const auto harm = [this](const char* version) {
    server.reset();
    data.Write(version, "{\"all\":");
    Start();
  };
  for (const char* version : {"guilds.json", "guilds.json.before", "guilds.json"}) {
    harm(version);
    EXPECT_EQ(Listed(who, "面馆")["id"].toText(), id) << version;
  }
  data.Write("guilds.json", "{");
  harm("guilds.json.before");
  EXPECT_TRUE(Listed(who, "面馆").isNothing());
  EXPECT_EQ(Says(who, 472, R"({"name":"面馆","pic":"1"})"), "ok");
  EXPECT_EQ(data.Read("guilds.json.damaged3")->view(), "{") << "somebody may still mend it";
}

}  // namespace
}  // namespace localserver
