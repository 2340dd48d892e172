/*
 * Moves one hero through his clip frame by frame and sets off sound, effect and shadow from the
 * same counter. Enter puts the model into the scene, Play starts an act and the frame callback,
 * and OnFrame carries it on until Leave cancels it. The model is null between Leave and the next
 * Enter, so methods that use the mesh unchecked belong between those two.
 */
#include "hub/scene/hero_figure.h"

#include "device/device.h"
#include "device/sound/sound_manager.h"

namespace hub {

using platform::draw3d::Clip;

namespace {

constexpr float kShadowSide = 120, kShadowBelow = 3;
constexpr int kBodyCentre = 1;  // joint

}  // namespace

void HeroFigure::Enter(const Ref<ModelItem>& model, const Value& row, const Scene::Pose& pose,
                       int x) {
  model_ = model;
  acts_ = Acts(row);
  if (!shadow_) shadow_ = set_.NewShadow(kShadowSide, kShadowSide);
  set_.Dress(*PMK());
  SetPose(pose);
  // Must follow SetPose, which writes its own x and sets alpha to 1; the other way round, this x
  // and its fading would be lost.
  MoveTo(x);
  PMK()->Snap();
  set_.view().scene->Add(PMK());
  particles_.Preload(acts_.effects());
}

void HeroFigure::Leave() {
  // Cancelled before the model goes, because OnFrame uses the mesh without a check.
  frames_.Cancel();
  if (shadow_) shadow_->visible = false;
  if (model_) model_->mesh->RemoveFromParent();
  model_.reset();
}

void HeroFigure::Dispose() {
  StopSound();
  Leave();
  if (shadow_) shadow_->RemoveFromParent();
  shadow_.reset();
}

// ---- Acts

bool HeroFigure::Play(const Act& act, Way way) {
  // The act is taken over only after the animator has accepted the clip, so a refusal leaves
  // counter, sound and effect as they were.
  if (!model_ || !PMK()->animator->Play(act.name)) return false;
  act_ = act;
  way_ = way;
  currentFrame_ = 0;
  heard_ = false;
  frameTotal_ = PMK()->animator->clip()->frames;
  if (!frames_.active()) {
    frames_ = place_.ground().app.time.frames.EveryFrame({this, &HeroFigure::OnFrame});
  }
  return true;
}

void HeroFigure::OnFrame() {
  ++currentFrame_;
  PMK()->animator->SetTime(currentFrame_ * Clip::kFrameMs);
  // With a clip of 30 frames the counter runs from 1 to 29, and the thirtieth step sets it to 0.
  // From then on heard_ keeps the sound silent, while the effect comes again in every round.
  if (currentFrame_ >= frameTotal_) {
    currentFrame_ = 0;
    heard_ = true;
    // Leaves at once, since onEnd may start another act or send the hero away, and the lines below
    // would then work on changed state.
    if (way_ == Way::Once) return onEnd();
  }
  updateShadowPos();
  if (!heard_ && currentFrame_ == act_.soundFrame && !act_.sound.empty()) {
    soundKey_ = place_.ground().device.sounds.PlaySound(act_.sound);
  }
  if (!act_.partucle || currentFrame_ != act_.partucleFrame) return;
  set_.maskPMKVisible(true);
  particles_.play(*act_.partucle);
}

void HeroFigure::StopSound() {
  if (!soundKey_.empty()) place_.ground().device.sounds.StopSound(std::exchange(soundKey_, ""));
}

// ---- His place

int HeroFigure::x() const { return static_cast<int>(PMK()->x); }

void HeroFigure::MoveTo(int x) {
  PMK()->x = float(x);
  PMK()->alpha = HubSet::AlphaAt(float(x));
}

void HeroFigure::SetPose(const Scene::Pose& pose) {
  PMK()->SetPosition({pose.pos.x, pose.pos.y, 0});
  PMK()->rotationY = pose.yaw;
  PMK()->SetScale(pose.roleScale);
  PMK()->alpha = 1;
  if (shadow_) shadow_->SetScale(pose.roleScale);
}

// It lies below his body.
void HeroFigure::updateShadowPos() {
  if (!shadow_ || !model_) return;
  const Vec3 body = Vec3(PMK()->animator->GlobalPose(kBodyCentre)[3]);
  // Asked before the shadow is shown: only one that was hidden is snapped, and only after it has
  // its new place.
  const bool appears = !shadow_->visible;
  shadow_->SetPosition({PMK()->x + body.x, PMK()->y - kShadowBelow, PMK()->z});
  shadow_->alpha = PMK()->alpha;
  shadow_->visible = true;
  if (appears) shadow_->Snap();
}

std::optional<Point> HeroFigure::OnSurface() const {
  if (!model_) return std::nullopt;
  const auto at = set_.view().Project(PMK()->position());
  // Cut to whole units towards zero: 12.7 becomes 12 and -12.7 becomes -12.
  return Point{std::trunc(at.x), std::trunc(at.y)};
}

}  // namespace hub
