/*
 * Follows packs from the tables that name them to the files they leave on disk. PackResLoad turns
 * pack names into addresses, tries the mirrors and unpacks the replies; WebResLoader works out
 * which packs a set of files still needs, and ResLoader does this for named groups, with a loading
 * screen or a panel in front. The fixtures build on each other in the same order. They share
 * `told`, where callbacks leave short words such as "done " or "error4 ", so the tests compare the
 * order of events too.
 */
#include "base/codec/codec.h"
#include "base/codec/json.h"
#include "base/codec/object_codec.h"
#include "base/life/holds.h"
#include "net/packs/res_loader.h"
#include "tests/net/net_test.h"

namespace net {
namespace {

using base::Bytes;
using base::MakeRef;
using base::Ref;
using base::Value;
using Texts = std::vector<std::string>;

// Puts a big-endian length in front that counts itself: "abc" becomes the bytes 0 0 0 7 and then
// "abc".
Ref<Bytes> Pack(std::string_view body) {
  const auto pack = MakeRef<Bytes>();
  pack->WriteU32(static_cast<std::uint32_t>(body.size() + 4));
  pack->Write(body);
  return pack;
}

struct File {
  std::string path, content;
  std::string zip = "zlib";
};
Ref<Bytes> Pack(const std::vector<File>& files) {
  Value list = Value::List();
  for (const File& file : files) {
    // Splits after the last slash: "res/a" gives "res/" and "a". Without a slash, npos + 1 wraps
    // round to 0, so the path is empty and the whole text is the name.
    const std::size_t name = file.path.rfind('/') + 1;
    const auto bytes = MakeRef<Bytes>(file.content);
    // An empty `zip` leaves the content as it is, which makes an uncompressed entry.
    if (!file.zip.empty()) base::Deflate(*bytes, file.zip);
    list.Push(Value::Record({{"path", file.path.substr(0, name)},
                             {"name", file.path.substr(name)},
                             {"bytearray", bytes},
                             {"zip", file.zip}}));
  }
  return Pack(base::WriteObject(list)->view());
}

// Below res: a (3 bytes, pack A), b (2, pack B), c (2, pack A), f/ (a folder of 4, pack F).
const char kResAll[] =
    R"({"res/a":{"packID":"A","all_size":3},"res/b":{"packID":"B","all_size":"2"},
  "res/c":{"packID":"A","all_size":2,"android_size":9},"res/f":{"packID":"F","all_size":4},
  "res/lost":{"packID":"Z","all_size":1}})";
// An address is built from mirror, folder and file: "m0", "any" and "A.pack" give m0/any/A.pack.
const char kPackAll[] = R"({"urlCfg":{"url":["m0","m1"],"dir":{"and":"droid","all":"any"}},
  "A":{"all_url":"A.pack","all_size":300,"android_url":"A.droid","android_size":5},
  "B":{"all_url":"B.pack","all_size":100},"F":{"all_url":"F.pack","all_size":100},
  "one":{"all_url":"one.pack","all_size":7,"dsavepath":"/res/one.bin"}})";

struct PacksTest : NetTest {
  PackResLoad packs{time, http, files, "pc", base::Random(1)};
  std::string told;

  void SetUp() override { packs.init(base::ParseJson(kResAll), base::ParseJson(kPackAll)); }
  PackCalls Calls() {
    return {.loadEndCall = [this] { told += "done "; },
            .errorCall =
                [this](const PackError& error) {
                  // Whatever the number of the error, it must come with a text.
                  EXPECT_NE(error.msg, "");
                  told += "error" + std::to_string(error.id) + " ";
                }};
  }
  void Reply(const Ref<Bytes>& pack) {
    // The workers have to finish with the reply before files and callbacks can be looked at.
    http.last().Reply(pack);
    time.workers.Settle();
  }
};

// Pack A fails at m0 and comes from m1, then B starts again at m0. The second request waits until
// the first has ended, here by an error.
TEST_F(PacksTest, EachPackComesFromTheFirstMirrorThatHasItWhole) {
  packs.LoadCfgPack({"A", "B"}, Calls());
  packs.LoadCfgPack({"A"}, Calls());
  EXPECT_EQ(http.running(), Texts{"m0/any/A.pack"});
  http.last().Fail("down");
  EXPECT_EQ(http.running(), Texts{"m1/any/A.pack"});
  // One path begins with a slash and one entry is uncompressed; both must land below res/ in the
  // same way.
  Reply(Pack({{"/res/a", "aaa"}, {"res/c", "cc", ""}}));
  EXPECT_EQ(Text("res/a") + Text("res/c"), "aaacc");
  EXPECT_EQ(http.running(), Texts{"m0/any/B.pack"});
  http.last().Fail(platform::net::kTimeOut);
  EXPECT_EQ(told, "");
  http.last().Fail(platform::net::kTimeOut);
  // Two time-outs end in error 6, where a plain failure gives error 3 and a bad pack error 4.
  // Nothing is told while a mirror is left.
  EXPECT_EQ(told, "error6 ");
  EXPECT_EQ(http.running(), Texts{"m0/any/A.pack"}) << "the next request begins";
  packs.dispose();
  EXPECT_TRUE(http.running().empty());
  packs.LoadCfgPack({}, Calls());
  EXPECT_EQ(told, "error6 done ") << "nothing to do is done inside the call";
}

// Each case is served by both mirrors, so it fails twice before error 4 is told. The files stay on
// disk from case to case, which the checks after the loop rely on.
TEST_F(PacksTest, BadPacksFailAndLeaveWhatWasWhole) {
  std::string log;
  packs.PushErrMsg = [&](const std::string& text) { log += text + "\n"; };
  const Ref<Bytes> good = Pack({{"res/a", "aaa"}});
  const auto longer = MakeRef<Bytes>(std::string(good->view()) + "x");
  // The table gives res/a 3 bytes and res/c 2, so "new" and "cc" fit, while 100,000 bytes for
  // res/c do not.
  const std::vector<std::pair<const char*, Ref<Bytes>>> cases = {
      {"empty", MakeRef<Bytes>()},
      {"longer than it says", longer},
      {"no list", Pack("rubbish")},
      {"a path that leads out", Pack({{"res/../../a", "aaa"}})},
      {"the player's own records", Pack({{"oru.json", "{}"}})},
      {"a file again and again", Pack({{"res/c", "cc"}, {"res/c", "cc"}})},
      {"a file too many", Pack({{"res/a", "new"}, {"res/unknown", "x", ""}, {"res/c", "cc"}})},
      {"a file too large", Pack({{"res/a", "new"}, {"res/c", std::string(100'000, 'c')}})},
      {"a damaged file", Pack({{"res/c", "cc", "lzma"}, {"res/a", "aaa", "zip?"}})},
  };
  for (const auto& [name, pack] : cases) {
    told.clear();
    packs.LoadCfgPack({"A"}, Calls());
    Reply(pack);
    EXPECT_EQ(told, "") << name << ": the other mirror is asked first";
    Reply(pack);
    EXPECT_EQ(told, "error4 ") << name;
  }
  // "new" came from an earlier case; the last one carries "aaa" for res/a in an entry that cannot
  // be unpacked, and that must not replace it.
  EXPECT_EQ(Text("res/a"), "new");
  EXPECT_EQ(Text("res/c"), "cc");
  EXPECT_EQ(Text("res/unknown"), "(missing)");
  // The message gives the size in the table, 0 for a file that the table does not know, and then
  // the size that came, 1 for "x".
  EXPECT_NE(log.find("res/unknown|配置大小0|实际大小1"), std::string::npos) << log;
}

TEST_F(PacksTest, AFailedPackMayBeLeftOut) {
  PackCalls calls = Calls();
  // With this off, a failed pack is reported and passed over, and the request still ends in "done
  // ".
  calls.errorBreak = false;
  packs.LoadCfgPack({"B", "?", "A"}, calls);
  Reply(Pack({{"res/b", "bb"}}));
  // The tables do not know "?", so error 2 comes at once after B, without a request, and A is
  // next.
  EXPECT_EQ(told, "error2 ");
  Reply(Pack({{"res/a", "aaa"}}));
  EXPECT_EQ(told, "error2 done ");

  packs.LoadPackStart({{"http://x/1", 10}, {"http://x/2", 30, "/res/raw.bin"}}, calls);
  http.last().Fail("gone");
  EXPECT_EQ(told, "error2 done error3 ") << "an address has no mirrors";
  Reply(Pack("abc"));
  // A pack with a path to save at is stored as it came, length included: 4 + 3 = 7 bytes.
  EXPECT_EQ(Text("res/raw.bin"), std::string_view("\0\0\0\7abc", 7));
  packs.LoadCfgPack({"one"}, calls);
  Reply(Pack("abc"));
  EXPECT_EQ(Text("res/one.bin"), Text("res/raw.bin")) << "the resource table need not know it";

  // Null tables give error 1, an empty record error 5. These calls break on errors, so no "done "
  // follows.
  packs.init({}, {});
  packs.LoadCfgPack({"A"}, Calls());
  packs.init(Value::Record(), {});
  packs.LoadCfgPack({"A"}, Calls());
  EXPECT_EQ(told, "error2 done error3 done done error1 error5 ");
}

TEST_F(PacksTest, APackOfUnknownSizesFillsNoDisk) {
  // 40 << 20 is 41,943,040 bytes. A run of one letter deflates to very little, so two such files
  // make a small pack that would unpack to 80 MiB.
  const std::string large(40 << 20, 'x');
  packs.LoadPackStart({{"http://x/1"}}, Calls());
  Reply(Pack({{"res/1", large}, {"res/2", large}}));
  EXPECT_EQ(told, "error4 ");
  EXPECT_EQ(Text("res/2"), "(missing)");
}

// The first callback counts within one pack, the second over all packs by the sizes in the table:
// 100 for B and 300 for A make 400.
TEST_F(PacksTest, ProgressCountsPacksAndBytes) {
  PackCalls calls;
  calls.progressCall = [this](auto now, auto all, int pack, int count) {
    told += std::to_string(now) + "/" + std::to_string(all) + " " + std::to_string(pack) + "/" +
            std::to_string(count) + ", ";
  };
  calls.totalProgressCall = [this](auto now, auto all) {
    told += std::to_string(now) + "/" + std::to_string(all) + "; ";
  };
  packs.LoadCfgPack({"B", "A"}, calls);
  http.last().Receive(40, 100);
  http.last().Fail("cut off");  // what has come is void
  http.last().Receive(100, 100);
  Reply(Pack({{"res/b", "bb"}}));
  // B counts in full by now, so 150 bytes of A make 100 + 150 = 250 of 400. The 40 bytes of the
  // broken attempt are in no sum.
  http.last().Receive(150, 300);
  EXPECT_EQ(told, "40/100 1/2, 40/400; 100/100 1/2, 100/400; 150/300 2/2, 250/400; ");
}

TEST(PackTableTest, APlatformsOwnPackComesFirst) {
  PackTable table("android");
  table.packList = base::ParseJson(kPackAll);
  table.resList = base::ParseJson(kResAll);
  // Pack A has an entry for the platform, which also picks the folder "droid". B has none and
  // falls back to "any" and its common address.
  EXPECT_EQ(table.UrlsOf(table.packList["A"]), (Texts{"m0/droid/A.droid", "m1/droid/A.droid"}));
  EXPECT_EQ(table.UrlsOf(table.packList["B"]), (Texts{"m0/any/B.pack", "m1/any/B.pack"}));
  EXPECT_EQ(table.PackSize(table.packList["A"]), 5);
  // The same choice holds for sizes: res/c has 9 for android beside the common 2, while res/a has
  // just the common 3.
  EXPECT_EQ(table.FileSize(table.resList["res/c"]), 9);
  EXPECT_EQ(table.FileSize(table.resList["res/a"]), 3);
}

struct ResourcesTest : PacksTest {
  WebResLoader front{packs, files};

  // Replaces the SetUp of PacksTest, so `packs` gets its tables by way of `front`.
  void SetUp() override { front.init(base::ParseJson(kResAll), base::ParseJson(kPackAll)); }
};

TEST_F(ResourcesTest, FindsThePacksThatAreMissing) {
  // A is needed by two files but listed once, and the empty name asks for nothing. First needed
  // were A, B, F; they come out in reverse.
  EXPECT_EQ(front.getLoadQue({"res/a", "res/b", "res/c", "res/f", ""}), (Texts{"F", "B", "A"}));
  shipped.Write("res/a", "aaa");
  shipped.Write("res/c", "cc");
  // A folder is complete by its sum: 2 bytes here and 2 in the folder below make the 4 of the
  // table.
  shipped.Write("res/f/1", "11");
  shipped.Write("res/f/deep/2", "22");
  EXPECT_EQ(front.getLoadQue({"res/a", "res/b", "res/c", "res/f"}), Texts{"B"});
  EXPECT_TRUE(front.isFileExist({"res/a", "res/f"}));
  // The copy in storage hides the shipped one, and its 10 bytes do not match the 3 of the table.
  files.storage().Write("res/a", "an old one");
  EXPECT_FALSE(front.isFileExist({"res/a"}));
  // True means that all is here already, and no callback is called; false means that the callbacks
  // will bring the outcome.
  EXPECT_TRUE(front.load({"res/c"}, Calls()));
  EXPECT_FALSE(front.load({"res/a", "res/c"}, Calls()));
  Reply(Pack({{"res/a", "new"}, {"res/c", "CC"}}));
  EXPECT_EQ(told, "done ");
  EXPECT_TRUE(front.isFileExist({"res/a", "res/c"}));
}

TEST_F(ResourcesTest, WrongTablesAreErrors) {
  const auto ask = [&](const std::string& name) {
    told.clear();
    EXPECT_FALSE(front.isFileExist({name}));
    EXPECT_FALSE(front.load({name}, Calls()));
    return told;
  };
  const ReportedErrors errors;
  // One file is in no table, the other names pack Z, which the pack table lacks. Both are reported
  // and res/a is still served.
  EXPECT_EQ(front.getLoadQue({"res/unknown", "res/a", "res/lost"}), Texts{"A"});
  EXPECT_EQ(errors.texts, (Texts{"lists of files: res/unknown has no pack",
                                 "lists of files: res/lost has no pack"}));
  front.init(Value::Record(), {});
  EXPECT_EQ(ask("res/a"), "error5 ");
  front.release();
  // After release it is as if there had never been tables: error 1 instead of 5.
  EXPECT_EQ(ask("res/a"), "error1 ");
}

struct GroupsTest : PacksTest {
  WebResLoader front{packs, files};
  ResLoader groups{front};
  Value tables = base::ParseJson(R"({"g1":{"ver":1,"res/a":{"packID":"A","all_size":3}},
    "g2":{"finished":1,"res/new":{"packID":"B","all_size":3}},"bad":{"res/lost":{"packID":"Z"}}})");
  // Requests for tables wait here until a test calls Answer, so it decides what happens in
  // between.
  std::vector<std::function<void()>> answers;  // of the configuration cache
  Texts panel;
  const base::Ref<base::Holds> busy = base::MakeRef<base::Holds>();

  // Gives `packs` no tables: they have to come through FetchTables as "resAll" and "packAllNew".
  void SetUp() override {
    groups.slots.HoldLoadTip = [this] { return busy->Take("loader"); };
    tables.Set("resAll", base::ParseJson(kResAll));
    tables.Set("packAllNew", base::ParseJson(kPackAll));
    groups.slots.FetchTables = [this](Texts names, base::Callback<const Value&> answer) {
      answers.push_back([this, names, answer] {
        Value list = Value::List();
        // The tables are looked up when the answer is given, not when it is asked for, so a test
        // may change them meanwhile.
        for (const std::string& name : names) list.Push(tables[name]);
        answer(list);
      });
    };
    groups.slots.ShowPct = [this](double percent) {
      told += std::to_string(static_cast<int>(percent)) + "% ";
    };
    groups.slots.HidePct = [this](double) { told += "100% "; };
    groups.slots.ShowPanel = [this](const Texts& resList) { panel = resList; };
    groups.slots.HidePanel = [this] { panel.clear(); };
  }
  ResLoader::CallBack Tell(const std::string& who = "") {
    return [this, who](const ResResult& result) {
      told += who + std::to_string(result.code) + " ";
      for (const std::string& name : result.misCfg) told += name + " ";
    };
  }
  void Answer() {
    // Copied and erased before the call, since an answer may ask for more tables and so change the
    // vector.
    const auto answer = answers.front();
    answers.erase(answers.begin());
    answer();
  }
};

TEST_F(GroupsTest, DownloadsBehindTheLoadingScreen) {
  groups.LoadByResCfgName({"g1", "g2"}, Tell(), ResUi::LoadingScreen, 70);
  // The first answer brings the two tables, the second the groups g1 and g2.
  Answer();
  Answer();
  EXPECT_EQ(http.running(), Texts{"m0/any/B.pack"});
  Reply(Pack({{"res/new", "new"}}));
  http.last().Receive(100, 300);
  Reply(Pack({{"res/a", "aaa"}}));
  // The download has the 30 points above 70. The 100 bytes received, of 400 in the tables, give 70
  // + 30 / 4 = 77.5, which the cast cuts to 77.
  EXPECT_EQ(told, "70% 77% 100% 0 ");
  groups.LoadByResCfgName({"g1", "g2"}, Tell(), ResUi::LoadingScreen, 70);
  // One answer is enough now, as the two tables are kept from the first request.
  Answer();
  EXPECT_EQ(told, "70% 77% 100% 0 0 ") << "all is here";
}

TEST_F(GroupsTest, OneRequestAfterAnother) {
  groups.LoadByResCfgName({"g1"}, Tell("a"));
  groups.LoadByResCfgName({}, Tell("b"));
  groups.LoadByResCfgName({"g1", "?", "!"}, Tell("c"));
  groups.LoadByResCfgName({"bad"}, Tell("d"));
  groups.LoadByResCfgName({"g1"}, {});
  const ReportedErrors errors;
  Answer();  // the two tables
  // A request without names needs no group and is through as soon as the tables are there.
  EXPECT_EQ(told, "b0 ");
  Answer();
  Answer();
  // Code 1 comes with the names that have no group. "bad" ends with 0, since its one file belongs
  // to an unknown pack and leaves nothing to load.
  EXPECT_EQ(told, "b0 c1 ? ! d0 ");
  Answer();
  EXPECT_EQ(panel, Texts{"res/a"});
  // A message alone ends nothing; the error passes its number on to the callback of "a", and the
  // closing tells it no second time.
  groups.OnPanel("addMsg@text");
  groups.OnPanel("error@6");
  groups.OnPanel("close");
  EXPECT_EQ(told, "b0 c1 ? ! d0 a6 ");
  EXPECT_TRUE(answers.empty());
}

TEST_F(GroupsTest, OthersMayOpenThePanelToo) {
  groups.LoadByResCfgName({"g1"}, Tell());
  panel = {"theirs"};
  // The panel shows somebody else's files here, so its button must not close it or end the waiting
  // request.
  groups.OnPanel("Sure");
  EXPECT_EQ(panel, Texts{"theirs"});
  Answer();
  Answer();
  EXPECT_EQ(panel, Texts{"res/a"});
  groups.OnPanel("error@3");
  // The new request must not disturb the panel that stays open after the error.
  groups.LoadByResCfgName({"g1"}, Tell("next"));
  EXPECT_EQ(panel, Texts{"res/a"}) << "the player may try again";
  groups.OnPanel("Sure");
  EXPECT_EQ(panel, Texts{});
  EXPECT_EQ(told, "3 ");
}

TEST_F(GroupsTest, WithoutTablesItAsksAgain) {
  tables.Remove("resAll");
  groups.LoadByResCfgName({"g1"}, Tell());
  Answer();
  EXPECT_EQ(told, "5 ");
  tables.Set("resAll", base::ParseJson(kResAll));
  // Takes the group itself instead of its name, so the one answer needed is that for the tables,
  // which are asked for again after the failure.
  groups.LoadByResCfg(tables["g1"], Tell());
  Answer();
  EXPECT_EQ(panel, Texts{"res/a"});
  groups.release();
  groups.LoadByResCfgName({"g1"}, Tell("late"));
  EXPECT_TRUE(busy->on());
  // Release has to let go of the hold as well, even with an answer still on its way.
  groups.release();
  EXPECT_FALSE(busy->on());
  // The answer comes after the release and must find nobody to tell.
  Answer();
  EXPECT_EQ(told, "5 ");
}

}  // namespace
}  // namespace net
