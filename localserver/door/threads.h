// threads.h
// A few threads for all who want something done. Those of a lower rank come first, and equal ones
// in their order. At the end it waits for what is under way, and the rest is forgotten.
#pragma once

#include <condition_variable>
#include <functional>
#include <map>
#include <mutex>
#include <thread>
#include <vector>

namespace localserver {

class Threads {
 public:
  explicit Threads(int count);

  void Add(int rank, std::function<void()> job);

 private:
  void Work(std::stop_token end);

  std::mutex lock_;  // of the jobs
  std::condition_variable_any news_;
  std::multimap<int, std::function<void()>> jobs_;  // by rank
  std::vector<std::jthread> threads_;
};

}  // namespace localserver
