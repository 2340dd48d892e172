// journey: plays the way from the server list to the first heartbeats without a screen.
//
//   journey                          against a server of its own, with the built content
//   journey http://127.0.0.1:8080/   against that one
//   … --heartbeat 60                 and stays for so many seconds
//
// The player's files are gone afterwards, unless SAFEHOUSE_STORAGE names their folder.
#include <fmt/format.h>

#include <filesystem>

#include "localserver/local_server.h"
#include "tests/journey/players/player.h"
#include "tests/support/wake_up.h"

namespace {

using base::Value;
using protocol::Request;

// The device's own time; sleeps until something is due or comes in.
class RealTime : private WakeUp, public base::SystemClock, public base::Time {
 public:
  static constexpr double kLongest = 120'000;  // ms; nothing here takes as long

  // The clock is handed to Time as a reference to this same object. Bases are built in the order
  // they are listed, so SystemClock has to stand before Time.
  RealTime() : Time(static_cast<base::SystemClock&>(*this)) {
    // Work that is done in the background cuts the sleep in Until() short, which would otherwise
    // last until the next timer.
    workers.onWaiting = [this] { Call(); };
  }

  bool Until(const std::function<bool()>& done) {
    const double end = now() + kLongest;
    while (!done() && now() < end) {
      // Something overdue gives a negative wait, which becomes 0; with nothing due soon the sleep
      // is held to kLongest.
      Sleep(std::clamp(nextDue() - now(), 0.0, kLongest));
      RunDue();
    }
    return done();
  }
  // The timer writes to a local, so ms must stay well below kLongest, after which Until() would
  // give up and return first. The heartbeats pass 5000.
  void Pass(double ms) {
    bool over = false;
    timers.After(ms, [&] { over = true; });
    Until([&] { return over; });
  }
};

class Journey {
 public:
  explicit Journey(const std::string& home)
      : player_(time_, [this](const auto& done) { return time_.Until(done); },
                {platform::storage::Files::UsualPlaces().application, home}) {}

  int Go(const std::string& server, int heartbeats) {
    // The time in the name makes a new account on each run, so registering also works on a server
    // that keeps its accounts.
    const std::string account = fmt::format("journey{}@example.org", time_.epochMs());
    Step("server list and line", player_.FindServer({server + "servers.json"}));
    // Without a server nothing else can be tried. Later failures are noted and the journey goes
    // on, so one run shows as much as possible.
    if (failed_) return 1;
    Step("account", player_.Register(account, "abc123")["reg"].text() == "ok");
    Step("sign-in", player_.SignIn(account, "abc123")["login"].text() == "ok");
    const Value versions = Ask(Request::GET_ALLCFGVER, {{"ne", 1}})["cfgVerArr"];
    // ReadTables() runs before this step is printed, so its own line about the files of packs
    // comes out above the one about the tables.
    Step(fmt::format("{} tables", versions.size()), ReadTables(versions));
    const Value record = Ask(Request::GETINFO_USER, {{"p", Value::List({"0|", "1|", "2|"})}});
    Step("the player's record", record["0"].isRecord());
    // The first beat comes at second 0 and without a wait, so there is one even when no time was
    // asked for. With 60 there are 13, with 7 there are two.
    for (int second = 0; second <= heartbeats; second += kBetween) {
      if (second > 0) time_.Pass(1000.0 * kBetween);
      const Value reply = player_.Call(Request::HEARTBEAT, Value::Record());
      Step("heartbeat", reply["timestamp"].toNumber() > 0);
    }
    return failed_;
  }

 private:
  static constexpr int kBetween = 5;  // seconds from one heartbeat to the next

  Value Ask(Request request, std::initializer_list<std::pair<std::string_view, Value>> payload) {
    return player_.Call(request, Value::Record(payload))["returndata"];
  }

  // Every table, and with the lists of packs every file that is missing.
  bool ReadTables(const Value& versions) {
    Value files, packs;
    for (const Value& version : versions.items()) {
      // An entry begins with the table's name, up to the bar. Without a bar find() gives npos and
      // the whole text is the name.
      const std::string name(version.text().substr(0, version.text().find('|')));
      const Value table = player_.Table(name);
      if (!table.isRecord()) return false;
      if (name.starts_with("resAll")) files = table;
      if (name.starts_with("packAllNew")) packs = table;
    }
    // Content without both lists has no packs to load. That is fine as long as there was some
    // table at all.
    if (!files.isRecord() || !packs.isRecord()) return versions.size() > 0;
    player_.packs.init(files, packs);
    std::vector<std::string> names = files.keys();
    // These two keys stand in the list beside the file names and are no files.
    std::erase_if(names, [](const auto& name) { return name == "ver" || name == "finished"; });
    Step(fmt::format("{} files of packs", names.size()), player_.LoadFiles(names));
    return true;
  }

  void Step(const std::string& what, bool good) {
    fmt::print("{:>6} ms  {} {}{}\n", static_cast<int>(time_.now()), good ? "ok  " : "FAIL", what,
               good ? "" : ": " + player_.trouble());
    // One failure sticks and becomes the exit code 1.
    failed_ = failed_ || !good;
  }

  // Declared before the player, who keeps using it, so it is built first and destroyed last.
  RealTime time_;
  journey::Player player_;
  bool failed_ = false;
};

}  // namespace

int main(int argc, char** argv) {
  std::string server;
  int heartbeats = 0;
  for (int i = 1; i < argc; ++i) {
    const std::string_view argument = argv[i];
    if (argument == "--heartbeat" && i + 1 < argc) {
      heartbeats = std::atoi(argv[++i]);
    } else {
      server = argument;
    }
  }

  std::string home = (std::filesystem::temp_directory_path() / "safehouse-journey-XXXXXX").string();
  const char* kept = std::getenv("SAFEHOUSE_STORAGE");
  if (kept) home = std::filesystem::absolute(kept).string();
  // mkdtemp replaces the X's inside the string itself, so home names the real folder from here on.
  if (!kept && !mkdtemp(home.data())) return 1;
  std::unique_ptr<localserver::LocalServer> own;
  if (server.empty()) {
    own = std::make_unique<localserver::LocalServer>(localserver::LocalServer::Options{
        .data = home + "-server", .content = platform::storage::Files::UsualPlaces().application});
    server = own->address();
  }
  // The journey is a temporary and is gone at the end of this line, before its server stops and
  // its folders are removed.
  const int result = Journey(home).Go(server, heartbeats);
  own.reset();
  if (kept) return result;
  // The folders beside home share its name with an ending. remove_all takes one that doesn't exist
  // without complaint.
  for (const char* end : {"", "-keys", "-server"}) std::filesystem::remove_all(home + end);
  return result;
}
