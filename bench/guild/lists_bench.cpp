// A server with two thousand guilds: their list opens, rests and is dragged, and a name is
// searched. The own guild at rest.
#include <ctime>

#include "base/codec/json.h"
#include "bench/support/allocations.h"
#include "core/module_parts.h"
#include "core/names.h"
#include "core/patterns/base_ui.h"
#include "guild/data/gang_list_data.h"
#include "guild/guild_room.h"
#include "platform/storage/folder.h"
#include "tests/support/whole_game.h"

namespace {

using base::Value;

// Times the guild screens against a server file with 2000 guilds: opening the list, resting on it
// or on the own guild, dragging it, and taking in a reply and searching it. Home writes the file,
// then WholeGame starts on the same folder, and OpenGuild signs in and waits for the screen before
// a benchmark measures anything. TakeAndSearch hands its list the data directly.
constexpr int kGuilds = 2000;

Value ManyGuilds() {
  Value guilds = Value::Record();
  for (int i = 1; i <= kGuilds; ++i) {
    const std::string id = std::to_string(i);
    guilds.Set(id, Value::Record({{"id", id},
                                  {"name", "街坊" + id},
                                  {"level", i % 5},
                                  {"num", i % 30},
                                  {"pic", i % 12},
                                  {"man", Value::Record()}}));
  }
  return guilds;
}

// The player leads the first guild, or has none.
struct Home {
  Temporary folder;
  explicit Home(bool leads) {
    const Value guilds = ManyGuilds();
    if (leads) {
      // Has to come before the book is written, for the change reaches the server through that
      // file.
      Value(guilds["1"]["man"]).Set("u10001", Value::Record({{"job", "100"}, {"ctbt", 0}}));
    }
    const Value book =
        Value::Record({{"next", kGuilds + 1}, {"ranks", Value::List()}, {"all", guilds}});
    platform::storage::Folder(folder.path("home") + "-server")
        .Write("guilds.json", base::WriteJson(book).value());
  }
};

// Bases are built in the order they are named, so the file is there before the game starts; they
// go in reverse, so the folder outlasts the game.
struct OpenGuild : Home, WholeGame {
  struct Hub : core::BaseUi {
    using BaseUi::BaseUi;
  };
  guild::GuildRoom room{shell};

  explicit OpenGuild(bool leads) : Home(leads), WholeGame({}, folder.path("home")) {
    // The 0 leaves a driver alone that the environment already names.
    setenv("SDL_VIDEODRIVER", "offscreen", 0);
    game.Module(core::ModuleConfige::safehouse).Ui<Hub>();
    SignIn();
    game.SetState(core::STATE_GANG);
    Until([&] { return Shows(leads ? "noticeText" : "gangName"); });
    Step(60);
    driver.Picture();
  }
};

// The longest frame from the tap to the list, as its thread has worked: nobody waits for the
// server.
void Open(benchmark::State& state) {
  OpenGuild guild(false);
  // CPU time of this thread alone, in seconds: 2 s and 500,000,000 ns give 2.5. Sleep and other
  // threads add nothing.
  const auto worked = [] {
    timespec time;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) + double(time.tv_nsec) / 1e9;
  };
  for (auto _ : state) {
    // Leaves the list first: were gangName still shown, the loop below would end at once and
    // report 0.
    guild.game.SetState(core::STATE_HOUSE);
    guild.Step(30);
    guild.game.SetState(core::STATE_GANG);
    double longest = 0;  // seconds
    while (!guild.Shows("gangName")) {
      const double before = worked();
      guild.Step();
      longest = std::max(longest, worked() - before);
    }
    state.SetIterationTime(longest);
  }
}
BENCHMARK(Open)->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(10);

void Rest(benchmark::State& state) {
  OpenGuild guild(state.range(0));
  const Allocations taken;
  for (auto _ : state) guild.driver.Step();
  Tell(state, taken);
}
BENCHMARK(Rest)->ArgName("own")->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond)->Iterations(60);

void Drag(benchmark::State& state) {
  OpenGuild guild(false);
  guild.driver.Press({400, 500});
  // The finger goes up 6 a frame and is never lifted: it is at -1300 when measuring begins and at
  // -1660 after the 60 passes.
  double y = 500;
  for (int i = 0; i < 300; ++i) {  // past every emblem, each of which is read once
    guild.driver.Move({400, y -= 6});
    guild.Step();
  }
  const Allocations taken;
  for (auto _ : state) {
    guild.driver.Move({400, y -= 6});
    guild.driver.Step();
  }
  Tell(state, taken);
}
BENCHMARK(Drag)->Unit(benchmark::kMicrosecond)->Iterations(60);

void TakeAndSearch(benchmark::State& state) {
  OpenGuild guild(false);
  const auto list = base::MakeRef<guild::GangListData>(guild.game);
  const Value reply = Value::Record(
      {{"list_gang", Value::Record({{"gang", ManyGuilds()}})}, {"list_pws", Value::List()}});
  for (auto _ : state) {
    list->Take(reply);
    benchmark::DoNotOptimize(list->Search("99"));
  }
}
BENCHMARK(TakeAndSearch)->Unit(benchmark::kMicrosecond);

}  // namespace
