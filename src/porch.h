// porch.h
// Stands for the hub until that room is there: the house, and one button that leads to the map.
#pragma once

#include "core/patterns/base_ui.h"

class Porch : public core::BaseUi {
 public:
  using BaseUi::BaseUi;
  void init() override;
  void release() override;

 private:
  // It stands behind other screens, too.
  void OnState(core::NoticeEvent&) { SetVisible(curState() == core::STATE_HOUSE); }

  base::Ref<platform::draw2d::Node> house_;
};
