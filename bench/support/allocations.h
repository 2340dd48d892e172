// allocations.h
// Counts what a benchmark allocates. One file of its program includes this.
//
//   const Allocations counted;
//   for (auto _ : state) Draw();
//   counted.Tell(state);   // as "allocations", for each round
#pragma once

#include <benchmark/benchmark.h>

#include <atomic>
#include <cstdlib>
#include <new>

class Allocations {
 public:
  void Tell(benchmark::State& state) const {
    state.counters["allocations"] =
        benchmark::Counter(double(all - before_), benchmark::Counter::kAvgIterations);
  }
  static inline std::atomic<std::size_t> all = 0;

 private:
  std::size_t before_ = all;
};

[[gnu::noinline]] void* operator new(std::size_t size) {
  ++Allocations::all;
  if (void* memory = std::malloc(size)) return memory;
  throw std::bad_alloc();
}
[[gnu::noinline]] void operator delete(void* memory) noexcept { std::free(memory); }
[[gnu::noinline]] void operator delete(void* memory, std::size_t) noexcept { std::free(memory); }
