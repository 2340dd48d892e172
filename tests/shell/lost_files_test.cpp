// A disk that loses one file between two starts: the player is there again, with what he has.
#include <gtest/gtest.h>

#include <filesystem>

#include "core/server/configuration.h"
#include "tests/support/full_disk.h"
#include "tests/support/whole_game.h"

namespace {

namespace fs = std::filesystem;

// Each start is a day later: what is made of the clock is never made again.
struct LostFiles : testing::Test {
  static constexpr std::int64_t kDay = 24 * 3'600'000;

  Temporary folder;
  int starts = 0;

  // Runs one life of the game on the same home folder. The game is a local and is gone when Start
  // returns, so the next start knows only what lies on the disk. Both clocks move on by a day with
  // each start.
  template <class Play>
  void Start(Play play) {
    const std::int64_t now = 1'767'225'600'000 + ++starts * kDay;
    // Whoever began anew would have less.
    const std::string money = starts == 1 ? "777" : "1";
    // What a new player is given. Only the first start hands out 777, so a later player who has
    // 777 got his old record back, while one who was made anew would show 1. The cookie alone
    // brings the record above a thousand bytes.
    const std::string newcomer = R"({"0":{"guideRemember":{"first":1},"userMoney":)" + money +
                                 R"(},"9":{"cookie":{"a":")" + std::string(1000, 'a') + "\"}}}";
    WholeGame test({.epochMs = [now] { return now; }, .newcomer = newcomer}, folder.path("home"));
    test.driver.clock.Stall(double(starts * kDay));
    play(test);
  }
  // Stops at the first step that fails, so false may mean that the game didn't start, that the
  // button couldn't be tapped or that the login didn't come in time.
  static bool ComeIn(WholeGame& test) {
    return test.Start() && test.Tap(WholeGame::kQuickStart) &&
           test.Until([&] { return test.game.session.isLogin; }, 0.5);
  }
  static std::string MoneyOf(WholeGame& test) {
    std::string money;
    // The answer has to come within this call, since money is returned right after it. Otherwise
    // the text would be empty and no comparison would hold.
    test.game.GetUsrData({"0.userMoney"}, [&](const base::Value&, const base::Value& parts) {
      money = parts[0].toText();
    });
    return money;
  }
  // Taps on until the message says this.
  static bool IsTold(WholeGame& test, const std::string& text) {
    return test.Until([&] { return test.message().find(text) != std::string::npos; }, 0.5);
  }
  // The frames before the tap let the box open, those after it let the answer take effect.
  static void Answer(WholeGame& test, const char* button) {
    test.Step(25);
    EXPECT_TRUE(test.Tap(button));
    test.Step(25);
  }
};

// One way to damage a file in place. The name becomes the end of the test's name, as in
// CostsNothing/CutOff.
struct Harm {
  const char* name;
  void (*Do)(const fs::path& file);
};
struct OneLostFile : LostFiles, testing::WithParamInterface<Harm> {};

TEST_P(OneLostFile, CostsNothing) {
  std::string uid;
  Start([&](WholeGame& test) {
    ASSERT_TRUE(ComeIn(test));
    uid = test.game.session.uid;
  });
  // The paths are gathered before the first harm, because the starts below write files of their
  // own and a folder shouldn't change while it is walked through.
  std::vector<fs::path> files;
  for (const auto& entry : fs::recursive_directory_iterator(folder.path(""))) {
    const std::string name = entry.path();
    const bool isCopy = name.find("/res/") != name.npos || name.ends_with(".claim");
    if (entry.is_regular_file() && !isCopy) files.push_back(entry.path());
  }
  ASSERT_GE(files.size(), 10u);
  // The harm adds up: a file is damaged, the game starts once, and the next file is damaged in the
  // same folder. So each start must also leave behind enough to survive the next loss.
  for (const fs::path& file : files) {
    if (!fs::exists(file)) continue;  // what it had grown from
    GetParam().Do(file);
    Start([&](WholeGame& test) {
      ASSERT_TRUE(ComeIn(test)) << file << ": " << test.message();
      EXPECT_EQ(test.game.session.uid, uid) << file;
      EXPECT_EQ(MoneyOf(test), "777") << file;
    });
  }
}

INSTANTIATE_TEST_SUITE_P(
    Ways, OneLostFile,
    testing::Values(Harm{"TakenAway", [](const fs::path& file) { fs::remove(file); }},
                    Harm{"Emptied", [](const fs::path& file) { fs::resize_file(file, 0); }},
                    Harm{"CutOff",
                         [](const fs::path& file) {
                           // Rounds down: 1001 bytes become 500, and a single byte leaves an empty
                           // file.
                           fs::resize_file(file, fs::file_size(file) / 2);
                         }},
                    Harm{"OneBit",
                         [](const fs::path& file) {
                           // Opened for reading and writing together, which keeps the other bytes;
                           // writing alone would empty the file.
                           std::fstream bytes(file,
                                              std::ios::in | std::ios::out | std::ios::binary);
                           // Flips the lowest bit of the byte at offset 20, so that 'a' (97)
                           // becomes 96. In a file of 20 bytes or fewer the read fails, the stream
                           // then refuses to write, and the file stays as it was.
                           bytes.seekg(20);
                           const char changed = char(bytes.get() ^ 1);
                           // Reading has moved the position on by one, and a file stream needs a
                           // seek between reading and writing.
                           bytes.seekp(20);
                           bytes.put(changed);
                         }}),
    [](const auto& info) { return info.param.name; });

// Only when every copy of his key is gone is he somebody else, and he decides it.
TEST_F(LostFiles, WithoutAKeyAGuestIsAskedWhetherToBeginAnew) {
  std::string uid;
  Start([&](WholeGame& test) {
    ASSERT_TRUE(ComeIn(test));
    uid = test.game.session.uid;
  });
  // The keys lie in a folder beside home, so the player's record is still there, but nothing
  // proves that it is his.
  fs::remove_all(folder.path("home-keys"));
  Start([&](WholeGame& test) {
    EXPECT_FALSE(ComeIn(test));
    EXPECT_TRUE(IsTold(test, "重新开始"));
    // Saying no must leave things as they are: no login, and the same question at the next start.
    Answer(test, "btn_r");
    EXPECT_FALSE(test.game.session.isLogin);
  });
  Start([&](WholeGame& test) {
    EXPECT_FALSE(ComeIn(test));
    EXPECT_TRUE(IsTold(test, "重新开始")) << "also after he has left";
    test.Step(25);
    test.Save("begin_anew");
    Answer(test, "btn_y");
    ASSERT_TRUE(test.Until([&] { return test.game.session.isLogin; }));
    EXPECT_NE(test.game.session.uid, uid);
    EXPECT_EQ(test.ground.cookie.usrsArr().size(), 2u) << "the old guest stays in the list";
    // From here on the new guest counts. The last start must bring him back without asking again.
    uid = test.game.session.uid;
  });
  Start([&](WholeGame& test) {
    ASSERT_TRUE(ComeIn(test));
    EXPECT_EQ(test.game.session.uid, uid);
  });
}

TEST_F(LostFiles, AFullDiskLetsNobodyInWhoCouldNotComeBack) {
  // A plain file takes the name that the folder of keys needs, so no key can be stored.
  std::ofstream(folder.path("home-keys")) << "no folder can be made here";
  std::string uid;
  Start([&](WholeGame& test) {
    EXPECT_FALSE(ComeIn(test));
    EXPECT_EQ(test.message(), test.game.configuration.text("useraccount", "noRoom"));
    Answer(test, "btn_y");
    // With the name free again the key can be written. That leads to the second obstacle, the
    // record that finds no room.
    fs::remove(folder.path("home-keys"));
    {
      const FullDisk full;  // the key fits, his record does not
      test.Tap(WholeGame::kQuickStart);
      EXPECT_TRUE(IsTold(test, "空间"));
    }
    Answer(test, "btn_y");
    test.Tap(WholeGame::kQuickStart);
    ASSERT_TRUE(test.Until([&] { return test.game.session.isLogin; })) << test.message();
    uid = test.game.session.uid;
  });
  // The login above counts only if key and record both reached the disk, which a new start shows.
  Start([&](WholeGame& test) {
    ASSERT_TRUE(ComeIn(test));
    EXPECT_EQ(test.game.session.uid, uid);
  });
}

}  // namespace
