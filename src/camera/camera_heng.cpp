#include "camera/camera_heng.h"

#include <algorithm>
#include <cmath>

#include "base/events/guarded.h"
#include "base/properties/properties_builder.h"
#include "common/maths/math_ex.h"
#include "world/objects/scene_object.h"
#include "world/world.h"

namespace camera {

using base::Value;

namespace {

constexpr double kNearest = -30, kFarthest = 250;  // a distance may be off by so much

double Length(const Vector& v) { return std::sqrt(v.Dot(v)); }

// `value`, but not farther than `most` from what it was; without a past, `value`.
double Follow(double& last, double value, double most) {
  return last = std::isnan(last) ? value : std::clamp(value, last - most, last + most);
}

}  // namespace

const base::PropertyTable& CameraHeng::Properties() {
  static const base::PropertyTable table =
      base::PropertyTable::Of<CameraHeng>("CameraHeng", &Camera::Properties())
          .Method<&CameraHeng::SetLastLookAt>("SetLastLookAt");
  return table;
}

void CameraHeng::Init(const Value& config) {
  ReadRail(config["pointArr"]);
  statePointMove_ = config["pointMove"].numberOr(statePointMove_);
  distancePianScale_ = config["distancePianScale"].numberOr(0);
  lookPianScale_ = config["lookPianScale"].numberOr(0);
  Camera::Init(config);
  if (!ways_.empty()) cursor_ = {points_.front(), 0};
}

// A point above the one before it is left out: the rail has no direction there.
void CameraHeng::ReadRail(const Value& points) {
  for (const Value& written : points.items()) {
    const Vector point = common::ReadVector(written);
    if (!points_.empty()) {
      const Vector way = point - points_.back();
      if (way.x == 0 && way.z == 0) continue;
      lengths_.push_back(Length(way));
      ways_.push_back(way * (1 / lengths_.back()));
    }
    points_.push_back(point);
  }
  if (ways_.empty()) base::ReportError("camera", "the rail has no two different points");
  if (!points_.empty()) cursor_.at = points_.front();
}

void CameraHeng::SetLastLookAt(double lastLookX, double lastLookZ) {
  lastLookatX_ = lastLookX;
  lastLookatZ_ = lastLookZ;
  lastMoveFrameX_ = lastMoveFrameZ_ = 0;
}

void CameraHeng::Update(const Vector& at, bool, bool) {
  constexpr double kAimHeight = 110, kHeight = 120, kDistance = 450;
  constexpr double kLong = 1500, kLookAhead = 600, kShortLean = 0.07;
  constexpr double kMostMove = 25, kMostLean = 2;  // in a tick
  if (ways_.empty()) return LookFromAside(at);

  const Vector beside = Aside(at), aim = at + Vector{0, kAimHeight, 0};
  double away = std::hypot(beside.x, beside.z);
  if (away == 0) away = 1;
  FindPlace(aim, kDistance + away * distancePianScale_);

  const bool isLong = lengths_[cursor_.segment] > kLong;
  const Vector ahead = ways_[facing_] * ((isLong ? kLookAhead : 0) + away * lookPianScale_);
  const Vector look{Follow(lastLookatX_, aim.x + ahead.x, kMostMove), aim.y,
                    Follow(lastLookatZ_, aim.z + ahead.z, kMostMove)};
  const Vector lean = Aside(at) * (isLong ? statePointMove_ : kShortLean);
  const Vector to = cursor_.at + Vector{Follow(lastMoveFrameX_, lean.x, kMostLean), kHeight,
                                        Follow(lastMoveFrameZ_, lean.z, kMostLean)};
  SetPosition({std::clamp(to.x, nowPos_.x - kMostMove, nowPos_.x + kMostMove), to.y,
               std::clamp(to.z, nowPos_.z - kMostMove, nowPos_.z + kMostMove)},
              true);
  SetLookAt(look);
}

// From the foot on the line to the point; the distance to the nearer end decides where the foot is.
Vector CameraHeng::Aside(const Vector& at) const {
  const Vector start = points_[cursor_.segment], end = points_[cursor_.segment + 1];
  const double toStart = Length(at - start), toEnd = Length(at - end);
  const Vector base = toStart > toEnd ? end : start, other = toStart > toEnd ? start : end;
  Vector line = base - other, way = base - at;
  line.y = way.y = 0;
  line = line * (1 / Length(line));
  const double flat = Length(way);
  if (flat == 0) return {};
  const double along = std::min(toStart, toEnd) * way.Dot(line) / flat;
  return line * along - way;
}

// ---- Along the rail

void CameraHeng::FindPlace(const Vector& aim, double wanted) {
  const double error = Length(cursor_.at - aim) - wanted;
  Search search{aim, wanted, StepFor(error), cursor_, error};
  Walk(search, search.step);
  facing_ = Walk(search, -search.step);
  cursor_ = search.best;
}

double CameraHeng::StepFor(double error) const {
  constexpr double kUsual = 1.5, kSlow = 0.15;
  const world::ActionRecord* action = target() ? target()->currentActionData() : nullptr;
  const bool isRunning = action && action->isRun;
  return isRunning || error > kFarthest || error < kNearest ? kUsual : kSlow;
}

// Forwards, or backwards with a negative step; farther while the best place is much too far away, or
// much too near. The answer is the segment on which it ends.
std::size_t CameraHeng::Walk(Search& search, double step) const {
  constexpr int kSteps = 10, kMore = 100;
  const auto isWrong = [&] {
    return step > 0 ? search.error > kFarthest : search.error < kNearest;
  };
  Cursor cursor = cursor_;
  for (int i = 0; i < kSteps + kMore && (i < kSteps || isWrong()); ++i) {
    Slide(cursor, step);
    Consider(search, cursor);
  }
  return cursor.segment;
}

// Past a joint it goes on from there; the outermost segments have no end.
void CameraHeng::Slide(Cursor& cursor, double step) const {
  const bool forwards = step > 0;
  const Vector& way = ways_[cursor.segment];
  const Vector& end = points_[cursor.segment + (forwards ? 1 : 0)];
  cursor.at = cursor.at + way * step;
  const Vector left = (end - cursor.at) * (forwards ? 1 : -1);
  const bool isPast = left.x * way.x < 0 || left.y * way.y < 0 || left.z * way.z < 0;
  const bool isLast = forwards ? cursor.segment + 1 == ways_.size() : cursor.segment == 0;
  if (!isPast || isLast) return;
  cursor.at = end;
  cursor.segment = forwards ? cursor.segment + 1 : cursor.segment - 1;
}

// Better by more than a step, and the aim does not lie behind it.
void CameraHeng::Consider(Search& search, const Cursor& cursor) const {
  const Vector way = search.aim - cursor.at;
  const double error = Length(way) - search.wanted;
  if (std::abs(search.error) <= std::abs(error) + search.step) return;
  const Vector flat{way.x, 0, way.z};
  if (flat == Vector{} || flat.Dot(ways_[cursor.segment]) < 0) return;
  search.best = cursor;
  search.error = error;
}

}  // namespace camera
