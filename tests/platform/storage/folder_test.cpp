/*
 * Writes, reads and removes real files in a temporary folder and checks three promises: no path
 * leads out of the folder, a broken write does not spoil the file that was there, and a folder has
 * one owner at a time. The last test joins two folders through Files, where what was downloaded
 * goes before what was shipped. Failures are brought about for real, by links, a full disk and a
 * killed process.
 */
#include "platform/storage/folder.h"

#include <gtest/gtest.h>
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>

#include "platform/storage/claim.h"
#include "platform/storage/files.h"
#include "platform/storage/new_files.h"
#include "tests/support/full_disk.h"
#include "tests/support/hand_time.h"
#include "tests/support/temporary.h"

namespace platform::storage {
namespace {

namespace fs = std::filesystem;

// A missing file must not look like an empty one, which gives an empty text.
std::string TextOf(const base::Ref<base::Bytes>& bytes) {
  return bytes ? std::string(bytes->view()) : "(missing)";
}

struct FolderTest : testing::Test {
  Temporary temporary;
  Folder folder{temporary.path("root")};
};

TEST_F(FolderTest, FilesAreWrittenReadListedAndRemoved) {
  EXPECT_TRUE(folder.Write("res/头像/a b#1.txt", "abc"));
  EXPECT_TRUE(folder.Write("res/empty", ""));
  EXPECT_TRUE(folder.Write("res/empty", "now it is not"));
  EXPECT_EQ(TextOf(folder.Read("res/头像/a b#1.txt")), "abc");
  EXPECT_EQ(TextOf(folder.Read(folder.Url("res/头像/a b#1.txt"))), "abc");
  EXPECT_EQ(folder.Url("a b#1"), "file://" + folder.place() + "/a%20b%231");
  // 3 bytes for abc and 13 for the second text of res/empty; the folder below is summed up, too.
  EXPECT_EQ(folder.Size("res"), 3u + 13);
  EXPECT_EQ(folder.List(), std::vector<std::string>{"res/"});
  EXPECT_EQ(folder.List("res"), (std::vector<std::string>{"empty", "头像/"}));
  EXPECT_TRUE(folder.Remove("res"));
  EXPECT_TRUE(folder.Remove("res"));
  EXPECT_FALSE(folder.Exists("res/empty"));
  EXPECT_TRUE(Folder(temporary.path("not/made/yet")).mayWrite());
  // /dev/null is no folder, so nothing can be made below it, whoever runs the test.
  EXPECT_FALSE(Folder("/dev/null/nowhere").mayWrite());
}

TEST_F(FolderTest, NothingLeadsOut) {
  Folder outside(temporary.path("outside"));
  ASSERT_TRUE(outside.Write("secret", "mine"));
  ASSERT_TRUE(folder.Write("inside", "ours"));
  fs::create_directory_symlink(outside.place(), folder.place() + "/link");
  fs::create_symlink("inside", folder.place() + "/alias");

  // The second and third lead out by the link made above, not by their text, so checking the text
  // of a path is not enough. The link itself may not be removed either.
  for (const std::string path : {"../outside/secret", "link/secret", "link", "/etc/passwd"}) {
    EXPECT_FALSE(folder.Exists(path)) << path;
    EXPECT_FALSE(folder.Read(path)) << path;
    EXPECT_FALSE(folder.Write(path, "x")) << path;
    EXPECT_FALSE(folder.Remove(path)) << path;
  }
  EXPECT_FALSE(folder.Read(outside.Url("secret")));
  EXPECT_FALSE(folder.Read("file://" + folder.place() + "/../outside/secret"));
  // An empty path would mean the folder itself.
  EXPECT_FALSE(folder.Remove(""));
  EXPECT_EQ(TextOf(folder.Read("alias")), "ours");
  EXPECT_EQ(TextOf(outside.Read("secret")), "mine");
}

TEST_F(FolderTest, AFullDiskLeavesTheOldFile) {
  ASSERT_TRUE(folder.Write("save", "old"));
  {
    const FullDisk full;
    EXPECT_FALSE(folder.Write("save", std::string(5000, 'n')));
    NewFiles files(folder);
    // One byte still fits and 5000 do not. Add only prepares a file; it appears under its name at
    // Place, which succeeds for what was added although another file failed.
    EXPECT_TRUE(files.Add("small", base::Bytes("s").span()));
    EXPECT_FALSE(files.Add("save", base::Bytes(std::string(5000, 'n')).span()));
    EXPECT_FALSE(folder.Exists("small"));
    EXPECT_TRUE(files.Place());
    EXPECT_EQ(TextOf(folder.Read("small")), "s");
  }
  EXPECT_EQ(TextOf(folder.Read("save")), "old");
  EXPECT_TRUE(folder.Write("save", std::string(5000, 'n')));
}

TEST_F(FolderTest, AProgramKilledWhileWritingLeavesAWholeFile) {
  const std::string one(300'000, '1'), two(200'000, '2');
  ASSERT_TRUE(folder.Write("save", one));
  // The child signals after its write number round and goes on writing, so the kill can land
  // within a later write. The two texts differ in length and digit, so a mixed or short file
  // equals neither.
  for (int round = 0; round < 12; ++round) {
    int ready[2];
    ASSERT_EQ(pipe(ready), 0);
    const pid_t writer = fork();
    if (writer == 0) {
      for (int i = 0;; ++i) {
        folder.Write("save", i % 2 ? one : two);
        if (i == round) (void)!write(ready[1], "!", 1);
      }
    }
    char byte;
    ASSERT_EQ(read(ready[0], &byte, 1), 1);
    kill(writer, SIGKILL);
    waitpid(writer, nullptr, 0);
    close(ready[0]);
    close(ready[1]);
    const std::string left = TextOf(folder.Read("save"));
    ASSERT_TRUE(left == one || left == two) << left.size() << " bytes";
  }
  // What was begun goes away with the next start, also when that has the number of the dead one, or
  // somebody else has it.
  for (const int process : {getpid(), getppid()}) {
    std::ofstream(folder.place() + "/.unfinished/" + std::to_string(process) + "-1-1") << "half";
  }
  EXPECT_TRUE(folder.Prepare());
  EXPECT_TRUE(fs::is_empty(folder.place() + "/.unfinished"));
}

TEST(ClaimTest, AFolderHasOneOwnerAtATime) {
  const Temporary temporary;
  const std::string place = temporary.path("home/safehouse");
  {
    const Claim first(place);
    EXPECT_TRUE(first.granted());
    // Clearing out the folder must not set it free: the claim holds although the files listed in
    // it are gone.
    for (const std::string& file : Folder(place).List()) fs::remove(place + "/" + file);
    EXPECT_FALSE(Claim(place).granted());
  }
  EXPECT_TRUE(Claim(place).granted());
  EXPECT_TRUE(Claim("/dev/null/nowhere").granted());  // nothing to spoil there
}

TEST(FilesTest, ADownloadedFileReplacesTheShippedOne) {
  const Temporary temporary;
  HandTime time;
  Files files(time, {.application = temporary.path("content"), .storage = temporary.path("home")});
  Folder(temporary.path("content")).Write("res/a", "shipped");
  Folder(temporary.path("elsewhere")).Write("chosen", "by the player");

  const auto read = [&](const std::string& path) {
    std::string text = "(no answer)";
    // The text is held by reference, so the callback has to run in Settle, before this lambda
    // returns. Reading the same path directly must then give the same.
    files.ReadAsync(path, [&](auto bytes) { text = TextOf(bytes); });
    EXPECT_EQ(text, "(no answer)") << "inside the call";
    time.workers.Settle();
    EXPECT_EQ(text, TextOf(files.Read(path)));
    return text;
  };
  EXPECT_EQ(read("res/a"), "shipped");
  std::string written;
  files.WriteAsync("res/a", base::MakeRef<base::Bytes>("downloaded"),
                   [&](bool ok) { written += ok ? "yes " : "no "; });
  files.WriteAsync("../a", base::MakeRef<base::Bytes>("outside"),
                   [&](bool ok) { written += ok ? "yes " : "no "; });
  EXPECT_EQ(written, "") << "inside the call";
  time.workers.Settle();
  // The two answers may come in either order: "yes " and "no " make 4 + 3 = 7, while two of "yes "
  // would make 8.
  EXPECT_EQ(written.size(), 7u) << written;
  EXPECT_EQ(read("res/a"), "downloaded");
  EXPECT_EQ(files.Find("res/a"), files.storage().Url("res/a"));
  EXPECT_EQ(read(files.application().Url("res/a")), "shipped");
  EXPECT_EQ(read("res/b"), "(missing)");
  EXPECT_EQ(files.Find("res/b"), "");

  const std::string chosen = temporary.path("elsewhere/chosen");
  // A file outside both folders is refused by its plain address; the one that Allow returns opens
  // it.
  EXPECT_EQ(read(FileUrl(chosen)), "(missing)");
  EXPECT_EQ(read(files.Allow(chosen)), "by the player");
}

}  // namespace
}  // namespace platform::storage
