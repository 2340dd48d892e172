// safe_view_offline.h
// The chest with what was earned while the player was away. It opens with a sound, is gone a moment
// later, and then the reward is claimed, once.
#pragma once

#include "hub/scene/house_prop.h"

namespace hub {

class safeViewOffline : public HouseProp {
 public:
  safeViewOffline(const Site& place, HubSet& set);

  void addToView();
  // Also when it cannot be seen: nobody loses the reward by a missing file.
  void GetOfflineAward(base::Callback<> claim);
  void hideBaoxiang(bool visible);
  int state() const { return state_; }  // 1: it is there
  void disposeAll();

 private:
  void OnLoaded() override { SetVisible(visible_); }

  int state_ = 0;
  bool visible_ = true;
  base::Callback<> claim_;
  base::TimerHandle leaving_;
};

}  // namespace hub
