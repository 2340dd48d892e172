/*
 * Checks that HomeOf gives each server a folder of its own and moves a player there from the
 * folder that all servers once shared. PlayBefore lays out that old folder, ListIsOlderBy sets the
 * file times that decide whether its server list can be believed, and HomeAt makes the move.
 * PlayersIn then reads a folder afresh from disk, so the tests see what was really stored,
 * passwords included.
 */
#include "net/files/server_home.h"

#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <filesystem>
#include <set>

#include "base/codec/json.h"
#include "base/codec/object_codec.h"
#include "net/files/cookie.h"
#include "platform/storage/claim.h"
#include "protocol/inside.h"
#include "tests/net/net_test.h"

namespace net {
namespace {

constexpr char kHere[] = "https://play.example/", kElsewhere[] = "https://other.example/";

struct ServerHomeTest : NetTest {
  const std::string plain = temporary.path("home");

  std::string HomeAt(const std::string& server) { return HomeOf(server, plain, time); }
  // "uid:password " of everybody whom a folder knows.
  std::string PlayersIn(const std::string& home) {
    // Opens stores of its own, so nothing held in memory by an earlier step can stand in for what
    // is on disk.
    platform::storage::RecordStore records(time, platform::storage::Folder(home), "oru");
    platform::storage::SecretStore secrets{platform::storage::Folder(home)};
    const Cookie cookie(records, secrets);
    std::string players;
    const base::Value list = cookie.usrsArr();
    for (const base::Value& player : list.items()) {
      const std::string uid = player["uid"].toText();
      players += uid + ":" + cookie.getUsrPwd(uid).value_or("") + " ";
    }
    return players;
  }
  // As it lay there while all servers shared one folder: two players, the second one here.
  void PlayBefore(const char* code = "") {
    platform::storage::RecordStore records(time, files.storage(), "oru");
    platform::storage::SecretStore secrets(files.storage());
    Cookie cookie(records, secrets);
    cookie.setCurUsr("7", "1", "her@example", "hers");
    // Signs in last, which makes "8" the player whose server the list can tell.
    cookie.setCurUsr("8", "1", "his@example", "his");
    // The address is spelt with capitals, the default port and a path, so it matches kHere just by
    // its host and port.
    const std::string list = R"({"servernum":1,"serverid0":["1"],"servercode0":")" +
                             std::string(code) + R"(","server0":"https://PLAY.example:443/line/"})";
    files.storage().Write("res/cfg/serverList.cfg",
                          base::WriteObject(base::ParseJson(list))->view());
  }
  // The list was fetched so many seconds before the last sign-in.
  void ListIsOlderBy(int seconds) {
    // Both files must exist, or last_write_time throws; so PlayBefore has to come first. A
    // negative number makes the list newer than the sign-in.
    const auto signedIn = std::filesystem::last_write_time(plain + "/oru.json");
    std::filesystem::last_write_time(plain + "/res/cfg/serverList.cfg",
                                     signedIn - std::chrono::seconds(seconds));
  }
};

TEST_F(ServerHomeTest, EveryServerHasOneFolderHoweverItIsSpelt) {
  EXPECT_EQ(HomeAt(""), plain);
  // Capitals and the default port 443 make no difference, but another path, port, host or scheme
  // does, as the set below shows.
  EXPECT_EQ(HomeAt("HTTPS://Play.Example:443/"), HomeAt(kHere));
  const std::set<std::string> homes{plain,
                                    HomeAt(kHere),
                                    HomeAt("https://play.example/eu/"),
                                    HomeAt("https://play.example:8443/"),
                                    HomeAt(kElsewhere),
                                    HomeAt("http://127.0.0.1:8080/")};
  EXPECT_EQ(homes.size(), 6u);
}

TEST_F(ServerHomeTest, WhoPlayedBeforeIsFoundAtHisOwnServerAndNowhereElse) {
  PlayBefore();
  ListIsOlderBy(60);
  // The wrong server asks first, while the player still lies in the old folder; asked later, it
  // would prove nothing.
  EXPECT_EQ(PlayersIn(HomeAt(kElsewhere)), "");
  EXPECT_EQ(PlayersIn(HomeAt(kHere)), "8:his ");
  // Nothing tells where the first player belongs, so she stays.
  EXPECT_EQ(PlayersIn(plain), "7:hers ");
}

TEST_F(ServerHomeTest, AListThatCameAfterTheLastSignInTellsNothing) {
  PlayBefore();
  ListIsOlderBy(-60);
  EXPECT_EQ(PlayersIn(HomeAt(kHere)), "");
  EXPECT_EQ(PlayersIn(plain), "8:his 7:hers ");
}

// Else whoever comes in by a second window is taken for the first player.
TEST_F(ServerHomeTest, NobodyIsMovedWhileHePlaysNorFromTheServerInside) {
  PlayBefore();
  ListIsOlderBy(60);
  {
    // Stands for a running game that holds the old folder; the claim ends with this block.
    const platform::storage::Claim playing(plain);
    EXPECT_EQ(PlayersIn(HomeAt(kHere)), "");
  }
  EXPECT_EQ(PlayersIn(HomeAt(kHere)), "8:his ") << "he has left, and nobody lives there yet";
  // Puts both players back, this time with the server inside named in the list.
  PlayBefore(protocol::kInside);
  ListIsOlderBy(60);
  // The home at kHere has its player already, so a server whose folder is still empty has to ask.
  EXPECT_EQ(PlayersIn(HomeAt("https://play.example/eu/")), "");
  EXPECT_EQ(PlayersIn(plain), "8:his 7:hers ");
}

TEST_F(ServerHomeTest, AMoveThatIsCutShortIsMadeUpForAtTheNextStart) {
  using namespace std::chrono;
  constexpr int kCuts = 12;
  microseconds whole{};  // how long a move takes
  // The first round runs to its end and sets `whole`. The others are killed after 11/12 of that
  // time, then 10/12, down to 1/12, so the cuts fall all over the move.
  for (int cut = kCuts; cut > 0; --cut) {
    // The servers' homes lie below this name; with them gone, each round begins before the move.
    std::filesystem::remove_all(plain + "-at");
    PlayBefore();
    ListIsOlderBy(60);
    const auto begin = steady_clock::now();
    const pid_t program = fork();
    if (program == 0) {
      HomeAt(kHere);
      // Leaves without running destructors or exit handlers, which could clear away what the
      // parent still needs.
      _exit(0);
    }
    if (cut < kCuts) {
      usleep(whole.count() * cut / kCuts);
      kill(program, SIGKILL);
    }
    // The child must be gone before the parent looks at the folders or makes the move itself.
    waitpid(program, nullptr, 0);
    if (cut == kCuts) whole = duration_cast<microseconds>(steady_clock::now() - begin);
    // This call finds what the killed child left and has to finish the move, with no player lost
    // or doubled.
    EXPECT_EQ(PlayersIn(HomeAt(kHere)), "8:his ") << cut;
    EXPECT_EQ(PlayersIn(plain), "7:hers ") << cut;
  }
}

}  // namespace
}  // namespace net
