// wake_up.h
// Lets the main thread of a test sleep until another thread calls it.
#pragma once

#include <chrono>
#include <condition_variable>
#include <mutex>

class WakeUp {
 public:
  void Call() {
    const std::lock_guard lock(mutex_);
    called_ = true;
    wake_.notify_all();
  }
  // False when nobody called for so many real milliseconds.
  bool Sleep(double ms) {
    std::unique_lock lock(mutex_);
    const std::chrono::duration<double, std::milli> longest(ms);
    const bool called = wake_.wait_for(lock, longest, [this] { return called_; });
    called_ = false;
    return called;
  }

 private:
  std::mutex mutex_;
  std::condition_variable wake_;
  bool called_ = false;
};
