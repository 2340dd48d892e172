/*
 * Works out directions for walking round, towards or away from others, with chance mixed in so
 * that fighters don't all take the same line. It only computes: the callers set the state and
 * press the keys. WayToFront and WayAround need a locked enemy.
 */
#include "ai/state/moves.h"

namespace ai {
namespace {

Point Unit(const Point& way) {
  const double length = way.length();
  return length > 0 ? way * (1 / length) : Point();
}

}  // namespace

Point Aside(FSMAcdRole& role, const Point& way, double least, double more) {
  // The first chance sets the size of the angle, the second its side.
  const double angle = least + role.Chance() * more;
  return rotateVector3D(way, role.Chance() > 0.5 ? angle : -angle);
}

Point WayToFront(FSMAcdRole& role) {
  const Point way = role.enemyLockOn->place - role.place;
  const double far2 = way.length2();
  // From afar he goes straight on.
  const double scale = far2 > 400 * 400 ? 0 : far2 > 200 * 200 ? 0.4 : far2 > 100 * 100 ? 0.8 : 1;
  return Aside(role, way, 30 * scale, 30 * scale);
}

CirclingWalk WayAround(FSMAcdRole& role) {
  constexpr int MAX_CIRCLE_TIME = 10'000;  // steps
  constexpr struct {
    bool away;
    double factor;
  } kByLevel[] = {{true, 1}, {true, 0.8}, {false, 0.5}, {false, 0.5}};
  // enemyDisLev is the index and has to lie between 0 and 3.
  const auto [away, factor] = kByLevel[role.enemyDisLev];
  const Point apart = role.place - role.enemyLockOn->place;
  const Point step = Aside(role, away ? apart : apart * -1, 50 * factor, 40 * factor) * 0.01;
  int steps = 0;
  Point way;
  // Walks the way in thought, a hundredth of the distance at a time, until it leaves the big
  // circle, enters the small one or has grown longer than the distance to the enemy.
  for (bool arrived = false; !arrived && steps < MAX_CIRCLE_TIME; ++steps) {
    way = way + step;
    const double distance2 = (apart + way).length2();
    arrived = away ? distance2 > FSMAcdRole::FIGHT_DIS_CIR_BIG2
                   : distance2 < FSMAcdRole::FIGHT_DIS_CIR_SMALL2 || way.length2() > role.enemyDis2;
  }
  if (steps > 3) steps = static_cast<int>(steps * (0.7 + role.Chance() * 0.3));
  return {step, role.place + step * steps};
}

Point WayApart(FSMAcdRole& role, const FSMAcdRole& other) {
  const Point between = role.place - other.place;
  const double distance = between.length();
  const bool isMoving = other.curSpeedV3d.length2() > 0 && distance > 0;
  // The nearer the other one is, the more he counts.
  const double weight = isMoving ? 1 / distance : 0;
  Point way = (Unit(other.curSpeedV3d) * -1 + Unit(between)) * weight;
  if (role.enemyLockOn && role.enemyDis2 != 0) {
    const Point fromEnemy = role.place - role.enemyLockOn->place;
    const double far = fromEnemy.length();
    if (far > 0) way = way + Unit(fromEnemy) * (1 / far);
  }
  // Nothing pushes him, or the pushes cancel out: he steps aside along z.
  if (way == Point()) way = {0, 0, role.Chance() > 0.5 ? 1.0 : -1.0};
  return rotateVector3D(way, -20 + role.Chance() * 40);
}

}  // namespace ai
