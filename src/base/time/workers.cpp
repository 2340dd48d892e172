/*
 * Runs works on threads that are started on demand and brings their answers back to the thread
 * that calls Run. A Job waits in `works` until a worker takes it, runs without the lock and then
 * waits in `answers` for delivery. One mutex guards both queues, the busy count and the closing
 * flag; functions handed in from outside are called with it released.
 */
#include "base/time/workers.h"

#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>
#include <vector>

#include "base/events/guarded.h"

namespace base {

// A work and its answer. Threads hand it over by moving the Ref, which leaves its count alone, so
// that whatever the functions hold is destroyed on the main thread.
class Workers::Job final : public Task {
 public:
  Job(std::function<void()> work, std::function<void()> done)
      : work_(std::move(work)), done_(std::move(done)) {}

  void Work() {
    if (work_ && !dropped_) Guarded("worker", work_);
  }
  void Deliver() {
    if (!active()) return;
    Finish();
    // Lets go of both functions: whoever they keep alive may hold the handle.
    const auto done = std::exchange(done_, {});
    if (done) Guarded("answer", done);
    work_ = {};
  }

 private:
  // Leaves `work_` alone, because a worker may be inside it at this moment; the worker looks only
  // at the atomic flag and skips a work that has not begun.
  void OnCancel() override {
    dropped_ = true;
    done_ = {};
  }

  std::function<void()> work_;
  std::function<void()> done_;
  std::atomic<bool> dropped_ = false;
};

struct Workers::Shared {
  std::mutex lock;
  std::condition_variable wanted;  // a work waits, or the end has come
  std::condition_variable ended;
  std::deque<Ref<Job>> works;
  std::vector<Ref<Job>> answers;
  int busy = 0;
  bool closed = false;
  std::size_t most = 1;
  std::vector<std::thread> threads;  // started when they are needed
};

Workers::Workers(Clock& clock, int threads) : clock_(clock), shared_(std::make_unique<Shared>()) {
  shared_->most = static_cast<std::size_t>(std::max(1, threads));
  clock_.Attach(*this);
}

Workers::~Workers() {
  clock_.Detach(*this);
  {
    const std::lock_guard hold(shared_->lock);
    // Set under the lock, so that a worker between its test and its wait cannot miss the wake-up
    // that follows.
    shared_->closed = true;
  }
  shared_->wanted.notify_all();
  for (std::thread& thread : shared_->threads) thread.join();
  for (const auto& job : shared_->works) job->Cancel();
  for (const auto& job : shared_->answers) job->Cancel();
}

Handle<> Workers::Run(std::function<void()> work, std::function<void()> done) {
  Ref<Job> job = MakeRef<Job>(std::move(work), std::move(done));
  const Handle<> handle = Ref<Task>(job);
  const std::lock_guard hold(shared_->lock);
  shared_->works.push_back(std::move(job));
  // Counts waiting and running works: with 2 busy, 1 waiting and 2 threads, 3 > 2 asks for a
  // third. An idle thread makes a new one needless.
  const std::size_t wanted = shared_->works.size() + static_cast<std::size_t>(shared_->busy);
  if (wanted > shared_->threads.size() && shared_->threads.size() < shared_->most) {
    shared_->threads.emplace_back([this] { Work(); });
  }
  shared_->wanted.notify_one();
  return handle;
}

void Workers::Work() {
  std::unique_lock hold(shared_->lock);
  while (true) {
    shared_->wanted.wait(hold, [&] { return shared_->closed || !shared_->works.empty(); });
    // Tested before a work is taken, so works that have not begun stay queued for the destructor
    // to cancel.
    if (shared_->closed) return;
    Ref<Job> job = std::move(shared_->works.front());
    shared_->works.pop_front();
    // Counted in the same hold of the lock that empties the place in the queue, or Settle could
    // find no work and nobody busy.
    ++shared_->busy;
    hold.unlock();
    job->Work();
    hold.lock();
    --shared_->busy;
    shared_->answers.push_back(std::move(job));
    shared_->ended.notify_all();
    hold.unlock();
    if (onWaiting) onWaiting();
    hold.lock();
  }
}

void Workers::Post(std::function<void()> call) {
  {
    Ref<Job> job = MakeRef<Job>(nullptr, std::move(call));
    const std::lock_guard hold(shared_->lock);
    shared_->answers.push_back(std::move(job));
    shared_->ended.notify_all();
  }
  if (onWaiting) onWaiting();
}

double Workers::nextDue() const {
  const std::lock_guard hold(shared_->lock);
  return shared_->answers.empty() ? kNever : clock_.now();
}

void Workers::Run() {
  std::vector<Ref<Job>> answers;
  {
    const std::lock_guard hold(shared_->lock);
    // Answers that arrive during delivery go into the emptied queue and wait for the next Run.
    answers.swap(shared_->answers);
  }
  for (const auto& job : answers) job->Deliver();
}

void Workers::Settle() {
  while (true) {
    {
      std::unique_lock hold(shared_->lock);
      const auto idle = [&] { return shared_->works.empty() && shared_->busy == 0; };
      shared_->ended.wait(hold, [&] { return idle() || !shared_->answers.empty(); });
      if (shared_->answers.empty()) return;
    }
    Run();
  }
}

}  // namespace base
