// arcade_fight_ai_ctrl.h
// The fight AI. Once in each tick of the world it looks at all fighters and presses keys for those
// whom it steers, as a player would.
//
//   ArcadeFightAiCtrl ai(world, random, scripts);
//   ai.reset();                                             // a stage begins
//   for (const auto& [tag, keys] : ai.getArcadeFightAiCtrl(steered)) Play(tag, *keys);
#pragma once

#include <span>
#include <string_view>
#include <vector>

#include "ai/role_group.h"
#include "control/key_board_ctrl.h"

namespace ai {

class ArcadeFightAiCtrl {
 public:
  // `random` is the world's own source, so that the same seed gives the same fight.
  ArcadeFightAiCtrl(OutInterface& out, base::Random& random, script::Script& scripts)
      : now_(out, random), group_(now_, scripts) {}

  void reset();
  void setCamaraSize(double width, double depth);
  void setCanAttackOnBack(bool enable = true) { now_.coef.caseCanAttOnBack = enable; }

  struct Answer {
    std::string_view tag;
    const control::KeyBoardCtrl* ctrl;
  };
  // For each of these fighters what he presses now. Who is not in the answer keeps pressing what he
  // presses. Good until the next tick.
  std::span<const Answer> getArcadeFightAiCtrl(std::span<const std::string_view> steered);

  const AcdRoleGroup& group() const { return group_; }

 private:
  Situation now_;
  AcdRoleGroup group_;
  std::vector<Answer> answers_;
};

}  // namespace ai
