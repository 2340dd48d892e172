#include "base/time/timers.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "base/events/guarded.h"

namespace base {
namespace {

// 0, 1 and negative mean the next pass; so does NaN.
double Wait(double ms) { return ms > 1 ? ms : 0; }

}  // namespace

// The timers that wait, as a heap with the next one due on top. A timer that is stopped, paused or
// started anew leaves its old place behind; such places are skipped, and swept when they are many.
class Timers::Queue final : public Counted {
 public:
  explicit Queue(Clock& clock) : clock_(&clock), nextPass_(PassAfter(clock.now())) {}

  TimerHandle Start(const Ref<Entry>& timer);
  void Wait(Entry& timer, double ms);  // from now on, in a new place
  void Push(Entry& timer);             // in the place it had
  void Forget() { --count_; }
  void Pass();
  void Close();

  double now() const { return clock_->now(); }
  bool closed() const { return !clock_; }
  double nextDue() const {
    return heap_.empty() ? kNever : std::max(nextPass_, PassFrom(heap_.front().due));
  }
  int count() const { return count_; }

 private:
  struct Place {
    double due;
    std::int64_t order;  // of starting
    Ref<Entry> timer;
    bool operator<(const Place& other) const {  // the top of the heap is the greatest
      return due != other.due ? due > other.due : order > other.order;
    }
  };

  static double PassFrom(double moment) { return std::ceil(moment / kPassMs) * kPassMs; }
  static double PassAfter(double moment) { return (std::floor(moment / kPassMs) + 1) * kPassMs; }

  Clock* clock_;  // null once the service has gone
  double nextPass_;
  std::int64_t order_ = 0;
  int count_ = 0;
  std::vector<Place> heap_;
  std::vector<Place> spare_;  // memory of the last pass
};

class Timers::Entry final : public Timer {
 public:
  Entry(Queue& queue, Callback<> call, double first, double interval, int times, CatchUp catchUp)
      : queue_(&queue),
        call_(std::move(call)),
        first_(first),
        interval_(interval),
        times_(times),
        catchUp_(catchUp) {}

  void Restart() override {
    if (!active() || queue_->closed()) return;
    runs_ = 0;
    queue_->Wait(*this, first_);
  }
  void Pause() override {
    if (!active() || paused() || queue_->closed()) return;
    left_ = std::max(0.0, due - queue_->now());
    order = 0;
  }
  void Resume() override {
    if (active() && paused() && !queue_->closed()) queue_->Wait(*this, left_);
  }
  // Runs once, or as often as it is behind; ends when nobody is there any more to be called.
  void Run(double now) {
    const std::int64_t place = order;
    do {
      ++runs_;
      due += interval_;
      if (catchUp_ == CatchUp::None && due <= now) {
        due += (std::floor((now - due) / interval_) + 1) * interval_;
      }
      Guarded("timer", call_);
    } while (order == place && !over() && catchUp_ == CatchUp::All && due <= now);
    if (!active()) return;
    if (over()) return Cancel();
    if (order == place) queue_->Push(*this);
  }

  double due = 0;
  std::int64_t order = 0;  // names its place in the queue; 0 = none

 private:
  bool paused() const { return order == 0; }
  bool over() const { return !call_ || (times_ > 0 && runs_ >= times_); }
  void OnCancel() override {
    order = 0;
    call_ = {};
    queue_->Forget();
  }

  Ref<Queue> queue_;
  Callback<> call_;
  double first_;
  double interval_;
  int times_;  // 0 = endless
  CatchUp catchUp_;
  int runs_ = 0;
  double left_ = 0;  // of the wait, while paused
};

TimerHandle Timers::Queue::Start(const Ref<Entry>& timer) {
  ++count_;
  timer->Restart();
  return Ref<Timer>(timer);
}

void Timers::Queue::Wait(Entry& timer, double ms) {
  timer.due = now() + ms;
  timer.order = ++order_;
  Push(timer);
}

void Timers::Queue::Push(Entry& timer) {
  const std::size_t many = 64 + 2 * static_cast<std::size_t>(count_);
  if (heap_.size() >= many) {
    std::erase_if(heap_, [](const Place& place) { return place.timer->order != place.order; });
    std::make_heap(heap_.begin(), heap_.end());
  }
  heap_.push_back({timer.due, timer.order, Ref<Entry>(&timer)});
  std::push_heap(heap_.begin(), heap_.end());
}

void Timers::Queue::Pass() {
  const double now = this->now();
  nextPass_ = PassAfter(now);
  // All that is due is taken out first: what is started from now on waits for the next pass.
  std::vector<Place> places = std::move(spare_);
  while (!heap_.empty() && heap_.front().due <= now) {
    std::pop_heap(heap_.begin(), heap_.end());
    places.push_back(std::move(heap_.back()));
    heap_.pop_back();
  }
  for (const Place& place : places) {
    if (place.timer->order == place.order) place.timer->Run(now);
  }
  places.clear();
  spare_ = std::move(places);
}

void Timers::Queue::Close() {
  clock_ = nullptr;
  const std::vector<Place> places = std::move(heap_);
  heap_.clear();
  for (const Place& place : places) place.timer->Cancel();
}

Timers::Timers(Clock& clock) : clock_(clock), queue_(MakeRef<Queue>(clock)) {
  clock_.Attach(*this);
}

Timers::~Timers() {
  clock_.Detach(*this);
  queue_->Close();
}

TimerHandle Timers::After(double ms, Callback<> call) {
  return queue_->Start(
      MakeRef<Entry>(*queue_, std::move(call), Wait(ms), kPassMs, 1, CatchUp::None));
}

TimerHandle Timers::Every(double ms, Callback<> call, Repeat repeat) {
  const double first = Wait(repeat.first < 0 ? ms : repeat.first);
  const double interval = ms > 1 ? ms : kPassMs;
  return queue_->Start(
      MakeRef<Entry>(*queue_, std::move(call), first, interval, repeat.times, repeat.catchUp));
}

double Timers::nextDue() const { return queue_->nextDue(); }

void Timers::Run() { queue_->Pass(); }

int Timers::count() const { return queue_->count(); }

}  // namespace base
