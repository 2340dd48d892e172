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

[[gnu::noinline]] void* operator new(std::size_t size, const std::nothrow_t&) noexcept {
  ++Allocations::all;
  return std::malloc(size);
}
[[gnu::noinline]] void* operator new(std::size_t size) {
  if (void* memory = operator new(size, std::nothrow)) return memory;
  throw std::bad_alloc();
}
[[gnu::noinline]] void operator delete(void* memory) noexcept { std::free(memory); }
[[gnu::noinline]] void operator delete(void* memory, std::size_t) noexcept { std::free(memory); }
