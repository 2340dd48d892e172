/*
 * Shows the lantern of a sleeper from its arrival to its removal. addToView prepares the effects,
 * then the model, and then slides it home; moveOutView slides it off, and Open lets it burst. The
 * owner learns of the end through callBackFun_, which gets In also when loading failed. model_ is
 * set while the lantern is on show, and run_ and opening_ tell whether it is still on its way.
 */
#include "hub/scene/safe_view_baby.h"

#include <cmath>

#include "platform/draw3d/material/material.h"

namespace hub {
namespace {

constexpr int kHome = -30, kFromLeft = -220, kFromRight = 150, kToLeft = -220, kToRight = 220;
constexpr int kClose = 5;
constexpr float kGround = -110, kTurn = 45, kScale = 3;
constexpr double kStep = 0.2, kOpenMs = 700;

constexpr const char *kAppear = "show-pemoAppear", *kOpen = "show-openPemo";
const Particles::Names kEffects = {kAppear, kOpen};
constexpr float kAppearScale = 2.5f;
constexpr Vec3 kBurst{-30, -60, 0};

}  // namespace

void SafeViewBaby::addToView(const std::string& picture, Side runIn, CallBack callBack) {
  ++turn_;
  runInDir_ = runIn;
  callBackFun_ = std::move(callBack);
  const std::string file = "pemo" + picture + ".atf";
  // The lanterns share one model file and differ in their picture, so the id is made from the
  // picture. The prefix keeps it apart from the ids of heroes in the same loader.
  babyObj_ = Value::Record({{"id", "baby" + file},
                            {"modelPath", "res/platformRes/PMK/2Dpemo/pemo.ad3"},
                            {"picPath", "res/platformRes/PMK/2Dpemo/" + file},
                            {"jpv", 3}});
  // A removal or a newer lantern raises turn_, and the late answer is ignored. This covers the
  // effects alone; a model on its way is ended by the stopLoader of the loader.
  particles_.Preload(kEffects, {this, [this, turn = turn_] {
                                  if (turn == turn_) OnEffects();
                                }});
}

void SafeViewBaby::OnEffects() {
  if (loader_.getModel(babyObj_["id"].toText())) return OnModel(SafeLoad3D::LOAD_OK);
  loader_.load3D(babyObj_, {this, &SafeViewBaby::OnModel});
}

void SafeViewBaby::OnModel(const std::string& result) {
  if (result != SafeLoad3D::LOAD_OK) return callBackFun_(End::In);
  model_ = loader_.getModel(babyObj_["id"].toText());
  const Ref<Mesh>& mesh = model_->mesh;
  set_.Dress(*mesh, false);
  const auto line = MakeRef<platform::draw3d::Outline>();  // it is drawn three times its size
  line->size /= kScale;
  line->showInner = false;
  mesh->material->Add(line);
  mesh->SetPosition({0, kGround, 0});
  mesh->rotationY = kTurn;
  mesh->SetScale(kScale);
  mesh->animator->automatic = true;
  mesh->animator->Play("zhuan");
  set_.view().scene->Add(mesh);
  set_.view().scene->Add(sparks_);
  stopSparks_ = particles_.play({.className = kAppear, .container = sparks_});
  const bool runs = runInDir_ != Side::None;
  Place3D(!runs ? kHome : runInDir_ == Side::Right ? kFromRight : kFromLeft);
  mesh->Snap();
  sparks_->SetScale(kAppearScale);
  sparks_->Snap();
  startMove(kHome, End::In);
}

// ---- On its way

void SafeViewBaby::Place3D(int x) {
  startX_ = x;
  model_->mesh->x = float(x);
  model_->mesh->alpha = HubSet::AlphaAt(float(x));
  sparks_->SetPosition({x + 10, kGround, -15});
}

void SafeViewBaby::startMove(int target, End end) {
  endX_ = target;
  end_ = end;
  if (startX_ == endX_) return callBackFun_(End::In);
  run_ = place_.ground().app.time.frames.EveryFrame({this, &SafeViewBaby::OnFrame});
}

void SafeViewBaby::OnFrame() {
  const int x = static_cast<int>(startX_ + (endX_ - startX_) * kStep);
  // From 150 to -30 it comes to 114, then 85. On the way to 220 the cast would hold it at 216 for
  // good, as the step of 0.8 is cut off; kClose of 5 accepts that gap of 4.
  if (std::abs(x - endX_) >= kClose) return Place3D(x);
  Place3D(endX_);
  run_.Cancel();
  // Removed before the answer, because the owner asks isShown to choose his next step and would
  // send it away again.
  if (end_ == End::Out) removeToView();
  callBackFun_(end_);
}

void SafeViewBaby::moveOutView(Side runOut) {
  run_.Cancel();
  startMove(runOut == Side::Left ? kToLeft : kToRight, End::Out);
}

bool SafeViewBaby::Open() {
  // False also while it already bursts. Otherwise the slide stops, and the lantern stays for
  // kOpenMs beside the effect before it goes.
  if (!model_ || opening_.active()) return false;
  run_.Cancel();
  platform::draw3d::Placement place;
  place.SetPosition(kBurst);
  particles_.play({.className = kOpen, .place = place});
  opening_ = place_.After(kOpenMs, {this, [this] {
                                      removeToView();
                                      callBackFun_(End::Out);
                                    }});
  return true;
}

void SafeViewBaby::Arrive() {
  if (!model_) return;
  run_.Cancel();
  Place3D(kHome);
  model_->mesh->Snap();
  callBackFun_(End::In);
}

// The model stays with the loader.
void SafeViewBaby::removeToView() {
  // Raised even when nothing is shown, to call off a lantern whose effects are still being
  // prepared.
  ++turn_;
  run_.Cancel();
  opening_.Cancel();
  if (!model_) return;
  if (stopSparks_) std::exchange(stopSparks_, {})();
  sparks_->RemoveFromParent();
  model_->mesh->RemoveFromParent();
  model_->mesh->animator->Stop();
  model_.reset();
}

}  // namespace hub
