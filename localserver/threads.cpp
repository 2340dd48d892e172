/*
 * Runs queued jobs on threads that start on demand and stay until shutdown.
 */
#include "localserver/threads.h"

namespace localserver {

void Threads::enqueue(std::function<void()> job) {
  const std::lock_guard hold(lock_);
  jobs_.push_back(std::move(job));
  // A woken thread counts as idle until it runs, so jobs are compared with idle threads: two jobs,
  // one idle, start another.
  if (jobs_.size() > idle_ && threads_.size() < kMost) threads_.emplace_back([this] { Work(); });
  news_.notify_one();
}

void Threads::shutdown() {
  {
    const std::lock_guard hold(lock_);
    ended_ = true;
  }
  news_.notify_all();
  for (std::thread& thread : threads_) thread.join();
}

void Threads::Work() {
  std::unique_lock hold(lock_);
  while (true) {
    ++idle_;
    news_.wait(hold, [this] { return !jobs_.empty() || ended_; });
    --idle_;
    // Ends only once the queue is drained.
    if (jobs_.empty()) return;
    const std::function<void()> job = std::move(jobs_.front());
    jobs_.pop_front();
    hold.unlock();
    job();
    hold.lock();
  }
}

}  // namespace localserver
