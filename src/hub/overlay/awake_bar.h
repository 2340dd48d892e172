// awake_bar.h
// How far a sleeping hero is on his way to wake up. A higher number is counted to.
#pragma once

#include "hub/site.h"
#include "ui/widgets/pictures/fill_bar.h"

namespace hub {

class AwakeBar : public base::Counted {
 public:
  explicit AwakeBar(const Site& place) : place_(place) {}

  void refreshAwakeSpr(double percent);
  void releaseAwakeSpr();
  void SetShown(bool on);

 private:
  void Build();
  void Count();
  void Show(double percent);

  const Site& place_;
  Ref<Container> awakeSpr_;
  Ref<ui::FillBar> bar_;
  Ref<TextField> awakeTxt_;
  double growPer_ = 0, oldGrowPer_ = 0;  // to be reached, and shown
  bool isShown_ = true;
  base::Handle<> frames_;
};

}  // namespace hub
