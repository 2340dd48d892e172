// A shop with five hundred goods at rest and under a finger, and a bag with a hundred open cells.
// One hero's screen with its 3D figure, its bars while they count, and a reply that changes forty
// things.
#include "bench/support/allocations.h"
#include "core/module_parts.h"
#include "core/names.h"
#include "core/patterns/base_ui.h"
#include "core/player/menu_badges.h"
#include "core/server/game_server.h"
#include "device/device.h"
#include "heroes/heroes.h"
#include "heroes/role/role_bar.h"
#include "hub/hub.h"
#include "tests/support/whole_game.h"

namespace {

using base::Value;

// Times the shop, the bag and the screen of a single hero, each opened in a whole game and stepped
// for a while before the loop. Goods adds invented items to the tables it gets from the game and
// hands their numbers to the badges; OneHero takes the game as it is. Rest and drag count
// allocations from the loop on, while the benchmarks with replies time each reply together with
// the frame after it.
constexpr int kFirst = 1000;  // number of the first invented item

struct Goods : WholeGame {
  struct Hub : core::BaseUi {
    using BaseUi::BaseUi;
  };
  heroes::Heroes room{shell};

  explicit Goods(int goods) {
    setenv("SDL_VIDEODRIVER", "offscreen", 0);
    game.Module(core::ModuleConfige::safehouse).Ui<Hub>();
    SignIn();
    Value table, items, numbers = Value::List();
    // The loop below reads both at once, so the callbacks must have run by the time these calls
    // return.
    game.GetConData({"propsCon"}, [&](const Value&, const Value& tables) { table = tables[0]; });
    game.GetUsrData({"2"}, [&](const Value&, const Value& parts) { items = parts[0]; });
    Value own = Value::Record();
    for (int i = 0; i < goods; ++i) {
      const std::string key = "prop" + std::to_string(kFirst + i);
      // A clone each, so that ids and prices differ while prop4 stays as it was. For i = 3 the key
      // is prop1003, the price 103 and the player's entry p3, with a num of 4.
      Value entry = table["prop4"].Clone();
      entry.Set("id", key);
      entry.Set("buyPrice", 100 + i);
      table.Set(key, entry);
      numbers.Push(kFirst + i);
      own.Set("p" + std::to_string(i), Value::Record({{"id", key}, {"num", i + 1}}));
    }
    items.Set("props", own);
    items.Set("chushiPropNum", Value::List({88, 0, 0, 0, 0}));
    game.badges.SetPlist(numbers);
  }
  void Open(int screen) {
    game.SetState(screen);
    Step(60);
    driver.Picture();
  }
  // This member hides the free Tell(), hence the :: inside, without which it would call itself.
  // The allocations are told before the picture, so that drawing it does not add to them.
  void Tell(benchmark::State& state, const Allocations& taken) {
    ::Tell(state, taken);
    driver.Picture();
    state.counters["drawCalls"] = ground.device.layers.stelvo->drawCalls();
  }
};

void ShopRest(benchmark::State& state) {
  Goods goods(int(state.range(0)));
  goods.Open(core::STATE_SHOP);
  const Allocations taken;
  for (auto _ : state) goods.driver.Step();
  goods.Tell(state, taken);
}
BENCHMARK(ShopRest)
    ->ArgName("goods")
    ->Arg(20)
    ->Arg(500)
    ->Unit(benchmark::kMicrosecond)
    ->Iterations(60);

void ShopDrag(benchmark::State& state) {
  Goods goods(500);
  goods.Open(core::STATE_SHOP);
  double y = 560;
  const auto drag = [&] { goods.driver.Move({800, y -= 20}); };
  goods.driver.Press({800, y});
  // Thirty frames of dragging come first: y goes from 560 to -40, and the measured passes go on
  // from there.
  for (int i = 0; i < 30; ++i) {
    drag();
    goods.Step();
  }
  const Allocations taken;
  for (auto _ : state) {
    drag();
    goods.driver.Step();
  }
  goods.Tell(state, taken);
}
BENCHMARK(ShopDrag)->Unit(benchmark::kMicrosecond)->Iterations(120);

// All that comes with one reply shows in one frame.
void BagWithHundredCells(benchmark::State& state) {
  Goods goods(100);
  goods.Open(core::STAGE_BAG);
  Value updates = Value::List();
  // Names p0 to p39, which the 100 goods cover; the first text is 2|props.p0.num|7. From the
  // second pass on the same sevens arrive again.
  for (int i = 0; i < 40; ++i) updates.Push("2|props.p" + std::to_string(i) + ".num|7");
  for (auto _ : state) {
    goods.game.server.ReturnUpdata(updates);
    goods.driver.Step();
  }
}
BENCHMARK(BagWithHundredCells)->Unit(benchmark::kMicrosecond)->Iterations(60);

struct OneHero : WholeGame {
  hub::Hub hub{shell};
  heroes::Heroes heroes{shell};

  OneHero() {
    setenv("SDL_VIDEODRIVER", "offscreen", 0);
    SignIn();
    Step(3 * 30);
    game.SetState(core::STATE_ROLE);
    Step(60);
    driver.Picture();
  }
};

void HeroPicture(benchmark::State& state) {
  OneHero hero;
  for (auto _ : state) {
    hero.driver.Step();
    hero.driver.Picture();
  }
}
BENCHMARK(HeroPicture)->Unit(benchmark::kMillisecond)->Iterations(60);

void FourBarsCount(benchmark::State& state) {
  OneHero hero;
  std::vector<base::Ref<heroes::RoleBar>> bars;
  for (int i = 0; i < 4; ++i) {
    bars.push_back(base::MakeRef<heroes::RoleBar>(hero.maker, "bar_red", "pro_life"));
    hero.ground.device.layers.stelvoContain->Add(bars.back());
    bars.back()->Show({100, 0}, 0, 1000);
  }
  const auto count = [&](int to) {
    for (const auto& bar : bars) bar->CountTo({double(to), 20}, 0, 1000, false);
  };
  count(200);
  hero.Step(40);
  // The first count has had 40 steps to run; this one starts right before the loop, so its
  // beginning falls into the 30 measured passes.
  count(100);
  const Allocations taken;
  for (auto _ : state) hero.driver.Step();
  Tell(state, taken);
}
BENCHMARK(FourBarsCount)->Unit(benchmark::kMicrosecond)->Iterations(30);

void FortyUpdates(benchmark::State& state) {
  OneHero hero;
  Value updates = Value::List();
  // All forty name the same entry, with 5000 to 5039 one after another in a single reply.
  for (int i = 0; i < 40; ++i) updates.Push("0|gameMoney|" + std::to_string(5000 + i));
  for (auto _ : state) {
    hero.game.server.ReturnUpdata(updates);
    hero.driver.Step();
  }
}
BENCHMARK(FortyUpdates)->Unit(benchmark::kMicrosecond)->Iterations(60);

}  // namespace
