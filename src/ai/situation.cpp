/*
 * Resets what the fighters of a stage share from the answers of OutInterface, and answers
 * questions about camps, sight and the way.
 */
#include "ai/situation.h"

#include <algorithm>

namespace ai {

void AcdFightCoef::resetAcdFightCoef(double difficulty) {
  constexpr double kMost = 0.5;  // what the hardest stage adds to each
  // A difficulty of 0.5 adds 0.25: the first two become 1.25, the last two 0.25.
  const double added = kMost * std::clamp(difficulty, 0.0, 1.0);
  reActRateCoef = braveryCoef = 1 + added;
  bDShieldCoef = bDAttBackCoef = added;
}

int FightCamp::getTeamCampFlag(std::string_view team) const {
  if (team.empty() || team == "NEUTRALITY") return NEUTRALITY;
  for (std::size_t i = 0; i < camps_.size(); ++i) {
    if (std::find(camps_[i].begin(), camps_[i].end(), team) != camps_[i].end()) {
      return static_cast<int>(i);
    }
  }
  return kNone;
}

bool AcdCamara::caseV3dInCamara(const Point& point) const {
  constexpr int kMargin = 100;
  // A width of 900 reaches 550 to either side of the centre.
  const double reach = (camaraWidth >> 1) + kMargin;
  return std::abs(point.x - centerVector3D.x) < reach;
}

void Situation::reset() {
  gameRTime = 0;
  camps.reset(out.getCampArr());
  guide = out.getTargetVectorArr();
  const double difficulty = out.getGameDifficulty();
  // std::clamp would let NaN through into every coefficient.
  coef.resetAcdFightCoef(std::isnan(difficulty) ? 0 : difficulty);
}

bool Situation::reachNextGuideCd(std::size_t index, const Point& place) const {
  constexpr double kNear = 150;
  // Squares are compared, which saves the root; an index past the last point is never reached.
  return index < guide.size() && (place - guide[index]).length2() < kNear * kNear;
}

}  // namespace ai
