// What the player's record costs with 5,000 items in his bag: a screen that asks, and a reply that
// changes sixty things.
#include <fmt/format.h>

#include "bench/support/allocations.h"
#include "core/server/game_server.h"
#include "net/server_list.h"
#include "shell/shell.h"
#include "tests/support/ui.h"

namespace {

using base::Value;

// Signs a player in against a scripted server and hands him a bag of 5,000 items, then times two
// uses of it: asking for the whole bag and taking in a reply with changes. The constructor has to
// choose a server and set the uid before it asks for the data, and its Answer supplies the record
// both benchmarks work on.
struct Record : TestUi {
  Record() {
    ground.servers.SetUrlArr({"http://list"});
    ground.servers.refreshList([](bool) {});
    http->last().Reply(
        R"({"servernum":1,"server0":"http://s/","serverid0":["3"],"servername0":"S"})");
    ground.servers.SetSltServer(ground.servers.GetDefaultServer());
    game.session.uid = "7";
    std::string props;
    for (int i = 0; i < 5000; ++i) {
      // The items differ in number but share 400 ids: p401 has the id prop1 and a num of 6.
      props += fmt::format(R"({}"p{}":{{"id":"prop{}","num":{},"canSale":1}})", i ? "," : "", i,
                           i % 400, i % 9 + 1);
    }
    game.GetUsrData({"2.props"}, [](const Value&, const Value&) {});
    Answer(R"({"msg":"ok","returndata":{"2":{"props":{)" + props + "}}}}");
  }
  shell::Shell shell{game, maker};
};

void Ask(benchmark::State& state) {
  Record record;
  std::size_t items = 0;
  const core::DataCall count = [&items](const Value&, const Value& parts) {
    items += parts[0].size();
  };
  const Allocations taken;
  for (auto _ : state) record.game.GetUsrData({"2.props"}, count);
  Tell(state, taken);
  // No reply is given inside the loop, so the items are counted only if the record is already at
  // hand. Zero means the loop measured nothing useful.
  if (items == 0) state.SkipWithError("there is no record");
}
BENCHMARK(Ask);

void SixtyUpdates(benchmark::State& state) {
  Record record;
  Value updates[2] = {Value::List(), Value::List()};
  for (int i = 0; i < 60; ++i) {
    for (int turn = 0; turn < 2; ++turn) {
      // Touches every 50th item, p0 to p2950. The two lists differ only in the number they set, 1
      // or 2.
      updates[turn].Push(fmt::format("2|props.p{}.num|{}", i * 50, turn + 1));
    }
  }
  int turn = 0;
  const Allocations taken;
  // Switches lists in each round, beginning with the second. Sending the same one again would set
  // values that are already there.
  for (auto _ : state) record.game.server.ReturnUpdata(updates[turn = 1 - turn]);
  Tell(state, taken);
}
BENCHMARK(SixtyUpdates)->Unit(benchmark::kMicrosecond);

}  // namespace
