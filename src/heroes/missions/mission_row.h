// mission_row.h
// One mission: what is to be done, how far it is, what it brings, and a button that leads there or
// hands out the reward.
#pragma once

#include "common/rules/mission_rules.h"
#include "heroes/shared/parts.h"

namespace heroes {

class MissionRow : public Container {
 public:
  explicit MissionRow(ui::SLUIMaker& maker);

  void Show(const Value& mission, bool complete, common::MissionSteps steps);
  const Ref<Container>& button() const { return button_; }

 private:
  void ShowRewards(const Value& reward);
  void AddReward(double x, double way, const std::string& id, const Value& num);

  ui::SLUIMaker& maker_;
  const Ref<TextField> title_, caption_, steps_;
  const Ref<Container> rewards_ = MakeRef<Container>(), button_ = MakeRef<Container>();
  Ref<Node> claims_, leads_;  // the two faces of the button
};

}  // namespace heroes
