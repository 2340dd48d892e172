#include "hud/tutorial/mission_guide.h"

#include "core/game_manager.h"
#include "core/ground.h"
#include "device/device.h"
#include "device/system/equipment.h"
#include "ui/pictures/sl_texture_atlas.h"

namespace hud {

using platform::draw2d::Rect;

MissionGuide::MissionGuide(ui::SLUIMaker& maker, world::World& world)
    : maker_(maker),
      backSp_(MakeRef<Veil>(maker.game.ground)),
      bufferTipField_(MakeRef<Image>(maker.atlas.GetTexture("longPress"))),
      arrow_le_(MakeRef<Image>(maker.atlas.GetTexture("arrow_le"))),
      arrow_r_(MakeRef<Image>(maker.atlas.GetTexture("arrow_le"))) {
  selfTouchable = false;
  Add(backSp_);
  for (const auto& mark : {bufferTipField_, arrow_le_, arrow_r_}) {
    mark->touchable = false;
    mark->SetVisible(false);
    Add(mark);
  }
  for (const auto& arrow : {arrow_le_, arrow_r_}) {
    arrow->SetPivot(arrow->width() / 2, arrow->height() / 2);
  }
  constexpr double kFromBelow = -1.0619;
  arrow_r_->SetRotation(kFromBelow);
  const auto atlas = ReadAtlas(maker, "res/world/ui/guide");
  if (atlas->count() == 0) return;
  boxes_ = MakeRef<TipBoxes>(*atlas, maker.game.ground.device.equipment.gameSize());
  Add(boxes_);
  scope_.Own(world.scene.Listen(world::WorldEvent::ENTER_FRAME,
                                {this, [this](base::Event&) { OnTick(); }}));
}

// ---- The veil

void MissionGuide::DrawItem(std::string_view kind, const Rect& target, int arrowKind,
                            bool showArrow, bool needLongPressTip) {
  const auto scale = maker_.game.ground.device.equipment.gameScale();
  target_ = {target.x / scale.width, target.y / scale.height, target.width / scale.width,
             target.height / scale.height};
  isNeedTextField_ = needLongPressTip;
  backSp_->AddHole(kind, target);
  if (showArrow) RefreshJiantouPos(target_.x, target_.y, arrowKind);
}

void MissionGuide::StartDrawVeil() {
  if (!isInitOK() || !backSp_->Start()) return;
  constexpr double kAbove = 170;
  bufferTipField_->SetPosition(target_.x + (target_.width - bufferTipField_->width()) / 2,
                               target_.y - kAbove);
  bufferTipField_->SetVisible(isNeedTextField_);
  SetAlpha(0);
  fadesIn_ = true;
}

void MissionGuide::CloseDrawVeil() {
  if (!backSp_->isShown()) return;
  backSp_->Close();
  for (const auto& mark : {bufferTipField_, arrow_le_, arrow_r_}) mark->SetVisible(false);
  fadesIn_ = false;
  SetAlpha(1);
}

void MissionGuide::RefreshJiantouPos(double x, double y, int arrowKind) {
  if (arrowKind != 0 && arrowKind != 1) return;
  const Ref<Image>& arrow = arrowKind == 0 ? arrow_le_ : arrow_r_;
  arrowKind == 0 ? arrow->SetPosition(x + 100, y - 40) : arrow->SetPosition(x + 95, y - 80);
  arrow->SetVisible(true);
  arrow->Snap();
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
  if (fadesIn_) SetAlpha(alpha() + 0.2);
  fadesIn_ = fadesIn_ && alpha() < 1;
  MoveArrows();
  boxes_->Tick();
}

// They bob 15 units to either side of their places.
void MissionGuide::MoveArrows() {
  constexpr int kWay = 15, kRound = 4 * kWay;
  jiantouFrameRate_ = jiantouFrameRate_ == kRound ? 0 : jiantouFrameRate_ + 1;
  if (jiantouFrameRate_ == 0) return;
  const int step = jiantouFrameRate_ <= kWay || jiantouFrameRate_ > 3 * kWay ? 1 : -1;
  if (arrow_le_->visible()) arrow_le_->SetPosition(arrow_le_->x() - step, arrow_le_->y() + step);
  if (arrow_r_->visible()) arrow_r_->SetY(arrow_r_->y() + step);
}

}  // namespace hud
