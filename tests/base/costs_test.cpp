// What runs every frame takes no memory.
#include "base/events/event.h"
#include "base/properties/properties_builder.h"
#include "base/time/time.h"
#include "tests/support/allocations.h"

namespace base {
namespace {

struct Target : Host {
  static const PropertyTable& Properties() {
    static const PropertyTable table =
        PropertyTable::Of<Target>("target").Number<&Target::x>("x").Whole<&Target::count>("count");
    return table;
  }
  const PropertyTable& properties() const override { return Properties(); }
  void Hear(Event&) { ++count; }
  void Tick() { ++count; }
  double x = 0;
  int count = 0;
};

TEST(Costs, NoMemoryIsTakenWhileRunning) {
  const auto target = MakeRef<Target>();
  Dispatcher source;
  std::vector<Ref<Target>> ears;
  for (int i = 0; i < 100; ++i) {
    ears.push_back(MakeRef<Target>());
    source.Listen("tick", {ears.back().get(), &Target::Hear});
  }
  ManualClock clock;
  Time time(clock);
  for (int i = 0; i < 10'000; ++i) time.timers.Every(10, {target.get(), &Target::Tick});
  for (int i = 0; i < 100; ++i) time.frames.EveryFrame({target.get(), &Target::Tick});
  const Property* x = target->Resolve("x");
  const Property* count = target->Resolve("count");
  const Name tick = "tick";
  clock.Advance(100);

  const Allocations taken;
  source.Dispatch(tick, 5);
  clock.Advance(100);
  for (int i = 0; i < 10'000; ++i) {
    x->set(*target, i);
    count->set(*target, i);
  }
  EXPECT_EQ(taken.count(), 0u);
  EXPECT_EQ(ears.back()->count, 1);
  EXPECT_EQ(target->x, 9'999);
}

}  // namespace
}  // namespace base
