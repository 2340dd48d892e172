// time.h
// What waits or repeats in a cut-scene, served once a frame. It has nothing to do with the world's
// tick: a film goes on while the fight stands still.
//
// Waits count from the last pass. Calls of the "next" frame run at the end of the present pass, or
// of the next one when they come from outside.
#pragma once

#include <map>
#include <vector>

#include "base/time/time.h"

namespace cutscene {

class Time : public base::Counted {
 public:
  using Update = base::Callback<double, int>;  // ms that have passed, calls left (-1: endless)

  explicit Time(base::Time& time);

  // The key, above 0. `count` calls, one interval apart, then `end`; -1: for ever. After a stall a
  // gap that jumps not makes up for what it has missed.
  int addGap(double seconds, Update update, int count = -1, base::Callback<> end = {},
             bool isNoJump = true);
  int addDelay(double seconds, const base::Callback<>& call);
  void removeGap(int key) { gaps_.erase(key); }
  // Each once: one that is listed is not entered again.
  void addUpdate(const base::Callback<double>& update);  // every pass, with the ms since the last
  void removeUpdate(const base::Callback<double>& update);
  void addDelayCall(const base::Callback<>& call);
  void removeDelayCall(const base::Callback<>& call);

  void pause() { frames_.Cancel(); }
  void resume();  // as if no time had passed since the last pass
  void stop();    // for good

  double now() const { return now_; }  // ms, at the last pass
  double gap() const { return gap_; }  // ms between the last two
  int passes() const { return passes_; }

 private:
  struct GapNode {
    double now, time;  // ms: when the interval began, how long it is
    Update updateFun;
    base::Callback<> endFunc;
    int count;
    bool isNoJump;
  };
  void Pass();
  void Examine(int key);

  base::Time& time_;
  base::Handle<> frames_;
  double now_, prev_, gap_ = 0;
  int passes_ = 0, lastKey_ = 1;
  std::map<int, GapNode> gaps_;
  std::vector<base::Callback<double>> updates_;  // empty ones have been removed
  std::vector<base::Callback<>> calls_;
};

}  // namespace cutscene
