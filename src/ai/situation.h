// situation.h
// What all fighters of a stage share in the eyes of the AI: time, chance, difficulty, camps, the
// camera's box and the way through the stage.
#pragma once

#include <string>
#include <vector>

#include "ai/out_interface.h"
#include "base/numbers/random.h"

namespace ai {

// How the stage's difficulty, 0 to 1, sharpens the characters.
struct AcdFightCoef {
  bool caseCanAttOnBack = true;
  double reActRateCoef = 1, braveryCoef = 1;
  double bDShieldCoef = 0, bDAttBackCoef = 0;

  // The share that a blow has of what being thrown brings.
  static constexpr double BtAndBdCoef = 0.3;
  static constexpr int SHIELD_MAX_DELAY = 20;  // ticks

  void resetAcdFightCoef(double difficulty);
};

// Which teams fight each other.
class FightCamp {
 public:
  static constexpr int NEUTRALITY = -1;  // nobody's enemy
  static constexpr int kNone = -2;       // everybody's enemy, and has none himself

  void reset(std::vector<std::vector<std::string>> camps) { camps_ = std::move(camps); }
  // The number of the team's camp.
  int getTeamCampFlag(std::string_view team) const;
  int count() const { return static_cast<int>(camps_.size()); }

 private:
  std::vector<std::vector<std::string>> camps_;
};

// The stretch along x that counts as in sight.
struct AcdCamara {
  int camaraWidth = 900, camaraHeight = 900;
  Point centerVector3D;

  bool caseV3dInCamara(const Point& point) const;
};

struct Situation {
  Situation(OutInterface& out, base::Random& random) : out(out), random(random) {}

  OutInterface& out;
  base::Random& random;
  static constexpr int CHECK_CAMP_RATE = 30;  // ticks between two looks at who is whose enemy
  bool knowsEnemies() const { return gameRTime > CHECK_CAMP_RATE; }
  int gameRTime = 0;   // ticks since the stage began
  bool truce = false;  // nobody begins a blow
  AcdFightCoef coef;
  FightCamp camps;
  AcdCamara camara;
  std::vector<Point> guide;

  void reset();
  bool isEvery(int ticks) const { return gameRTime % ticks == 0; }
  bool reachNextGuideCd(std::size_t index, const Point& place) const;
};

}  // namespace ai
