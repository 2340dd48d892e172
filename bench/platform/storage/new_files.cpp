// What it costs to put the files of a pack on the disk, one by one and together.
#include "platform/storage/new_files.h"

#include <benchmark/benchmark.h>

#include "tests/support/temporary.h"

namespace platform::storage {
namespace {

constexpr int kFiles = 300;
const base::Bytes content(std::string(20'000, 'x'));

std::string Name(int number) { return "res/" + std::to_string(number); }

void OneByOne(benchmark::State& state) {
  const Temporary temporary;
  Folder folder(temporary.path("home"));
  for (auto _ : state) {
    for (int i = 0; i < kFiles; ++i) folder.Write(Name(i), content.span());
  }
}

void Together(benchmark::State& state) {
  const Temporary temporary;
  Folder folder(temporary.path("home"));
  for (auto _ : state) {
    NewFiles files(folder);
    for (int i = 0; i < kFiles; ++i) files.Add(Name(i), content.span());
    files.Place();
  }
}

BENCHMARK(OneByOne)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(3);
BENCHMARK(Together)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(3);

}  // namespace
}  // namespace platform::storage
