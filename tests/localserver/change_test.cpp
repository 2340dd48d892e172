// What a call changes in several places, while the program is killed or the disk is full.
#include <filesystem>

#include "localserver/players/letters.h"
#include "tests/localserver/server_fixture.h"
#include "tests/support/disk_calls.h"
#include "tests/support/full_disk.h"
#include "tests/support/kept.h"

namespace localserver {
namespace {

namespace fs = std::filesystem;

// One of them leads a guild, in which the second lives; the third has none.
struct ChangeTest : ServerTest {
  struct Client {
    std::string uid, mark;
  };
  // Builds the state from which the tests start and copies it aside. Logging in overwrites the
  // fixture's uid and mark, so they are noted for each client at once.
  ChangeTest() {
    content.Write("tables/gang.json", R"({"makeNeed":[{"type":1,"num":50}],"maxGangPicNum":12,
        "maxGangName":8,"expArr":[10,500],"totleNum":[5,8]})");
    content.Write("res/world/gamelevel/roof/data", "");
    Start();
    // Even on a full disk a few bytes find room: their records are longer.
    const std::string settings =
        R"({"vi":9,"vk":"cookie","vv":{"a":")" + std::string(FullDisk::kRoom, 'x') + "\"}}";
    for (Client& client : clients) {
      // The client's place in the array, 0 to 2, serves as his device code and makes three
      // different players.
      Login({{"maccode", std::to_string(&client - clients)}});
      client = {uid, mark};
      Call(1001, settings.c_str());
    }
    // The order matters: the first founds the guild, the second applies to it, and the first then
    // lets him in by his uid.
    Ask(0, 472, R"({"name":"面馆","pic":"1"})");
    Ask(1, 474, R"({"gang_id":"1","apMsg":"让我进来"})");
    Ask(0, 475, ("{\"auid\":\"" + clients[1].uid + "\",\"dt\":\"0\"}").c_str());
    // The server is stopped before the copy, so that the folder doesn't change while it is being
    // read.
    server.reset();
    fs::copy(data.place(), before, fs::copy_options::recursive);
  }
  // Speaks as one of the clients by putting his uid and mark into the fixture, where Call finds
  // them; they stay there afterwards.
  Value Ask(int who, int request, const char* payload) {
    uid = clients[who].uid;
    mark = clients[who].mark;
    return Call(request, payload);
  }
  // All that the next start finds of the players and their guilds.
  std::string Left() {
    // Stop, start, stop: the start in the middle lets the server settle what a broken call left
    // behind, and the files are read only after that. The server is down on return, so a caller
    // who wants to ask more has to start it.
    server.reset();
    Start();
    server.reset();
    std::string all = base::WriteJson(ReadKept(data, "guilds.json")).value() + "\n" +
                      base::WriteJson(ReadKept(data, "comments/roof.json")).value();
    for (const Client& client : clients) {
      all += "\n" + base::WriteJson(ReadKept(data, "players/" + client.uid + ".json")).value();
    }
    return all;
  }
  // Puts the saved folder back in place of the current one. The server is stopped first and stays
  // stopped.
  void GoBack() {
    server.reset();
    fs::remove_all(data.place());
    fs::copy(before, data.place(), fs::copy_options::recursive);
  }

  // Initialised before the constructor's body runs, which needs the path for its copy.
  const std::string before = folder.path("before");
  Client clients[3];
};

TEST_F(ChangeTest, HappensWholeOrNotAtAll) {
  const struct {
    const char* name;
    int who, request;
    const char* payload;
  } kCalls[] = {{"founding a guild", 2, 472, R"({"name":"钟楼","pic":"2"})"},
                {"welfare", 0, 489, R"({"ft":0})"},
                {"the weekly reward", 0, 1414, R"({"ht":7})"},
                {"a letter", 2, 1206, R"({"toUid":"10001","msg":"你好"})"},
                {"a comment", 0, 1108, R"({"level":"roof","subtitle":"{\"text\":\"嗨\"}"})"}};
  for (const auto& [name, who, request, payload] : kCalls) {
    GoBack();
    // Two texts frame each case: `none` is what is left without the call and `all` what is left
    // after it. Anything else after a break is a change done by halves.
    const std::string none = Left();
    Start();
    ASSERT_EQ(Ask(who, request, payload)["msg"].text(), "ok") << name;
    const std::string all = Left();
    // Were the two equal, the comparisons below would hold whatever happened.
    ASSERT_NE(all, none) << name;

    int killed = 0;
    for (bool ended = false; !ended;) {
      GoBack();
      // The call is repeated from the same start and killed one step later each time, at 1, 2, 3
      // and so on, until it runs to its end unkilled. That last run ends the loop.
      ended = !KilledAt(killed + 1, [&] {
        Start();
        Ask(who, request, payload);
      });
      killed += !ended;
      const std::string left = Left();
      // A killed call may have left everything or nothing; one that ran to its end must have left
      // everything.
      EXPECT_TRUE(left == all || (!ended && left == none)) << name << ", killed at " << killed;
    }
    // Guards the loop itself: with too few kills it would have proved little about a change in
    // several places.
    EXPECT_GE(killed, 5) << name;

    GoBack();
    Start();
    {
      const FullDisk full;
      const std::string told = Ask(who, request, payload)["error"].textOr("");
      EXPECT_NE(told.find("空间"), told.npos) << name << ": " << told;
    }
    // The folder is kept as the failed call left it, because the next call, with room again,
    // changes it. It is judged at the end of the round.
    fs::copy(data.place(), folder.path("full"), fs::copy_options::recursive);
    EXPECT_EQ(Ask(who, request, payload)["msg"].text(), "ok") << name << ": there is room again";
    EXPECT_EQ(Left(), all) << name << ": once, not twice";
    fs::remove_all(data.place());
    // The name is free for the rename only because the old folder was removed, and the server is
    // down since the last Left().
    fs::rename(folder.path("full"), data.place());
    EXPECT_EQ(Left(), none) << name << ", on a full disk";
  }
}

// However many strangers write to him.
TEST_F(ServerTest, LettersAndTalksAreKeptWithinBounds) {
  World world({.data = data.place(), .content = content.place(), .epochMs = [this] { return now; }},
              "");
  world.Make("1");
  Letters letters(world, *world.Change("1"));
  // The one followed is entered with a "u" before his uid. The friend is not entered: his talk has
  // to last because the player "1" spoke in it himself.
  world.Change("1")->Set("5.attention.ufollowed", Value::Record());
  letters.Hear("friend", "1", "你好");
  letters.Hear("followed", "followed", "在吗？");
  for (int i = 0; i < 150; ++i) {
    // One second apart, so the talks have a clear order: s0 is the oldest and s149 the newest.
    now += 1000;
    letters.Hear("s" + std::to_string(i), "s" + std::to_string(i), "buy!");
  }
  letters.Receive(base::ParseJson(R"({"title":"gift","props":[{"id":"prop1","num":1}]})"));
  // Read right after the gift has come, when the count is also its id.
  const std::string gift = std::to_string(letters.count());
  for (int i = 0; i < 150; ++i) letters.Receive(base::ParseJson(R"({"title":"news"})"));
  EXPECT_EQ(letters.All(1000).size(), 100u);
  // 151 letters came and 100 are left. The gift is older than all the news and still there, since
  // its props have not been taken.
  EXPECT_TRUE(letters.Find(gift).isRecord());
  EXPECT_TRUE(letters.Find(std::to_string(letters.count())).isRecord());

  const Value talks = letters.Talks(1000);
  EXPECT_EQ(talks.size(), 100u);
  EXPECT_TRUE(talks.has("friend"));
  EXPECT_TRUE(talks.has("followed"));
  EXPECT_TRUE(talks.has("s149"));
  // The bound of 100 falls on strangers, the oldest first.
  EXPECT_FALSE(talks.has("s0"));
}

TEST_F(ServerTest, AClockThatIsWrongForAnEveningTakesNothing) {
  content.Write("server/letters.json",
                R"([{"title":"gift","days":7,"props":[{"id":"prop1","num":1}]},)"
                R"({"title":"news","days":7}])");
  content.Write("server/neighbours.json", R"({"n1":{"answers":["好啊"]}})");
  Start();
  const auto ask = [this](int request, const char* payload) {
    return Call(request, payload)["returndata"];
  };
  // 30 days are 2,592,000,000 milliseconds, more than a 32-bit int holds, so the product is
  // widened before it is multiplied out.
  constexpr std::int64_t kMonth = 30 * std::int64_t(24 * 3'600'000);
  Login({{"maccode", "m"}});
  EXPECT_EQ(ask(1203, R"({"pageIndex":70})").size(), 2u);
  now += kMonth;
  EXPECT_EQ(ask(1203, R"({"pageIndex":70})").size(), 1u) << "the gift, and no old news";
  Call(1206, R"({"toUid":"n1","msg":"你好"})");
  now -= kMonth;
  // With the clock set right again, the old news must not be handed out a second time, and the
  // gift must still be there.
  EXPECT_EQ(ask(1203, R"({"pageIndex":70})").size(), 1u);
  // His line bears a time a month ahead of the clock by now; her answer has to come all the same,
  // which makes two.
  EXPECT_EQ(ask(1205, R"({"uid":"n1","num":20})").size(), 2u) << "she answers";
}

TEST_F(ServerTest, WhoIsBlockedIsNotHeardAndNotTold) {
  Login({{"maccode", "a"}});
  const std::string blocked = uid;
  Login({{"maccode", "b"}});
  // The reader's session is kept, because the next login overwrites it and he has to read later
  // without signing in again.
  const std::string reader = uid, session = mark;
  EXPECT_EQ(Call(1202, ("{\"uid\":\"" + blocked + "\",\"act\":0}").c_str())["msg"].text(), "ok");
  Login({{"maccode", "a"}});
  const Value sent = Call(1206, ("{\"toUid\":\"" + reader + "\",\"msg\":\"喂\"}").c_str());
  // The sender is told that his letter went out, as with anybody else, so he can't learn that he
  // is blocked.
  EXPECT_NE(sent["act"][0].toText().find("寄出去了"), std::string::npos);
  uid = reader;
  mark = session;
  EXPECT_EQ(Call(1204, R"({"num":10})")["returndata"].size(), 0u);
}

TEST_F(ServerTest, AFriendWithANewNameIsFoundByIt) {
  Login({{"maccode", "a"}});
  const std::string other = uid;
  Login({{"maccode", "b"}});
  EXPECT_EQ(Call(1201, ("{\"uid\":\"" + other + "\",\"act\":0}").c_str())["msg"].text(), "ok");
  Login({{"maccode", "a"}});
  const std::string name = base::EncodeBase64("小灯");
  EXPECT_EQ(Call(100, ("{\"nickName\":\"" + name + "\"}").c_str())["msg"].text(), "ok");
  Login({{"maccode", "b"}});
  const Value friends = Call(1, R"({"p":["5|"]})")["returndata"]["5"]["attention"];
  // The name travels and is kept in Base64, so the encoded forms are compared.
  EXPECT_EQ(friends["u" + other]["nickName"].text(), name);
}

}  // namespace
}  // namespace localserver
