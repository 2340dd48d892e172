#include "hub/overlay/hit_areas.h"

#include <algorithm>
#include <cmath>

namespace hub {

using platform::draw2d::Point;
using platform::draw2d::Rect;

namespace {

constexpr double kPressed = 1.2;

// In whole units, with all four edges.
bool IsInArea(Point at, const Rect& area) {
  const auto within = [](double place, double from, double length) {
    const int first = static_cast<int>(from);
    return int(place) >= first && int(place) <= first + static_cast<int>(length);
  };
  return within(at.x, area.x, area.width) && within(at.y, area.y, area.height);
}

double DistanceTo(const Rect& area, Point from) {
  const double x = std::max({area.x - from.x, 0.0, from.x - area.right()});
  const double y = std::max({area.y - from.y, 0.0, from.y - area.bottom()});
  return std::hypot(x, y);
}

}  // namespace

HitArea& HitAreas::Set(std::string_view key, HitArea area) {
  return dicObj_.insert_or_assign(std::string(key), std::move(area)).first->second;
}

HitArea* HitAreas::Find(std::string_view key) {
  const auto found = dicObj_.find(key);
  return found == dicObj_.end() ? nullptr : &found->second;
}

const HitArea* HitAreas::Find(std::string_view key) const {
  return const_cast<HitAreas*>(this)->Find(key);
}

void HitAreas::SetClick(std::string_view key, bool on) {
  if (HitArea* area = Find(key)) area->isClick = on;
}

bool HitAreas::isClick(std::string_view key) const {
  const HitArea* area = Find(key);
  return area && area->isClick;
}

void HitAreas::Clear() {
  dicObj_.clear();
  only_.clear();
}

bool HitAreas::answers(std::string_view key) const {
  return only_.empty() || std::ranges::find(only_, key) != only_.end();
}

std::string HitAreas::checkClickObj(Point at) const {
  std::string_view meant;
  int pow = 0;
  double distance = 0;
  for (const auto& [key, area] : dicObj_) {
    if (!area.isClick || !answers(key) || !IsInArea(at, area.eventArea)) continue;
    const double far = area.picture.empty() ? 0 : DistanceTo(area.picture, at);
    if (!meant.empty() && (area.pow < pow || (area.pow == pow && far >= distance))) continue;
    meant = key;
    pow = area.pow;
    distance = far;
  }
  return std::string(meant);
}

void HitAreas::ResetShowFun(std::string_view key, bool pressed) {
  const HitArea* area = Find(key);
  if (area && area->obj && area->isScale) area->obj->SetScale(pressed ? kPressed : 1);
}

std::optional<Rect> HitAreas::PlaceOf(std::string_view key) const {
  const HitArea* area = Find(key);
  if (!area) return std::nullopt;
  return area->picture.empty() ? area->eventArea : area->picture;
}

}  // namespace hub
