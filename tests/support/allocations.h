// allocations.h
// Counts how often a program takes memory. One file of the program includes this.
//
//   const Allocations taken;
//   Work();
//   EXPECT_EQ(taken.count(), 0u);
#pragma once

#include <atomic>
#include <cstdlib>
#include <new>

class Allocations {
 public:
  std::size_t count() const { return all - before_; }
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
