// sweep.h
// A stage that was won can be swept: its reward without a fight. Then comes a pause, which the
// panel counts down.
#pragma once

#include "base/life/scope.h"
#include "base/time/timers.h"
#include "core/server/ask.h"
#include "hud/result/fight_result.h"
#include "map/map_data.h"
#include "map/parts/base_map.h"

namespace map {

class Sweep : public base::Counted {
 public:
  Sweep(baseMap& panel, const MapData& data) : panel_(panel), data_(data) {}

  // The controls of this stage. Activities have none.
  void Show(const Selection& stage, bool locked);
  void Hide();
  // Counts down what is left of the pause.
  void refreshSweepCD();
  void Release();

  // With this hero, by his key.
  void Go(const std::string& hero);
  // Its reward is shown: nothing else wants a touch.
  bool isShowing() const { return result_.get(); }

 private:
  int SecondsLeft() const;
  void Tick();
  void refreshSCD(int seconds);
  void SetGray(bool gray);
  bool MayGo() const;
  void NoteHero(bool after);
  void sweepCallBack(const core::Reply& reply);
  Value PrizesOf(const Value& reply) const;

  baseMap& panel_;
  const MapData& data_;
  Selection stage_;
  bool locked_ = false, cooling_ = false;
  int refreshS_ = -1;  // seconds
  base::TimerHandle sweepCDKey_;
  base::Scope asked_;
  std::string hero_;
  Value levelUp_;
  Ref<hud::FightResult> result_;
};

}  // namespace map
