/*
 * Drives a film's waits and repeats from one frame callback. Each pass measures the time since the
 * last one, then serves the gaps in the order of their keys, then the updates, then the calls for
 * the next frame, which are dropped once they have run.
 */
#include "cutscene/time.h"

#include <algorithm>
#include <cmath>

#include "base/events/guarded.h"

namespace cutscene {
namespace {

constexpr const char* kWhere = "cut-scene";

template <class Call>
void AddOnce(std::vector<Call>& list, const Call& call) {
  if (std::find(list.begin(), list.end(), call) == list.end()) list.push_back(call);
}

// Its place stays: a pass may be under way.
template <class Call>
void TakeOut(std::vector<Call>& list, const Call& call) {
  const auto found = std::find(list.begin(), list.end(), call);
  if (found != list.end()) *found = {};
}

}  // namespace

Time::Time(base::Time& time) : time_(time), now_(time.clock.now()), prev_(now_) { resume(); }

int Time::addGap(double seconds, Update update, int count, base::Callback<> end, bool isNoJump) {
  gaps_[++lastKey_] = {now_, seconds * 1000, std::move(update), std::move(end), count, isNoJump};
  return lastKey_;
}

// A time that was mistyped is none: the film goes on.
int Time::addDelay(double seconds, const base::Callback<>& call) {
  return addGap(std::isnan(seconds) ? 0 : seconds, [call](double, int) { call(); }, 1);
}

void Time::addUpdate(const base::Callback<double>& update) { AddOnce(updates_, update); }
void Time::removeUpdate(const base::Callback<double>& update) { TakeOut(updates_, update); }
void Time::addDelayCall(const base::Callback<>& call) { AddOnce(calls_, call); }
void Time::removeDelayCall(const base::Callback<>& call) { TakeOut(calls_, call); }

void Time::resume() {
  now_ = time_.clock.now();
  // The start of each gap moves along with the pause: after 500 ms of standing still, a wait that
  // had 200 ms left still has 200.
  for (auto& [key, gap] : gaps_) gap.now += now_ - prev_;
  prev_ = now_;
  if (!frames_.active()) frames_ = time_.frames.EveryFrame({this, &Time::Pass});
}

void Time::stop() {
  pause();
  gaps_.clear();
  updates_.clear();
  calls_.clear();
}

void Time::Pass() {
  now_ = time_.clock.now();
  gap_ = now_ - prev_;
  prev_ = now_;
  ++passes_;
  const int last = lastKey_;  // what begins in this pass waits for the next one
  for (auto each = gaps_.begin(); each != gaps_.end() && each->first <= last;) {
    const int key = each->first;
    base::Guarded(kWhere, [&] { Examine(key); });
    // The call may have removed this gap or others, so the next one is looked up by key and no
    // iterator is kept across it.
    each = gaps_.upper_bound(key);
  }
  // Counting by index and copying the entry lets a callback add to the list, which may move its
  // storage.
  for (std::size_t i = 0; i < updates_.size(); ++i) {
    const auto update = updates_[i];
    base::Guarded(kWhere, [&] { update(gap_); });
  }
  std::erase(updates_, base::Callback<double>());
  for (std::size_t i = 0; i < calls_.size(); ++i) {
    const auto call = calls_[i];
    base::Guarded(kWhere, [&] { call(); });
  }
  calls_.clear();
}

void Time::Examine(int key) {
  GapNode& gap = gaps_.at(key);
  const double elapsed = now_ - gap.now;
  if (!(elapsed >= gap.time)) return;  // an interval that is no number never ends
  const double time = gap.time;
  const int whole = time > 0 ? static_cast<int>(elapsed / time) : 0;
  // Only whole intervals are used up, and the rest counts for the next: 250 ms at an interval of
  // 100 move the start by 200 and leave 50.
  gap.now += whole * time;
  // Copied, because the function may remove its own gap while it runs.
  const Update update = gap.updateFun;
  if (gap.count == -1 && gap.isNoJump) return update(std::trunc(whole * time), -1);
  // Missed intervals are made up for one by one, here with 200 and then 100, until a call removes
  // the gap.
  if (gap.count == -1) {
    for (int k = whole; k > 0 && gaps_.contains(key); --k) update(std::trunc(k * time), -1);
    return;
  }
  // The end takes an interval of its own: a count of 3 at 100 ms calls at 100, 200 and 300 with 2,
  // 1 and 0 left, and ends at 400.
  const int left = std::max(gap.count, 0) - 1;
  gap.count = left;
  if (left >= 0) return update(std::trunc((gap.isNoJump ? whole : whole - 1) * time), left);
  // Taken out before the erase, which destroys the gap and the callback in it.
  const base::Callback<> end = gap.endFunc;
  gaps_.erase(key);
  end();
}

}  // namespace cutscene
