// safe_view_xsc.h
// The book beside the hero: it opens when a practice fight is chosen, and closes when there is none.
#pragma once

#include "hub/scene/house_prop.h"

namespace hub {

class safeViewXSC : public HouseProp {
 public:
  // Where it is seen from now on, in surface units; empty: it is not.
  base::Callback<const Rect&> onSeen;

  safeViewXSC(const Site& place, HubSet& set);

  void addToView();  // nothing while it is there
  void show(bool visible);
  void openBook();
  void goStand();
  int state() const { return state_; }  // 1: open
  void disposeAll();

 private:
  void OnLoaded() override { show(visible_); }

  bool isInit_ = false, visible_ = true;
  int state_ = 0;
};

}  // namespace hub
