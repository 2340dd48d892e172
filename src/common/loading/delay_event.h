// delay_event.h
// Calls after a number of frames or milliseconds, cancelled by their function. They are looked at
// once a frame and whenever one is registered, and a call that is behind makes up all its runs. A
// single call without delay therefore runs inside its registration.
#pragma once

#include <list>

#include "base/time/time.h"
#include "base/value/value.h"

namespace common::loading {

class DelayEvent {
 public:
  using Function = base::Callback<const base::Value&>;

  explicit DelayEvent(base::Time& time);

  // Every `delay` frames or ms, `times` times; 0 = without end.
  void RegistDFrameEvent(int delay, Function callBack, int times = 0, base::Value param = {});
  void RegistDTimeEvent(int delay, Function callBack, int times = 0, base::Value param = {});
  // Once.
  void RegistDFrameFun(int delay, Function callBack, base::Value param = {});
  void RegistDTimeFun(int delay, Function callBack, base::Value param = {});
  // Both remove every call of that function, counted in frames or in ms.
  void DeleteDFrameEvent(const Function& callBack);
  void DeleteDTimeEvent(const Function& callBack) { DeleteDFrameEvent(callBack); }

 private:
  struct Entry {
    const double* now;  // what it goes by: `frame_` or `ms_`
    double due;
    int delay;
    Function callBack;
    int times;  // runs left; 0 = without end
    base::Value param;
  };

  void Add(const double& now, int delay, Function callBack, int times, base::Value param);
  void Pass();

  base::Time& time_;
  base::Scope scope_;
  double frame_ = 0;
  double ms_ = 0;
  std::list<Entry> delayFunArr_;
};

}  // namespace common::loading
