/*
 * Joins a veil with holes, marks that point at a hole, and the boxes with two hands. `DrawItem`
 * comes first, as it gathers the hole and keeps its place in `target_`, from which the hint and
 * the pointer are later set; `StartDrawVeil` then shows the dark. The world's frames drive the
 * fade, the bobbing, the tapping hand and the boxes. If the guide's atlas is empty, `boxes_` stays
 * null, and `isInitOK` holds back the veil, the pointer and the boxes.
 */
#include "hud/tutorial/mission_guide.h"

#include "core/game_manager.h"
#include "core/ground.h"
#include "device/device.h"
#include "device/system/equipment.h"
#include "ui/pictures/sl_texture_atlas.h"
#include "ui/pictures/sl_ui_maker_base_fun.h"

namespace hud {

using platform::draw2d::Rect;

MissionGuide::MissionGuide(ui::SLUIMaker& maker, world::World& world)
    : maker_(maker),
      backSp_(MakeRef<Veil>(maker.game.ground)),
      bufferTipField_(MakeRef<Image>(maker.atlas.GetTexture("longPress"))),
      arrow_le_(MakeRef<Image>(maker.atlas.GetTexture("arrow_le"))),
      arrow_r_(MakeRef<Image>(maker.atlas.GetTexture("arrow_le"))),
      pointer_(MakeRef<Image>()) {
  selfTouchable = false;
  // Added first, so that the marks lie above the dark.
  Add(backSp_);
  for (const auto& mark : {bufferTipField_, arrow_le_, arrow_r_, pointer_}) {
    mark->touchable = false;
    mark->SetVisible(false);
    Add(mark);
  }
  for (const auto& arrow : {arrow_le_, arrow_r_}) {
    // Both arrows wear one picture; with the pivot in the middle, turning `arrow_r_` leaves its
    // centre where it is set.
    arrow->SetPivot(arrow->width() / 2, arrow->height() / 2);
  }
  constexpr double kFromBelow = -1.0619;
  arrow_r_->SetRotation(kFromBelow);
  const auto atlas = ReadAtlas(maker, "res/world/ui/guide");
  // Must leave before the listener below is added, since `OnTick` uses `boxes_` without a check.
  if (atlas->count() == 0) return;
  hand_ = {atlas->Get("hand_point0"), atlas->Get("hand_point1")};
  const auto screen = maker.game.ground.device.equipment.gameSize();
  boxes_ = MakeRef<TipBoxes>(*atlas, screen);
  // Above the hero's feet, and beside all buttons.
  constexpr double kSmaller = 0.8, kHigher = 55;
  boxes_->SetScale(kSmaller);
  // Shrinks the boxes about the screen's centre, then lifts them: a screen of 960 by 540 gives x
  // 96 and y 54 - 55 = -1.
  boxes_->SetPosition(screen.width * (1 - kSmaller) / 2, screen.height * (1 - kSmaller) / 2 - kHigher);
  Add(boxes_);
  scope_.Own(world.scene.Listen(world::WorldEvent::ENTER_FRAME,
                                {this, [this](base::Event&) { OnTick(); }}));
}

// ---- The veil

void MissionGuide::DrawItem(std::string_view kind, const Rect& target, int arrowKind,
                            bool showArrow, bool needLongPressTip) {
  const auto scale = maker_.game.ground.device.equipment.gameScale();
  // Kept in game units for the marks, while the veil gets the surface units and converts them
  // itself. With several holes, the last one is what the marks go by.
  target_ = {target.x / scale.width, target.y / scale.height, target.width / scale.width,
             target.height / scale.height};
  isNeedTextField_ = needLongPressTip;
  backSp_->AddHole(kind, target);
  if (showArrow) RefreshJiantouPos(target_.x, target_.y, arrowKind);
}

void MissionGuide::StartDrawVeil() {
  // `Start` is also true for a veil that already stands; then the fade merely begins again.
  if (!isInitOK() || !backSp_->Start()) return;
  constexpr double kAbove = 170;
  bufferTipField_->SetPosition(target_.x + (target_.width - bufferTipField_->width()) / 2,
                               target_.y - kAbove);
  bufferTipField_->SetVisible(isNeedTextField_);
  // Fades the guide as a whole, so a line or key cap added to it comes in along with the veil.
  SetAlpha(0);
  fadesIn_ = true;
}

void MissionGuide::CloseDrawVeil() {
  if (!backSp_->isShown()) return;
  backSp_->Close();
  for (const auto& mark : {bufferTipField_, arrow_le_, arrow_r_, pointer_}) mark->SetVisible(false);
  fadesIn_ = false;
  // A veil closed halfway through its fade would otherwise leave the guide pale for a line that is
  // shown without one.
  SetAlpha(1);
}

void MissionGuide::RefreshJiantouPos(double x, double y, int arrowKind) {
  if (arrowKind != 0 && arrowKind != 1) return;
  const Ref<Image>& arrow = arrowKind == 0 ? arrow_le_ : arrow_r_;
  arrowKind == 0 ? arrow->SetPosition(x + 100, y - 40) : arrow->SetPosition(x + 95, y - 80);
  arrow->SetVisible(true);
  arrow->Snap();
}

// Its tip lies on the hole's edge, a little below the middle.
void MissionGuide::PointAtHole(Pointer pointer) {
  if (!isInitOK()) return;
  constexpr double kHandTurn = 0.42, kBelow = 0.12;
  constexpr platform::draw2d::Point kFingertip{163, 42};
  const bool isHand = pointer == Pointer::Hand;
  // 1 for a target in the right half, -1 in the left, so that the pointer comes from the middle of
  // the screen.
  const double side = target_.center().x > maker_.game.ground.device.equipment.gameSize().width / 2 ? 1 : -1;
  pointer_->SetTexture(isHand ? hand_[0] : maker_.fun.GetTexture("arrow_guide"));
  pointer_->FitToTexture();
  // Comes after the texture is set, as the arrow's pivot is taken from its height. The pivot is
  // the point that lands on the hole's edge, whatever the turn or mirroring.
  isHand ? pointer_->SetPivot(kFingertip.x, kFingertip.y) : pointer_->SetPivot(0, pointer_->height() / 2);
  pointer_->SetScaleX(isHand ? side : -side);  // the arrow is painted the other way round
  pointer_->SetRotation(isHand ? -side * kHandTurn : 0);
  const double radius = std::max(target_.width, target_.height) / 2;
  // For a target at x 800, 100 by 100, on a screen 960 wide, the tip lies at x 850 - 50 = 800 and
  // 12 below the centre.
  pointer_->SetPosition(target_.center().x - side * radius, target_.center().y + kBelow * target_.height);
  pointer_->SetVisible(true);
  pointer_->Snap();
  // -1 keeps `MovePointer` from putting a hand's picture on the arrow.
  pointerTick_ = isHand ? 0 : -1;
}

// ---- The boxes

void MissionGuide::StartPopUpBox(std::string_view name) {
  if (isInitOK()) boxes_->StartPopUpBox(name);
}

void MissionGuide::ClosePopUpBox() {
  if (isInitOK()) boxes_->ClosePopUpBox();
}

// ---- A tick of the world

void MissionGuide::OnTick() {
  // Five ticks of 0.2 bring the guide from nothing to full.
  if (fadesIn_) SetAlpha(alpha() + 0.2);
  fadesIn_ = fadesIn_ && alpha() < 1;
  MoveArrows();
  MovePointer();
  boxes_->Tick();
}

void MissionGuide::MovePointer() {
  constexpr int kTap = 12;  // ticks up, and as many down
  if (!pointer_->visible() || pointerTick_ < 0) return;
  // Ticks 1 to 11 show the first picture, 12 to 23 the second, and then it starts over.
  pointer_->SetTexture(hand_[++pointerTick_ / kTap % 2]);
}

// They bob 15 units to either side of their places.
void MissionGuide::MoveArrows() {
  constexpr int kWay = 15, kRound = 4 * kWay;
  jiantouFrameRate_ = jiantouFrameRate_ == kRound ? 0 : jiantouFrameRate_ + 1;
  if (jiantouFrameRate_ == 0) return;
  // Steps 1 to 15 go one way, 16 to 45 back, and 46 to 60 forth again; 15 - 30 + 15 is 0, so the
  // arrows do not drift from round to round. The tick at 0 moves nothing.
  const int step = jiantouFrameRate_ <= kWay || jiantouFrameRate_ > 3 * kWay ? 1 : -1;
  if (arrow_le_->visible()) arrow_le_->SetPosition(arrow_le_->x() - step, arrow_le_->y() + step);
  if (arrow_r_->visible()) arrow_r_->SetY(arrow_r_->y() + step);
}

}  // namespace hud
