/*
 * Calls wait in two maps, one counted in ms and driven by a timer, the other counted in frames,
 * and both are worked off by the same Pass and Step. Both maps draw their numbers from one
 * counter, so an id alone is enough for Find. Deleting only empties the function; the item itself
 * is erased by a later pass, which keeps the iterator of a running pass valid when a call deletes
 * others.
 */
#include "common/time/delay_call.h"

#include <algorithm>
#include <charconv>

#include "base/events/guarded.h"

namespace common {
namespace {

constexpr double kEarly = 5;  // a time call may run this many ms before its moment

}  // namespace

DelayCall::DelayCall(base::Time& time) : time_(time), lastPass_(time.clock.now()) {
  SetDelay(DEFAULT_DELAY);
  // Each frame takes 1 off the wait, so a delay of 3 runs at the third frame.
  scope_.Own(time_.frames.EveryFrame([this] { Pass(frameItems_, 1, 0); }));
}

void DelayCall::SetDelay(int ms) {
  // The old timer must go first, or both would make passes.
  timer_.Cancel();
  timer_ = scope_.Own(time_.timers.Every(std::max(ms, DEFAULT_DELAY), [this] { TimePass(); },
                                         {.catchUp = base::CatchUp::None}));
}

std::string DelayCall::addFun(base::Callback<> fun, int times, int delay, int interval) {
  return Add(timeItems_, std::move(fun), times, delay, interval);
}

std::string DelayCall::addFunFrame(base::Callback<> fun, int times, int delay, int interval) {
  return Add(frameItems_, std::move(fun), times, delay, interval);
}

std::string DelayCall::Add(Items& items, base::Callback<> fun, int times, int delay, int interval) {
  if (!fun) return {};
  const int number = index_++;
  // Negative `times` become 0 and so run without end. The interval is at least 1, so that each run
  // adds to the wait.
  items.emplace(number, Item{.fun = std::move(fun),
                             .times = std::max(times, 0),
                             .wait = static_cast<double>(delay),
                             .interval = static_cast<double>(std::max(interval, 1))});
  return "f" + std::to_string(number);
}

const DelayCall::Item* DelayCall::Find(std::string_view id) const {
  int number = 0;
  const char* end = id.data() + id.size();
  if (!id.starts_with('f') || std::from_chars(id.data() + 1, end, number).ptr != end)
    return nullptr;
  for (const Items* items : {&timeItems_, &frameItems_}) {
    if (const auto found = items->find(number); found != items->end()) return &found->second;
  }
  return nullptr;
}

bool DelayCall::dltFun(std::string_view id) {
  Item* item = Find(id);
  if (!item) return false;
  item->fun = {};
  return true;
}

bool DelayCall::stopFun(std::string_view id) {
  Item* item = Find(id);
  if (item) item->stop = true;
  return item;
}

bool DelayCall::startFun(std::string_view id) {
  Item* item = Find(id);
  if (item) item->stop = false;
  return item;
}

bool DelayCall::isFunRun(std::string_view id) const {
  const Item* item = Find(id);
  return item && !item->stop;
}

void DelayCall::release() {
  for (Items* items : {&timeItems_, &frameItems_}) {
    for (auto& [number, item] : *items) item.fun = {};
  }
}

void DelayCall::TimePass() {
  Pass(timeItems_, time_.clock.now() - lastPass_, kEarly);
  lastPass_ = time_.clock.now();  // the time spent in the calls does not count
}

void DelayCall::Pass(Items& items, double elapsed, double early) {
  // Numbers only rise and the map is sorted by them, so the loop can stop at the first new item.
  const int end = index_;  // calls added meanwhile wait for the next pass
  for (auto it = items.begin(); it != items.end() && it->first < end;) {
    it = Step(it->second, elapsed, early) ? std::next(it) : items.erase(it);
  }
}

// False when the call has ended.
bool DelayCall::Step(Item& item, double elapsed, double early) {
  // This is asked before the pause, otherwise a call deleted while paused would stay in the map.
  if (!item.fun) return false;
  if (item.stop) return true;
  item.wait -= elapsed;
  if (item.wait > early) return true;
  base::Guarded("delayed call", item.fun);
  // The interval is added to what is left, so lateness does not pile up: run at -7 with an
  // interval of 100, the next wait is 93.
  item.wait += item.interval;
  // 0 is tested first and never counted down; a call with 1 run left reaches 0 here and is erased.
  return item.times == 0 || --item.times > 0;
}

}  // namespace common
