#include "net/loads/cnet.h"

#include "platform/draw2d/texture/picture.h"
#include "tests/net/net_test.h"

namespace net {
namespace {

using base::Value;
using platform::draw2d::Bitmap;
using Texts = std::vector<std::string>;

struct CNetTest : NetTest {
  CNet net{time, http, files, 8};
  Texts told;

  CNet::Ok Ok() {
    return [this](const Value& data, const Request& request) {
      // Binary answers come as bytes and others as text; both end up as the same kind of entry.
      const auto bytes = data.bytes();
      told.push_back(request.address + "=" + (bytes ? std::string(bytes->view()) : data.toText()));
    };
  }
  CNet::Err Err() {
    return [this](const std::string& text, const Request& request) {
      told.push_back(request.address + "!" + text);
    };
  }
  // Passes on the id that LoadURL returns: a positive number for a new request, -1 when an equal
  // one is joined or its kept answer is used.
  int Load(const std::string& address, unsigned style = 0, Type type = TYPE_TEXT) {
    return net.LoadURL({.address = address}, type, Ok(), Err(), {.style = style});
  }
};

TEST_F(CNetTest, EightRunSideBySideAndGameCallsInARow) {
  for (const char* call : {"call1", "call2", "call3"}) Load(call, STYLE_SINGLE);
  for (char name = 'a'; name <= 'j'; ++name) Load(std::string(1, name));
  // The single calls take one place of their own beside the eight: call1 runs while call2 and
  // call3 wait, and a to h fill the limit, leaving i and j in the queue.
  EXPECT_EQ(http.running(), (Texts{"call1", "a", "b", "c", "d", "e", "f", "g", "h"}));
  Load("urgent", STYLE_HEAD);
  // Put at the head as well, so it overtakes the one put there before it.
  Load("most urgent", STYLE_HEAD);

  http.asked[0]->Reply("1");
  EXPECT_EQ(http.last().request.address, "call2");
  // A failure must free the row just as an answer does.
  http.last().Fail("gone");
  EXPECT_EQ(http.last().request.address, "call3");
  for (const char* next : {"most urgent", "urgent", "i", "j"}) {
    http.asked[1]->Reply("");
    // Answered requests stay in asked, so the entry is taken out and index 1 becomes the next of
    // the old ones: a, then b, c and d.
    http.asked.erase(http.asked.begin() + 1);
    EXPECT_EQ(http.last().request.address, next);
  }
  EXPECT_EQ(told, (Texts{"call1=1", "call2!gone", "a=", "b=", "c=", "d="}));
}

TEST_F(CNetTest, EqualRequestsAreLoadedOnceAndKept) {
  constexpr unsigned kBoth = STYLE_ATTACH | STYLE_CACHE;
  EXPECT_EQ(Load("x", kBoth, TYPE_BINARY), 1);
  EXPECT_EQ(Load("x", kBoth, TYPE_BINARY), -1);
  EXPECT_EQ(Load("x", kBoth, TYPE_TEXT), 2) << "another type is another thing";
  EXPECT_EQ(Load("x", 0, TYPE_BINARY), 3) << "who does not want to join loads anew";

  base::Ref<base::Bytes> mine;
  const auto take = [&](const Value& data, const Request&) { mine = data.bytes(); };
  net.LoadURL({.address = "x"}, TYPE_BINARY, take, Err(), {.style = kBoth});
  // One reply serves the two loads that joined as well as take, but not the loads with another
  // type or without STYLE_ATTACH.
  http.asked[0]->Reply("abc");
  EXPECT_EQ(told, (Texts{"x=abc", "x=abc"}));
  // Empties the bytes one listener was given; the kept answer must still be whole for the next
  // load.
  mine->Clear();
  EXPECT_EQ(Load("x", kBoth, TYPE_BINARY), -1);
  EXPECT_EQ(told.size(), 3u) << "answered inside the call";
  EXPECT_EQ(told.back(), "x=abc") << "each has bytes of its own";
}

TEST_F(CNetTest, PicturesAreLoadedOnceAndKept) {
  files.storage().Write("res/dot.png", platform::draw2d::EncodePng(Bitmap(2, 3))->span());
  std::vector<base::Ref<Bitmap>> pictures;
  const auto take = [&](const Value& picture, const Request&) {
    pictures.push_back(picture.hostAs<Bitmap>());
  };
  EXPECT_EQ(net.LoadPhoto("res/dot.png", take, Err()), 1);
  EXPECT_EQ(net.LoadPhoto("res/dot.png", take, Err()), -1);
  EXPECT_EQ(http.last().request.address, files.storage().Url("res/dot.png"));
  http.last().Reply(files.Read("res/dot.png"));
  // The bytes are there, but the picture is decoded by the workers, so nobody has been told yet.
  EXPECT_TRUE(pictures.empty());
  time.workers.Settle();
  ASSERT_EQ(pictures.size(), 2u);
  // Letting go of one picture must not touch the second listener's or the kept one.
  pictures[0]->Release();
  EXPECT_EQ(pictures[1]->height(), 3);
  EXPECT_EQ(net.LoadPhoto("res/dot.png", take, Err()), -1);
  ASSERT_EQ(pictures.size(), 3u);
  EXPECT_EQ(pictures[2]->height(), 3) << "each has a picture of its own";

  net.LoadPhoto("res/broken.png", take, Err());
  http.last().Reply("no picture");
  time.workers.Settle();
  ASSERT_EQ(told.size(), 1u);
  EXPECT_TRUE(told[0].starts_with("res/broken.png!"));
}

TEST_F(CNetTest, WhoHearsOfProgressMayAskForTheSame) {
  int percent = 0;
  const LoadOptions quiet{.style = STYLE_ATTACH,
                          .progress = [&](int now, const Request&) { percent += now; }};
  const LoadOptions eager{.style = STYLE_ATTACH, .progress = [&](int now, const Request&) {
                            // Joins the same load from inside its own progress call, while its
                            // listeners are being gone through. The test for less than 100 keeps
                            // it from joining again at the end.
                            if (now < 100)
                              net.LoadURL({.address = "a"}, TYPE_TEXT, Ok(), Err(), quiet);
                          }};
  net.LoadURL({.address = "a"}, TYPE_TEXT, Ok(), Err(), eager);
  http.last().Receive(1, 2);
  http.last().Reply("1");
  // The newcomer still hears the 50 (1 of 2) during which it joined, and then the 100 of the
  // reply.
  EXPECT_EQ(percent, 150);
  EXPECT_EQ(told, (Texts{"a=1", "a=1"}));
}

TEST_F(CNetTest, PicturesThatNobodyShowsMakeRoom) {
  constexpr int kSide = 1024;  // 4 MB each
  files.storage().Write("res/dot.png", platform::draw2d::EncodePng(Bitmap(kSide, kSide))->span());
  const auto dot = files.Read("res/dot.png");
  std::map<std::string, base::Ref<Bitmap>> shown;
  // Loads one picture and tells whether it had to be requested, that is, whether it was no longer
  // kept. With keep set, a reference stays in shown, as if it were on the screen.
  const auto load = [&](const std::string& address, bool keep) {
    const auto take = [&](const Value& picture, const Request&) {
      if (keep) shown[address] = picture.hostAs<Bitmap>();
    };
    const std::size_t before = http.asked.size();
    net.LoadPhoto("http://x/" + address, take, Err());
    const bool asked = http.asked.size() > before;
    if (asked) http.last().Reply(dot);
    time.workers.Settle();
    time.Step();  // what was let go of is gone with the frame
    return asked;
  };
  load("shown", true);
  load("once", false);
  load("often", false);
  // Twenty new pictures of 4 MB make 80 MB, which is more than is kept. "often" is used after each
  // and so stays, "shown" stays because it is still held, and "once" has to be requested again.
  for (int i = 0; i < 20; ++i) {
    load(std::to_string(i), false);
    EXPECT_FALSE(load("often", false)) << i;
  }
  EXPECT_FALSE(load("shown", false));
  EXPECT_TRUE(load("once", false));
}

TEST_F(CNetTest, CancellingTellsThoseWhoseRequestRuns) {
  const int running = Load("a", STYLE_SINGLE | STYLE_ATTACH);
  Load("a", STYLE_SINGLE | STYLE_ATTACH);
  const int waiting = Load("b", STYLE_SINGLE);
  Load("c", STYLE_SINGLE);
  EXPECT_EQ(net.KillURL(waiting), 1);
  EXPECT_EQ(net.KillURL(running), 1);
  // Both listeners of the running load are told. The one that was still waiting is dropped without
  // a word, so no entry for b appears.
  EXPECT_EQ(told, (Texts{"a!User Cancel", "a!User Cancel"}));
  // The row moves on past the cancelled b to c.
  EXPECT_EQ(http.running(), Texts{"c"});
  // Ids that are done with, and numbers that stand for no request of their own, cancel nothing.
  for (const int id : {running, waiting, 0, -1}) EXPECT_EQ(net.KillURL(id), 0);
  Load("d", STYLE_SINGLE);
  net.CleanQueue();
  http.last().Reply("");
  // c was running and could finish, but d was cleaned out of the queue and must not start after
  // it.
  EXPECT_TRUE(http.running().empty());
}

TEST_F(CNetTest, AnErrorInOneListenerStopsNobody) {
  const ReportedErrors errors;
  const auto broken = [](const Value&, const Request&) { throw std::runtime_error("a bug"); };
  net.LoadURL({.address = "a"}, TYPE_TEXT, broken, Err(), {.style = STYLE_ATTACH | STYLE_SINGLE});
  Load("a", STYLE_ATTACH | STYLE_SINGLE);
  const auto again = [this](const std::string&, const Request&) { Load("a", STYLE_SINGLE); };
  Load("b", STYLE_SINGLE);
  http.last().Reply("1");
  EXPECT_EQ(told, Texts{"a=1"});
  EXPECT_EQ(errors.texts, Texts{"answer of a load: a bug"});
  // Id 2 is b, as the joined load took no number. That it runs at all shows that the throwing
  // listener did not block the row.
  net.KillURL(2);
  net.LoadURL({.address = "a"}, TYPE_TEXT, Ok(), again);
  http.last().Fail("try again");
  // The failed load must be off the books before its listener is called, so that the same address
  // can be asked for again from there.
  EXPECT_EQ(http.running(), Texts{"a"});
}

TEST_F(CNetTest, AddressesWaitsAndProgress) {
  net.SetDomainUrl("http://line/");
  std::vector<int> percent;
  const auto load = [&](int delay) {
    net.LoadURL({.address = "reg.php"}, TYPE_TEXT, Ok(), Err(),
                {.style = STYLE_DOMAIN,
                 .progress = [&](int now, const Request&) { percent.push_back(now); },
                 .delay = delay});
  };
  load(20'000);
  EXPECT_EQ(http.last().request.firstByteMs, 20'000);
  EXPECT_EQ(http.last().request.totalMs, 60'000) << "others wait behind it";
  // A total of 0 means the size is unknown and is told as 0 percent; 10 of 30 then gives 33, the
  // fraction cut off.
  http.last().Receive(10, 0);
  http.last().Receive(10, 30);
  http.last().Reply("ok");
  load(2000);
  EXPECT_EQ(http.last().request.firstByteMs, 20'000) << "too short a wish: as before";
  EXPECT_EQ(percent, (std::vector<int>{0, 33, 100}));
  EXPECT_EQ(told, Texts{"http://line/reg.php=ok"});
  // Without a listener for the answer nothing is loaded, and the id is 0.
  EXPECT_EQ(net.LoadURL({.address = "x"}, TYPE_TEXT, {}, Err()), 0);

  files.storage().Write("res/a", "new");
  EXPECT_EQ(net.ResetLocalURL("res/a"), files.storage().Url("res/a"));
  EXPECT_EQ(net.ResetLocalURL("http://a/b"), "http://a/b");
}

}  // namespace
}  // namespace net
