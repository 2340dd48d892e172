#include "base/life/ref.h"
#include "base/life/scope.h"

namespace base {
namespace {

struct Probe : Counted {
  explicit Probe(std::string& log, std::string name) : log(log), name(std::move(name)) {}
  ~Probe() override { log += name; }
  std::string& log;
  std::string name;
  Ref<Probe> next;
};

TEST(Ref, WeakIsEmptyAtOnceTheObjectLivesToTheEndOfTheFrame) {
  std::string log;
  const Graveyard::Keeper frames;
  auto first = MakeRef<Probe>(log, "a");
  first->next = MakeRef<Probe>(log, "b");
  Probe* raw = first.get();
  const Weak<Probe> weak = first;
  first.reset();
  EXPECT_FALSE(weak);
  EXPECT_TRUE(raw->released());
  { const Ref<Probe> late(raw); }  // a Ref made too late does not bury it twice
  EXPECT_EQ(log, "");
  Graveyard::Drain();
  EXPECT_EQ(log, "ab");
}

TEST(Ref, WithoutFramesDestroyedAtOnceAndLongChainsDoNotRecurse) {
  std::string log;
  Ref<Probe> chain;
  for (int i = 0; i < 200'000; ++i) {
    auto head = MakeRef<Probe>(log, "");
    head->next = std::move(chain);
    chain = std::move(head);
  }
  chain.reset();
  MakeRef<Probe>(log, "x");
  EXPECT_EQ(log, "x");
}

// A whole program may be a released object, whose parts speak to each other to their end.
TEST(Ref, WhoDrainsInItsDestructorSeesTheOthersGo) {
  struct Landlord : Probe {
    using Probe::Probe;
    ~Landlord() override {
      next.reset();
      Graveyard::Drain();
    }
  };
  std::string log;
  const Graveyard::Keeper frames;
  MakeRef<Landlord>(log, "landlord")->next = MakeRef<Probe>(log, "tenant ");
  Graveyard::Drain();
  EXPECT_EQ(log, "tenant landlord");
}

TEST(Ref, EmptyRefThrows) { EXPECT_THROW(Ref<Probe>()->log.clear(), EmptyRef); }

struct Job : Task {
  Job(std::string& log, char name, Scope* cancels = nullptr)
      : log(log), name(name), cancels(cancels) {}
  void OnCancel() override {
    log += name;
    if (cancels) cancels->Cancel();
  }
  using Task::Finish;
  std::string& log;
  char name;
  Scope* cancels;
};

TEST(Scope, EndsItsTasksNewestFirstAndOnlyOnce) {
  std::string log;
  Scope scope;
  const Handle<Job> done = scope.Own(Handle<Job>(MakeRef<Job>(log, 'a')));
  scope.Own(Handle<Job>(MakeRef<Job>(log, 'b', &scope)));
  scope.Own(Handle<Job>(MakeRef<Job>(log, 'c')));
  scope.Own(Handle<Job>(MakeRef<Job>(log, 'd')));
  done->Finish();
  scope.Cancel();
  scope.Cancel();
  EXPECT_EQ(log, "dcb");
  EXPECT_FALSE(scope.Own(Handle<Job>(MakeRef<Job>(log, 'e'))).active());
  EXPECT_EQ(log, "dcbe");
}

TEST(Scope, InnerScopesEndWithTheOuterOne) {
  std::string log;
  Scope outer, inner;
  outer.Own(inner);
  inner.Own(Handle<Job>(MakeRef<Job>(log, 'a')));
  outer.Own(Handle<Job>(MakeRef<Job>(log, 'b')));
  outer.Cancel();
  EXPECT_EQ(log, "ba");
  EXPECT_TRUE(inner.cancelled());
}

}  // namespace
}  // namespace base
