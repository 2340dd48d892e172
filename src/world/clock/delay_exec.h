// delay_exec.h
// Calls that wait for ticks of the world: they stand still while the world is paused, and run after
// all objects of the tick have moved and before anybody else hears of it.
#pragma once

#include <cstdint>
#include <functional>
#include <vector>

namespace world {

class DelayExec {
 public:
  using Call = std::function<void()>;
  enum Ask { Wait = 0, CallOnce = 1, CallAgain = 2 };
  // A stage's end cancels what is under way, but not what `Survives`.
  enum class AtTheEnd { Cancelled, Survives };

  // After so many ticks; 0 and 1: with the next run. A fraction is cut. The id is never reused.
  int DelayCall(double ticks, Call call, AtTheEnd end = AtTheEnd::Cancelled);
  // Asks once a tick from then on, and calls when the answer says so.
  int DelayConditionCall(double ticks, std::function<Ask()> condition, Call call);
  // True when it was still under way.
  bool DeleteDelayAction(int id);

  void Tick();
  void Release();
  int count() const;

 private:
  struct Message {
    int id = 0;  // 0: free
    std::int64_t ticks = 0;
    Call call;
    std::function<Ask()> condition;
    AtTheEnd end = AtTheEnd::Cancelled;
  };
  int Add(Message message);

  std::vector<Message> messages_;
  int lastId_ = 0;
};

}  // namespace world
