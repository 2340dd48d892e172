// hand_time.h
// Time that a test drives by hand, and the only way to wait for other threads: real work such as a
// transfer from this device ends when it ends, but no clock moves meanwhile.
//
//   HandTime time;
//   http->Fetch(…);
//   ASSERT_TRUE(time.Until([&] { return answered; }));
#pragma once

#include <chrono>
#include <condition_variable>
#include <mutex>

#include "base/time.h"

class HandTime : public base::ManualClock, public base::Time {
 public:
  HandTime() : Time(static_cast<base::ManualClock&>(*this)) {
    workers.onWaiting = [this] {
      const std::lock_guard lock(mutex_);
      news_ = true;
      wake_.notify_all();
    };
  }

  // Delivers what other threads report until `done` says so; false when nothing comes any more.
  template <class Done>
  bool Until(Done done) {
    while (!done()) {
      std::unique_lock lock(mutex_);
      if (!wake_.wait_for(lock, std::chrono::seconds(20), [this] { return news_; })) return false;
      news_ = false;
      lock.unlock();
      RunDue();
    }
    return true;
  }

 private:
  std::mutex mutex_;
  std::condition_variable wake_;
  bool news_ = false;
};
