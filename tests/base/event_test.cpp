#include "base/events/event.h"

#include "base/life/holds.h"
#include "tests/support/errors.h"

namespace base {
namespace {

struct EventTest : testing::Test {
  Dispatcher::Listener Note(std::string name) {
    return [this, name = std::move(name)](Event&) { log += name; };
  }
  std::string Dispatched(Dispatcher& from) {
    log.clear();
    from.Dispatch("ring");
    return log;
  }

  std::string log;
  Dispatcher source;
};

struct Ear : Counted {
  Ear(std::string& log, std::string name) : log(log), name(std::move(name)) {}
  void Hear(Event&) { log += name; }
  void HearToo(Event&) { log += name + "'"; }
  std::string& log;
  std::string name;
};

TEST_F(EventTest, FallingPriorityThenOrderOfRegistration) {
  const std::pair<const char*, int> kListeners[] = {{"a", 0},    {"b", 10}, {"c", 1}, {"d", 0},
                                                    {"e", 1000}, {"f", -5}, {"g", 10}};
  for (const auto& [name, priority] : kListeners) source.Listen("ring", Note(name), priority);
  source.Listen("other", Note("x"));
  EXPECT_EQ(Dispatched(source), "ebgcadf");
}

TEST_F(EventTest, TheSameCallbackCountsOnceAndKeepsItsPlace) {
  const auto ear = MakeRef<Ear>(log, "m");
  const auto plain = Note("p");
  source.Listen("ring", {ear.get(), &Ear::Hear});
  source.Listen("ring", plain);
  source.Listen("ring", {ear.get(), &Ear::HearToo});
  source.Listen("ring", {ear.get(), &Ear::Hear}, 100);
  source.Listen("ring", plain, 100);
  EXPECT_EQ(Dispatched(source), "mpm'");
  source.Unlisten("ring", {ear.get(), &Ear::Hear});
  source.Unlisten("ring", {ear.get(), &Ear::Hear});
  source.Unlisten("never", plain);
  EXPECT_EQ(Dispatched(source), "pm'");
}

TEST_F(EventTest, ABaseClassListensAndItsHeirEndsThat) {
  struct Heir : Ear {
    using Ear::Ear;
  };
  const auto heir = MakeRef<Heir>(log, "h");
  source.Listen("ring", {static_cast<Ear*>(heir.get()), &Ear::Hear});
  source.Unlisten("ring", {heir.get(), &Heir::Hear});
  EXPECT_EQ(Dispatched(source), "");
}

TEST_F(EventTest, ListenerAddedMeanwhileHearsTheNextDispatchAlsoANestedOne) {
  bool first = true;
  source.Listen("ring", [&](Event&) {
    if (!std::exchange(first, false)) return;
    source.Listen("ring", Note("early"), 100);
    source.Listen("ring", Note("late"));
    source.Dispatch("ring");
    log += "|";
  });
  EXPECT_EQ(Dispatched(source), "earlylate|");
  EXPECT_EQ(Dispatched(source), "earlylate");
}

TEST_F(EventTest, ListenerRemovedMeanwhileIsSkippedOrCalledOnceMore) {
  for (const auto rule : {Dispatcher::Removed::Skipped, Dispatcher::Removed::CalledOnceMore}) {
    Dispatcher from(rule);
    auto gone = MakeRef<Ear>(log, "gone");
    auto owner = MakeRef<Ear>(log, "dead");
    Handle<> last;
    from.Listen("ring", [&](Event&) {
      from.Unlisten("ring", {gone.get(), &Ear::Hear});
      from.Unlisten("ring", {owner.get(), &Ear::Hear});
      last.Cancel();
      owner.reset();
    });
    from.Listen("ring", {gone.get(), &Ear::Hear});
    from.Listen("ring", {owner.get(), &Ear::Hear});
    last = from.Listen("ring", Note("last"));
    EXPECT_EQ(Dispatched(from), rule == Dispatcher::Removed::Skipped ? "" : "gonelast");
    EXPECT_EQ(Dispatched(from), "");
  }
}

TEST_F(EventTest, StopEndsThisDispatchOnly) {
  source.Listen("ring", [&](Event& event) {
    if (event.data.toBool()) event.Stop();
  });
  source.Listen("ring", Note("b"));
  EXPECT_FALSE(source.Dispatch("ring", true));
  EXPECT_EQ(log, "");
  EXPECT_TRUE(source.Dispatch("ring", false));
  EXPECT_EQ(log, "b");
}

TEST_F(EventTest, SourceReleasedByAListenerCallsNobodyElse) {
  for (const bool frames : {false, true}) {
    std::optional<Graveyard::Keeper> keeper;
    if (frames) keeper.emplace();
    auto short_lived = MakeRef<Dispatcher>();
    short_lived->Listen("ring", [&](Event&) { short_lived.reset(); });
    const Handle<> rest = short_lived->Listen("ring", Note("never"));
    Dispatcher* raw = short_lived.get();
    raw->Dispatch("ring");
    EXPECT_EQ(log, "");
    keeper.reset();
    EXPECT_FALSE(rest.active());
  }
}

TEST_F(EventTest, AnErrorIsReportedAndTheOthersStillRun) {
  const ReportedErrors errors;
  source.Listen("ring", [](Event&) { throw std::runtime_error("oh"); });
  source.Listen("ring", Note("b"));
  EXPECT_EQ(Dispatched(source), "b");
  EXPECT_EQ(Dispatched(source), "b");
  EXPECT_EQ(errors.texts, std::vector<std::string>{"event ring: oh"});
}

TEST_F(EventTest, ListenersWhoseObjectIsGoneAreForgotten) {
  auto ear = MakeRef<Ear>(log, "a");
  const Handle<> handle = source.Listen("ring", {ear.get(), &Ear::Hear});
  EXPECT_TRUE(source.hasListener("ring"));
  ear.reset();
  EXPECT_FALSE(source.hasListener("ring"));
  EXPECT_EQ(Dispatched(source), "");
  EXPECT_FALSE(handle.active());
}

TEST_F(EventTest, ARemovedListenerFreesWhatItHeld) {
  auto held = std::make_shared<int>();
  const std::weak_ptr<int> watch = held;
  Handle<> handle = source.Listen("ring", [held](Event&) {});
  const Handle<> stale = handle;
  held.reset();
  handle.Cancel();
  EXPECT_TRUE(watch.expired());
}

TEST(Holds, OnWhileAtLeastOneHolds) {
  std::string log;
  Holds locked([&](bool on) { log += on ? '1' : '0'; });
  Scope panel;
  panel.Own(locked.Take("busy"));
  Handle<> tutorial = locked.Take("tutorial");
  panel.Cancel();
  EXPECT_TRUE(locked.on());
  EXPECT_EQ(locked.owners(), std::vector<std::string>{"tutorial"});
  tutorial.Cancel();
  tutorial.Cancel();
  EXPECT_FALSE(locked.on());
  EXPECT_EQ(log, "10");
}

}  // namespace
}  // namespace base
