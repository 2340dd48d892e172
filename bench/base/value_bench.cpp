// Data in and out: the figures stand in docs/architecture.md.
#include <benchmark/benchmark.h>
#include <malloc.h>

#include <nlohmann/json.hpp>

#include "base/codec/json.h"
#include "base/codec/object_codec.h"
#include "base/numbers/random.h"

namespace {

using base::Value;

// Times the reading and writing of JSON and of the object format, the cloning of a tree and
// look-ups by key. All but ThreeSteps work on one generated text, which Table() builds at its
// first call and later calls share. Speed() turns the finished iterations into a rate of text
// bytes, and Memory() parses once more, outside the timed loop, to see how the heap has grown.
constexpr std::size_t kTableBytes = 20'000'000;

// A table like those of the game: rows with a key, texts, numbers, lists and records.
const std::string& Table() {
  static const std::string table = [] {
    std::string text = "{";
    base::Random random(1);
    // The size is checked before each row, so the last row may carry the text past the limit but
    // is not cut short.
    for (int row = 0; text.size() < kTableBytes; ++row) {
      const std::string id = std::to_string(10'000 + row);
      text += row ? ",\"" : "\"";
      text += id + R"(":{"id":)" + id + R"(,"name":"长剑 )" + id + R"(","describe":"A sword of )" +
              id + R"( battles, never lost and never sold","type":"weapon","quality":)" +
              std::to_string(random.below(6)) + R"(,"price":)" +
              std::to_string(random.below(100'000)) + R"(,"rate":)" +
              std::to_string(random.below(1000) / 8.0) + R"(,"sale":true,"effect":null,)" +
              R"("grow":[1,2.5,4,)" + std::to_string(random.next()) +
              R"(],"need":{"level":30,"hero":"role_3","props":[{"id":"p17","num":3}]}})";
    }
    return text + "}";
  }();
  return table;
}

// What the tree takes, in MB.
template <class Make>
double Memory(Make make) {
  const auto before = mallinfo2();
  // The tree has to live until the second reading; what the parser has freed by then does not
  // count. Large blocks that malloc maps on their own appear in hblkhd and not in uordblks, hence
  // the sum of both.
  const auto tree = make();
  const auto after = mallinfo2();
  return static_cast<double>(after.uordblks + after.hblkhd - before.uordblks - before.hblkhd) / 1e6;
}

void Speed(benchmark::State& state) {
  state.SetBytesProcessed(static_cast<std::int64_t>(state.iterations() * Table().size()));
}

void JsonRead(benchmark::State& state) {
  // Builds the text before the clock starts, or the first pass would pay for it.
  Table();
  for (auto _ : state) benchmark::DoNotOptimize(base::ParseJson(Table()));
  Speed(state);
  state.counters["MB"] = Memory([] { return base::ParseJson(Table()); });
}
BENCHMARK(JsonRead)->Unit(benchmark::kMillisecond);

void JsonReadOther(benchmark::State& state) {
  Table();
  for (auto _ : state) benchmark::DoNotOptimize(nlohmann::json::parse(Table()));
  Speed(state);
  state.counters["MB"] = Memory([] { return nlohmann::json::parse(Table()); });
}
BENCHMARK(JsonReadOther)->Unit(benchmark::kMillisecond);

void JsonWrite(benchmark::State& state) {
  const Value table = base::ParseJson(Table());
  for (auto _ : state) benchmark::DoNotOptimize(base::WriteJson(table));
  Speed(state);
}
BENCHMARK(JsonWrite)->Unit(benchmark::kMillisecond);

void ObjectRead(benchmark::State& state) {
  const auto bytes = base::WriteObject(base::ParseJson(Table()));
  for (auto _ : state) benchmark::DoNotOptimize(base::ReadObject(*bytes));
  // The rate counts encoded bytes here, not those of the JSON text as in Speed().
  state.SetBytesProcessed(static_cast<std::int64_t>(state.iterations() * bytes->size()));
}
BENCHMARK(ObjectRead)->Unit(benchmark::kMillisecond);

void ObjectWrite(benchmark::State& state) {
  const Value table = base::ParseJson(Table());
  for (auto _ : state) benchmark::DoNotOptimize(base::WriteObject(table));
}
BENCHMARK(ObjectWrite)->Unit(benchmark::kMillisecond);

void Clone(benchmark::State& state) {
  const Value table = base::ParseJson(Table());
  for (auto _ : state) benchmark::DoNotOptimize(table.Clone());
}
BENCHMARK(Clone)->Unit(benchmark::kMillisecond);

void ThreeSteps(benchmark::State& state) {
  const Value v = base::ParseJson(R"({"a":{"b":{"c":7}}})");
  for (auto _ : state) benchmark::DoNotOptimize(v["a"]["b"]["c"].toInt());
}
BENCHMARK(ThreeSteps);

void ThreeStepsOfATable(benchmark::State& state) {
  const Value table = base::ParseJson(Table());
  // Ids begin at 10000, so this is row 2345, and its level is 30. The first step searches among
  // tens of thousands of keys, where ThreeSteps has one.
  for (auto _ : state) benchmark::DoNotOptimize(table["12345"]["need"]["level"].toInt());
}
BENCHMARK(ThreeStepsOfATable);

}  // namespace
