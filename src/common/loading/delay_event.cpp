/*
 * Keeps all calls in one list, each with a pointer to the counter it goes by, so that `Pass`
 * treats frames and milliseconds alike. `Pass` runs once a frame and at the end of `Add`.
 */
#include "common/loading/delay_event.h"

#include <algorithm>

#include "base/events/guarded.h"

namespace common::loading {

DelayEvent::DelayEvent(base::Time& time) : time_(time) {
  scope_.Own(time_.frames.EveryFrame([this] {
    ++frame_;
    Pass();
  }));
}

void DelayEvent::RegistDFrameEvent(int delay, Function callBack, int times, base::Value param) {
  Add(frame_, delay, std::move(callBack), times, std::move(param));
}

void DelayEvent::RegistDTimeEvent(int delay, Function callBack, int times, base::Value param) {
  // Refreshed first, since `ms_` may still hold the time of the last pass and the delay would
  // count from then.
  ms_ = time_.clock.now();
  Add(ms_, delay, std::move(callBack), times, std::move(param));
}

void DelayEvent::RegistDFrameFun(int delay, Function callBack, base::Value param) {
  RegistDFrameEvent(delay, std::move(callBack), 1, std::move(param));
}

void DelayEvent::RegistDTimeFun(int delay, Function callBack, base::Value param) {
  RegistDTimeEvent(delay, std::move(callBack), 1, std::move(param));
}

void DelayEvent::DeleteDFrameEvent(const Function& callBack) {
  delayFunArr_.remove_if([&](const Entry& entry) { return entry.callBack == callBack; });
}

void DelayEvent::Add(const double& now, int delay, Function callBack, int times,
                     base::Value param) {
  if (!callBack) return;
  if (times <= 0) delay = std::max(delay, 1);  // else its runs would never end
  delayFunArr_.push_back(
      {&now, now + delay, delay, std::move(callBack), std::max(times, 0), std::move(param)});
  Pass();
}

// Runs what is due, the calls registered first before later ones.
void DelayEvent::Pass() {
  ms_ = time_.clock.now();
  const auto next = [&] {
    return std::find_if(delayFunArr_.begin(), delayFunArr_.end(),
                        [](const Entry& entry) { return entry.due <= *entry.now; });
  };
  // Searched anew after each call, because a call may register or delete entries.
  for (auto entry = next(); entry != delayFunArr_.end(); entry = next()) {
    // Copied, since the entry may be gone before the call is made or ends.
    const Function callBack = entry->callBack;
    const base::Value param = entry->param;
    // Counts from the last due time, not from now: with a delay of 10, first due at 10, a pass at
    // 35 makes three runs and leaves 40.
    entry->due += entry->delay;
    // Done before the call, so that a registration inside it, which passes again, can't repeat the
    // last run.
    if (entry->times > 0 && --entry->times == 0) delayFunArr_.erase(entry);
    base::Guarded("delayed call", [&] { callBack(param); });
  }
}

}  // namespace common::loading
