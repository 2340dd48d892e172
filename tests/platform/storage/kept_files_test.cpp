/*
 * Checks that files kept in two versions outlast damage, disk calls that fail and a program that
 * is killed in the middle of a write. The tests write through KeptFiles, harm or inspect the
 * single files behind its back through the Folder it works on, and then read through KeptFiles
 * again. What counts as whole is decided by a callback handed to each read. The last two tests
 * repeat one write and move the point of trouble a call further each time, until a run gets
 * through without meeting it.
 */
#include "platform/storage/kept_files.h"

#include <gtest/gtest.h>

#include "tests/support/disk_calls.h"
#include "tests/support/full_disk.h"
#include "tests/support/temporary.h"

namespace platform::storage {
namespace {

using Found = KeptFiles::Found;

struct KeptFilesTest : testing::Test {
  // The order of these members matters: the folder takes its path from the temporary place, and
  // the kept files are built on the folder.
  Temporary temporary;
  Folder folder{temporary.path("root")};
  KeptFiles files{folder};

  // Stands for the check that a real reader makes. "half a te", "ano" and the empty text fail it,
  // "text 1" passes.
  static bool IsText(std::string_view text) {
    return text.starts_with("text ") && text.find('\n') == text.npos;
  }
  // Folds the outcome into one string: "damaged", the accepted text, or "nothing". A text that the
  // check turns down is never stored in found, so it cannot show up in the result.
  std::string Read(const std::string& path) {
    std::string found = "nothing";
    const auto take = [&](std::string_view text) {
      if (IsText(text)) found = text;
      return IsText(text);
    };
    return files.Read(path, take) == Found::Damaged ? "damaged" : found;
  }
  // Looks past KeptFiles at one file of the disk. A missing file and an empty one both give "".
  std::string Raw(const std::string& path) const {
    const auto bytes = folder.Read(path);
    return bytes ? std::string(bytes->view()) : "";
  }
};

// What can happen to one file of the disk.
const std::pair<const char*, void (*)(Folder&, const std::string&)> kHarms[] = {
    {"gone", [](Folder& folder, const std::string& path) { folder.Remove(path); }},
    {"empty", [](Folder& folder, const std::string& path) { folder.Write(path, ""); }},
    {"cut",
     [](Folder& folder, const std::string& path) {
       // This harm and the next read the file first, so the path must exist when they are called.
       const auto old = folder.Read(path);
       folder.Write(path, old->view().substr(0, old->size() / 2));
     }},
    {"one bit",
     [](Folder& folder, const std::string& path) {
       std::string text(folder.Read(path)->view());
       // The sixth byte of "text 1" is the digit: '1' becomes '0', and "text 0" would pass IsText.
       // The change has to be noticed by something other than the callback.
       text[5] ^= 1;  // it still makes sense
       folder.Write(path, text);
     }},
    {"a folder",
     [](Folder& folder, const std::string& path) {
       // The name now belongs to a folder with something in it, which a file cannot simply be
       // renamed onto.
       folder.Remove(path);
       folder.Write(path + "/in the way", "");
     }},
};

TEST_F(KeptFilesTest, OneDamagedVersionIsMended) {
  for (const auto& [name, harm] : kHarms) {
    for (const char* version : {"a/save", "a/save.before"}) {
      // Each round starts without either version, so that no harm of the round before is left.
      files.Remove("a/save");
      ASSERT_TRUE(files.Write({{"a/save", "text 1"}}));
      harm(folder, version);
      // Right after the first write either version can be lost and "text 1" is still there, so
      // that write has to fill both.
      EXPECT_EQ(Read("a/save"), "text 1") << version << ": " << name << ", written once";
      ASSERT_TRUE(files.Write({{"a/save", "text 2"}}));
      harm(folder, version);
      const std::string left = Read("a/save");
      // After the second write the version before holds "text 1". Harming a/save falls back to it,
      // harming a/save.before leaves "text 2". The std::string makes this a comparison of letters,
      // not of pointers.
      EXPECT_EQ(left, version == std::string("a/save") ? "text 1" : "text 2") << name;
      // The read just above has to mend the harmed version. Without that, harming the other one
      // here would leave none.
      harm(folder, version == std::string("a/save") ? "a/save.before" : "a/save");
      EXPECT_EQ(Read("a/save"), left) << "it was whole again: " << name;
    }
  }
}

TEST_F(KeptFilesTest, WhatNobodyCanReadIsNeverOverwritten) {
  folder.Write("save", "half a te");
  folder.Write("save.before", "");
  // Neither version passes the check, and that is told as damage and not as an absent file.
  // Reading again gives the same answer until PutAside is called.
  EXPECT_EQ(Read("save"), "damaged");
  EXPECT_EQ(Read("save"), "damaged") << "until somebody decides";
  files.PutAside("save");
  EXPECT_EQ(Read("save"), "nothing");
  files.Write({{"save", "text 1"}});
  folder.Write("save", "ano");
  EXPECT_EQ(Read("save"), "text 1");
  EXPECT_EQ(Raw("save.damaged"), "half a te");
  // What is put aside later gets a number of its own, so "half a te" is still found under the
  // first name.
  EXPECT_EQ(Raw("save.damaged3"), "ano");
  EXPECT_TRUE(files.Remove("save"));
  // Remove takes the copies that were put aside along with both versions.
  EXPECT_TRUE(folder.List().empty());
}

// There was no handle left, and then there was one again.
TEST_F(KeptFilesTest, ACallThatFailsOnceMakesNoFileADamagedOne) {
  // Two writes make the versions differ, so a read that wrongly fell back to the older one would
  // show "text 1".
  for (const char* text : {"text 1", "text 2"}) ASSERT_TRUE(files.Write({{"save", text}}));
  for (int first = 1; first < 8; ++first) {
    const FailingDisk disk(first, 1);
    EXPECT_EQ(Read("save"), "text 2") << first;
  }
  // Asked when the failing disk is gone, so the answer comes from a disk that works.
  EXPECT_FALSE(folder.Exists("save.damaged"));
}

TEST_F(KeptFilesTest, FilesOfOlderProgramsGetASecondVersion) {
  // Written past KeptFiles, so there is one plain file and no version before. The first read has
  // to accept it and add the second version, which alone answers once "save" is removed.
  folder.Write("save", "text 1");
  EXPECT_EQ(Read("save"), "text 1");
  folder.Remove("save");
  EXPECT_EQ(Read("save"), "text 1");
}

TEST_F(KeptFilesTest, SeveralFilesChangeTogetherOrNotAtAll) {
  // The third path contains the text, so it is a new file for each write, and its presence tells
  // whether that write took place.
  const auto write = [this](const std::string& text) {
    return files.Write({{"a/one", text}, {"two", text}, {"b/new " + text, text, true}});
  };
  ASSERT_TRUE(write("text 0"));
  {
    const FullDisk full;
    // The short text stands first: a write that went file by file could have changed "two" before
    // the long one was refused.
    EXPECT_FALSE(files.Write({{"two", "text x"}, {"a/one", "text " + std::string(2000, 'x')}}));
  }
  EXPECT_EQ(Read("two"), "text 0");

  int killed = 0, done = 0;
  // The work writes the number killed + 1, and killed is raised only after it, so fresh names the
  // text that was being written: the first round stops at call 1 and looks for "text 1".
  while (KilledAt(killed + 1, [&] { write("text " + std::to_string(killed + 1)); })) {
    const std::string fresh = "text " + std::to_string(++killed);
    ASSERT_TRUE(folder.Prepare());  // the next start
    const bool isNew = Read("a/one") == fresh;
    done += isNew;
    // Old or new are both right after a kill, a mixture is not: what a/one shows, the other two
    // must show as well.
    EXPECT_EQ(Read("two") == fresh, isNew) << killed;
    EXPECT_EQ(Read("b/new " + fresh), isNew ? fresh : "nothing") << killed;
    EXPECT_TRUE(folder.List(".unfinished").empty());
  }
  // Makes sure that the loop met real calls and did not end at once. With seven kills, six must
  // then have left the new text.
  EXPECT_GE(killed, 7);
  EXPECT_EQ(killed - done, 1) << "once it is decided, nothing undoes it";
}

// Whoever hears yes has it, and whoever hears no has what was there before: at once, and also when
// the program ends with the refusal. One call fails, or all that follow do.
TEST_F(KeptFilesTest, WhatTheDiskRefusesIsDoneWholeOrNotAtAll) {
  const std::vector<std::string> paths = {"a/one", "two"};
  const auto write = [&](const std::string& text) {
    return files.Write({{"a/one", text}, {"two", text, true}});
  };
  // So many calls fail in a row. 1 << 30 is more than a write makes, so that nothing works again
  // while the failing disk lives.
  for (const int failing : {1, 2, 1 << 30}) {
    for (const bool ends : {false, true}) {
      int first = 1;
      for (bool hasFailed = true; hasFailed; ++first) {
        SCOPED_TRACE(std::to_string(failing) + " from call " + std::to_string(first) + " on" +
                     (ends ? ", then it ends" : ""));
        // Takes away just the named file. Its version before stays from the last round, and "text
        // 0" must be accepted all the same.
        for (const std::string& path : paths) folder.Remove(path);
        ASSERT_TRUE(write("text 0"));
        const auto attempt = [&] {
          const FailingDisk disk(first, failing);
          const bool told = write("text 1");
          hasFailed = disk.hasFailed();
          return told;
        };
        const auto outcome = [&] { return attempt() + 2 * hasFailed; };
        const int result = ends ? ResultOf(outcome) : outcome();
        hasFailed = result & 2;
        EXPECT_TRUE(!ends || folder.Prepare()) << "the next start";
        for (const std::string& path : paths) {
          EXPECT_EQ(Read(path), result & 1 ? "text 1" : "text 0") << path;
        }
        // A refused write may not stand in the way of the next one, nor leave anything that a
        // later start would lay over it. That is why "text 2" is read both before and after
        // Prepare.
        ASSERT_TRUE(write("text 2"));
        for (const std::string& path : paths) EXPECT_EQ(Read(path), "text 2") << path;
        EXPECT_TRUE(folder.Prepare());
        for (const std::string& path : paths) EXPECT_EQ(Read(path), "text 2") << path;
      }
      // first is raised after the last round too, so 15 means at least 14 rounds.
      EXPECT_GE(first, 15);
    }
  }
}

}  // namespace
}  // namespace platform::storage
