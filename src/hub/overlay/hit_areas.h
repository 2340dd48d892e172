// hit_areas.h
// What of the overlay can be touched, by the keys of its buttons. Everything counts in surface
// units.
#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/draw2d/tree/node.h"

namespace hub {

struct HitArea {
  base::Ref<platform::draw2d::Node> obj = {};  // none: there is nothing to see
  platform::draw2d::Rect eventArea = {};
  platform::draw2d::Rect picture = {};  // where it stands at rest; none: all of the area
  static constexpr int kRest = -1;
  int pow = 0;            // where areas overlap, the highest is touched; `kRest`: when no other is
  bool isClick = true;    // off: it is not touched
  bool isScale = false;   // it grows under the finger
};

class HitAreas {
 public:
  using Point = platform::draw2d::Point;
  using Rect = platform::draw2d::Rect;

  HitArea& Set(std::string_view key, HitArea area);
  HitArea* Find(std::string_view key);
  const HitArea* Find(std::string_view key) const;
  void SetClick(std::string_view key, bool on);
  bool isClick(std::string_view key) const;
  // Until the next call these alone answer, whatever else is switched on or off; none: all do.
  void Only(std::vector<std::string_view> keys) { only_ = std::move(keys); }
  void Clear();

  // The key of what a finger means, or "". Areas reach to the edge of the screen and so over their
  // neighbours: among equals the one whose picture is nearest is meant.
  std::string checkClickObj(Point at) const;
  // The finger is on it, or not any more.
  void ResetShowFun(std::string_view key, bool pressed);
  // Where its picture stands, else its area.
  std::optional<Rect> PlaceOf(std::string_view key) const;

 private:
  bool answers(std::string_view key) const;

  std::map<std::string, HitArea, std::less<>> dicObj_;
  std::vector<std::string_view> only_;
};

}  // namespace hub
