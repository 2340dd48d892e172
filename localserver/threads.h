// threads.h
// One thread for each open connection, kept for the next one. However many clients are slow, the
// others are served.
#pragma once

#include <httplib.h>

#include <condition_variable>
#include <deque>
#include <functional>
#include <mutex>
#include <thread>
#include <vector>

namespace localserver {

class Threads final : public httplib::TaskQueue {
 public:
  void enqueue(std::function<void()> job) override;
  void shutdown() override;

 private:
  static constexpr std::size_t kMost = 500;
  void Work();

  std::mutex lock_;  // of all that follows
  std::condition_variable news_;
  std::deque<std::function<void()>> jobs_;
  std::size_t idle_ = 0;
  bool ended_ = false;
  std::vector<std::thread> threads_;
};

}  // namespace localserver
