#include "localserver/door/threads.h"

#include "base/events/guarded.h"

namespace localserver {

Threads::Threads(int count) {
  for (int i = 0; i < count; ++i) {
    threads_.emplace_back([this](std::stop_token end) { Work(end); });
  }
}

void Threads::Add(int rank, std::function<void()> job) {
  {
    const std::lock_guard hold(lock_);
    jobs_.emplace(rank, std::move(job));
  }
  news_.notify_one();
}

void Threads::Work(std::stop_token end) {
  std::unique_lock hold(lock_);
  while (news_.wait(hold, end, [this] { return !jobs_.empty(); }) && !end.stop_requested()) {
    const auto job = jobs_.extract(jobs_.begin());
    hold.unlock();
    base::Guarded("local server", job.mapped());
    hold.lock();
  }
}

}  // namespace localserver
