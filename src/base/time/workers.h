// workers.h
// Work beside the frames: decoding, reading files, transfers. The work runs on another thread, its
// answer on the main thread between frames, in the order in which the works ended. Objects are
// handed over whole: what the work took must not be touched until the answer.
#pragma once

#include <functional>
#include <memory>

#include "base/life/scope.h"
#include "base/time/clock.h"

namespace base {

class Workers : public Beat {
 public:
  explicit Workers(Clock& clock, int threads = 3);
  // Waits for running works; their answers are not delivered any more.
  ~Workers() override;

  // `work` runs on a worker, then `done` here. Cancelling the handle drops the answer, and the
  // work too when it has not begun. An exception in `work` is reported and `done` still runs.
  Handle<> Run(std::function<void()> work, std::function<void()> done);

  // Hands a call to the main thread. Safe on all threads.
  void Post(std::function<void()> call);

  // Waits until every work has ended and all answers are delivered: for tests and for the exit.
  void Settle();

  // Called on any thread when an answer waits; the window's loop wakes up by it. Set it before the
  // first work.
  std::function<void()> onWaiting;

  double nextDue() const override;
  void Run() override;  // delivers

 private:
  struct Shared;
  class Job;
  void Work();  // the life of a worker

  Clock& clock_;
  std::unique_ptr<Shared> shared_;
};

}  // namespace base
