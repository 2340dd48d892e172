/*
 * Tests the way from a list of mirrors to the line that serves the game. refreshList asks the
 * mirrors in turn and falls back on the kept list; a server is then selected, and SltLine tries
 * its lines until one answers and becomes the domain of the CNet. Both searches tell their callers
 * "yes " or "no " through `told`. The tests also fix which addresses may be sent a password, which
 * depends on how the list itself arrived.
 */
#include "net/server_list.h"

#include "base/codec/json.h"
#include "net/safe_address.h"
#include "tests/net/net_test.h"

namespace net {
namespace {

using base::Value;

struct ServerListTest : NetTest {
  platform::storage::RecordStore store{time, files.storage(), "oru"};
  platform::storage::SecretStore secrets{files.storage()};
  Cookie cookie{store, secrets};
  CNet net{time, http, files, 8};
  ServerList servers{net, files, cookie, base::Random(1)};
  std::string told;

  void SetUp() override { servers.SetUrlArr({"m0/", "m1/", "m2/"}); }
  ServerList::Done Tell() {
    return [this](bool ok) { told += ok ? "yes " : "no "; };
  }
  // Servers with the given ids; the badge is the first digit.
  static std::string List(const std::vector<std::string>& ids) {
    Value data = Value::Record({{"servernum", ids.size()}});
    for (std::size_t i = 0; i < ids.size(); ++i) {
      const std::string n = std::to_string(i), id = ids[i];
      data.Set("serverid" + n, Value::List({id, id + "b"}));
      data.Set("cutinto" + n, id.substr(0, 1));
      data.Set("server" + n, "http://" + id + "/");
      data.Set("server" + n + "back1", "http://" + id + "/back/");
    }
    return *base::WriteJson(data);
  }
  // Also adds a word to `told`, so a test that compares it afterwards clears it first.
  void Refresh(const std::vector<std::string>& ids) {
    servers.refreshList(Tell());
    http.last().Reply(List(ids));
  }
};

TEST_F(ServerListTest, TheFirstMirrorWithAListServesAll) {
  servers.refreshList(Tell());
  servers.refreshList(Tell());  // the same search answers both
  http.last().Fail("down");
  http.last().Reply("<html>sign in to the train's network</html>");
  // A page that is no list counts as a failure, as a hot spot may answer in place of the mirror.
  EXPECT_EQ(http.running(), std::vector<std::string>{"m2/"});
  http.last().Reply(List({"100", "200"}));
  EXPECT_EQ(told, "yes yes ");
  EXPECT_EQ(servers.list().size(), 2u);
  // A server is found by each of its ids, but the empty id finds none.
  EXPECT_EQ(servers.GetServerById("200b"), servers.list()[1]);
  EXPECT_EQ(servers.GetServerById(""), nullptr);
  // Lets pending work end before a second ServerList has to rely on the kept copy.
  time.workers.Settle();

  // Without a network the kept list stands in, and is left as it is.
  ServerList later(net, files, cookie, base::Random(1));
  later.SetUrlArr({"m0/"});
  later.refreshList(Tell());
  http.last().Reply("{}");
  EXPECT_EQ(told, "yes yes yes ");
  EXPECT_EQ(later.list().size(), 2u);
  files.storage().Write("res/cfg/serverList.cfg", "damaged");
  // An empty array does not take away the three mirrors set before, hence three failures below.
  servers.SetUrlArr({});
  servers.refreshList(Tell());
  for (int i = 0; i < 3; ++i) http.last().Fail("down");
  EXPECT_EQ(told, "yes yes yes no ");
  // The kept file is damaged by now, but the list in memory stays.
  EXPECT_EQ(servers.list().size(), 2u);
}

TEST_F(ServerListTest, TheDefaultIsTheLastOneElseTheBestBadge) {
  Refresh({"20", "10", "11"});
  // "10" and "11" share the lowest badge, 1, and the choice between them may fall either way, so
  // it is drawn eight times.
  for (int i = 0; i < 8; ++i) EXPECT_EQ(servers.GetDefaultServer()->cutinto, 1);
  cookie.setCurUsr("10001", "20");
  // The server of the last sign-in wins over a better badge.
  EXPECT_EQ(servers.GetDefaultServer()->id(), "20");
  Refresh({});
  EXPECT_EQ(servers.GetDefaultServer(), nullptr);
  servers.refreshList(Tell());
  // The count is just a claim of the list; work or memory must follow the entries that are there.
  http.last().Reply(R"({"servernum":2000000000,"serverid0":["30"]})");
  EXPECT_NE(servers.GetServerById("30"), nullptr) << "and not two thousand million others";
}

// Plain http is accepted for this machine alone. What stands before an "@" is a user name, so the
// host of "localhost@example" is "example"; and since parsers disagree on a backslash, addresses
// with one are refused.
TEST_F(ServerListTest, PasswordsGoNowhereInTheClear) {
  const std::pair<std::string, bool> addresses[] = {
      {"https://game.example/in.php", true},
      {"http://127.0.0.1:8080/in.php", true},
      {"http://localhost/in.php", true},
      {"http://[::1]:80/in.php", true},
      {"http://game.example/in.php", false},
      {"http://127.0.0.1.example/in.php", false},
      {"http://localhost@example/", false},
      {"http://example\\@localhost/", false},
      {"http://127.0.0.1\\@far/", false},
      {"ftp://127.0.0.1/in.php", false},
      {"in.php", false},
  };
  for (const auto& [address, safe] : addresses) {
    EXPECT_EQ(net::MayHearPasswords(address), safe) << address;
  }
}

// Whoever is on the way may have written it.
TEST_F(ServerListTest, AListThatCameInTheClearSendsPasswordsToItsOwnHostAlone) {
  // A list that came by https, or from this machine, may name any https host. One that came by
  // plain http may name its own host alone, on any port, and that still by https.
  const struct {
    const char *list, *address;
    bool safe;
  } kCases[] = {
      {"http://game.example/", "https://thief.example/in.php", false},
      {"http://game.example/", "https://GAME.example:8443/in.php", true},
      {"http://game.example/", "http://game.example/in.php", false},
      {"http://game.example/", "https://game.example@thief.example/", false},
      {"http://game.example/", "http://127.0.0.1:8080/in.php", false},
      {"http://thief.example\\@localhost/", "https://thief.example/in.php", false},
      {"https://game.example/", "https://in.example/in.php", true},
      {"https://game.example/", "http://in.example/in.php", false},
      {"http://127.0.0.1:8080/", "https://in.example/in.php", true},
  };
  for (const auto& [list, address, safe] : kCases) {
    // With a single mirror, the list that Refresh hands in surely came from the address of this
    // case.
    servers.SetUrlArr({list});
    Refresh({"100"});
    EXPECT_EQ(servers.MayHearPasswords(address), safe) << list << " " << address;
  }
}

TEST_F(ServerListTest, TheSelectionSurvivesARefresh) {
  Refresh({"100", "200"});
  servers.SetSltServer(servers.GetServerById("200"));
  servers.SltLine(Tell());
  http.last().Reply("ok");
  EXPECT_EQ(servers.sltServer()->sltLine, "http://200/");
  // The server has moved to another place in the list, so it must be found again by its id and not
  // by position.
  Refresh({"300", "200", "100"});
  EXPECT_EQ(servers.sltServer()->id(), "200");
  // The line belongs to the old entry and has to be searched for again.
  EXPECT_EQ(servers.sltServer()->sltLine, "");
  EXPECT_TRUE(servers.usrSlt());
  Refresh({"100"});
  EXPECT_EQ(servers.sltServer(), nullptr);
}

TEST_F(ServerListTest, TheFirstLineThatAnswersServesTheGame) {
  servers.SltLine(Tell());
  EXPECT_EQ(told, "no ") << "no server is selected";
  Refresh({"100", "200"});
  servers.SetSltServer(servers.list()[0], false);
  told.clear();
  servers.SltLine(Tell());
  servers.SltLine(Tell());
  // Both calls wait for one search, and both are answered by it.
  EXPECT_EQ(http.running(), std::vector<std::string>{"http://100/ok.txt"});
  http.last().Fail("Time out");
  // "ok" inside "looks" is enough for a good answer, while "no" below is not.
  http.last().Reply("this looks good");  // the missing second line is passed over
  EXPECT_EQ(told, "yes yes ");
  EXPECT_EQ(net.domainUrl(), "http://100/back/");

  // Another pick during the search is searched from its first line.
  servers.SltLine(Tell());
  servers.SetSltServer(servers.list()[1]);
  // This answers for the server picked before, so it must neither end the search nor set the
  // domain.
  http.last().Reply("ok");
  EXPECT_EQ(http.running(), std::vector<std::string>{"http://200/ok.txt"});
  http.last().Reply("no");
  http.last().Fail("down");
  EXPECT_EQ(told, "yes yes no ");
  // A search that fails leaves the domain that worked last.
  EXPECT_EQ(net.domainUrl(), "http://100/back/");
}

}  // namespace
}  // namespace net
