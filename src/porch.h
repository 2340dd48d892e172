// porch.h
// Stands for hub and map until those rooms are there: the house, and one button that leads to the
// next stage of the story.
#pragma once

#include "core/patterns/base_ui.h"

class Porch : public core::BaseUi {
 public:
  using BaseUi::BaseUi;
  void init() override;
  void release() override { DisposeAll(); }

 private:
  void Start();
};
