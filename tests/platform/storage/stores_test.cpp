/*
 * Checks what a record kept as JSON and a set of secrets still hold after the program ends, files
 * are damaged or the disk is full. Each Run builds a store on the same folder and destroys it
 * again, so the next Run sees just what reached the disk. Time is moved by the tests: a flushed
 * record is looked for after a Step and a Settle, or after the store is gone. Secrets lie in a
 * folder under the root and their key in one beside it, and the tests swap, empty or remove these
 * files.
 */
#include <gtest/gtest.h>
#include <sys/stat.h>

#include "platform/storage/record_store.h"
#include "platform/storage/secret_store.h"
#include "tests/support/errors.h"
#include "tests/support/full_disk.h"
#include "tests/support/hand_time.h"
#include "tests/support/temporary.h"

namespace platform::storage {
namespace {

struct StoresTest : testing::Test {
  Temporary temporary;
  HandTime time;
  Folder folder{temporary.path("root")};

  // One run of the program.
  void Run(const std::function<void(RecordStore&)>& run) {
    // Its destruction at the end of this function is the end of the program. Changes that nobody
    // flushed must be written then, as the tests that only call Set rely on.
    RecordStore store(time, folder, "oru");
    run(store);
  }
  // Without the digest in the last line.
  std::string Saved() {
    // Cuts at the last line break, so that the JSON before it remains. A missing file gives "",
    // which is also how a test sees that nothing has been written yet.
    const auto bytes = folder.Read("oru.json");
    return bytes ? std::string(bytes->view().substr(0, bytes->view().rfind('\n'))) : "";
  }
};

TEST_F(StoresTest, ARecordOutlivesTheProgram) {
  Run([&](RecordStore& store) {
    store.root().Set("volume", 0.5);
    store.Flush();
    store.root().Set("name", "猫");
    store.Flush();
    // Flush only asks for the writing. Both changes then arrive together, once the frame is
    // stepped and the workers are done.
    EXPECT_EQ(Saved(), "") << "written inside the call";
    time.Step();
    time.workers.Settle();
    EXPECT_EQ(Saved(), R"({"volume":0.5,"name":"猫"})");
    store.root().Set("volume", 1);
    store.Flush();  // and the program ends before the frame does
  });
  Run([](RecordStore& store) { EXPECT_EQ(store.root()["volume"].toInt(), 1); });
}

TEST_F(StoresTest, ADamagedRecordGivesWayToTheCopyBefore) {
  // Three runs leave day 3 in oru.json and day 2 in the version before, which is what the next run
  // falls back to when the newer text is cut short.
  for (const int day : {1, 2, 3}) {
    Run([&](RecordStore& store) { store.root().Set("day", day); });
  }
  folder.Write("oru.json", "{\"day\":3,\"na");
  Run([](RecordStore& store) {
    EXPECT_EQ(store.root()["day"].toInt(), 2);
    store.root().Set("day", 4);
  });
  EXPECT_EQ(Saved(), "{\"day\":4}");
  // This is valid JSON but no record, and the version before is empty, so neither can be used. The
  // store starts with an empty record and the text is put aside.
  folder.Write("oru.json", "[]");
  folder.Write("oru.json.before", "");
  Run([&](RecordStore& store) {
    EXPECT_TRUE(store.root().isRecord());
    EXPECT_EQ(store.root().size(), 0u);
    EXPECT_EQ(folder.Read("oru.json.damaged2")->view(), "[]");
    store.root().Set("day", 5);
    // Clear also drops the 5 that was set but not yet written. The next run would find it
    // otherwise.
    store.Clear();
  });
  Run([](RecordStore& store) { EXPECT_EQ(store.root().size(), 0u); });
}

TEST_F(StoresTest, AFullDiskKeepsTheRecordInMemory) {
  Run([&](RecordStore& store) {
    store.root().Set("day", 1);
    store.Flush();
    // Brings day 1 to the disk before it fills up, so that there is something to keep.
    time.Step();
    time.workers.Settle();
    const ReportedErrors errors;
    {
      const FullDisk full;
      store.root().Set("text", std::string(2 * FullDisk::kRoom, 'x'));
      store.Flush();
      time.Step();
      time.workers.Settle();
    }
    EXPECT_EQ(errors.texts.size(), 1u);
    EXPECT_EQ(Saved(), "{\"day\":1}");
  });
  // Read after the store is gone: the text that did not fit was still in memory and was written at
  // the end.
  EXPECT_GT(Saved().size(), FullDisk::kRoom) << "there is room again";
}

TEST_F(StoresTest, WithoutAFolderThereIsNoRecord) {
  const ReportedErrors errors;
  // A plain file takes the name that the store wants as its folder, so the folder cannot be made.
  Folder(temporary.path("")).Write("file", "in the way");
  RecordStore store(time, Folder(temporary.path("file")), "oru");
  EXPECT_TRUE(store.root().isNone());
  store.Flush();
  store.Clear();
  time.Step();
  // The calls above do nothing without a record, and they add no further errors.
  EXPECT_EQ(errors.texts.size(), 1u);  // the player is told
}

TEST_F(StoresTest, SecretsAreKeptApartAndUnreadable) {
  SecretStore secrets(folder);
  EXPECT_FALSE(secrets.Get("10001"));
  // Removing what was never there counts as done.
  EXPECT_TRUE(secrets.Remove("10001"));
  EXPECT_TRUE(secrets.Set("10001", "swordfish"));
  EXPECT_TRUE(secrets.Set("10002", "rosebud"));
  EXPECT_EQ(secrets.Get("10001"), "swordfish");
  // A new store on the same folder can read it, so nothing needed for that lives only in the first
  // one.
  EXPECT_EQ(SecretStore(folder).Get("10002"), "rosebud");

  const std::vector<std::string> names = folder.List("secrets");
  ASSERT_EQ(names.size(), 4u) << "two versions of each";
  const auto one = folder.Read("secrets/" + names[0]);
  // The names come in order, each secret's two versions side by side, so 0 and 2 belong to
  // different secrets.
  const auto other = folder.Read("secrets/" + names[2]);
  EXPECT_EQ(one->view().find("swordfish"), std::string::npos);
  struct stat key {};
  ASSERT_EQ(stat(temporary.path("root-keys/secret.key").c_str(), &key), 0);
  // Only the owner may read or write the key.
  EXPECT_EQ(key.st_mode & 0777, 0600u);

  {
    const FullDisk full;
    EXPECT_FALSE(secrets.Set("10001", std::string(2 * FullDisk::kRoom, 'x')));
  }
  EXPECT_EQ(secrets.Get("10001"), "swordfish");

  // A secret under another player's name, and one of another device: none.
  for (const std::string& name : names) {
    // The name of a version before starts with the name of its secret, so this swaps both versions
    // of both secrets and leaves nothing to fall back to.
    folder.Write("secrets/" + name, (name.starts_with(names[0]) ? other : one)->view());
  }
  EXPECT_FALSE(secrets.Get("10001"));
  EXPECT_FALSE(secrets.Get("10002"));
  // Makes the secret readable again, so that below only the changed key can be the reason for
  // finding none.
  secrets.Set("10001", "swordfish");
  for (const char* version : {"secret.key", "secret.key.before"}) {
    Folder(temporary.path("root-keys")).Write(version, std::string(32, 'x'));
  }
  EXPECT_FALSE(secrets.Get("10001"));
}

TEST_F(StoresTest, SecretsOutliveAnyOneFile) {
  const Folder keys(temporary.path("root-keys"));
  SecretStore(folder).Set("id", "ios7:1");
  for (Folder each : {folder, keys}) {
    const std::string parent = each.place() == keys.place() ? "" : "secrets/";
    for (const std::string& name : each.List(parent)) {
      for (const char* left : {"", "x", static_cast<const char*>(nullptr)}) {
        // A null pointer stands for removing the file, the other two for writing it empty or with
        // one letter.
        left ? each.Write(parent + name, left) : each.Remove(parent + name);
        // The harms add up from round to round. The secret stays readable only because each read
        // mends the harmed file before its twin is harmed.
        EXPECT_EQ(SecretStore(folder).Get("id"), "ios7:1") << name;
      }
    }
  }
  // A home of older days: a key without a digest, and one of each.
  const std::string key(keys.Read("secret.key")->view().substr(0, 32));
  Folder(keys).Remove("secret.key.before");
  Folder(keys).Write("secret.key", key);
  EXPECT_EQ(SecretStore(folder).Get("id"), "ios7:1");
  // Reading with the old key gave it a second version.
  EXPECT_TRUE(keys.Exists("secret.key.before"));
}

}  // namespace
}  // namespace platform::storage
