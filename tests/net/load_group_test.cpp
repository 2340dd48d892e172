/*
 * Drives a group of loads through one CNet over a scripted network. A test queues loads, calls
 * Start and then hands in the replies one at a time. The listeners append to `told`, so one string
 * shows both what was reported and in what order, while `results` keeps the data of the last
 * ALL_COMPLETE. Pictures are finished on the workers, so their event waits for Settle.
 */
#include "net/loads/load_group.h"

#include "platform/draw2d/texture/picture.h"
#include "tests/net/net_test.h"

namespace net {
namespace {

using base::Bytes;
using base::MakeRef;
using base::Value;
using platform::draw2d::Bitmap;

struct LoadGroupTest : NetTest {
  CNet net{time, http, files, 8};
  base::Ref<LoadGroup> group = MakeRef<LoadGroup>(net, time.workers);
  std::string told;
  Value results;

  void SetUp() override {
    group->Listen(LoadGroup::COMPLETE,
                  [this](base::Event& event) { told += event.data.toText() + " "; });
    group->Listen(LoadGroup::ERROR,
                  [this](base::Event& event) { told += event.data.toText() + "! "; });
    group->Listen(LoadGroup::ALL_COMPLETE, [this](base::Event& event) {
      told += "all ";
      results = event.data;
    });
  }
};

TEST_F(LoadGroupTest, ItemsComeOneAfterAnother) {
  const auto bytes = MakeRef<Bytes>("xyz");
  // The text load reads on from position 1 and gives "yz", while the binary load gives all of
  // "xyz".
  bytes->SetPosition(1);
  group->LoadText("text", "a.txt");
  group->LoadText("rest", "", bytes);
  group->LoadBinary("bytes", "", bytes);
  group->LoadPhoto("dot", "", platform::draw2d::EncodePng(Bitmap(4, 5)));
  // Reuses the name "text": both loads count, but the later value is the one kept in the results.
  group->LoadText("text", "b.txt");
  EXPECT_EQ(group->count(), 5);
  group->Start();
  group->Start();
  EXPECT_EQ(http.running(), std::vector<std::string>{"a.txt"});
  http.last().Reply("first");
  EXPECT_EQ(told, "text rest bytes ");
  time.workers.Settle();
  http.last().Reply("second");
  group->Start();
  // The fifth load ends in "all " with no second "text " before it.
  EXPECT_EQ(told, "text rest bytes dot all ");
  EXPECT_EQ(results["text"].text(), "second");
  EXPECT_EQ(results["rest"].text(), "yz");
  EXPECT_EQ(results["bytes"].bytes()->view(), "xyz");
  EXPECT_EQ(results["dot"].hostAs<Bitmap>()->height(), 5);
}

TEST_F(LoadGroupTest, TheFirstFailureEndsIt) {
  for (const char* name : {"a", "b", "c"}) group->LoadText(name, name);
  group->Start();
  http.last().Reply("");
  // "c" is still queued here, and the failure of "b" must keep it from being requested.
  http.last().Fail("gone");
  EXPECT_EQ(told, "a b! ");
  EXPECT_TRUE(http.running().empty());

  const auto broken = MakeRef<LoadGroup>(net, time.workers);
  broken->Listen(LoadGroup::ERROR, [this](base::Event&) { told += "broken"; });
  broken->LoadPhoto("dot", "", MakeRef<Bytes>("no picture"));
  broken->Start();
  time.workers.Settle();
  EXPECT_EQ(told, "a b! broken");
}

TEST_F(LoadGroupTest, ItCanEndAtAnyTime) {
  group->Start();
  EXPECT_EQ(told, "all ") << "an empty group is complete at once";
  group = MakeRef<LoadGroup>(net, time.workers);
  // Listeners belong to the group they were added to, so the new group needs its own; `told` still
  // holds "all ".
  SetUp();
  group->LoadText("a", "a");
  group->LoadText("b", "b");
  // Drops the fixture's reference while the group is still sending its own event; "b" must then
  // never start.
  group->Listen(
      LoadGroup::COMPLETE, [this](base::Event&) { group = nullptr; }, 1);
  group->Start();
  http.last().Reply("");
  EXPECT_TRUE(http.running().empty());
  EXPECT_EQ(told, "all a ");
}

}  // namespace
}  // namespace net
