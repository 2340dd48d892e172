// out_interface.h
// The only way from the fight AI to the world. The stage answers in a fight, something small in
// tests and on the showroom's page.
#pragma once

#include <cmath>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "base/value/value.h"

namespace ai {

struct Point {
  double x = 0, y = 0, z = 0;

  Point operator+(const Point& b) const { return {x + b.x, y + b.y, z + b.z}; }
  Point operator-(const Point& b) const { return {x - b.x, y - b.y, z - b.z}; }
  Point operator*(double s) const { return {x * s, y * s, z * s}; }
  bool operator==(const Point&) const = default;
  double length2() const { return x * x + y * y + z * z; }
  double length() const { return std::sqrt(length2()); }
};

// A rectangle on the ground in which a fighter is meant to act.
struct Area {
  double x = 0, z = 0, width = 0, depth = 0;
};

// One object of the world in one tick. Scenery has a tag and a place, all else is a fighter's.
struct Sight {
  std::string_view tag;
  Point place;
  bool aiValid = true;  // the AI looks at it at all

  bool isFighter = false;
  bool isMaster = false;
  double life = 0, maxLife = 0;
  double maxSpeed = 0;
  int hitTimes = 0, hitedTimes = 0;  // blows that it landed, blows that it took
  double angle = 0;                  // where it looks, in degrees: 0 is +x, 90 is -z
  std::string_view groupID;          // its team
  std::string_view action;           // the clip that it plays
  std::span<const Area> activeAreas;
  const base::Value* charCfg = nullptr;  // its characters; null: nobody steers it
  bool acceptCtrl = false;               // the action on show lets itself be steered
  bool isBeAttacked = false;
  double boundScale = 1;
  bool showMoveDir = false;  // an arrow on the ground points at its enemy
};

class OutInterface {
 public:
  virtual ~OutInterface() = default;

  // ---- Of the running stage, asked at its start.
  virtual double getGameDifficulty() const = 0;  // 0 to 1
  virtual std::vector<std::vector<std::string>> getCampArr()
      const = 0;                                              // teams that stand together
  virtual std::vector<Point> getTargetVectorArr() const = 0;  // through which fighters are guided

  // ---- In each tick. The sights stand in the order in which the world registered its objects.
  virtual std::span<const Sight> getAllFighterGroup() = 0;
  virtual Point getCamaraCenter() const = 0;
  // Where the stage goes on for the hero's camp, whose enemies are all beaten; else none.
  virtual std::optional<Point> getWayOn() const { return {}; }
  virtual bool isTruce() const { return false; }  // nobody begins a blow

  // ---- Of one object.
  virtual bool canArriveCoord(std::string_view tag, const Point& from, const Point& to) const = 0;
  virtual bool isInFrustum(std::string_view tag) const = 0;
  // What data names on it, also by a path with dots; none when there is no such thing.
  virtual base::Value getSceneObjectData(std::string_view tag, std::string_view path) const = 0;

  // Enemies cannot break off what it does for so many ticks.
  virtual void setDefenseShield(std::string_view tag, int ticks) = 0;
  // Announces a blow on the ground, or takes that back.
  virtual void SetFutureShowState(std::string_view tag, const base::Value& mark) = 0;
  virtual void ShowMoveAngle(std::string_view tag, int angle) = 0;
};

}  // namespace ai
