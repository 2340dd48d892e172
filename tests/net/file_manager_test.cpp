/*
 * Reads, writes, lists and deletes files in two layers, the shipped ones and the player's storage,
 * where a stored file hides the shipped one of the same name. The callbacks write into one string,
 * so their order can be compared, and answers that come from the workers are missing from it until
 * Settle. The last test goes through the host's calls, which return their result directly.
 */
#include "net/files/file_manager.h"

#include "net/files/host.h"
#include "tests/net/net_test.h"

namespace net {
namespace {

using base::Value;

struct FileManagerTest : NetTest {
  FileManager manager{files};
  std::string told;

  FileManager::Ok Ok() {
    return [this](const std::string& path, const base::Ref<base::Bytes>& bytes) {
      told += path + "=" + std::string(bytes->view()) + " ";
    };
  }
  FileManager::Err Err() {
    return [this](const std::string& path) { told += path + "! "; };
  }
};

TEST_F(FileManagerTest, ReadsAndWritesByCallbacks) {
  shipped.Write("a", "old");
  EXPECT_TRUE(manager.writeFile("a", Ok(), Err(), base::MakeRef<base::Bytes>("new")));
  // The path leads out of the folder, so Err is called; the result is still true, as it only says
  // that the call was accepted.
  EXPECT_TRUE(manager.writeFile("../a", Ok(), Err(), base::MakeRef<base::Bytes>("new")));
  EXPECT_TRUE(manager.readFileLocal("missing", Ok(), Err()));
  EXPECT_EQ(told, "a=new ../a! missing! ");
  told.clear();
  EXPECT_TRUE(manager.readFileLocal("a", Ok(), Err()));
  // A file that exists is read by the workers, whereas the missing one above was reported inside
  // the call.
  EXPECT_EQ(told, "");
  time.workers.Settle();
  // The last argument, false, has the file read within the call, and Directory::Application picks
  // the shipped "old" although storage holds "new".
  EXPECT_TRUE(manager.readFile("a", Ok(), Err(), Directory::Application, false));
  EXPECT_TRUE(manager.readFile(manager.getUrlNativePath("a"), Ok(), Err(), Directory::None, false));
  EXPECT_EQ(told, "a=new a=old " + files.storage().Url("a") + "=new ");
  // An empty path, no listener for the answer, or no bytes to write: refused with false, and no
  // callback runs.
  EXPECT_FALSE(manager.readFile("", Ok(), Err()));
  EXPECT_FALSE(manager.readFile("a", {}, Err()));
  EXPECT_FALSE(manager.writeFile("a", Ok(), Err(), nullptr));
  EXPECT_EQ(manager.GetFileSize("a", Directory::Storage), 3u);
  EXPECT_TRUE(manager.dltFile("a"));
  // Only the stored copy was deleted, so the shipped one shows through again.
  EXPECT_TRUE(manager.IsExistsLocal("a"));
  EXPECT_FALSE(manager.IsExists("a", Directory::Storage));
}

TEST_F(FileManagerTest, ListsAreAnsweredOnceAndInOrder) {
  shipped.Write("a", "1");
  shipped.Write("b", "2");
  const auto tell = [this](bool all, const Value& data) {
    told += all ? "all:" : "some:";
    for (const std::string& path : data.keys()) {
      // Missing files have state 1 too; they differ only in having no bytes.
      EXPECT_EQ(data[path]["state"].toInt(), 1);
      const auto bytes = data[path]["value"].bytes();
      told += bytes ? std::string(bytes->view()) : "-";
    }
    told += " ";
  };
  manager.readFileListLocal({"a", "missing", "a", ""}, tell);
  manager.readFileListLocal({"missing"}, tell);
  manager.readFileListLocal({"b", "a"}, tell, false);
  EXPECT_EQ(told, "");
  time.workers.Settle();
  // The doubled "a" is told once, and "missing" and the empty path as "-", so the first list is
  // not complete. The last one keeps the order it was asked in, b before a, hence 21.
  EXPECT_EQ(told, "some:1-- some:- all:21 ");
}

TEST_F(FileManagerTest, ThePlayerChoosesAFile) {
  manager.BrowseForOpenFile(Ok(), Err());  // no dialog here
  const std::string place = temporary.path("mine.json");
  platform::storage::Folder(temporary.path("")).Write("mine.json", "{}");
  manager.ChooseFile = [&](auto answer) { answer(place); };
  manager.BrowseForOpenFile(Ok(), Err());
  // A dialog closed without a choice calls neither listener.
  manager.ChooseFile = [&](auto answer) { answer(std::nullopt); };
  manager.BrowseForOpenFile(Ok(), Err());
  time.workers.Settle();
  EXPECT_EQ(told, platform::storage::FileUrl(place) + "={} ");
}

TEST_F(FileManagerTest, ReadersOfTheWorldAskTheHost) {
  Host host(files);
  shipped.Write("level/data", "shipped");
  EXPECT_EQ(host.SetFileContent("level/data", "猫").text(), files.storage().Url("level/data"));
  EXPECT_TRUE(host.SetFileContent("../x", "").isNone());
  EXPECT_EQ(host.GetFileContent("level/data").text(), "猫");
  // The one character is three bytes long in UTF-8.
  EXPECT_EQ(host.GetFileContent(host.ResetLocalURL("level/data"), "b").bytes()->size(), 3u);
  // The third argument is the place that "data" is looked up in; naming the shipped folder gets
  // past the stored copy.
  EXPECT_EQ(host.GetFileContent("data", "t", shipped.Url("level")).text(), "shipped");
  for (const char* path : {"", "missing"}) EXPECT_TRUE(host.GetFileContent(path).isNone());
  EXPECT_EQ(host.DeleteFile("level"), 1);
  // Deleting what is already gone is a success as well; only the empty path gives 0.
  EXPECT_EQ(host.DeleteFile("level"), 1);
  EXPECT_EQ(host.DeleteFile(""), 0);
  EXPECT_TRUE(host.IsFileExists("level/data"));
}

}  // namespace
}  // namespace net
