// mission_guide.h
// Teaches the controls of a fight: darkens all but what the player is to use, points at it, and shows
// how two hands hold it. Whoever wants it puts it at the origin of the screens' layer.
//
//   guide->DrawItem("drawCircle", area, 0, true);
//   guide->StartDrawVeil();
//   guide->StartPopUpBox("attackTip");
#pragma once

#include "hud/tutorial/tip_boxes.h"
#include "hud/tutorial/veil.h"
#include "world/world.h"

namespace hud {

class MissionGuide : public Container {
 public:
  MissionGuide(ui::SLUIMaker& maker, world::World& world);

  // False without its pictures; then it shows nothing.
  bool isInitOK() const { return boxes_ != nullptr; }

  // A hole round a target, in surface units, for the next veil. An arrow may point at it: 0 from the
  // right, 1 from below. With the hint a line above it says to hold it.
  void DrawItem(std::string_view kind, const platform::draw2d::Rect& target, int arrowKind = 0,
                bool showArrow = false, bool needLongPressTip = false);
  void LetThrough(const platform::draw2d::Rect& target) { backSp_->LetThrough(target); }
  void StartDrawVeil();
  void CloseDrawVeil();
  // At a target in game units.
  void RefreshJiantouPos(double x, double y, int arrowKind);
  // A hand taps the last hole, or a plain arrow points at it, from the middle of the screen.
  enum class Pointer { Hand, Arrow };
  void PointAtHole(Pointer pointer);

  void StartPopUpBox(std::string_view name);
  void ClosePopUpBox();

 private:
  void OnTick();
  void MoveArrows();
  void MovePointer();

  ui::SLUIMaker& maker_;
  const Ref<Veil> backSp_;
  const Ref<Image> bufferTipField_, arrow_le_, arrow_r_;
  const Ref<Image> pointer_;
  std::vector<Ref<Texture>> hand_;  // up and down
  int pointerTick_ = 0;
  Ref<TipBoxes> boxes_;
  bool isNeedTextField_ = false, fadesIn_ = false;
  platform::draw2d::Rect target_;  // of the last hole, game units
  int jiantouFrameRate_ = 0;
  base::Scope scope_;
};

}  // namespace hud
