// allocations.h
// Tells how often each round of a benchmark takes memory. One file of its program includes this.
//
//   const Allocations taken;
//   for (auto _ : state) Draw();
//   Tell(state, taken);
#pragma once

#include <benchmark/benchmark.h>

#include "tests/support/allocations.h"

inline void Tell(benchmark::State& state, const Allocations& taken) {
  state.counters["allocations"] =
      benchmark::Counter(double(taken.count()), benchmark::Counter::kAvgIterations);
}
