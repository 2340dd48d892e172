#include "core/guide/guide_mask.h"

#include <cmath>
#include <numbers>

#include "base/events/guarded.h"
#include "platform/draw2d/tree/quad.h"

namespace core {

using base::Value;
using platform::app::PointerPhase;
using platform::draw2d::Container;
using platform::draw2d::Point;
using platform::draw2d::Quad;
using platform::draw2d::Rect;

namespace {

// Game units; nothing for a target that its screen has not measured, or does not show.
std::optional<Rect> AreaOf(const Value& target) {
  const Value& rect = target["rect"];
  if (!rect.isRecord()) return {};
  const Rect area{rect["x"].toNumber(), rect["y"].toNumber(), rect["width"].toNumber(),
                  rect["height"].toNumber()};
  return area.empty() ? std::nullopt : std::optional(area);
}

bool Goes(int gesture, Point from, Point to) {
  switch (gesture) {
    case kSwipeLeft:
      return to.x < from.x;
    case kSwipeRight:
      return to.x > from.x;
    case kSwipeUp:
      return to.y < from.y;
    case kSwipeDown:
      return to.y > from.y;
    default:
      return false;
  }
}

}  // namespace

GuideMask::GuideMask(platform::app::Application& app, device::DeviceManager& layers,
                     base::Ref<Container> ctn, platform::draw2d::SymbolLibrary& library)
    : app_(app),
      layers_(layers),
      ctn_(std::move(ctn)),
      arrow_(base::MakeRef<GuideArrow>(library)) {}

void GuideMask::Show(const Value& targets, base::Callback<const std::string&> callBack) {
  targets_ = targets;
  callBack_ = std::move(callBack);
  pressed_.clear();
  if (!maskSp_) Build();
  DrawHoles();
}

void GuideMask::Build() {
  maskSp_ = base::MakeRef<Container>();
  maskSp_->asLayer = true;
  const auto shade =
      base::MakeRef<Quad>(layers_.classic->width(), layers_.classic->height(), 0x000000);
  shade->SetAlpha(0.5);
  maskSp_->Add(shade);
  rings_ = base::MakeRef<platform::draw2d::Shape>();
  maskSp_->Add(rings_);
  drawSp_ = base::MakeRef<platform::draw2d::Shape>();
  drawSp_->SetBlend(platform::draw2d::Blend::Erase);
  maskSp_->Add(drawSp_);
  ctn_->Add(maskSp_);
  touches_.Own(
      app_.pointers.Listen(platform::app::PointerStep::First, {this, &GuideMask::OnPointer}));
  for (const auto& stage : {layers_.stelvo, layers_.houseStelvo}) {
    if (stage) touches_.Own(stage->LockTouches("guide"));
  }
}

void GuideMask::Hide() {
  touches_.Clear();
  arrow_->HideArrow();
  if (maskSp_) maskSp_->Dispose();
  maskSp_ = {};
  rings_ = drawSp_ = {};
  targets_ = {};
  callBack_ = {};
}

// An ellipse goes through the corners of its target, and has two rings.
void GuideMask::DrawHoles() {
  constexpr double kMore = (std::numbers::sqrt2 - 1) / 2;
  constexpr struct {
    double wide;
    std::uint32_t colour;
    double alpha;
  } kRings[] = {{14, 0xFFB545, 0.55}, {6, 0xFFF3DC, 1}};
  rings_->Clear();
  drawSp_->Clear();
  arrow_->HideArrow();
  drawSp_->BeginFill(0xFFFFFF);
  for (const Value& target : targets_.items()) {
    const auto area = AreaOf(target);
    if (!area) continue;
    if (target["type"].toInt() == 0) {
      drawSp_->Box(*area);
    } else {
      const Rect hole{area->x - kMore * area->width, area->y - kMore * area->height,
                      std::numbers::sqrt2 * area->width, std::numbers::sqrt2 * area->height};
      for (const auto& [wide, colour, alpha] : kRings) {
        rings_->BeginFill(colour, alpha)
            .Ellipse({hole.x - wide, hole.y - wide, hole.width + 2 * wide, hole.height + 2 * wide})
            .EndFill();
      }
      drawSp_->Ellipse(hole);
    }
    arrow_->ShowArrow(*area, *ctn_, {layers_.classic->width(), layers_.classic->height()},
                      target["evtType"].toInt());
  }
  drawSp_->EndFill();
}

// ---- Fingers

void GuideMask::OnPointer(platform::app::PointerEvent& event) {
  const Point at{event.game.x, event.game.y};
  if (event.phase == PointerPhase::Began) {
    event.Stop();
    OnPress(at, event.id);
  } else if (event.id != finger_) {
    return;  // a palm beside the finger that swipes
  } else if (event.phase == PointerPhase::Ended) {
    OnRelease(at);
  } else if (event.phase == PointerPhase::Cancelled) {
    pressed_.clear();
  }
}

void GuideMask::OnPress(Point at, int finger) {
  for (const std::string& key : targets_.keys()) {
    const Value target = targets_[key];
    const auto area = AreaOf(target);
    const bool hit = area && at.x >= area->x && at.x <= area->right() && at.y >= area->y &&
                     at.y <= area->bottom();
    if (!hit) continue;
    if (target["evtType"].toInt() == kTap || target["def"].toBool()) return Tell(key);
    pressed_ = key;
    finger_ = finger;
    down_ = at;
    return;
  }
}

void GuideMask::OnRelease(Point at) {
  const std::string key = std::exchange(pressed_, "");
  if (!key.empty() && Goes(targets_[key]["evtType"].toInt(), down_, at)) Tell(key);
}

// The call usually ends in hiding the veil.
void GuideMask::Tell(const std::string& key) {
  const auto call = callBack_;
  base::Guarded("tutorial", [&] { call(key); });
}

}  // namespace core
