// What happens with every move of a finger takes no memory.
#include "tests/support/allocations.h"
#include "tests/ui/fixture.h"

namespace {

TEST_F(MakerTest, MovesTakeNoMemory) {
  Value items = Value::List();
  for (int i = 0; i < 20; ++i) {
    items.Push(Value::Record({{"type", "button"}, {"key", std::to_string(i)}, {"x", 50 * i}}));
  }
  for (int i = 0; i < 10; ++i) maker.MakeSLUIByConfig("module" + std::to_string(i), items);
  maker.RegistEvent("list", {[](const ui::ItemTouch&) {}}, 0, ui::TouchTypes::All());

  // The pointer's way through the tree costs something by itself; other threads may take some, too.
  const auto move = [&] {
    std::size_t least = SIZE_MAX;
    for (int i = 0; i < 5; ++i) {
      const Allocations taken;
      for (int x = 0; x < 1000; x += 10) driver.Move({double(x), 20});
      least = std::min(least, taken.count());
    }
    return least;
  };
  move();
  const std::size_t heard = move();
  maker.SetEventsState(false, false, false);
  EXPECT_EQ(heard, move());
}

}  // namespace
