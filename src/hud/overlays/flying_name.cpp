/*
 * Lays out a stage's name, its background and its level number on a sheet, and moves them one
 * frame per call. The owner drives it: Start, then FlyIn until it returns false, then Blink, and
 * at last Stand or FlyOut. Both flights count in frame_, which FlyIn sets back to 0 on landing.
 */
#include "hud/overlays/flying_name.h"

#include <cmath>

#include "core/ground.h"
#include "platform/app/application.h"
#include "platform/draw2d/paint/symbol_library.h"

namespace hud {
namespace {

constexpr const char* kBack = "world_back_gamelevel";

Ref<Texture> BackOf(const Sheet& sheet) {
  const auto picture = sheet.ground().library.Make(kBack).as<Image>();
  return picture ? picture->texture() : nullptr;
}

}  // namespace

void FlyingName::Prepare(core::Ground& ground) {
  ground.library.Prepare(kBack, ground.app.time.workers);
}

FlyingName::FlyingName(Sheet& sheet, const world::FightOrder& order, const Ref<Texture>& name,
                       double stretch)
    : sheet_(sheet), back_(sheet.AddBack(BackOf(sheet))), infoSp_(MakeRef<Container>()) {
  const auto picture = MakeRef<Image>(name);
  picture->SetScaleX(stretch);
  infoSp_->Add(picture);
  infoSp_->touchable = false;
  const world::Banner& banner = order.brief.banner;
  const bool isStory = order.type == protocol::GameType::Story;
  // Only the story shows the kind above the name and the number below it.
  if (isStory && banner.kind) {
    const auto above = MakeRef<Image>(banner.kind);
    above->SetPosition((picture->width() - above->width()) / 2, -picture->height() - 25);
    infoSp_->Add(above);
  }
  center_ = sheet.CentreX(picture->width());
  infoSp_->SetY(sheet.CentreY(picture->height()) - 10);
  sheet.Add(infoSp_);
  levelText_ = Line(300, 100, 28, isStory ? banner.level : "");
  levelText_->SetPosition(sheet.CentreX(300), sheet.CentreY(100) + 100);
  sheet.Add(levelText_);
  Start();
}

void FlyingName::Place(double x, double away) {
  infoSp_->SetX(x);
  // At the edge the name has a quarter of its size and is invisible; in the middle it is full in
  // both.
  infoSp_->SetScale(1 - 0.75 * away);
  infoSp_->SetAlpha(1 - away);
}

void FlyingName::Start() {
  frame_ = 0;
  Place(0, 1);
  infoSp_->Snap();
  back_->SetAlpha(1);
  levelText_->SetAlpha(0);
}

bool FlyingName::FlyIn() {
  if (infoSp_->x() >= center_) return false;
  // Rounding up is what lets the sine reach the middle. With center_ at 400, frame 7 gives 395 and
  // frame 8 gives 399.8, which becomes 400. That call still returns true, the next one false.
  const double x = std::ceil(std::sin(++frame_ / 5.0) * center_);
  Place(x, (center_ - x) / center_);
  if (x >= center_) frame_ = 0;
  return true;
}

bool FlyingName::FlyOut() {
  const double way = sheet_.gameWidth - center_;
  // The same curve, slower: with a way of 500 it stands at 495 on frame 10 and is gone on frame
  // 11.
  const double gone = std::ceil(std::sin(++frame_ / 7.0) * way);
  levelText_->SetAlpha(0);
  Place(center_ + gone, gone / way);
  back_->SetAlpha(1 - gone / way);
  return gone < way;
}

void FlyingName::Blink() {
  // Five steps of 0.2 lead from 0 to 1 and five back. The margins catch sums that miss 0 or 1 by a
  // rounding error.
  if (levelText_->alpha() <= 0.001) rises_ = true;
  if (levelText_->alpha() >= 0.999) rises_ = false;
  levelText_->SetAlpha(levelText_->alpha() + (rises_ ? 0.2 : -0.2));
}

void FlyingName::Stand() { levelText_->SetAlpha(1); }

}  // namespace hud
