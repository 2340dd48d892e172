// delay_call.h
// Delayed and repeated calls that are known by an id text, as descriptions and screens use them.
// Where no id is wanted, `base::Timers` and `base::Frames` with a Scope serve better.
//
// Time calls are looked at every 10 ms, frame calls at every frame. A call runs at most once each
// time; one that is late waits less for its next run.
#pragma once

#include <map>
#include <string>
#include <string_view>

#include "base/events/callback.h"
#include "base/life/scope.h"
#include "base/time/time.h"

namespace common {

class DelayCall {
 public:
  static constexpr int DEFAULT_DELAY = 10;  // ms between two looks at the time calls

  explicit DelayCall(base::Time& time);

  // Runs `fun` after `delay` ms and then every `interval` ms, `times` times; 0 = without end.
  // The answer names the call below; it is empty when there is no function.
  std::string addFun(base::Callback<> fun, int times = 0, int delay = 0, int interval = 0);
  // The same, counted in frames.
  std::string addFunFrame(base::Callback<> fun, int times = 0, int delay = 0, int interval = 0);

  // These answer false when there is no such call.
  bool dltFun(std::string_view id);  // ends it and drops what it holds, also while it is paused
  bool stopFun(std::string_view id);
  bool startFun(std::string_view id);  // goes on with the rest of the wait
  bool isFunRun(std::string_view id) const;

  // How often time calls are looked at, in ms; at least 10.
  void SetDelay(int ms);
  // Ends all calls.
  void release();

 private:
  struct Item {
    base::Callback<> fun;  // empty once the call is deleted
    int times;             // runs left; 0 = without end
    double wait;           // ms or frames
    double interval;
    bool stop = false;
  };
  using Items = std::map<int, Item>;  // by the number in the id

  std::string Add(Items& items, base::Callback<> fun, int times, int delay, int interval);
  const Item* Find(std::string_view id) const;
  Item* Find(std::string_view id) { return const_cast<Item*>(std::as_const(*this).Find(id)); }
  void TimePass();
  void Pass(Items& items, double elapsed, double early);
  static bool Step(Item& item, double elapsed, double early);

  base::Time& time_;
  base::Scope scope_;
  base::TimerHandle timer_;
  double lastPass_;
  int index_ = 0;
  Items timeItems_, frameItems_;
};

}  // namespace common
