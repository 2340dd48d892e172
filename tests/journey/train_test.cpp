// A journey by train: the same steps as on a good day, while the network does what it likes.
#include <gtest/gtest.h>

#include "base/codec/object_codec.h"
#include "base/text/text.h"
#include "localserver/local_server.h"
#include "platform/draw2d/texture/picture.h"
#include "tests/journey/players/player.h"
#include "tests/support/hand_time.h"
#include "tests/support/net/fault_server.h"
#include "tests/support/temporary.h"

namespace journey {
namespace {

using base::Value;
using localserver::LocalServer;
using protocol::Request;

// Puts a real LocalServer behind a FaultServer and lets a Player make his calls through it, to see
// that a spoiled answer ends in a failure and that the next call works. The test names a path and
// its faults in order, one for each request, and then calls. Wait carries all of this: it moves
// the clock by hand, and only when an answer is missing. FindServer must come first, since it
// leads the player's addresses through the train. The player is declared last and so is destroyed
// first, while the time, train and server he uses still exist.
struct TrainTest : testing::Test {
  Temporary temporary;
  platform::storage::Folder content{temporary.path("content")};
  std::unique_ptr<LocalServer> server;
  FaultServer train;  // between the player and the server
  HandTime time;
  bool silence = false;  // something stands still
  std::unique_ptr<Player> player;

  void SetUp() override {
    FillContent();
    server = std::make_unique<LocalServer>(
        LocalServer::Options{.data = temporary.path("server"), .content = content.place()});
    const std::string& address = server->address();
    // The port is what follows the last colon; stoi stops at the first character that is no digit,
    // so ":8080/" gives 8080.
    train.StandBefore(std::stoi(address.substr(address.rfind(':') + 1)));
    train.onSilence = [this] { time.workers.Post([this] { silence = true; }); };
    player = std::make_unique<Player>(
        time, [this](const auto& done) { return Wait(done); },
        platform::storage::Files::Places{temporary.path("shipped"), temporary.path("home")});
  }

  // Time passes only while something stands still, until the game gives it up.
  bool Wait(const std::function<bool()>& done) {
    while (true) {
      // Until ends for one of two reasons, the goal or a silence; if it fails, neither came and
      // the wait is lost.
      if (!time.Until([&] { return silence || done(); })) return false;
      silence = false;
      // Time jumps by 1000 until the call is done or the game has sent another request. A new
      // request may be answered, so the clock has to stop there and the outer loop waits for it in
      // the usual way.
      const int requests = player->requests();
      while (!done() && player->requests() == requests) time.Advance(1000);
      if (done()) return true;
    }
  }

  void FillContent() {
    content.Write("tables/language.json", R"({"base":{"btn_ok":"好"}})");
    content.Write("tables/roleCon.json", R"({"role0":{"id":"0","defaultDress":"fas0"}})");
    // The size is that of the three letters "new", which the pack below carries as the file's
    // bytes.
    content.Write("tables/resAll.json", R"({"res/new.txt":{"packID":"new","all_size":3}})");
    content.Write("tables/packAllNew.json",
                  R"({"new":{"all_url":"new.pack","all_size":100},"urlCfg":{
                     "url":["BASEdown","BASEpacks"],"dir":{"all":"all"}}})");
    content.Write("res/dot.png",
                  platform::draw2d::EncodePng(platform::draw2d::Bitmap(30, 40))->span());
    const auto body = base::WriteObject(
        Value::List({Value::Record({{"path", "res/"},
                                    {"name", "new.txt"},
                                    {"bytearray", base::MakeRef<base::Bytes>("new")}})}));
    base::Bytes pack;
    // The length in front of the body counts its own four bytes too.
    pack.WriteU32(static_cast<std::uint32_t>(body->size() + 4));
    pack.Write(body->span());
    content.Write("packs/all/new.pack", pack.span());
  }

  // The list as the server gives it, with all addresses leading through the train.
  bool FindServer() {
    base::Bytes list;
    bool come = false;
    // The list is fetched straight from the server, past the train, because its text is needed
    // whole before it can be rewritten.
    player->net.LoadText(
        server->address() + "servers.json",
        [&](const Value& text, const net::Request&) {
          train.Serve("/list", base::ReplaceAll(text.text(), server->address(), train.Url()),
                      {Fault::CutOff, Fault::None});
          come = true;
        },
        [](const std::string& text, const net::Request&) { ADD_FAILURE() << text; });
    return Wait([&] { return come; }) &&
           player->FindServer({FaultServer::DeadUrl(), train.Url("/list"), train.Url("/list")});
  }
};

TEST_F(TrainTest, EveryStepEndsAndTheJourneyGoesOn) {
  // Set before FindServer, so that these faults meet the requests made during the search.
  train.Spoil("/ok.txt", {Fault::Silent, Fault::Garbage, Fault::None});
  ASSERT_TRUE(FindServer());
  EXPECT_EQ(player->net.domainUrl(), train.Url());

  EXPECT_EQ(player->Register("a@b.cc", "abc123")["reg"].text(), "ok");
  // One fault and then none: the first sign-in fails and leaves a reason in trouble(), and the
  // same words succeed at the second try.
  train.Spoil("/getsession.php", {Fault::HangUp, Fault::None});
  EXPECT_TRUE(player->SignIn("a@b.cc", "abc123").isNull());
  EXPECT_NE(player->trouble(), "");
  EXPECT_EQ(player->SignIn("a@b.cc", "abc123")["login"].text(), "ok");

  // Whatever happens to one game call, the next one is answered.
  const Value heartbeat = Value::Record();
  for (const Fault fault : {Fault::Silent, Fault::Stall, Fault::CutOff, Fault::HangUp,
                            Fault::Garbage, Fault::ServerError}) {
    train.Spoil("/logic.php", {fault, Fault::None});
    EXPECT_TRUE(player->Call(Request::HEARTBEAT, heartbeat).isNull());
    EXPECT_GT(player->Call(Request::HEARTBEAT, heartbeat)["timestamp"].toNumber(), 0)
        << "after fault " << static_cast<int>(fault) << ": " << player->trouble();
  }
  for (const auto failure : {LocalServer::Failure::NotZlib, LocalServer::Failure::NotJson,
                             LocalServer::Failure::CutOff, LocalServer::Failure::Refuse}) {
    // Here the train passes everything on and the server itself spoils the answer.
    server->FailNext("4", failure);
    EXPECT_TRUE(player->Call(Request::HEARTBEAT, heartbeat).isNull());
  }
  // The answer to the first table comes twice. If the spare one were taken for the next reply,
  // "roleCon" would get the language table and have no "role0".
  train.Spoil("/logic.php", {Fault::Twice, Fault::None});
  EXPECT_EQ(player->Table("language")["base"]["btn_ok"].text(), "好");
  EXPECT_TRUE(player->Table("roleCon")["role0"].isRecord()) << "not the second answer of before";

  // Three loads use up three faults: the stalled and the garbled one give no picture, and the
  // doubled one still gives the bitmap of 30 by 40.
  train.Spoil("/res/dot.png", {Fault::Stall, Fault::Garbage, Fault::Twice});
  EXPECT_EQ(player->LoadPicture(train.Url("/res/dot.png")), nullptr);
  EXPECT_EQ(player->LoadPicture(train.Url("/res/dot.png")), nullptr);
  EXPECT_EQ(player->LoadPicture(train.Url("/res/dot.png"))->height(), 40);
}

TEST_F(TrainTest, APackComesWholeOrNotAtAll) {
  ASSERT_TRUE(FindServer());
  ASSERT_EQ(player->SignIn()["login"].text(), "ok");
  Value packs = player->Table("packAllNew");
  // Both mirrors have to lead through the train; one that still pointed at the server would
  // deliver the pack unspoiled.
  for (const int mirror : {0, 1}) {
    Value urls = packs["urlCfg"]["url"];
    urls.Set(mirror, base::ReplaceAll(urls[mirror].text(), server->address(), train.Url()));
  }
  player->packs.init(player->Table("resAll"), packs);

  train.Spoil("/packs/all/new.pack", {Fault::CutOff, Fault::Stall, Fault::None});
  EXPECT_FALSE(player->LoadFiles({"res/new.txt"}));
  EXPECT_FALSE(player->LoadFiles({"res/new.txt"}));
  // Checked between the failures and the success: a pack that came in part must leave no file
  // behind that looks complete.
  EXPECT_FALSE(player->files.Exists("res/new.txt"));
  EXPECT_TRUE(player->LoadFiles({"res/new.txt"})) << player->trouble();
  EXPECT_EQ(player->files.Read("res/new.txt")->view(), "new");
}

}  // namespace
}  // namespace journey
